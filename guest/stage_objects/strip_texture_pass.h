#pragma once

#include "guest/kernel/lists.h"

struct DrawCommandBuffer;
struct RenderPassObject;

// Draws the light that the strips of all RenderPassObjects show into a texture of their own. Each object has such a
// pass among its children, but only that of the oldest one draws.
struct StripTexturePass : TaskNode {
    static constexpr Address kTable = 0x8023F1E8;

    Ptr<DrawCommandBuffer> buffer;
    Ptr<LockedList> models;  // in a column
    Ptr<RenderPassObject> owner;

    void construct(RenderPassObject* owner);
    void* destroy(s32 flag);

    void run();
};
static_assert(sizeof(StripTexturePass) == 28);
