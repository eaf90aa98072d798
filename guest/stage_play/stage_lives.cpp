/*
 * Carries the stage from a lost life back to play, or to its end. lose_life freezes play and picks
 * the way on: another life, the end of the stage, or a question whose answer decide_continue
 * reads. begin_life takes the life off and queues the clearing and reloading, respawn puts a new
 * player at the restart point behind a black screen, and resume_play sets the members going again.
 * The steps name their successor in state_function, and the successor relies on the actions queued
 * before it.
 */
#include "guest/data/game_params.h"
#include "guest/display/screen_fader.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/frame_timer.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/dot_field.h"
#include "guest/stage_play/continue_prompt.h"
#include "guest/stage_play/freeze_frame.h"
#include "guest/stage_play/map_definition_load_task.h"
#include "guest/stage_play/play_result.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/stage_notice_object.h"
#include "guest/stage_play/stage_wait_object.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/stage_script.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<Member> kDecideContinue{0x80242CC8}, kBeginNextLife{0x80242CD4}, kBeginLife{0x80242CE0};
constexpr Constant<Member> kRespawn{0x80242D10}, kResumePlay{0x80242D1C}, kPlay{0x80242D28};
// These are bound to different objects: kReloadMap to the map, kQueueTextures to the stage,
// kReloadScript to the script.
constexpr Constant<Member> kReloadMap{0x80242D04}, kQueueTextures{0x80242CEC}, kReloadScript{0x80242CF8};

constexpr Constant<f32> kStill{0x8039CB78}, kFullRate{0x8039CB74};

constexpr Rgba kClear = 0x00000000, kBlack = 0x000000FF, kWhite = 0xFFFFFFFF;
constexpr s32 kFadeFrames = 30;
constexpr s32 kLastPictureFrames = 80, kBlackFrames = 60;
// loop counts from 0, so loops 0, 1 and 2 offer a continue.
constexpr u32 kLoopsWithContinues = 3;
constexpr s32 kScreenHeight = 480;

enum ScriptEntry : s32 { kComesBack, kLifeLost };

}  // namespace

GUEST_FUNCTION(800781F0, PlayStage::lose_life)
void PlayStage::lose_life() {
    sound_interface->stop_music();
    members->pause();
    script->reset();
    stop_shake();
    frame_timer->disable();
    frame_timer->set_rate(kFullRate);
    // The picture goes into children, not members, so the pause above does not stop it.
    auto* last_picture = create<FreezeFrame>(current_player->centre());
    children.append(last_picture);
    actions.append(wait(kLastPictureFrames));

    // lives still includes the one just lost, as begin_life takes it off later: with 2 there is
    // another life, with 1 there is none.
    if (lives > 1) {
        actions.append(finish_later(last_picture));
        state_function = kBeginNextLife;
        // The paused members include the script, so it is ticked by hand here.
        if (script->rewind(kLifeLost)) script->tick();
    } else if (is_replay) {
        store_result(result, 1);
        actions.append(finish_later(this));
    } else if (play_mode == kRankedPlay) {
        store_result(result, 1);
        actions.append_all({create<StageNoticeObject>(nullptr), screen_fader->make_fade(kClear, kBlack, kFadeFrames),
                            finish_later(this)});
    } else {
        // Cleared first, because without a prompt the notice and decide_continue still read it and
        // must find a no.
        continued = 0;
        if (loop < kLoopsWithContinues) actions.append(create<ContinuePrompt>(&continued));
        actions.append_all({create<StageNoticeObject>(&continued), screen_fader->make_fade(kClear, kBlack, kFadeFrames),
                            finish_later(last_picture)});
        state_function = kDecideContinue;
    }
}

// The last digit of the score counts the continues.
GUEST_FUNCTION(80078E00, PlayStage::decide_continue)
void PlayStage::decide_continue() {
    if (!continued) {
        result->score_history.clear();
        result->ended = 1;
        result->score = result->stage = result->loop = 0;
        return finish();
    }
    screen_fader->fade_in(0);
    // The points are lost and the count goes up by one: 123450 becomes 1, 51 becomes 2, and 9
    // stays 9.
    score = std::min(score % 10 + 1, 9u);
    // One more than the player gets, since begin_life takes one off at once.
    lives = start_lives + 1;
    state_function = kBeginLife;
}

GUEST_FUNCTION(800790E0, PlayStage::begin_life)
void PlayStage::begin_life() {
    if (lives != 0) --lives;
    saved_gauge_selection = gauge_row->selection();
    scroll_step = {0, 0};
    // Queued ahead of the reloading below, so that the old objects are gone before the map
    // changes.
    release_layers();
    // Stages numbered above kStages are not played again: they count as cleared, and the player
    // goes on at return_stage. stage is set before the calls are queued, because they take its
    // value as their argument.
    if (stage <= kStages) {
        actions.append(call_later(map, kReloadMap));
    } else {
        ++cleared_stages;
        stage = return_stage;
        actions.append_all({create<MapDefinitionLoadTask>(map, stage_file_name(s32(stage)).c_str()),
                            call_later(this, kQueueTextures, stage), call_later(script, kReloadScript, stage)});
    }
    actions.append(create<StageWaitObject>());
    // No points, only a refresh of the displays, as decide_continue may have changed the score.
    add_score(0, 0);
    frame_timer->enable();
    state_function = kRespawn;
}

// The objects go, and the members stand still until play goes on.
void PlayStage::release_layers() {
    // Null at once, while the lists are only cleared when the queued actions run.
    current_player = nullptr;
    actions.append_all({pause_later(members), clear_later(early_objects), clear_later(players), clear_later(objects),
                        clear_later(effects)});
}

GUEST_FUNCTION(800794C0, PlayStage::respawn)
void PlayStage::respawn() {
    screen_fader->fade_out(0);
    inverted_drops = 0;
    add_player();
    start_life();
    place_at_start();
    // However far the selection had got, a single step is given back.
    if (saved_gauge_selection != 0) {
        gauge_row->clear_selection();
        gauge_row->select_next();
    }
    if (map->dot_field) map->dot_field->set_colour(kWhite);
    stop_shake();
    map->shake = {kStill, kStill};
    show_stage_label();
    actions.append(wait(kBlackFrames));
    state_function = kResumePlay;
}

GUEST_FUNCTION(80079A90, PlayStage::resume_play)
void PlayStage::resume_play() {
    members->resume();
    script->tick();
    screen_fader->fade_in(game_params->fade_frames);
    state_function = kPlay;
}

// At the restart point, with the view half a screen above it.
GUEST_FUNCTION(80079890, PlayStage::place_at_start)
void PlayStage::place_at_start() {
    set_view(restart_view[0], restart_view[1], 0);
    // The player keeps its x on the screen and the map is scrolled to fit: with a restart point at
    // x 1000 and the player at 120, the map scrolls to 880.
    Vec2i start = floored(restart_point);
    f32 x = current_player->position.x;
    current_player->set_position({x, f32(start.y)});
    s32 y = start.y - kScreenHeight / 2;
    if (!has_no_scroll_bounds()) {
        // With view_bottom at 600 the scroll stops at 120, so a start at y 500 gives 120 instead
        // of 260. The bottom is tested first and wins if the view is lower than a screen.
        if (y > view_bottom - kScreenHeight) y = view_bottom - kScreenHeight;
        else if (y < view_top) y = view_top;
    }
    map->update_positions({f32(start.x - to_s32(std::nearbyint(x))), f32(y)});
    // Only after the map has moved, as the window is taken from its scroll position.
    enemy_spawner->spawn_window();
    map->set_speed(0, map->default_speed);
    script->rewind(kComesBack);
}
