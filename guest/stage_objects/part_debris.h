#pragma once

#include "guest/object_framework/stage_object.h"

// What flies off a broken piece. In harder games it can't be shot.
struct PartDebris : StageObject {
    static constexpr Address kTable = 0x80241CF0;

    enum Phase : s32 { kAppearing, kFlying };

    be_u32 shape;
    Ptr<ModelInstance> model;  // it runs this itself; null before its first update

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity);
    void* destroy(s32 flag);

    u32 is_unbreakable();  // its hit_kind
    void update();

private:
    void appear();
};
static_assert(sizeof(PartDebris) == 196);
