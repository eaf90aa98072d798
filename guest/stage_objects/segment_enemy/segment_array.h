#pragma once

#include "guest/object_framework/simple_object.h"

struct SegmentLargeEnemy;
struct SurfaceStrip;

struct Segment {
    Vec2 offset;  // from the shoulder
    u8 is_out;    // of the body
    u8 touches_strip;

    void construct() { touches_strip = 0; }
};
static_assert(sizeof(Segment) == 12);

// An arm of the segment enemy: a chain that comes out of the body as far as it reaches, and sways. Every now and then
// it darts at the player. When it hits a strip on its way, it digs in, tears, and lets go with a jerk that sends waves
// along the strip.
struct SegmentArray : SimpleObject {
    static constexpr Address kTable = 0x80240450;

    // Those that aren't simply the next
    enum Phase : s32 { kChoose = 0, kPullIn = 2, kDart = 3, kSwayAgain = 10, kWindUp = 11, kDigIn = 17 };

    Member state_function;
    u8 is_upper;
    Ptr<SegmentLargeEnemy> enemy;
    be_s32 segment_count;
    be_f32 head_angle;
    be_f32 reach, rest_reach;
    u8 sways;
    be_u32 wait_frames;  // until its phases go on
    u8 holds_head;       // else it turns to the player
    be_u32 frames_to_strike;
    be_u32 attack;          // of a round of six
    Ptr<Segment> segments;  // the first one at the shoulder, the last one the head
    be_u32 unused_232;
    be_f32 angle;
    be_f32 sway_phase, sway_width;
    Ptr<SurfaceStrip> caught_strip;
    be_u32 unused_252[3];
    Ptr<LockedList> swaying;
    be_u32 unused_268;
    Ptr<LockedList> moves;  // one after the other
    Vec2 target;            // where it has dug in
    Vec2 last_touch;        // the place of the segment behind the head

    void construct(PlayStage* owner, SegmentLargeEnemy* enemy, u8 is_upper);
    void* destroy(s32 flag);

    void update();
    void go_limp();
    void arm_state();

private:
    Segment& head() { return segments[segment_count - 1]; }
    Segment& neck() { return segments[segment_count - 2]; }
    Vec2 shoulder();

    void keep_swaying();
    void run_phase();
    void choose_attack();
    void pull_in();
    void wind_up(f32 angle);
    void dart();
    void watch_dart();
    Vec2 straight_neck();
    void dig_in();
    void strike();
    void pull_back();
    void return_to_rest(s32 frames, f32 exponent, u8 two_sided);

    void lay_out();
    void bend_out(u32 number, s32 distance, be_f32& heading, be_f32& wave);
    void turn_head();
    void draw();
};
static_assert(sizeof(SegmentArray) == 292 && offsetof(SegmentArray, segments) == 228 &&
              offsetof(SegmentArray, swaying) == 264 && offsetof(SegmentArray, last_touch) == 284);
