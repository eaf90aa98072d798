#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"
#include "runtime/core/threads.h"

struct CellObject;
struct DefinitionJob;
struct DotField;
struct PlacementRecord;
struct PlayStage;
struct ResourceHeader;
struct TileLayer;

// The ground and the scrolling background of a stage, and what waits along the way. The ground is a grid of cells of
// 16 x 16 pixels.
struct StageMap : TaskNode {
    static constexpr Address kTable = 0x80243950;
    static constexpr s32 kCellSize = 16;

    Ptr<PlayStage> owner;  // null for a map that a screen shows
    be_u32 file_layers;
    be_s32 stage;          // counted from 0
    be_s32 width, height;  // in cells
    be_u32 unused_36;
    Ptr<be_u16> cells;    // row by row: 0 is free, others name a tile mask
    GameString resource;  // path of the file that the layers come from
    GuestVector<Ptr<TileLayer>> layers;
    Vec2 scroll;
    Rgba colour;
    be_u32 mask_count;
    be_s32 start_x, end_x;  // scroll positions
    be_f32 speed, default_speed;
    Ptr<u8> tile_masks;  // 8 bytes each, a bit for 2 x 2 pixels
    Vec2 shake;
    Vec2 background_scroll;
    Ptr<CellObject> cell_object;  // null in most stages
    be_f32 ramp_start, ramp_end;  // of the speed
    be_u32 ramp_elapsed, ramp_frames;
    be_s32 record_count;
    Ptr<PlacementRecord> records;
    Ptr<LockedList> objects;  // owns and runs the layers and the cell object
    Ptr<DotField> dot_field;
    u8 wraps;  // from bottom to top

    // The ground: stage_map.cpp

    void construct(PlayStage* owner);
    void* destroy(s32 flag);
    void load_masks(const char* path);      // a picture of tiles
    void allocate_grid(const Vec2i& size);  // of free cells
    void clear_grid();
    void store_cell(const Vec2i& cell, u16 tile);
    u64 cell_count() { return u64(u32(width)) * u32(height); }

    // 0: free, 1: ground; else, if asked, the flags of the object there that acts as ground. Points are on the screen.
    u32 hit_test(const Vec2i& point, s32 with_objects);

    // As when a shot hits the ground there: the cell object, if there is one, may change it. -> whether it did so
    s32 strike_ground(const Vec2& point) { return strike_ground_at(floored(point)); }
    s32 strike_ground_at(const Vec2i& point);

    // The way through the stage, and the background: map_scrolling.cpp

    void update();
    void update_positions(const Vec2& scroll);
    void set_speed(u32 frames, f32 speed);                                      // over so many frames, or at once
    LockedList* make_layer_fade(Rgba from, Rgba to, u32 frames, f32 exponent);  // of all layers that can be seen
    void set_layer_colour(const Rgba& colour);

    // Its files: definition_job.cpp, resource_file.cpp, resource_loading.cpp

    DefinitionJob* make_definition_job(const char* path);
    void definition_read(const char* path);  // a text that names the map's files and says how its layers look
    GuestVector<PlacementRecord> resource_load_binary(const char* path, u32 keep_textures);
    GuestVector<PlacementRecord> resource_load_records(const char* path, Vec2i* size);
    bool resource_swap_records(ResourceHeader* file, u32 size);
    GameString make_resource_path(const char* name);
    void reload();  // the layers, from the same file

    s32 stage_index() { return stage; }
    u8 wrap_flag() { return wraps; }
    void set_wrap_flag(u8 flag) { wraps = flag; }
    u32 layer_count() { return layers.size(); }
    TileLayer* layer(u32 number) { return number < layers.size() ? layers[number] : nullptr; }
    DotField* background() { return dot_field; }
    f32 scroll_speed() { return speed; }
    Vec2 scroll_pos() { return scroll; }
    void set_offset(const Vec2& offset) { shake = offset; }

private:
    bool contains(Vec2i cell) { return cells && cell.x >= 0 && cell.x < width && cell.y >= 0 && cell.y < height; }
    void step_ramp();
    void end_ramp(f32 speed);
    void draw_background();
};
static_assert(sizeof(StageMap) == 160 && offsetof(StageMap, layers) == 56 && offsetof(StageMap, tile_masks) == 100 &&
              offsetof(StageMap, cell_object) == 120 && offsetof(StageMap, dot_field) == 152);

// What makes a stage's ground change by itself, and when it is shot at.
struct CellObject : FrameworkObject {
    struct vt : FrameworkObject::vt {
        using hit_cell = Slot<24, u32(const Vec2i& cell)>;  // -> whether the hit changed the cell
    };

    Ptr<StageMap> map;
};
static_assert(sizeof(CellObject) == 116);
