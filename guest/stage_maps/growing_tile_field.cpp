/*
 * Lets ground grow from cell to cell, and grow back after it is cut. construct turns marks in the
 * layer's tiles into sites, trigger_cell wakes a site, and update steps the awake cells near the
 * scroll position. Each has two counters: countdown ends in grow, which makes the cell solid, and
 * spread ends in trigger_cell for the four neighbours. hit_cell removes the ground and starts a
 * new countdown. Tile numbers go into the layer's own array and solidity into map->cells, so
 * picture and ground change separately.
 */
#include "guest/stage_maps/growing_tile_field.h"

#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/model_tile_map.h"
#include "guest/stage_play/play_stage.h"
#include "runtime/core/convert.h"

#include <cmath>

constexpr Constant<f32> kLeastTurn{0x8039CC40}, kMostTurn{0x8039CC44};

constexpr s32 kWindowColumns = 36;  // what lies outside stands still
constexpr u32 kImages = 32;         // a cell can't count further
constexpr u32 kTimeUnits = 64;
constexpr u32 kGround = 1;
constexpr u32 kCutScore = 10;
constexpr s32 kSeedReach = 8;
constexpr Vec2i kNeighbours[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};

static u32 random_speed() { return 32 + (random_generator->next_u32() & 63); }

// The layer shows only what grows: its marks are taken away.
GUEST_FUNCTION(80082330, GrowingTileField::construct)
void GrowingTileField::construct(StageMap* map_, PlayStage* owner_, ModelTileMap* layer_, const Vec2i& size) {
    FrameworkObject::construct();
    vtable = kTable;
    map = map_;
    owner = owner_;
    width = size.x, height = size.y;
    layer = layer_;
    tiles = layer_->cells;
    tile_count = layer_->tile_records.size();
    cells = static_cast<GrowingTileCell*>(game_new_array(u32(width * height) * u32(sizeof(GrowingTileCell))));
    for (s32 y = 0; y < height; ++y) {
        for (s32 x = 0; x < width; ++x, irq_check()) {
            u32 i = index({x, y});
            if (tiles[i] == kSiteTile || tiles[i] == kStartTile) {
                cells[i].flags = GrowingTileCell::kSite;
                cells[i].countdown = 1;
            }
            // The flag is set first, for trigger_cell refuses a cell without one. These arguments
            // leave the ground to grow, play no sound, and let the neighbours follow after 10
            // updates of the cell.
            if (tiles[i] == kStartTile) trigger_cell({x, y}, 10, 0, 0);
            tiles[i] = 0;
        }
    }
}

GUEST_FUNCTION(800824C0, GrowingTileField::destroy)
void* GrowingTileField::destroy(s32 flag) {
    game_delete_array(cells);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80082730, GrowingTileField::update)
void GrowingTileField::update() {
    u32 rank = owner->rank_level();
    s32 first = to_s32(std::floor(map->scroll.x)) / StageMap::kCellSize;
    for (s32 y = 0; y < height; ++y, irq_check()) {
        for (s32 column = 0; column < kWindowColumns; ++column) {
            Vec2i cell{first + column, y};
            if (contains(cell) && cells[index(cell)].flags & GrowingTileCell::kActive) update_cell(cell, column, rank);
        }
    }
}

void GrowingTileField::update_cell(Vec2i cell, s32 column, u32 rank) {
    GrowingTileCell& state = cells[index(cell)];
    be_u16& tile = tiles[index(cell)];
    if (state.countdown == 0) {
        animate(state, tile);
    } else {
        state.countdown -= 1;
        if (state.countdown == 0) grow(cell, column, rank);
        tile = 0;
    }
    // Runs on whether the tile is there or not. A spread of 1 that grow has just set ends in this
    // same call.
    if (state.spread == 0) return;
    state.spread -= 1;
    if (state.spread != 0) return;
    // The scan goes right and down, so a neighbour there that lies in the window is reached in the
    // same update and grows at once; those to the left and above wait for the next one.
    for (Vec2i step : kNeighbours) trigger_cell(cell + step, 0, 1, 1);
}

// Images without a duration could go on for ever.
void GrowingTileField::animate(GrowingTileCell& state, be_u16& tile) {
    if (state.time_left > state.speed) {
        state.time_left -= state.speed;
        return;
    }
    // What is left is added to the next image's time: with speed 40 and 20 left, an image of 2
    // units starts at 20 + 128 = 148.
    for (u32 i = 0; i < kImages && state.time_left <= state.speed; ++i) {
        state.image += 1;
        // Past the end the grown images repeat: of 20 records with 12 growing ones, image 19 is
        // followed by 12. The new speed keeps cells from running in step.
        if (state.image >= tile_count) {
            state.speed = random_speed();
            state.image = u32(layer->growing_tiles);
        }
        state.time_left += duration(state.image);
    }
    // Tile numbers count from 1, as 0 is an empty cell, and the mirror takes the top two bits:
    // image 4 with mirror 2 gives 0x8005.
    tile = u16((state.image + 1) | state.mirror << 14);
}

u32 GrowingTileField::duration(u32 image) {
    return image < tile_count ? u32(layer->tile_records[image].duration) * kTimeUnits : 0;
}

// When it grows back it spreads further than its neighbours.
void GrowingTileField::grow(Vec2i cell, s32 column, u32 rank) {
    GrowingTileCell& state = cells[index(cell)];
    state.speed = random_speed() + 2 * rank;
    state.image = 0;
    state.time_left = 0;
    map->cells[u32(cell.y * map->width + cell.x)] = kGround;
    if (state.flags & GrowingTileCell::kHasGrown) {
        // Done before the new spread can run out, so that the cells around this one are sites by
        // the time it triggers them.
        seed_towards_player(cell, column);
        state.spread = 1 + (random_generator->next_u32() & 15);
    }
    state.flags |= GrowingTileCell::kHasGrown;
}

void GrowingTileField::seed_towards_player(Vec2i cell, s32 column) {
    // Measured from the left edge of the window rather than of the map, hence column and not
    // cell.x.
    Vec2 middle = Vec2(Vec2i{column, cell.y}) * StageMap::kCellSize + Vec2{8, 8};
    f32 direction = angle_of(owner->player()->centre() - middle);
    for (s32 distance = 0; distance < kSeedReach; ++distance) {
        f32 angle = direction + random_generator->next_float(kLeastTurn, kMostTurn);
        seed_around(cell + floored(turned({0, f32(-distance)}, angle)));
    }
}

GUEST_FUNCTION(80082660, GrowingTileField::seed_around)
void GrowingTileField::seed_around(const Vec2i& cell) {
    for (s32 y = cell.y - 1; y <= cell.y + 1; ++y) {
        for (s32 x = cell.x - 1; x <= cell.x + 1; ++x) {
            if (!contains({x, y})) continue;
            GrowingTileCell& state = cells[index({x, y})];
            if (state.flags != 0) continue;
            state.flags = GrowingTileCell::kSite;
            state.countdown = 1;
        }
    }
}

GUEST_FUNCTION(80082DC0, GrowingTileField::trigger_cell)
void GrowingTileField::trigger_cell(const Vec2i& cell, u32 spread, u32 solid, u32 audible) {
    if (!contains(cell) || tile_count == 0) return;
    GrowingTileCell& state = cells[index(cell)];
    // kTriggered stays set after a cut, so a neighbour's spread can't restart the cell; its
    // countdown alone brings it back.
    if (state.flags == 0 || state.flags & GrowingTileCell::kTriggered) return;
    if (audible && !owner->ending) sound_interface->play_sound(kSoundTileGrows);
    state.flags |= GrowingTileCell::kTriggered | GrowingTileCell::kActive;
    state.speed = random_speed();
    state.spread = spread ? spread : 1 + random_generator->next_u32() % 48;
    state.mirror = random_generator->next_u32() & 3;
    state.image = 0;
    state.time_left = duration(0);
    state.countdown = 1;
    if (solid) map->cells[u32(cell.y * map->width + cell.x)] = kGround;
}

// The tile itself goes in the next frame.
GUEST_FUNCTION(80082550, GrowingTileField::hit_cell)
u32 GrowingTileField::hit_cell(const Vec2i& cell) {
    GrowingTileCell& state = cells[index(cell)];
    if (!(state.flags & GrowingTileCell::kActive) || state.countdown != 0) return 0;
    state.image = 0;
    // 180 to 199 updates at rank 0, 140 to 159 at rank 10. Until they have run out, another hit
    // returns 0.
    state.countdown = random_generator->next_u32() % 20 + 180 - 4 * owner->rank_level();
    owner->add_score(0, kCutScore);
    sound_interface->play_sound(kSoundTileBreaks);
    map->cells[u32(cell.y * map->width + cell.x)] = 0;
    return 1;
}
