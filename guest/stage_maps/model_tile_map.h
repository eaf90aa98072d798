#pragma once

#include "guest/kernel/vector.h"
#include "guest/stage_maps/tile_layer.h"

// A layer whose tiles are the frames of two animations.
struct ModelTileMap : TileLayer {
    static constexpr Address kTable = 0x80243850;
    static constexpr u32 kGrowAnimation = 199, kGrownAnimation = 200;

    struct Tile {
        DrawCommand command;
        be_s32 duration;
    };

    GuestVector<Tile> tile_records;  // cells count them from 1
    be_s32 growing_tiles;            // that many come from the first animation

    void construct(StageMap* owner, u32 texture, u32 flags, u8 opacity, const Vec2& parallax);
    void* destroy(s32 flag);
    void draw();
};
static_assert(sizeof(ModelTileMap) == 148 && sizeof(ModelTileMap::Tile) == 64 &&
              offsetof(ModelTileMap, tile_records) == 132);
