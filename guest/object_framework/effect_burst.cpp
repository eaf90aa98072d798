/*
 * Sets off a puff in every third update at a random place around a point that scrolls with the
 * stage, and finishes when its frames run out.
 */
#include "guest/object_framework/effect_burst.h"

#include "guest/kernel/heap.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kRadius{0x8039B95C};
constexpr u32 kFrames = 45, kInterval = 3, kPuffs = 3;

}  // namespace

void EffectBurst::construct(PlayStage* owner_, const Vec2& point_) {
    TaskNode::construct(kTable);
    owner = owner_;
    point = point_;
    frames_left = kFrames;
}

GUEST_FUNCTION(800201A0, EffectBurst::update)
void EffectBurst::update() {
    owner->apply_scroll(point);
    // 45 is a multiple of 3, so the first update already makes a puff; there are 15 in all.
    if (frames_left % kInterval == 0) {
        // The quotients 15, 14, 13 leave 0, 2, 1, so the animations run 80, 82, 81 and start over.
        s32 puff = kFirstPuff + frames_left / kInterval % kPuffs;
        owner->push_effect(make_explosion(owner, point + random_offset(kRadius), puff));
    }
    if (--frames_left == 0) finish();
}

GUEST_FUNCTION(8001EF20, make_effect_burst)
EffectBurst* make_effect_burst(PlayStage* owner, const Vec2& point) { return create<EffectBurst>(owner, point); }
