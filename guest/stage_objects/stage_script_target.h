#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/stage_object.h"

struct ChainedStageObject;
struct TreeObject;

// It stops the stage and sends ten lights that snatch the player's options, one after the other. Only when all have
// left it can be harmed, for a while. Either way it goes up in a white flash, and the stage ends with it.
struct StageScriptTarget : StageObject {
    static constexpr Address kTable = 0x8023F4D0;

    enum Phase : s32 {
        kLoading = 0,
        kComing = 1,
        kBeforeLight = 10,
        kLight = 11,
        kSending = 14,
        kSnatching = 15,
        kAllSent = 17,
        kOver = 18,
    };
    enum FinalePhase : s32 { kHit, kExploding, kFading, kGone };

    Member state_function;
    Ptr<LockedList> lights;  // all of them
    Ptr<LockedList> fades;
    Ptr<ModelInstance> model;
    be_s32 wait_frames;
    be_s32 lights_to_come;
    u8 unused_220;
    u8 node_done;                                      // the light that it sent for an option has finished that
    GuestVector<Ptr<ChainedStageObject>> idle_lights;  // it hasn't sent them yet
    be_s32 exposed_frames;
    be_s32 frames_to_fade;
    u8 untouchable;
    be_u32 search_frames;  // for a light that is well placed

    void construct(PlayStage* owner, const Vec2& position);
    void* destroy(s32 flag);

    void update();
    void setup();
    void run();
    void exposed();
    void finale();
    void notify_node_done() { node_done = 1; }

private:
    void stop_stage();
    void add_light();
    void send_light();
    void send_away();
    void send_for_option(TreeObject* option);
    bool is_well_placed(ChainedStageObject* light);
    void add_explosions();
    void begin_fade();
};
static_assert(sizeof(StageScriptTarget) == 252 && offsetof(StageScriptTarget, node_done) == 221 &&
              offsetof(StageScriptTarget, search_frames) == 248);
