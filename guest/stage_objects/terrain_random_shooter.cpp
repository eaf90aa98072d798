#include "guest/stage_objects/terrain_random_shooter.h"

#include "guest/kernel/mt_random.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr HoppingShooter::Numbers kOwn{
    .zero = {0x8039BD88}, .unit = {0x8039BDA0}, .model_scale = {0x8039BDA4}, .weight = {0x8039BDAC},
    .right_entry = {0x8039BDA8}, .left_entry = {0x8039BDB0},
    .upside_down = {0x8039BD94},
    .gun_height = {0x8039BD8C}, .gun_height_upside_down = {0x8039BDD4},
    .hop_speed = {0x8039BDF8}, .first_fall = {0x8039BDFC},
    .fastest_fall = {0x8039BDE0}, .fastest_fall_up = {0x8039BDDC}, .gravity = {0x8039BDC0},
    .slow_enough_to_stop = {0x8039BDC0}, .standing_up_speed = {0x8039BDD8},
    .hopping = 18, .stopping = 19,
};
constexpr Constant<f32> kLowestBounce{0x8039BDB4}, kHighestBounce{0x8039BDB8};
constexpr Constant<f32> kLeftPart{0x8039BDBC};  // of the field: there it hops to the right

constexpr Constant<f64> kStandingStill{0x8039BDC8};
constexpr Constant<f32> kSweepFromRight{0x8039BD90}, kSweepFromLeft{0x8039BDC4}, kSweepAngle{0x8039BDD0};

constexpr Constant<Member> kSetup{0x8023F3D0}, kWait{0x8023F3DC}, kWaitAtLeft{0x8023F3E8};
constexpr Constant<Member> kAct{0x8023F3F4}, kActFromLeft{0x8023F400};

constexpr s32 kSweeping = 11;  // a phase

}  // namespace

GUEST_FUNCTION(80035F80, TerrainRandomShooter::construct)
void TerrainRandomShooter::construct(PlayStage* owner_, const Vec2& place, u8 on_ceiling_, const PlacementRecord* record) {
    begin(owner_, place, on_ceiling_, record, kOwn);
    vtable = kTable;
    steady_hops = 3;
    wall_pause = 0;
    carries_item = record && record->carries_item();
    state_function = kSetup;
}

GUEST_FUNCTION(800362A0, TerrainRandomShooter::setup)
void TerrainRandomShooter::setup() {
    add_pictures(carries_item, kOwn);
    state_function = from_left ? kWaitAtLeft : kWait;
}

GUEST_FUNCTION(80036450, TerrainRandomShooter::wait_on_screen)
void TerrainRandomShooter::wait_on_screen() {
    if (has_come_near(kOwn)) state_function = from_left ? kActFromLeft : kAct;
}

GUEST_FUNCTION(80036510, TerrainRandomShooter::act)
void TerrainRandomShooter::act() {
    if (was_hit()) return void(shot_down({.points = 300, .drops_item = carries_item != 0}, kSoundShooterLost));
    if (has_left_field()) return finish();
    if (wall_pause != 0) --wall_pause;
    if (pause != 0) --pause;
    else act_in_phase();
    fall(kOwn);
    add_body(kOwn);
}

void TerrainRandomShooter::act_in_phase() {
    switch (phase) {
    case kSettingOff:
        set_off(kOwn);
        [[fallthrough]];
    case kHopping:
        if (!is_landing(kOwn)) rise(wall_pause, kOwn);
        else if (terrain_hit({0, 0})) land();
        position += velocity;
        return;
    case kStopped:
        begin_sweep();
        [[fallthrough]];
    case kSweeping: return sweep(sweep_state, kOwn);
    case kStandingUp: return go_on_hopping(kOwn);
    }
}

void TerrainRandomShooter::land() {
    f32 speed = random_generator->next_float(kLowestBounce, kHighestBounce);
    velocity.y = on_ceiling ? speed : -speed;
    if (random_generator->next_u32() % 3 == 0) ready_to_fire = 1;
    if (steady_hops != 0) {
        --steady_hops;
        return;
    }
    bool to_left = position.x >= kLeftPart && random_generator->next_u32() % 2 == 0;
    velocity.x = to_left ? -kOwn.hop_speed : kOwn.hop_speed;
}

void TerrainRandomShooter::begin_sweep() {
    u32 shots = std::min(u32(rank_level) / 2 + 4, 16u);
    f32 step = kSweepAngle / f32(shots);
    f32 start = velocity.x > kStandingStill ? kSweepFromRight : kSweepFromLeft;
    f32 angle = start + random_generator->next_float(kOwn.zero, step);
    bool to_left = velocity.x < kStandingStill;
    sweep_state = {angle, (on_ceiling != 0) == to_left ? -step : step, s32(shots), 2};
    phase = kSweeping;
}

GUEST_FUNCTION(80036080, TerrainRandomShooter::muzzle_point)
Vec2 TerrainRandomShooter::muzzle_point() { return gun(kOwn); }

GUEST_FUNCTION(80036FC0, SimpleObject::destroy)

static void random_shooter_static_init() {
    pair_static_init<0x8039A6C8, 0x8039BDD4, 0x8039BD88>();
    pair_static_init<0x8039A6D0, 0x8039BDF8, 0x8039BDFC>();
}
GUEST_FUNCTION(80037020, random_shooter_static_init)
