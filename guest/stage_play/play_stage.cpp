/*
 * A stage is built, restarted and taken down here. A demonstration gets its layers, map and player
 * in the constructor and a state named kNothing; a play for real only notes its settings, queues a
 * fade and leaves the building to its first state. Both constructors end in reset(), which
 * prepares what lasts for the whole play and calls start_life() for the rest. In the end destroy()
 * lets the freeze actions run out, puts the shared buffers and timer back and frees what is in no
 * list.
 */
#include "guest/stage_play/play_stage.h"

#include "guest/display/screen_fader.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/frame_timer.h"
#include "guest/kernel/mt_random.h"
#include "guest/platform/vi.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/saves/save_data.h"
#include "guest/stage_play/play_result.h"
#include "guest/stage_play/stage_wait_object.h"
#include "guest/stage_play/texture_request_queue.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kNothing{0x80242A20}, kSetUp{0x80242A14};
constexpr Constant<f32> kZero{0x8039CB78}, kFullRate{0x8039CB74};
constexpr Constant<f32> kDemonstrationX{0x8039CB6C}, kDemonstrationY{0x8039CB70};

constexpr Rgba kWhite = 0xFFFFFFFF;
constexpr s32 kFadeFrames = 8;

// Adds no fields to DrawObject, just its own vtable.
struct StageOverlay : DrawObject {
    static constexpr Address kTable = 0x80242FE0;

    void construct() {
        DrawObject::construct();
        vtable = kTable;
    }
};

}  // namespace

GUEST_FUNCTION(80074C10, StageOverlay::construct)

GUEST_FUNCTION(80074700, PlayStage::construct)
void PlayStage::construct(RemoteChannel* controls_) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    cleared_stages = 1;
    cant_pause = 1;
    is_demonstration = silent_items = 1;

    members = make_parallel_list(0);
    children.append(members);
    gauge_row = create<GaugeRow>(u8(1));
    map = create<StageMap>(this);
    // Has to come before add_player(), which appends to the players' list, and before reset(),
    // which colours the overlay.
    add_layers();
    members->append(map);
    members->append(gauge_row);
    add_player();
    current_player->set_position({kDemonstrationX, kDemonstrationY});
    // 30 rows, numbered 0 to 29. At 16 pixels each they are 480 high.
    map->allocate_grid({40, 30});
    state_function = kNothing;
    reset();
}

// The members follow when the screen is black: set_up makes them.
GUEST_FUNCTION(800744E0, PlayStage::construct_for_play)
void PlayStage::construct_for_play(PlayResult* result_, FirstScene* creator_, u8 is_replay_, u32 recording_version_,
                                   u32 difficulty_, u32 lives_, u32 extend_rule_, const PlaySetup& setup) {
    FrameworkObject::construct();
    vtable = kTable;
    creator = creator_;
    result = result_;
    cleared_stages = 1;
    cant_pause = 1;
    is_replay = is_replay_;
    recording_version = recording_version_;
    // reset() uses it as an index into the rankings, so it has to be in range by then.
    difficulty = std::min(difficulty_, kDifficulties - 1);  // may come from a damaged file
    start_lives = lives_;
    extend_rule = extend_rule_;
    play_mode = setup.kind;
    start_loop = setup.loop, start_stage = setup.stage, start_checkpoint = setup.checkpoint;
    unused_436 = u32(setup.record_slot);

    screen_fader->fade_out(0);
    screen_fader->fade_in(kFadeFrames);
    // States wait while actions are queued, so set_up starts after all three have finished.
    actions.append_all({wait(1), create<StageWaitObject>(), screen_fader->make_fade_from_clear(0)});
    state_function = kSetUp;
    reset();
}

GUEST_FUNCTION(80074D50, PlayStage::reset)
void PlayStage::reset() {
    // The stage's own generator, seeded once. It is in no list: destroy() has to free it. The
    // shared random_generator is a different one, which start_life() seeds.
    random = create<MtRandom>();
    random->seed(0);
    frame_timer->disable();
    lives = start_lives;
    shake = weight = kZero;
    freeze_actions = create<LockedList>(u8(0));
    children.append(freeze_actions);
    high_score = save_data->rankings[difficulty][0].score;
    start_life();
}

// What starts anew with each life. Every life sees the same random numbers.
void PlayStage::start_life() {
    items = 0;
    ending = 0;
    kills = 0;
    // frames[0] is left alone and isn't restarted with a life.
    frames[1] = 0;
    halt_request = 0;
    end_requested = 0;
    has_target_point = 0;
    end_begun = 0;
    random_generator->seed(0);
    // In a play for real the first call comes from the constructor, before there is an overlay.
    if (overlay) overlay->set_colour(kWhite);
}

void PlayStage::add_layers() {
    effects = make_parallel_list(0);
    objects = make_parallel_list(0);
    players = make_parallel_list(0);
    early_objects = make_parallel_list(0);
    overlay = create<StageOverlay>();
    texture_requests = create<TextureRequestQueue>();
    // They run in the order of this list, so what acts as ground has moved before the players and
    // objects that stand on it.
    members->append_all({texture_requests, overlay, early_objects, players, objects, effects});
}

void PlayStage::add_player() {
    current_player = create<PlayerObject>(0, this, 0u);
    players->append(current_player);
}

GUEST_FUNCTION(80074EE0, PlayStage::destroy)
void* PlayStage::destroy(s32 flag) {
    // As in a C++ destructor: calls made during the teardown find this class's functions.
    vtable = kTable;
    if (freeze_actions) {
        // The stage no longer runs, so the actions are ticked here, once per retrace. Each has to
        // end by itself, or this loop goes on forever.
        while (!freeze_actions->empty()) {
            freeze_actions->tick();
            VIWaitForRetrace();
        }
        screen_fader->fade_in(0);
    }
    // The buffers and the timer outlast the stage. Without these resets, the offset and rate of
    // its last frame would stay with what comes next.
    draw_buffer_single->set_offset(kZero, kZero);
    current_draw_buffer_large->set_offset(kZero, kZero);
    frame_timer->disable();
    frame_timer->set_rate(kFullRate);
    // Null unless the picture was frozen. Like random, it is no child and is destroyed by hand.
    if (frozen_frame) frozen_frame->destroy(1);
    random->destroy(1);
    score_history.destroy(-1);
    registry.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8007A020, TaskNode::nothing)

GUEST_FUNCTION(800750B0, PlayStage::run_state)
void PlayStage::run_state() {
    // Set again before every state: one that allows pausing has to clear it in each frame.
    cant_pause = 1;
    state_function.call(this);
}

void PlayStage::give_up() {
    // A demonstration is given no result to fill in.
    if (result) store_result(result, 1);
    finish();
}

GUEST_FUNCTION(80078BF0, PlayStage::store_result)
void PlayStage::store_result(PlayResult* record, u32 ended) {
    record->score_history = score_history;
    record->ended = ended;
    record->score = score;
    record->stage = stage;
    record->loop = loop;
}

GUEST_FUNCTION(8007B1C0, PlayStage::restore_player_setup)
void PlayStage::restore_player_setup() {
    // The gauge and the saved selection are cleared even while there is no player. Equipment can
    // be lost only if there is one.
    saved_gauge_selection = 0;
    gauge_row->clear_selection();
    gauge_row->restore_items();
    gauge_row->clear_mask();
    if (current_player) current_player->lose_equipment();
}
