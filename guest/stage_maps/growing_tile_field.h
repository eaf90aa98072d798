#pragma once

#include "guest/stage_play/stage_map.h"

struct ModelTileMap;

struct GrowingTileCell {
    be_u32 growth, life;  // bit fields
};

// Ground that grows, spreads, can be cut, and grows back.
struct GrowingTileField : CellObject {
    static constexpr Address kTable = 0x80243778;

    Ptr<PlayStage> owner;
    be_s32 width, height;
    Ptr<be_u16> tiles;  // the layer's
    Ptr<GrowingTileCell> cells;
    be_u32 tile_count;
    Ptr<ModelTileMap> layer;

    void construct(StageMap* map, PlayStage* owner, ModelTileMap* layer, const Vec2i& size);
    void* destroy(s32 flag);
    void update();

    u32 hit_cell(const Vec2i& cell);
    void trigger_cell(const Vec2i& cell, u32 countdown, u32 solid, u32 audible);
    void seed_around(const Vec2i& cell);
};
static_assert(sizeof(GrowingTileField) == 144 && sizeof(GrowingTileCell) == 8);
