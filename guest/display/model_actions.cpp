/*
 * Builds the script steps that drive a model's animation from a task list. Each make function
 * creates one node that holds the model and its arguments, and the node's run() does the work when
 * the list reaches it. Playing and setting the speed finish in their first run, while waiting
 * stays in the list and asks again on each run.
 */
#include "guest/display/model_actions.h"

#include "guest/kernel/heap.h"

namespace {

struct PlayAnimAction : TaskNode {
    static constexpr Address kTable = 0x80245F7C;

    Ptr<ModelInstance> model;
    be_s32 animation;
    be_f32 speed;
    be_s32 mode;

    void construct(ModelInstance* model_, s32 animation_, s32 mode_, f32 speed_) {
        TaskNode::construct(kTable);
        model = model_, animation = animation_, speed = speed_, mode = mode_;
    }

    void run() {
        // Start frame 0 suits both directions: play() turns it into the last frame when the speed
        // is backwards.
        model->play(animation, mode, 0, speed);
        finish();
    }
};

struct WaitAnimAction : TaskNode {
    static constexpr Address kTable = 0x80245F4C;

    Ptr<ModelInstance> model;

    void construct(ModelInstance* model_) {
        TaskNode::construct(kTable);
        model = model_;
    }

    void run() {
        // The test looks at the speed alone, so a model that already stands still ends the wait on
        // its first run.
        if (!model->is_running()) finish();
    }
};

struct SetSpeedAction : TaskNode {
    static constexpr Address kTable = 0x80245F1C;

    Ptr<ModelInstance> model;
    be_f32 speed;

    void construct(ModelInstance* model_, f32 speed_) {
        TaskNode::construct(kTable);
        model = model_, speed = speed_;
    }

    void run() {
        // Frame and remaining frame time stay as they are. The stopped speed freezes the picture
        // and also ends a later wait.
        model->set_speed(speed);
        finish();
    }
};
// The node's base takes 16 bytes: four fields of 4 make 32, one makes 20, two make 24.
static_assert(sizeof(PlayAnimAction) == 32 && sizeof(WaitAnimAction) == 20 && sizeof(SetSpeedAction) == 24);

}  // namespace

GUEST_FUNCTION(800A6200, PlayAnimAction::run)
GUEST_FUNCTION(800A61D0, WaitAnimAction::run)
GUEST_FUNCTION(800A61B0, SetSpeedAction::run)
GUEST_FUNCTION(800A62E0, TaskNode::destroy)
GUEST_FUNCTION(800A6320, TaskNode::destroy)
GUEST_FUNCTION(800A6360, TaskNode::destroy)

GUEST_FUNCTION(800A5970, make_play_anim_action)
TaskNode* make_play_anim_action(ModelInstance* model, s32 animation, s32 mode, f32 speed) {
    return create<PlayAnimAction>(model, animation, mode, speed);
}

GUEST_FUNCTION(800A5A00, make_wait_anim_action)
TaskNode* make_wait_anim_action(ModelInstance* model) { return create<WaitAnimAction>(model); }

GUEST_FUNCTION(800A5AF0, make_set_speed_action)
TaskNode* make_set_speed_action(ModelInstance* model, f32 speed) { return create<SetSpeedAction>(model, speed); }
