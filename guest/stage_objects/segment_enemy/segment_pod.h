#pragma once

#include "guest/object_framework/stage_object.h"

// What the segment enemy lets out while it is open. It drifts to the left, and one shot makes it burst into bullets.
struct SegmentPod : StageObject {
    static constexpr Address kTable = 0x802403F0;

    Ptr<ModelInstance> model;  // null before the first update

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity);

    void update();

private:
    void burst();
    f32 first_bullet_heading();
    void drift();
};
static_assert(sizeof(SegmentPod) == 192);
