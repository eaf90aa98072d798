#include "guest/display/draw_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_actions.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/dot_field.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/shake_action.h"
#include "guest/stage_play/stage_points.h"

#include <tuple>

namespace {

constexpr Constant<f32> kStill{0x8039CB78}, kFadeExponent{0x8039CB74}, kStartY{0x8039CB68};
constexpr Global<Ptr<const char>> main_stage_name{0x80398B80}, extra_stage_name{0x80398B84};

constexpr s32 kLargeEnemyMusic = 10, kOtherLargeEnemyMusic = 15;
constexpr s32 kMusicFade = 60;
constexpr u32 kStartArgument = 29;
constexpr u32 kLivePlay = 1;
constexpr s32 kFirstExtraStage = 6;

// The furthest checkpoint ever reached is kept between sessions.
void note_checkpoint(u32 loop, u32 stage, u32 checkpoint) {
    SaveData& data = save_data;
    auto reached = std::tuple{u32(data.reached_loop), u32(data.reached_stage), u32(data.reached_checkpoint)};
    if (std::tuple{loop, stage, checkpoint} <= reached) return;
    data.reached_loop = loop;
    data.reached_stage = stage;
    data.reached_checkpoint = checkpoint;
}

}  // namespace

GUEST_FUNCTION(8007AA70, PlayStage::start_shake)

GUEST_FUNCTION(8007AA80, PlayStage::stop_shake)
void PlayStage::stop_shake() { start_shake(kStill, kStill); }

GUEST_FUNCTION(8007A9F0, PlayStage::make_shake_action)
TaskNode* PlayStage::make_shake_action(f32 strength, f32 decay) { return create<ShakeAction>(this, strength, decay); }

GUEST_FUNCTION(8007AA90, PlayStage::change_music)
void PlayStage::change_music(s32 track) {
    if (track == kLargeEnemyMusic && (stage == 2 || stage == 4)) track = kOtherLargeEnemyMusic;
    music_actions->clear();
    sound_interface->fade_music(kMusicFade);
    music_actions->append_all({wait(kMusicFade), sound_interface->make_play_music_action(track)});
}

GUEST_FUNCTION(8007AB60, PlayStage::fade_map_layer)
void PlayStage::fade_map_layer(u32 number, u8 alpha, s32 frames) {
    bool is_layer = number < map->layers.size();
    DrawObject* target = is_layer ? static_cast<DrawObject*>(map->layers[number]) : map->dot_field;
    if (!target) return;
    u8 shade = is_layer ? 255 : 0;
    children.append(make_colour_tween(target, target->get_colour(), {shade, shade, shade, alpha}, frames, kFadeExponent));
}

GUEST_FUNCTION(8007A520, PlayStage::request_reset)
void PlayStage::request_reset(u32 a, u32 b, u32 c) {
    reset_arguments[0] = a, reset_arguments[1] = b, reset_arguments[2] = c;
    reset_requested = 1;
}

GUEST_FUNCTION(8007AC80, PlayStage::set_restart_point)
void PlayStage::set_restart_point(const Vec2& place, u32 a, u32 b) {
    if (play_mode == kLivePlay && stage >= 1 && stage <= stage_point_table->size()) {
        Vec2i at = floored(place);
        u32 checkpoint = 0;
        for (const StagePoint& point : stage_point_table.get()[stage - 1]) {
            ++checkpoint;
            if (point.x != at.x || point.y != at.y) continue;
            note_checkpoint(loop, stage, checkpoint);
            break;
        }
    }
    restart_point = place;
    restart_arguments[0] = a, restart_arguments[1] = b;
    unused_460 = 0;
}

GUEST_FUNCTION(8007AE10, PlayStage::reset_restart_point)
void PlayStage::reset_restart_point() {
    event_word = 0;
    frames[1] = 0;
    set_restart_point({f32(map->start_x), kStartY}, 0, kStartArgument);
}

GUEST_FUNCTION(8007B0F0, PlayStage::stage_file_name)
GameString PlayStage::stage_file_name(s32 stage) {
    char name[64];
    if (stage < kFirstExtraStage) game_sprintf(name, main_stage_name.get(), stage);
    else game_sprintf(name, extra_stage_name.get(), stage - kFirstExtraStage + 1);
    return name;
}
