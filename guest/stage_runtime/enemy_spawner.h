#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"

struct PlayStage;
struct StageMap;

// Brings what the stage's map has placed along the way into play, shortly before the field gets there. Whoever moves
// the field calls seek or spawn_window: a record that was passed over holds up all that follow it.
struct EnemySpawner : FrameworkObject {
    static constexpr Address kTable = 0x80241F60;

    Ptr<PlayStage> owner;
    be_s32 next_index;  // of the next record
    Vec2 last_scroll;
    Ptr<StageMap> stage_map;
    u8 suppressed;  // records are passed, but create nothing
    u8 resync;      // the field has jumped

    void construct(PlayStage* owner);

    void seek(const Vec2i& scroll);  // creates nothing
    void update();
    void spawn_window();  // creates what stands in the right part of the field, and behind its edge
};
static_assert(sizeof(EnemySpawner) == 136 && offsetof(EnemySpawner, suppressed) == 132);
