#pragma once

#include "guest/object_framework/fire_timer.h"

struct ModelInstanceB;
struct PlacementRecord;

// A gun turret on the ground, on a ceiling, or on another object. Its barrel follows the player, as far as it can turn.
struct PatternShooterEnemy : StageObject {
    static constexpr Address kTable = 0x8023F610;

    Member state_function;
    Ptr<ModelInstanceB> model;
    be_f32 mounting_angle;
    be_f32 barrel_angle;  // from there: 90 degrees to either side
    u8 unused_212;
    u8 carries_item;
    u8 other_look;  // of its shots and its explosion
    FireTimer fire_timer;
    Ptr<SimpleObject> carrier;  // its position counts from there; null: from the field's corner

    void construct(PlayStage* owner, const Vec2& position, u8 other_look, const PlacementRecord* record,
                   f32 mounting_angle);
    void construct(PlayStage* owner, SimpleObject* carrier, const Vec2& position, s32 unused, u8 carries_item,
                   f32 mounting_angle);

    void update();
    void init();
    void state_track();
    Vec2 centre();
    s32 shot_variant() { return other_look; }

private:
    void begin(PlayStage* owner, const Vec2& position, f32 mounting_angle);
    void aim();
    void fire();
    Vec2 origin();
};
static_assert(sizeof(PatternShooterEnemy) == 232 && offsetof(PatternShooterEnemy, carrier) == 228);
