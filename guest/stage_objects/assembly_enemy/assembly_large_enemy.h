#pragma once

#include "guest/stage_objects/assembly_enemy/assembly_body.h"

struct AssemblyBlock;
struct AssemblySegment;
struct AssemblyTurret;

// The large enemy of the fourth stage: a hull in the gap of a column of segments and turrets that scrolls up and down
// without end. Between two scrolls the column is pushed against the walls and pulled back. When the segments are
// destroyed one after the other, the lids of the last one and of the hull itself lift.
struct AssemblyLargeEnemy : AssemblyBody {
    static constexpr Address kTable = 0x80240E60;
    static constexpr u32 kSegments = 5, kBlocks = 4, kMiddle = 2;

    enum Phase : s32 { kStartCycle = 5, kPushColumn = 9 };  // those that aren't simply the next

    Ptr<LockedList> tweens;          // of the column
    Ptr<LockedList> parts;           // owns the segments and the turrets
    Ptr<ModelInstance> arm_tips[2];  // where the column's ends meet the walls
    Vec2 column;                     // from its place
    Vec2 display_offset;
    u8 unused_260;
    u8 wraps;
    be_s32 wait_frames;  // until its phases go on
    be_s32 cycle_timer;
    be_s32 segments_left;
    be_u32 cycles;
    Ptr<AssemblySegment> segments[kSegments];
    Ptr<AssemblyTurret> turrets[kSegments];
    Ptr<AssemblyBlock> blocks[kBlocks];
    be_s32 frames;
    u8 ending;
    be_u32 column_flags;  // as ground, with those of each segment

    // assembly_large_enemy.cpp: what it is, and how it ends

    void construct(PlayStage* owner, const Vec2& position);
    void* destroy(s32 flag);
    void update();
    void state_start();
    void start_ending_sequence();
    void finish_encounter();

    Vec2 place_in_column(const Vec2& offset);  // on the screen

    // assembly_fight.cpp: how it fights

    void state_main();

private:
    bool run_phase();  // -> false when that ends the fight
    void go_on_after(s32 frames);

    void move_blocks();
    void slide_in();
    void stop_sliding();
    void lift_lids();
    void start_turrets();
    void start_cycle();
    void start_scroll();
    bool end_scroll();
    bool is_lined_up();
    void stop_scroll();
    void push_column();
    void scrape_walls();
    void throw_debris(u32 arm);
    void place_tip(u32 arm);
    void pull_column();
    void end_cycle();
};
static_assert(sizeof(AssemblyLargeEnemy) == 348 && offsetof(AssemblyLargeEnemy, column) == 244 &&
              offsetof(AssemblyLargeEnemy, wraps) == 261 && offsetof(AssemblyLargeEnemy, segments) == 280 &&
              offsetof(AssemblyLargeEnemy, blocks) == 320 && offsetof(AssemblyLargeEnemy, column_flags) == 344);
