#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/framework_object.h"

struct ModelInstance;

// The last picture of the play, which stands still while the player's ship breaks up over it.
struct FreezeFrame : FrameworkObject {
    static constexpr Address kTable = 0x80242F68;

    Ptr<DrawCommandBuffer> field, displays;
    Ptr<ModelInstance> wreck;

    void construct(const Vec2& ship);
    void* destroy(s32 flag);
    void draw();
};
static_assert(sizeof(FreezeFrame) == 124);

DrawCommandBuffer* frozen_copy(DrawCommandBuffer* source);  // to be drawn again and again
