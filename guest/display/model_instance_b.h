#pragma once

#include "guest/display/draw_object.h"

// A drawable of one picture.
struct ModelInstanceB : DrawObject {
    static constexpr Address kTable = 0x80246190, kType = 0x803987D0;

    DrawCommand command;  // place, scale, rotation and colour come from the drawable each time it is drawn
    Ptr<DrawTarget> target;
    Ptr<PlayStage> tint_source;

    void construct(const ImageRect& image, DrawTarget* target = nullptr);
    void construct_copy(const DrawCommand& command, DrawTarget* target = nullptr);

    void draw();  // its update

    void set_texture(u32 slot) { command.texture = slot; }
    void set_source_origin(const Vec2i& origin) { command.source = Vec2(origin); }
    void set_size(const Vec2i& size) { command.size = Vec2(size); }
    void set_rect(const ImageRect& image);  // the window alone: the texture stays
    void set_pivot(const Vec2& pivot) { command.pivot = pivot; }
    void set_palette(const be_u16* palette);  // null: the texture's own
    void set_tint_source(PlayStage* stage) { tint_source = stage; }
};
static_assert(sizeof(ModelInstanceB) == 116 && offsetof(ModelInstanceB, target) == 108);
