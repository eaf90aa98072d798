#pragma once

#include "guest/object_framework/simple_object.h"

struct MtRandom;

// An eruption: it shakes the screen and throws falling objects from its place in the stage.
struct Eruption : SimpleObject {
    static constexpr Address kTable = 0x8023E6C0;

    Ptr<MtRandom> rng;  // nobody seeds it: all eruptions begin alike
    u8 reverse;         // throws down from a ceiling, and what it throws falls back up
    be_f32 wind_down;   // left of it once the duration is over
    be_f32 unused_184;
    be_s32 duration;      // in frames
    be_f32 launch_scale;  // grows from the first weak throws to full strength

    void construct(PlayStage* owner, const Vec2& position, s32 duration, u8 reverse);
    void* destroy(s32 flag);

    void update();

private:
    void throw_object();
};
static_assert(sizeof(Eruption) == 196 && offsetof(Eruption, launch_scale) == 192);
