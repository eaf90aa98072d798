#include "guest/data/game_params.h"
#include "guest/display/interpolation.h"
#include "guest/kernel/frame_timer.h"
#include "guest/kernel/mt_random.h"
#include "guest/kernel/runtime_library.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/tree_object.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/freeze_frame.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/stage_script.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<Member> kPlay{0x80242C40}, kStandStill{0x80242C4C}, kScrollOut{0x80242C58}, kLoseLife{0x80242C64};

constexpr Constant<f32> kZero{0x8039CB78}, kTweenExponent{0x8039CB74};
constexpr Constant<f32> kMiddle{0x8039CB68}, kSlack{0x8039CB98}, kFollowing{0x8039CB9C};  // of the view
constexpr Constant<f32> kShakeAngles{0x8039CBA0};
constexpr Constant<f32> kWrapsUp{0x8039CBB4}, kWrapsDown{0x8039CBB8};
constexpr Constant<f32> kFullRate{0x8039CB74}, kRateScale{0x8039CBC0}, kLeastRate{0x8039CBC4};
constexpr Constant<f32> kWeightPerLevel{0x8039CBBC};

constexpr u32 kMostPlayFrames = 215'999'940;  // a second less than 1000 hours
constexpr s32 kScreenHeight = 480, kRow = 16;
constexpr s32 kExitDelay = 90, kMusicFade = 30;
constexpr s32 kAtOnce = -1;

}  // namespace

GUEST_FUNCTION(80076700, PlayStage::play)
void PlayStage::play() {
    cant_pause = 0;
    if (!is_replay && save_data->play_frames < kMostPlayFrames) ++save_data->play_frames;
    if (freeze()) return;
    if (end_requested) return leave_through_exit();
    if (view_requested) set_view(wanted_view[0], wanted_view[1], wanted_view[2]);

    Vec2 scroll = map->scroll;
    Vec2 next{scroll.x + map->speed, scroll.y};
    scroll_step = floored(next - scroll);
    next = follow_player(next);
    map->update_positions(next);
    Vec2 shift = shake_view();
    draw_buffer_single->set_offset(kZero + shift.x, next.y + shift.y);

    halt_request = halt_request == 1 ? 2 : 0;
    if (has_no_scroll_bounds()) wrap_objects(next.y);
    if (player_lost) {
        cant_pause = 1;
        player_lost = 0;
        state_function = kLoseLife;
    } else if (has_reached_end(next.x)) {
        ++cleared_stages;
        if (stage == kStages) return clear_loop();
        clear_stage();
    }
    ++frames[0];
    ++frames[1];
    frame_timer->set_rate(play_rate());
}

// While something is among the freeze actions, the picture stands still from the end of the countdown on.
bool PlayStage::freeze() {
    if (freeze_actions->empty()) {
        freeze_frames = 0;
        members->resume();
        return false;
    }
    if (--freeze_frames != 0) return false;
    members->pause();
    frozen_frame = frozen_copy(draw_buffer_other_large());
    frozen_frame->copy_into(current_draw_buffer_large, {kZero, kZero});
    state_function = kStandStill;
    return true;
}

GUEST_FUNCTION(80076600, PlayStage::stand_still)
void PlayStage::stand_still() {
    if (!freeze_actions->empty()) return frozen_frame->copy_into(current_draw_buffer_large, {kZero, kZero});
    freeze_frames = 0;
    if (frozen_frame) frozen_frame->destroy(1);
    frozen_frame = nullptr;
    state_function = kPlay;
}

void PlayStage::leave_through_exit() {
    change_delay = kExitDelay;
    scroll_step = {0, 0};
    end_requested = 0;
    has_target_point = 0;
    end_begun = 1;
    enemy_spawner->suppressed = 1;
    script->done = 1;
    frame_timer->disable();
    sound_interface->fade_music(kMusicFade);
    ending = 1;
    map->clear_grid();
    state_function = kScrollOut;
}

// Up and down, and only when the player gets far from the middle.
Vec2 PlayStage::follow_player(Vec2 scroll) {
    f32 wanted = current_player->position.y - kMiddle;
    f32 distance = std::fabs(scroll.y - wanted);
    if (distance >= kSlack) approach_float(scroll.y, wanted, (distance - kSlack) / kFollowing);
    if (has_no_scroll_bounds()) return scroll;
    f32 lowest = f32(view_bottom - kScreenHeight), highest = f32(view_top);
    if (scroll.y > lowest) scroll.y = lowest;
    else if (scroll.y < highest) scroll.y = highest;
    return scroll;
}

Vec2 PlayStage::shake_view() {
    map->shake = {kZero, kZero};
    if (shake == kZero) return {0, 0};
    f32 angle = random_generator->next_float(kZero, kShakeAngles);
    f32 strength = random_generator->next_float(kZero, shake);
    Vec2 shift = turned({kZero, -strength}, angle);
    shift = {std::floor(shift.x), std::floor(shift.y)};
    approach_float(shake, kZero, shake_decay);
    map->shake = -shift;
    return shift;
}

void PlayStage::wrap_objects(f32 view_y) {
    f32 height = f32(map->height * StageMap::kCellSize);
    for (SimpleObject* object : registry) {
        if (!object->call<SimpleObject::vt::is_registered>()) continue;
        f32 y = object->position.y - view_y;
        if (y >= kWrapsUp) object->position.y -= height;
        else if (y < kWrapsDown) object->position.y += height;
    }
}

// The game slows down when much is in the field. In later loops it lets more pass.
f32 PlayStage::play_rate() {
    if (game_params->slowdown_load == 0) return kFullRate;
    f32 room = f32(u32(game_params->slowdown_load)) - weight + kWeightPerLevel * f32(loop_level());
    if (!(room < kZero)) return kFullRate;
    f32 rate = f32(to_s32(game_params->slowdown_rate * room)) + kRateScale;
    return std::max<f32>(std::min<f32>(rate, kRateScale), kLeastRate) / kRateScale;
}

// Says how far the view can go up and down: in so many frames, or now when these are 0. From a map that wraps, and with
// -1 frames, the view jumps, and all that is in the field jumps with it. Twice 0 makes the map wrap.
GUEST_FUNCTION(8007A570, PlayStage::set_view)
void PlayStage::set_view(s32 top, s32 bottom, s32 frames) {
    view_requested = 0;
    bool jumps = map->wraps || frames == kAtOnce;
    map->wraps = top == 0 && bottom == 0;
    if (map->wraps) {
        if (scroll_tweens) scroll_tweens->clear();
        view_top = view_bottom = 0;
        return;
    }
    if (jumps) {
        shift_field(f32(top) - map->scroll.y);
        map->update_positions({map->scroll.x, f32(top)});
    } else if (scroll_tweens) {
        scroll_tweens->clear();
        if (frames != 0) {
            scroll_tweens->append(make_tween(&view_bottom, bottom * kRow, frames, kTweenExponent));
            scroll_tweens->append(make_tween(&view_top, top * kRow, frames, kTweenExponent));
            return;
        }
    }
    view_top = top * kRow;
    view_bottom = bottom * kRow + kRow;
}

GUEST_FUNCTION(8007A540, PlayStage::set_whole_view)

void PlayStage::shift_field(f32 y) {
    for (SimpleObject* object : registry) {
        object->position.y += y;
        if (auto* trail = cast<PositionTrail>(object))
            for (Vec2& point : trail->points) point.y += y;
    }
}
