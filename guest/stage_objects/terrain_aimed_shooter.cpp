#include "guest/stage_objects/terrain_aimed_shooter.h"

#include "guest/kernel/mt_random.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr HoppingShooter::Numbers kOwn{
    .zero = {0x8039BD10}, .unit = {0x8039BD28}, .model_scale = {0x8039BD2C}, .weight = {0x8039BD34},
    .right_entry = {0x8039BD30}, .left_entry = {0x8039BD38},
    .upside_down = {0x8039BD1C},
    .gun_height = {0x8039BD14}, .gun_height_upside_down = {0x8039BD4C},
    .hop_speed = {0x8039BD2C}, .first_fall = {0x8039BD80},
    .fastest_fall = {0x8039BD70}, .fastest_fall_up = {0x8039BD6C}, .gravity = {0x8039BD74},
    .slow_enough_to_stop = {0x8039BD3C}, .standing_up_speed = {0x8039BD54},
    .hopping = 16, .stopping = 17,
};
constexpr Table<be_f32> kBounces{0x80230720};
constexpr u32 kBounceCount = 3;

constexpr Constant<f32> kFanHalfStep{0x8039BD40}, kFanStep{0x8039BD50}, kLeastError{0x8039BD44}, kMostError{0x8039BD48};

constexpr Constant<f64> kStandingStill{0x8039BD60};
constexpr Constant<f32> kSweepFromRight{0x8039BD18}, kSweepFromLeft{0x8039BD68};
constexpr Constant<f32> kSweepStep{0x8039BD40}, kOtherSweepStep{0x8039BD58};

constexpr Constant<Member> kSetup{0x8023F338}, kWait{0x8023F344}, kWaitAtLeft{0x8023F350};
constexpr Constant<Member> kAct{0x8023F35C}, kActFromLeft{0x8023F368};

enum SweepPhase : s32 { kSweepStart = 20, kSweeping = 21 };  // nothing enters them

}  // namespace

GUEST_FUNCTION(80034E70, TerrainAimedShooter::construct)
void TerrainAimedShooter::construct(PlayStage* owner_, const Vec2& place, u8 on_ceiling_, const PlacementRecord* record) {
    begin(owner_, place, on_ceiling_, record, kOwn);
    vtable = kTable;
    bounce = 1;  // the first time, two hops are enough
    wall_pause = 0;
    carries_item = record->carries_item();
    state_function = kSetup;
}

GUEST_FUNCTION(80035170, TerrainAimedShooter::setup)
void TerrainAimedShooter::setup() {
    add_pictures(carries_item, kOwn);
    state_function = from_left ? kWaitAtLeft : kWait;
}

GUEST_FUNCTION(800352F0, TerrainAimedShooter::wait_on_screen)
void TerrainAimedShooter::wait_on_screen() {
    if (has_come_near(kOwn)) state_function = from_left ? kActFromLeft : kAct;
}

GUEST_FUNCTION(800353B0, TerrainAimedShooter::act)
void TerrainAimedShooter::act() {
    if (was_hit()) return void(shot_down({.points = 300, .drops_item = carries_item != 0}, kSoundShooterLost));
    if (has_left_field()) return finish();
    if (wall_pause != 0) --wall_pause;
    if (pause != 0) --pause;
    else act_in_phase();
    fall(kOwn);
    add_body(kOwn);
}

void TerrainAimedShooter::act_in_phase() {
    switch (phase) {
    case kSettingOff:
        set_off(kOwn);
        [[fallthrough]];
    case kHopping:
        if (!is_landing(kOwn)) rise(wall_pause, kOwn);
        else if (terrain_hit({0, 0})) land();
        position += velocity;
        return;
    case kStopped: return fire_fan();
    case kStandingUp: return go_on_hopping(kOwn);
    case kSweepStart:
        begin_sweep();
        [[fallthrough]];
    case kSweeping: return sweep(sweep_state, kOwn);
    }
}

void TerrainAimedShooter::land() {
    f32 speed = kBounces[bounce];
    velocity.y = on_ceiling ? speed : -speed;
    if (++bounce < s32(kBounceCount)) return;
    bounce = 0;
    ready_to_fire = 1;
}

void TerrainAimedShooter::fire_fan() {
    if (model->is_running()) return;
    u32 bullets = u32(rank_level) / 2 + 3;
    f32 aim = angle_to(owner->player());
    f32 error = random_generator->next_float(kLeastError, kMostError);
    f32 angle = aim - (kFanHalfStep * f32(bullets) + error);
    for ([[maybe_unused]] u32 i : times(bullets)) {
        shoot(angle, kOwn);
        angle += kFanStep;
    }
    stand_up(kOwn);
}

void TerrainAimedShooter::begin_sweep() {
    bool to_left = velocity.x < kStandingStill;
    sweep_state = {velocity.x > kStandingStill ? kSweepFromRight : kSweepFromLeft,
                   (on_ceiling != 0) == to_left ? kOtherSweepStep : kSweepStep, 16, 2};
    phase = kSweeping;
}

GUEST_FUNCTION(80034F50, TerrainAimedShooter::muzzle_point)
Vec2 TerrainAimedShooter::muzzle_point() { return gun(kOwn); }

GUEST_FUNCTION(80035EF0, SimpleObject::destroy)

static void aimed_shooter_static_init() {
    pair_static_init<0x8039A6B8, 0x8039BD4C, 0x8039BD10>();
    pair_static_init<0x8039A6C0, 0x8039BD2C, 0x8039BD80>();
}
GUEST_FUNCTION(80035F50, aimed_shooter_static_init)
