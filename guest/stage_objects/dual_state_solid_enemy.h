#pragma once

#include "guest/stage_objects/solid_shooter.h"

struct PartCarrierObject;

// A turret that acts as ground. It stands somewhere for good, or breaks out of the ground for a while, or is one of
// those that a PartCarrierObject turns with.
struct DualStateSolidEnemy : SolidShooter {
    static constexpr Address kTable = 0x80240070;

    enum EmergePhase : s32 { kInGround, kRising, kRisen };
    enum AttackPhase : s32 { kTurning = 8 };  // beside the common ones

    be_s32 countdown;
    be_f32 angle;
    u8 open;
    Vec2 scale;                      // negative: mirrored
    be_u32 kind;                     // 0 and 1 stand alone, 2 is an arm
    Ptr<PartCarrierObject> carrier;  // null: it stands alone; else the position counts from the carrier's
    u8 emerges;
    Vec2 shake;
    be_u32 attack_frames;
    be_s32 shots_left;

    void construct(PlayStage* owner, const Vec2& position, u32 kind, const Vec2& scale, PartCarrierObject* carrier,
                   u8 emerges, f32 angle);

    void update();
    void state_init();
    void state_emerge();
    void state_attack();
    void state_leave();
    void state_idle() {}  // it is destroyed

    s32 stands_alone() { return !carrier; }
    Vec2 centre();
    bool in_firing_line(SimpleObject* target);

private:
    void shake_loose();
    bool is_called_back();
    void watch();
    void turn_round();
    void fall_apart();
    Vec2 base();
    f32 base_angle();
    f32 aiming_angle();
    Vec2 muzzle();
    void add_ground();
};
static_assert(sizeof(DualStateSolidEnemy) == 252 && offsetof(DualStateSolidEnemy, carrier) == 228 &&
              offsetof(DualStateSolidEnemy, shots_left) == 248);
