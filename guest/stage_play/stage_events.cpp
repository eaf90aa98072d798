#include "guest/display/draw_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_actions.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/dot_field.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/shake_action.h"
#include "guest/stage_play/stage_change_task.h"
#include "guest/stage_play/stage_points.h"

#include <tuple>

namespace {

constexpr Constant<f32> kStill{0x8039CB78}, kFadeExponent{0x8039CB74}, kStartY{0x8039CB68};
constexpr Global<Ptr<const char>> main_stage_name{0x80398B80}, extra_stage_name{0x80398B84};

constexpr s32 kLargeEnemyMusic = 10, kOtherLargeEnemyMusic = 15;
constexpr s32 kMusicFade = 60;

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
    Rgba colour{shade, shade, shade, alpha};
    children.append(make_colour_tween(target, target->get_colour(), colour, frames, kFadeExponent));
}

void PlayStage::drop_layer_fades(StageMap* map_) {
    for (TileLayer* layer : map_->layers)
        for (TaskNode* node : nodes(children))
            if (acts_on(node, layer)) node->finish();
    if (!stage_changes) return;
    for (TaskNode* change : nodes(*stage_changes)) static_cast<StageChangeTask*>(change)->drop_fades();
}

GUEST_FUNCTION(8007A520, PlayStage::request_view)
void PlayStage::request_view(s32 top, s32 bottom, s32 frames) {
    wanted_view[0] = top, wanted_view[1] = bottom, wanted_view[2] = frames;
    view_requested = 1;
}

// It is kept between sessions.
void PlayStage::note_progress(u32 stage_, u32 checkpoint) {
    if (play_mode != kJourney) return;
    SaveData& data = save_data;
    auto reached = std::tuple{u32(data.reached_loop), u32(data.reached_stage), u32(data.reached_checkpoint)};
    if (std::tuple{u32(loop), stage_, checkpoint} <= reached) return;
    data.reached_loop = loop;
    data.reached_stage = stage_;
    data.reached_checkpoint = checkpoint;
}

GUEST_FUNCTION(8007AC80, PlayStage::set_restart_point)
void PlayStage::set_restart_point(const Vec2& place, s32 top, s32 bottom) {
    if (stage >= 1 && stage <= stage_point_table->size()) {
        Vec2i at = floored(place);
        u32 checkpoint = 0;
        for (const StagePoint& point : stage_point_table.get()[stage - 1]) {
            ++checkpoint;
            if (point.x != at.x || point.y != at.y) continue;
            note_progress(stage, checkpoint);
            break;
        }
    }
    restart_point = place;
    restart_view[0] = top, restart_view[1] = bottom;
    unused_460 = 0;
}

GUEST_FUNCTION(8007AE10, PlayStage::reset_restart_point)
void PlayStage::reset_restart_point() {
    event_word = 0;
    frames[1] = 0;
    set_restart_point({f32(map->start_x), kStartY}, kTopRow, kBottomRow);
}

GUEST_FUNCTION(8007B0F0, PlayStage::stage_file_name)
GameString PlayStage::stage_file_name(s32 stage) {
    char name[64];
    constexpr s32 kLast = kStages;
    if (stage <= kLast) game_sprintf(name, main_stage_name.get(), stage);
    else game_sprintf(name, extra_stage_name.get(), stage - kLast);
    return name;
}
