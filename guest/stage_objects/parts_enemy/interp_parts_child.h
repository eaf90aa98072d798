#pragma once

#include "guest/object_framework/stage_object.h"

// What an InterpPartsEnemy sends at the player. It drifts straight on until it strikes or leaves the field; shots don't
// harm it.
struct InterpPartsChild : StageObject {
    static constexpr Address kTable = 0x8023D438;

    Ptr<ModelInstance> model;
    Member state_function;
    u8 unused_204;  // whether its sender comes back
    u8 small;

    void construct(PlayStage* owner, const Vec2& position, u8 sender_comes_back, u8 small);  // to the left

    void update();
    void init();  // its first state
    void move();
};
static_assert(sizeof(InterpPartsChild) == 208 && offsetof(InterpPartsChild, state_function) == 192);
