#pragma once

#include "guest/object_framework/stage_object.h"

struct ModelInstanceB;

// A piece of an arch that stands in the way. The first hit breaks it.
struct BreakablePart : StageObject {
    static constexpr Address kTable = 0x80241D48;

    Member state_function;
    be_u32 number;  // of the piece
    Ptr<ModelInstanceB> model;
    Vec2 scale;  // negative: the arch is mirrored

    void construct(PlayStage* owner, const Vec2& position, u32 number, const Vec2& scale);

    void update();
    void init_state();
    void intact_state();

private:
    void throw_debris();
};
static_assert(sizeof(BreakablePart) == 216);

void create_breakable_parts(PlayStage* owner, const Vec2& position, const Vec2& scale);  // the whole arch
