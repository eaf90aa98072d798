#pragma once

#include "guest/object_framework/simple_object.h"

struct SolidPartEnemy;

// A piece of debris. It flies until it meets the ground and stays there. On a SolidPartEnemy another one takes its
// place, which moves along.
struct EnemyPart : SimpleObject {
    static constexpr Address kTable = 0x80241528;

    enum Phase : s32 { kThrown = 0, kSettled = 10 };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<SolidPartEnemy> carrier;  // its position counts from there, and from the column that it is on
    be_u32 delay;
    be_s32 settled_frame;  // of its animation

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity, u32 delay);
    void construct(PlayStage* owner, const Vec2& position, SolidPartEnemy* carrier, s32 frame);

    void update();
    void state_setup();
    void state_main();

private:
    Vec2i place();
    void fly();
    void land();
};
static_assert(sizeof(EnemyPart) == 200 && offsetof(EnemyPart, settled_frame) == 196);
