/*
 * Makes the task nodes that show, hide, fade, move, scale or turn a drawable, and tells whether
 * such a node works on a given one. Apart from showing and hiding, each action holds the address
 * of one value inside the drawable and writes to it step by step. Nodes are told apart by the
 * address of their table.
 */
#include "guest/display/draw_actions.h"

#include "guest/display/interpolation.h"
#include "guest/kernel/heap.h"

namespace {

struct VisibilityAction : TaskNode {
    static constexpr Address kTable = 0x802464D0;

    alignas(4) u8 shows;
    Ptr<DrawObject> drawable;

    void construct(DrawObject* drawable_, bool shows_) {
        TaskNode::construct(kTable);
        shows = shows_;
        drawable = drawable_;
    }

    // Finishes in its first run, so in a list it takes a single step.
    void run() {
        if (shows) drawable->show();
        else drawable->hide();
        finish();
    }
};
static_assert(sizeof(VisibilityAction) == 24 && offsetof(VisibilityAction, drawable) == 20);

// The table is compared before the cast, because it alone tells the kind of node. The target can
// be any field, so it is tested against the range of the 48 bytes of DrawObject; fields that a
// derived class adds lie outside.
template<class Action> bool writes_into(TaskNode* action, DrawObject* drawable) {
    if (action->vtable != Action::kTable) return false;
    const void* target = static_cast<Action*>(action)->target;
    return target >= drawable && target < drawable + 1;
}

}  // namespace

GUEST_FUNCTION(800ABA20, VisibilityAction::run)
GUEST_FUNCTION(800ABE20, TaskNode::destroy)
GUEST_FUNCTION(800ABE60, TaskNode::destroy)

GUEST_FUNCTION(800AB2D0, make_enable_action)
TaskNode* make_enable_action(DrawObject* drawable) { return create<VisibilityAction>(drawable, true); }

GUEST_FUNCTION(800AB330, make_disable_action)
TaskNode* make_disable_action(DrawObject* drawable) { return create<VisibilityAction>(drawable, false); }

// One action per channel, since each writes a single byte. They start together with the same
// frames and exponent, so the channels stay in step.
GUEST_FUNCTION(800AB880, make_colour_tween)
LockedList* make_colour_tween(DrawObject* drawable, const Rgba& from, const Rgba& to, s32 frames, f32 exponent) {
    auto* tween = make_parallel_list(1);
    for (u8 Rgba::*channel : {&Rgba::red, &Rgba::green, &Rgba::blue, &Rgba::alpha}) {
        ByteInterp interp(from.*channel, to.*channel, frames, exponent);
        tween->append(create<ByteInterpAction>(&(drawable->colour.*channel), interp, 0));
    }
    return tween;
}

GUEST_FUNCTION(800AB390, make_move_action)
TaskNode* make_move_action(DrawObject* drawable, const Vec2& from, const Vec2& to, s32 frames, f32 exponent) {
    return create<InterpAction>(&drawable->position, Vec2Interp(from, to, frames, exponent), 0);
}

GUEST_FUNCTION(800AB630, make_scale_action)
TaskNode* make_scale_action(DrawObject* drawable, const Vec2& from, const Vec2& to, s32 frames, f32 exponent) {
    return create<InterpAction>(&drawable->scale, Vec2Interp(from, to, frames, exponent), 0);
}

GUEST_FUNCTION(800AB4E0, make_scale_action_uniform)
TaskNode* make_scale_action_uniform(DrawObject* drawable, const Vec2& from, s32 frames, f32 to, f32 exponent) {
    return make_scale_action(drawable, from, {to, to}, frames, exponent);
}

GUEST_FUNCTION(800AB780, make_rotation_action)
TaskNode* make_rotation_action(DrawObject* drawable, s32 frames, f32 from, f32 to, f32 exponent) {
    return create<ValueInterpAction>(&drawable->rotation, ValueInterp(from, to, frames, exponent), 0);
}

// A parallel list is judged by its first action alone, because the four of a colour tween share
// one drawable. A list without a head gives false.
bool acts_on(TaskNode* action, DrawObject* drawable) {
    if (action->vtable == VisibilityAction::kTable) return static_cast<VisibilityAction*>(action)->drawable == drawable;
    if (action->vtable == LockedList::kParallelTable) action = static_cast<LockedList*>(action)->head;  // of a colour
    return action && (writes_into<InterpAction>(action, drawable) || writes_into<ByteInterpAction>(action, drawable) ||
                      writes_into<ValueInterpAction>(action, drawable));
}
