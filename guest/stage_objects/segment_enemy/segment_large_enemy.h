#pragma once

#include "guest/object_framework/stage_object.h"

struct SegmentArray;
struct SegmentEnemyModel;
struct SurfaceStrip;

// A large enemy that ends a stage. It stops the stage and fights between two strips of living ground, at which its arms
// tear. Its core can only be hit while the hatch isn't shut, and then it lets out pods. After a minute and a half it
// has had enough.
struct SegmentLargeEnemy : StageObject {
    static constexpr Address kTable = 0x802404A0;

    enum Phase : s32 { kComing, kShut, kWaiting, kSwingsOpen, kOpen };
    enum EndPhase : s32 { kStays, kFlees, kBursts, kIsGone };

    Member state_function;
    Ptr<SegmentEnemyModel> body;
    Ptr<ModelInstance> hatch, hatch_glow;  // the glow shows how much it has been hurt
    Ptr<ModelInstance> seal;               // only while the hatch is shut
    Ptr<SegmentArray> arms[2];             // the stage has these and the strips; above comes first
    be_f32 aim;
    be_u32 frames;
    be_u32 timer;
    Ptr<LockedList> moves;
    be_u32 unused_240;
    be_u32 wait_frames;  // until its end goes on
    be_u32 unused_248;
    be_f32 full_hit_points;
    be_f32 strut_angles[2];
    Ptr<SurfaceStrip> strips[2];

    void construct(PlayStage* owner, const Vec2& position);

    void update();
    void state_setup();
    void state_main();
    void state_destroyed();

    Vec2 centre();
    u32 is_closed();  // its kind, when it is hit

    // For its arms
    Vec2 segment_anchor(s32 is_upper);
    SurfaceStrip* part(u32 number) { return strips[number]; }
    bool parts_both_clear();

private:
    Vec2 body_place();

    bool take_core_hit();
    void end_fight(bool in_time);
    void move_up_or_down();
    void run_phase();
    void swing_hatch(f32 speed);
    void let_out_pod();
    void aim_at_player();
    void add_ground();
    void add_strut(u32 number);

    void explode();
    void run_end_phase();
};
static_assert(sizeof(SegmentLargeEnemy) == 272 && offsetof(SegmentLargeEnemy, body) == 200 &&
              offsetof(SegmentLargeEnemy, full_hit_points) == 252 && offsetof(SegmentLargeEnemy, strips) == 264);
