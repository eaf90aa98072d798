#pragma once

#include "guest/display/draw_object.h"

struct StageMap;

// A layer of the stage's background: a grid of tiles from one texture, which scrolls with the stage at its own pace.
struct TileLayer : DrawObject {
    static constexpr Address kTable = 0x802438D8;

    Ptr<StageMap> owner;
    Ptr<be_u16> cells;     // a tile each, 0 is empty; the layer's own
    be_u32 texture;
    be_s32 width, height;  // in cells
    Vec2 scroll;           // the stage's
    be_u32 flags;          // DrawFlags of all its tiles
    u8 opacity;
    Vec2 parallax;
    u8 tag;
    u8 hidden;
    u8 offscreen;          // drawn into a texture first
    u8 unused;
    u8 fading;             // to another texture
    be_u32 fade_count, fade_length, fade_texture;
    be_s32 fade_delay;
    be_s32 palette_base;   // first of the 32 palettes that it runs through; -1: its texture's own
    be_u32 palette;
    be_f32 palette_phase, palette_speed;

    void construct(StageMap* owner, u32 texture, u32 flags, u8 opacity, const Vec2& parallax, u8 tag);
    void* destroy(s32 flag);
    void draw();  // its update

    void hide() { hidden = 1; }
    void show() { hidden = 0; }
    void set_offscreen(u8 mode) { offscreen = mode; }
    be_u16* tiles() { return cells; }
    void set_texture(u32 texture, u32 frames, s32 delay);

private:
    void draw_tiles(u32 texture, const Rgba& colour);
    void render_offscreen();
};
static_assert(sizeof(TileLayer) == 132 && offsetof(TileLayer, parallax) == 84 && offsetof(TileLayer, fading) == 96 &&
              offsetof(TileLayer, palette_base) == 116);
