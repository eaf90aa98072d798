#pragma once

#include "guest/object_framework/stage_object.h"

// What a SolidShooter fires. It flies straight on, and can be shot down.
struct CappedShot : SimpleObject {
    static constexpr Address kTable = 0x80240020;

    Member state_function;
    Ptr<ModelInstance> model;
    be_s32 grace_frames;  // in which it may be off the field, or in the ground

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity);
    void* destroy(s32 flag);

    void update();
    void init();
    void fly();
    void vanish();
};
static_assert(sizeof(CappedShot) == 192 && offsetof(CappedShot, grace_frames) == 188);

constexpr Global<be_u32> capped_shot_count{0x8039A754};
