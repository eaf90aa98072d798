#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/framework_object.h"

// A piece of the burst segment enemy: it spins, and the way it spins makes it rise or fall.
struct DebrisPiece : FrameworkObject {
    static constexpr Address kTable = 0x80240298;

    DrawCommand image;
    Vec2 position;  // on the screen
    Vec2 velocity;
    be_f32 spin;

    void construct(const ImageRect& picture, const Vec2& position, const Vec2& velocity, f32 spin, f32 angle);

    void update();
};
static_assert(sizeof(DebrisPiece) == 192 && offsetof(DebrisPiece, position) == 172);

void scatter_debris(LockedList* list);  // all that is left of the enemy, over the whole screen
