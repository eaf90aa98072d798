#pragma once

#include "guest/object_framework/stage_object.h"

// The parting shots of a destroyed enemy: a volley at the player from where it died.
struct DeathShotEmitter : StageObject {
    static constexpr Address kTable = 0x8023E440;

    be_s32 interval;  // frames between two shots
    be_s32 shots_left;
    be_s32 countdown;
    be_s32 variant;
    be_f32 speed;

    void construct(PlayStage* owner, const Vec2& position, s32 variant);
    void update();
};
static_assert(sizeof(DeathShotEmitter) == 208 && offsetof(DeathShotEmitter, shots_left) == 192);

// An explosion, and in later loops a fan of five shots at the player with it.
void explode_with_shots(SimpleObject* object, const Vec2& place);
