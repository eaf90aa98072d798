#pragma once

#include "guest/object_framework/stage_object.h"

// Bounces up and down between ground and ceiling, with a column above it and one below. The columns act as ground, and
// an EnemyPart that flies against one settles there. When the body is shot, they slide apart.
struct SolidPartEnemy : StageObject {
    static constexpr Address kTable = 0x802413D8, kType = 0x80398A68;

    struct Column {
        Ptr<ModelInstance> model;  // null as long as the body's shows them
        Vec2 offset;
    };

    Member state_function;
    Ptr<ModelInstance> model;  // null once it is shot
    Ptr<LockedList> settled_parts;
    Column columns[2];  // the upper one first
    be_f32 speed;

    void construct(PlayStage* owner, const Vec2& position);

    void update();
    void state_setup();
    void state_active();
    void state_destroyed() {}  // the columns stay in the way

    void settle(const Vec2& place, s32 frame);  // an EnemyPart, as it looked there
    Vec2 column_offset(s32 column) { return columns[column].offset; }

private:
    void place_columns();
    void bounce();
    void fall_apart();
};
static_assert(sizeof(SolidPartEnemy) == 236 && offsetof(SolidPartEnemy, speed) == 232);
