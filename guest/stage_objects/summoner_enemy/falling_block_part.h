#pragma once

#include "guest/object_framework/simple_object.h"

// A block that a summoner brings down from above. It lands on those below it and acts as ground, until the summoner is
// destroyed.
struct FallingBlockPart : SimpleObject {
    static constexpr Address kTable = 0x802408C0;

    Member state_function;
    be_f32 landing_height;  // of its foot, where its position is

    void construct(PlayStage* owner, const Vec2& position, f32 landing_height, const Member& first_state);

    void update() { state_function.call(this); }
    void state_blast();  // its first state: the ceiling breaks
    void state_fall();
    void state_crumble();

    void crumble();

private:
    void fall();
    void draw();
};
static_assert(sizeof(FallingBlockPart) == 188 && offsetof(FallingBlockPart, landing_height) == 184);
