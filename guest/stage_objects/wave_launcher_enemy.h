#pragma once

#include "guest/object_framework/stage_object.h"

struct PlacementRecord;

// Crawls along a floor, a ceiling or a wall, as fast as chance will have it. It launches a missile straight up from its
// ground when the player is there. One hit destroys it.
struct WaveLauncherEnemy : StageObject {
    static constexpr Address kTable = 0x8023D6A8;

    enum Phase : s32 { kWatching, kLaunching };

    Member state_function;
    Ptr<ModelInstance> model;
    be_f32 ground_angle;  // 0 on a floor, 90 on a wall to its left, 180 under a ceiling, 270
    u8 carries_item;
    be_s32 speed_frames;  // until chance changes its speed
    be_s32 reload_frames;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record, f32 ground_angle);

    Vec2 aim_point();  // its centre; what it launches starts there
    void update();
    void state_start();
    void state_crawl();

private:
    void watch();
    bool player_is_ahead();
    void launch();
    void crawl();
    bool can_crawl();
    u32 ground_at(f32 ahead, f32 down);
};
static_assert(sizeof(WaveLauncherEnemy) == 220 && offsetof(WaveLauncherEnemy, carries_item) == 208);
