#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"

struct ModelInstanceB;

// Four sparks that come in from the corners of the screen and circle into the head of the summoner.
struct SummonerIntroObject : FrameworkObject {
    static constexpr Address kTable = 0x802406E8;
    static constexpr u32 kSparks = 4;

    enum Phase : s32 { kStarting, kComing, kCircling };

    struct Orbit {
        be_f32 distance, heading;  // from the spark's point
    };

    Ptr<LockedList> moves;
    Ptr<ModelInstanceB> sparks[kSparks];
    Vec2 points[kSparks];
    Orbit orbits[kSparks];
    be_s32 phase;
    be_f32 spin;  // degrees a frame

    void construct();
    void update();

private:
    void start();
    void begin_circling();
    void circle();
};
static_assert(sizeof(SummonerIntroObject) == 204 && offsetof(SummonerIntroObject, orbits) == 164);
