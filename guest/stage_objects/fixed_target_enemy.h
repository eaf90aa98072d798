#pragma once

#include "guest/object_framework/stage_object.h"

// Makes its round along the ground: up to the ceiling, to the left, down, to the right over the floor, up again and
// back at the player's height. After the second round it leaves. The script waits for it.
struct FixedTargetEnemy : StageObject {
    static constexpr Address kTable = 0x80241448;

    enum Phase : s32 { kStart, kRise, kToTheLeft, kSink, kAlongTheFloor, kRiseAgain, kBack };

    Member state_function;
    Ptr<ModelInstance> model;
    u8 bursts_in;  // with explosions, and for more points
    be_u32 rounds;
    be_f32 speed;

    void construct(PlayStage* owner, const Vec2& position, s32 bursts_in);
    void* destroy(s32 flag);

    void update();
    void state_setup();
    void state_route();

private:
    void burst_in();
    bool follow_route(const Vec2& last_place);
    void head(Phase phase, f32 x, f32 y);
    bool is_ground(f32 dy);
    void follow_floor(const Vec2& last_place);
    void approach_player();
};
static_assert(sizeof(FixedTargetEnemy) == 216);
