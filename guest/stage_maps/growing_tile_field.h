#pragma once

#include "guest/stage_maps/stage_map.h"

struct ModelTileMap;

// A tile that can grow. Nothing happens to it before it is triggered, by a neighbour or from the start.
struct GrowingTileCell {
    enum Flags : u32 {
        kSite = 1,
        kActive = 2,
        kHasGrown = 4,
        kTriggered = 8,  // once only
    };

    union {
        BitField<28, 4> flags;
        BitField<20, 8> countdown;  // frames until it grows; 0: it is there
        BitField<9, 11> time_left;  // for its image, in 64ths of a unit of the animation
        BitField<4, 5> image;
    };
    union {
        BitField<24, 8> speed;   // of the animation, in the same 64ths a frame
        BitField<16, 8> spread;  // frames until it triggers its neighbours; 0: it doesn't
        BitField<12, 4> mirror;
    };
};
static_assert(sizeof(GrowingTileCell) == 8);

// Ground that grows, spreads, can be cut, and grows back.
struct GrowingTileField : CellObject {
    static constexpr Address kTable = 0x80243778;
    static constexpr u16 kSiteTile = 128, kStartTile = 320;  // where a file has something to grow, or growth begins

    Ptr<PlayStage> owner;
    be_s32 width, height;
    Ptr<be_u16> tiles;  // the layer's
    Ptr<GrowingTileCell> cells;
    be_u32 tile_count;
    Ptr<ModelTileMap> layer;

    void construct(StageMap* map, PlayStage* owner, ModelTileMap* layer, const Vec2i& size);
    void* destroy(s32 flag);
    void update();  // its step

    void seed_around(const Vec2i& cell);
    void trigger_cell(const Vec2i& cell, u32 spread, u32 solid, u32 audible);  // spread 0: by chance
    u32 hit_cell(const Vec2i& cell);

private:
    bool contains(Vec2i cell) { return cell.x >= 0 && cell.x < width && cell.y >= 0 && cell.y < height; }
    u32 index(Vec2i cell) { return u32(cell.y * width + cell.x); }
    u32 duration(u32 image);
    void update_cell(Vec2i cell, s32 window_column, u32 rank);
    void animate(GrowingTileCell& state, be_u16& tile);
    void grow(Vec2i cell, s32 window_column, u32 rank);
    void seed_towards_player(Vec2i cell, s32 window_column);
};
static_assert(sizeof(GrowingTileField) == 144);
