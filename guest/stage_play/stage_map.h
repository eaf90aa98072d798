#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"
#include "runtime/core/threads.h"

struct CellObject;
struct DotField;
struct PlacementRecord;
struct PlayStage;
struct ResourceHeader;
struct TileLayer;

// The ground and the scrolling background of a stage, and what waits along the way. The ground is a grid of cells of
// 16 x 16 pixels. The functions of its files are in guest/stage_maps.
struct StageMap : TaskNode {
    static constexpr Address kTable = 0x80243950;
    static constexpr s32 kCellSize = 16;

    Ptr<PlayStage> owner;  // null for a map that a screen shows
    be_u32 file_layers;
    be_s32 stage;          // counted from 0
    be_s32 width, height;  // in cells
    be_u32 unused_36;
    Ptr<be_u16> cells;     // row by row: 0 is free, others name a tile mask
    GameString resource;   // path of the file that the layers come from
    GuestVector<Ptr<TileLayer>> layers;
    Vec2 scroll;
    Rgba colour;
    be_u32 unused_80;
    be_s32 start_x, end_x;  // scroll positions
    be_f32 speed, default_speed;
    Ptr<u8> tile_masks;     // 8 bytes each, a bit for 2 x 2 pixels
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

    u64 cell_count() { return u64(u32(width)) * u32(height); }

    void update_positions(Vec2 scroll) {
        OnGuestStack<Vec2> at(scroll);
        call_address<void, StageMap*, const Vec2*>(0x8007F8B0, this, at.get());
    }

    // Over so many frames, or at once.
    void set_speed(u32 frames, f32 speed_) { call_address<void, StageMap*, u32, f32>(0x8007FEB0, this, frames, speed_); }

    // 0: free, 1: ground; else, if asked, the flags of the object there that acts as ground.
    u32 hit_test(const Vec2i& point, s32 with_objects) {
        OnGuestStack<Vec2i> at(point);
        return call_address<u32, StageMap*, Vec2i*, s32>(0x8007F960, this, at.get(), with_objects);
    }

    // As when a shot hits the ground there: the cell object, if there is one, may change it.
    s32 place_point(const Vec2& point) {
        OnGuestStack<Vec2> at(point);
        return call_address<s32, StageMap*, const Vec2*>(0x8007FB60, this, at.get());
    }

    void definition_read(const char* path);  // a text that names the map's files and says how its layers look
    GuestVector<PlacementRecord> resource_load_binary(const char* path, u32 keep_textures);
    GuestVector<PlacementRecord> resource_load_records(const char* path, Vec2i* size);
    bool resource_swap_records(ResourceHeader* file, u32 size);
    GameString make_resource_path(const char* name);
    void reload();  // the layers, from the same file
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
