#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/stage_object.h"

struct DrawCommand;

// A bump in a strip's surface. It rises where the strip was touched, then runs along it and sinks.
struct SurfaceWave {
    enum Phase : s32 { kRises, kRuns };

    be_s32 phase;
    be_u32 unused_4;
    be_f32 middle;  // in columns
    be_f32 height, wanted_height;
    be_f32 speed;
    be_u32 unused_24;

    bool raise(be_f32* profile, f32 direction) const;  // -> whether it reaches any column
    void move();
};
static_assert(sizeof(SurfaceWave) == 28);

// One of the two strips between which the segment enemy fights: living ground from end to end of the screen, which
// jolts and throws waves when an arm touches it.
struct SurfaceStrip : StageObject {
    static constexpr Address kTable = 0x80240390;
    static constexpr u32 kColumns = 88;

    enum Phase : s32 { kStaying, kLeaving };

    be_f32 profile[kColumns];  // how far the waves move each column
    GuestVector<SurfaceWave> waves;
    be_u32 frame;  // of its picture
    u8 is_upper;
    be_u32 wait_frames;  // before it leaves
    u8 jolting;          // since the short jolt, until the long one
    be_f32 shift;        // of all of it, by jolts

    void construct(PlayStage* owner, u8 is_upper);
    void* destroy(s32 flag);

    void update();

    void leave_after(u32 frames);
    u8 is_jolting() { return jolting; }
    void start_short_jolt(f32 x);  // an arm touches it
    void spawn_waves(f32 x);       // and strikes
    void start_long_jolt();

private:
    bool leave();
    void shape_surface();
    void draw();
    void draw_column(u32 column, f32 x, DrawCommand& image);
    void jolt(f32 distance, TaskNode* way_there, s32 frames_back);
    void add_waves(f32 x, f32 height);
};
static_assert(sizeof(SurfaceStrip) == 572 && offsetof(SurfaceStrip, waves) == 540 &&
              offsetof(SurfaceStrip, is_upper) == 556 && offsetof(SurfaceStrip, shift) == 568);
