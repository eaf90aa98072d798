/*
 * Keeps a rock's flight settings between its construction and its updates, with state_function
 * choosing what the next update runs.
 */
#pragma once

#include "guest/object_framework/simple_object.h"

enum HitRole : s32;

// A rock that an Eruption throws. It hurts, and can be shot.
struct FallingObject : SimpleObject {
    static constexpr Address kTable = 0x8023E718;

    Member state_function;
    Ptr<ModelInstance> model;
    u8 reverse;         // falls upwards
    be_s32 size_class;  // 0 to 2
    be_f32 anim_speed;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity, u8 reverse, s32 size_class,
                   f32 anim_speed);
    void* destroy(s32 flag);

    void update();
    void state_setup();
    void state_flight();

private:
    void shatter();
    void add_hit_box(HitRole role, s32 half_size);
};
static_assert(sizeof(FallingObject) == 200 && offsetof(FallingObject, anim_speed) == 196);

// Goes up in construct and down in destroy, so a rock that is finished still counts until it is
// destroyed.
constexpr Global<be_u32> falling_object_count{0x8039A668};
