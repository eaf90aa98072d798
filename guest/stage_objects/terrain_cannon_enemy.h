#pragma once

#include "guest/object_framework/fire_timer.h"

struct PaletteCycle;
struct PlacementRecord;

// A small tank on the ground, or upside down on a ceiling. It rolls to and fro as it likes, and fires straight up from
// where it stands.
struct TerrainCannonEnemy : StageObject {
    static constexpr Address kTable = 0x8023F680;

    Member state_function;
    Ptr<ModelInstance> gun, tracks;
    Ptr<PaletteCycle> palette;
    u8 on_ceiling;
    be_f32 angle;
    be_f32 wanted_speed;
    be_s32 speed_frames;  // until it wants another one
    be_s32 gun_is_up;
    u8 carries_item;
    FireTimer fire_timer;
    Ptr<LockedList> gun_actions;

    void construct(PlayStage* owner, const Vec2& position, u8 on_ceiling, const PlacementRecord* record);

    void update();
    void init();
    void act();
    Vec2 centre();

private:
    void stand_on_surface();
    void choose_speed();
    void work_gun();
    void fire();
    void roll();
};
static_assert(sizeof(TerrainCannonEnemy) == 252 && offsetof(TerrainCannonEnemy, fire_timer) == 236);
