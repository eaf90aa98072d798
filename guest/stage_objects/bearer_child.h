#pragma once

#include "guest/object_framework/stage_object.h"

// What a ChildBearerEnemy lets out. It spins straight on, and nothing harms it.
struct BearerChild : StageObject {
    static constexpr Address kTable = 0x80241818;

    Member state_function;
    Ptr<ModelInstance> model;
    be_f32 rotation;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity);

    void update();
    void state_setup();
    void state_fly();
};
static_assert(sizeof(BearerChild) == 208);
