#pragma once

#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// It walks to and fro on the ground, or upside down under a ceiling. When the player is in front of it, in one of two
// directions that it can shoot in, it stands up and fires there.
struct AimedShooterEnemy : StageObject {
    static constexpr Address kTable = 0x8023EFB8;

    enum WalkStep : s32 { kSettingOff = 0, kWalking = 1, kTurning = 2, kShooting = 50, kPatrolling = 100 };
    enum TurnStep : s32 { kToTurn, kInTurn };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    be_s32 faces_right;
    be_s32 step;         // of the state
    be_s32 hold_frames;  // left with its gun up
    be_s32 walk_frames;  // until it turns round
    be_s32 fire_cooldown;
    u8 on_ceiling;
    u8 unused_229;
    u8 carries_item;
    be_s32 variant;  // 1: fires two bullets at a time
    u8 halted;       // since a solid block asked for it: it has stopped shooting
    be_f32 speed;

    // Facing right it comes from behind: it is hidden until the left end of the field is near.
    void construct(PlayStage* owner, const Vec2& position, u8 on_ceiling, s32 variant, const PlacementRecord* record);

    void update();
    Vec2 aim_point();  // its centre
    void state_start();
    void state_hidden_wait();
    void state_walk();
    void state_pop_shot();
    void state_turn();

private:
    void stand_on_surface();
    void add_body();

    void walk();
    void turn_round();
    void patrol();
    bool sees_player();
    bool shoot(s32 first_step, u32 bullets);
    void fire(u32 bullets);
    void play(u32 animation, s32 mode);
    void enter(const Member& state);
};
static_assert(sizeof(AimedShooterEnemy) == 244 && offsetof(AimedShooterEnemy, on_ceiling) == 228 &&
              offsetof(AimedShooterEnemy, speed) == 240);
