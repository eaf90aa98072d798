/*
 * Walks through the map's records from left to right and creates their objects as the field's edge
 * passes them. update handles the steady scrolling, while seek and spawn_window set next_index
 * anew after a jump and raise resync, so that update does not take the jump for scrolling.
 */
#include "guest/stage_runtime/enemy_spawner.h"

#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/object_factory.h"
#include "runtime/core/convert.h"
#include "runtime/core/loops.h"

namespace {

// From the field's left edge.
constexpr s64 kWindowStart = 480, kWindowEnd = 720;

// 64 bits wide, so that adding the window cannot overflow.
s64 whole(f32 scroll) { return to_s32(scroll); }

void create_object(EnemySpawner* spawner, const PlacementRecord& record, f32 x, SpawnMode mode) {
    OnGuestStack<Vec2> position(x, f32(record.y));
    create_stage_object(spawner, &record, position, mode);
}

}  // namespace

GUEST_FUNCTION(8006A0B0, EnemySpawner::construct)
void EnemySpawner::construct(PlayStage* owner_) {
    FrameworkObject::construct();
    vtable = kTable;
    owner = owner_;
    resync = 0;
    stage_map = owner->stage_map();
    next_index = 0;
    last_scroll = stage_map->scroll;
    suppressed = 0;
}

GUEST_FUNCTION(8006B7E0, FrameworkObject::destroy)

GUEST_FUNCTION(8006A150, EnemySpawner::seek)
void EnemySpawner::seek(const Vec2i& scroll) {
    resync = 1;
    next_index = 0;
    for (u32 i : times(stage_map->record_count)) {
        // At scroll 1000 everything up to x 1720 is skipped.
        if (stage_map->records[i].x <= scroll.x + kWindowEnd) continue;
        next_index = s32(i);
        return;
    }
}

GUEST_FUNCTION(8006A1C0, EnemySpawner::update)
void EnemySpawner::update() {
    // Taken before last_scroll is replaced: scrolling from 1000 to 1004 covers the records from
    // 1721 to 1724.
    s64 passed = whole(last_scroll.x) + kWindowEnd;
    last_scroll = stage_map->scroll;
    s64 reached = whole(last_scroll.x) + kWindowEnd;
    if (resync) {
        resync = 0;
        // After a jump only the last pixel counts as new. It catches a record exactly on the edge,
        // which spawn_window leaves to update.
        passed = reached - 1;
    }
    s32 count = stage_map->record_count;
    if (passed == reached || count <= 0) return;
    if (u32(next_index) >= u32(count)) next_index = 0;  // the map has changed
    do {
        const PlacementRecord& record = stage_map->records[next_index];
        if (record.x <= passed || record.x > reached) return;
        if (!suppressed) create_object(this, record, f32(kWindowEnd), kEntersField);
        // Coming round to 0 means that the last record is done, and this ends the loop.
        next_index = (next_index + 1) % count;
        irq_check();
    } while (next_index != 0);
}

GUEST_FUNCTION(8006A320, EnemySpawner::spawn_window)
void EnemySpawner::spawn_window() {
    resync = 1;
    Vec2 scroll = stage_map->scroll;
    s64 start = whole(scroll.x) + kWindowStart, end = whole(scroll.x) + kWindowEnd;
    for (u32 i : times(stage_map->record_count)) {
        const PlacementRecord& record = stage_map->records[i];
        if (record.x >= end) {
            next_index = s32(i);
            return;
        }
        // Placed relative to the field: a record at 1600 with scroll 1000 appears at x 600. Those
        // left of 480 are not created.
        if (record.x >= start) create_object(this, record, f32(record.x) - scroll.x, kStandsInField);
    }
}
