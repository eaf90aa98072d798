#include "guest/stage_runtime/script_nodes.h"

#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/kernel/runtime_library.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "runtime/core/convert.h"

#include <algorithm>

constexpr Constant<f32> kSpeed{0x8039CAB8}, kPercent{0x8039CAC8};

void ScrollSoundNode::construct(PlayStage* owner_, s32 period_, s32 threshold_) {
    TaskNode::construct(kTable);
    owner = owner_;
    period = std::max(period_, 1);
    countdown = 0;
    threshold = threshold_;
    phase = kWaiting;
}

GUEST_FUNCTION(8006F360, ScrollSoundNode::update)
void ScrollSoundNode::update() {
    if (phase == kWaiting) {
        if (to_s32(owner->stage_map()->scroll.x) >= threshold) phase = kSounding;
    } else if (--countdown <= 0) {
        countdown = period;
        sound_interface->play_sound(kSoundScrollAlarm);
    }
}

void SlotThread::construct(DrawObject* target_, const StageRecord* first) {
    TaskNode::construct(kTable);
    target = target_;
    cursor = first;
    wait = 0;
    actions = make_parallel_list(0);
    running = 1;
}

GUEST_FUNCTION(8006F7D0, SlotThread::destroy)
void* SlotThread::destroy(s32 flag) {
    delete_node(actions);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(8006F410, SlotThread::update)
void SlotThread::update() {
    if (!running) return;
    actions->tick();
    if (wait != 0) {  // below 0: for ever
        --wait;
        return;
    }
    while (execute(*cursor)) {
        cursor = cursor + 1;
        irq_check();
    }
}

bool SlotThread::execute(const StageRecord& r) {
    enum { kMove = 65, kScale, kPlay, kWait, kWaitForModel, kEnd };

    switch (r.command) {
    case kMove:
        move_object(target, actions, {f32(r.param1), f32(r.param2)}, r.param3, StageScript::rate(r.param4));
        return true;
    case kScale:
        scale_object(target, actions, {f32(r.param1) / kPercent, f32(r.param2) / kPercent}, r.param3,
                     StageScript::rate(r.param4));
        return true;
    case kPlay:
        if (auto* model = cast<ModelInstance>(target)) play_animation(model, r.param1, r.param2);
        return true;
    case kWait:
        wait = r.param1;
        cursor = cursor + 1;
        return false;
    case kWaitForModel: {
        auto* model = cast<ModelInstance>(target);
        return !model || !model->is_running();
    }
    case kEnd:
        target->hide();
        running = 0;
        return false;
    default:
        OSReport("a thread of the script %s ends early: it has no command %d", StageScript::path_of(&r), r.command);
        running = 0;
        return false;
    }
}

void move_object(DrawObject* object, LockedList* actions, const Vec2& to, s32 frames, f32 exponent) {
    if (frames == 0) object->set_position(to);
    else actions->append(make_move_action(object, object->get_position(), to, frames, exponent));
}

void scale_object(DrawObject* object, LockedList* actions, const Vec2& to, s32 frames, f32 exponent) {
    if (frames == 0) object->set_scale(to);
    else actions->append(make_scale_action(object, object->get_scale(), to, frames, exponent));
}

void play_animation(ModelInstance* model, s32 animation, s32 ending) {
    model->play(animation, ending == 1 ? kLoop : ending == 2 ? kHideAtEnd : kStopAtEnd, 0, kSpeed);
}
