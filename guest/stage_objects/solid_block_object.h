#pragma once

#include "guest/object_framework/stage_object.h"

struct ModelInstanceB;

// One of a row of blocks that act as ground. At a certain place in the field it shows up and slides to its place; as
// long as it lives, nothing can harm it.
struct SolidBlockObject : StageObject {
    static constexpr Address kTable = 0x8023FDD0;

    Ptr<LockedList> slides;
    Ptr<ModelInstanceB> model;  // null until it shows up
    Member state_function;
    be_f32 release_x;
    u8 leads;   // is heard
    u8 is_end;  // of the row

    void construct(PlayStage* owner, const Vec2& position, u8 is_end, u8 leads, f32 release_x);
    void* destroy(s32 flag);

    void update();
    void wait_state();
    void solid_state();
};
static_assert(sizeof(SolidBlockObject) == 216 && offsetof(SolidBlockObject, release_x) == 208);
