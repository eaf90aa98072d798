#pragma once

#include "guest/display/model_instance.h"

// A model whose parts can lag behind: where the animation says so, a part is drawn where the model was some frames ago.
struct TrailingModel : ModelInstance {
    static constexpr Address kTable = 0x80245FAC;

    struct vt : ModelInstance::vt {
        using change_part = Slot<88, void(DrawCommand* command, s32 tag)>;
    };

    be_u32 newest;  // the last place written
    Vec2 trail[16];

    void construct(u32 image_base);
    void start_trail(Vec2 place);  // as if it had always been there; before the first update

    void update();

    // For derived classes: may change a tagged part's command before it is drawn, or leave it out by giving it no size.
    void change_part(DrawCommand*, s32) {}

private:
    void draw_parts();
    void draw_part(u32 part);
    Vec2 place_before(s32 tenths);  // of a frame
};
static_assert(sizeof(TrailingModel) == 224 && offsetof(TrailingModel, trail) == 96);
