#include "guest/app/game_main.h"
#include "guest/display/screen_fader.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/frame_timer.h"
#include "guest/object_framework/approach.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/definition_job.h"
#include "guest/stage_play/play_result.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/stage_change_task.h"
#include "guest/stage_play/stage_wait_object.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/script_layer.h"
#include "guest/stage_runtime/stage_script.h"

namespace {

constexpr Constant<Member> kEndLoop{0x80242C70}, kRespawn{0x80242C7C}, kAwaitStageChange{0x80242D34}, kPlay{0x80242D40};

constexpr Constant<f32> kStill{0x8039CB78}, kUsualSpeed{0x8039CB74};
constexpr Constant<f32> kExitSpeed{0x8039CBCC}, kTopSpeed{0x8039CBD0}, kAcceleration{0x8039CB88};

constexpr Text kLoopScript{0x80242C88}, kNumberedLoopScript{0x80242C9C}, kEasyEndingScript{0x80242CB4};

constexpr Rgba kClear = 0x00000000, kBlack = 0x000000FF, kWhite = 0xFFFFFFFF;
constexpr s32 kFadeFrames = 30;
constexpr u32 kMostLoops = 254;
constexpr u32 kLastEnding = 3;  // the journey is over after so many loops

}  // namespace

bool PlayStage::has_reached_end(f32 scroll_x) {
    return f32(to_s32(scroll_x)) >= f32(map->end_x) && stage_changes->empty() && !plays_chosen_definition();
}

void PlayStage::clear_stage() {
    if (stage < kStages) {
        ++stage;
        show_stage_label();
    } else {
        stage = return_stage;
    }
    stage_changes->append(create<StageChangeTask>(this));
    note_progress(stage, 0);
}

void PlayStage::clear_loop() {
    stage = 1;
    map_variant = (map_variant + 1) % 3;
    if (loop < kMostLoops) ++loop;
    step = 0;
    state_function = kEndLoop;
    note_progress(stage, 0);
    if (play_mode == kJourney || difficulty >= kNormalGame) return;
    store_result(result, 1);
    result->stage = 0;
    actions.append_all({screen_fader->make_fade(kClear, kBlack, kFadeFrames), finish_later(this)});
}

// Away from a stage that the player has left through its exit, faster and faster.
GUEST_FUNCTION(80079B20, PlayStage::scroll_out)
void PlayStage::scroll_out() {
    if (change_delay != 0) {
        if (--change_delay != 0) return;
        sound_interface->play_sound(kSoundScrollStart);
        return map->set_speed(0, kExitSpeed);
    }
    note_progress(stage + 1, 0);
    Vec2 scroll = map->scroll;
    if (to_s32(scroll.x) < map->width * StageMap::kCellSize) {
        be_f32 speed = map->speed;
        approach_float(speed, kTopSpeed, kAcceleration);
        map->set_speed(0, speed);
        Vec2 next{scroll.x + speed, scroll.y};
        scroll_step = floored(next - scroll);
        map->update_positions(next);
        return draw_buffer_single->set_offset(kStill, scroll.y);
    }
    map->set_speed(0, kStill);
    scroll_step = {0, 0};
    return_stage = stage + 1;
    stage = stage == 4 ? 7 : 6;
    stage_changes->append(create<StageChangeTask>(this));
    end_begun = 0;
    ending = 0;
    state_function = kAwaitStageChange;
}

GUEST_FUNCTION(80079EA0, PlayStage::await_stage_change)
void PlayStage::await_stage_change() {
    if (!stage_changes->empty()) return;
    map->set_speed(0, kUsualSpeed);
    scroll_step = {1, 0};
    enemy_spawner->suppressed = 0;
    fade_map_layer(map->layers.size(), 255, kFadeFrames);
    frame_timer->enable();
    state_function = kPlay;
}

// After the last stage: the screen goes black, what belongs to the loop goes, scripts tell the story, and the first
// stage of the next loop is loaded.
GUEST_FUNCTION(800776D0, PlayStage::end_loop)
void PlayStage::end_loop() {
    switch (step) {
    case 0:
        if (loop > kMostLoops && !score_history.empty()) score_history.back() = score;
        else score_history.push_back(score);
        sound_interface->stop_music();
        frame_timer->disable();
        actions.append(screen_fader->make_fade(kClear, kBlack, kFadeFrames));
        break;
    case 1:
        script->reset();
        script->done = 1;
        saved_gauge_selection = 0;
        release_layers();
        break;
    case 2:
        screen_fader->fade_in(0);
        if (tell_story()) return;
        actions.append(map->make_definition_job(stage_file_name(s32(stage)).c_str()));
        break;
    case 3:
        map->set_layer_colour(kWhite);
        frame_timer->enable();
        screen_fader->fade_in(0);
        script->reload();
        queue_textures(stage);
        actions.append(create<StageWaitObject>());
        state_function = kRespawn;
        return;
    default: return;
    }
    ++step;
}

// -> whether the play ends with it
bool PlayStage::tell_story() {
    if (!is_replay) actions.append(create<ScriptLayer>(kLoopScript));
    if (play_mode != kJourney) return false;
    if (loop <= kLastEnding) {
        char path[64];
        game_sprintf(path, kNumberedLoopScript, loop);
        actions.append(create<ScriptLayer>(path));
    }
    if (difficulty < kNormalGame) actions.append(create<ScriptLayer>(kEasyEndingScript));
    if (loop != kLastEnding && difficulty >= kNormalGame) return false;
    actions.append(finish_later(this));
    return true;
}
