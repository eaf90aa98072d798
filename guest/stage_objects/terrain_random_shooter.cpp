/*
 * Supplies the numbers and the random behaviour of a shooter built on the HoppingShooter base.
 * Each landing draws a new bounce height, may allow firing and may turn the shooter round. Once it
 * has stopped, fire() prepares a sweep of shots and then continues it on later calls.
 */
#include "guest/stage_objects/terrain_random_shooter.h"

#include "guest/kernel/mt_random.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kLowestBounce{0x8039BDB4}, kHighestBounce{0x8039BDB8};
constexpr Constant<f32> kLeftPart{0x8039BDBC};  // of the field: there it hops to the right

constexpr Constant<f64> kStandingStill{0x8039BDC8};
constexpr Constant<f32> kSweepFromRight{0x8039BD90}, kSweepFromLeft{0x8039BDC4}, kSweepAngle{0x8039BDD0};
constexpr Constant<f32> kNoTurn{0x8039BD88};

}  // namespace

constinit const HoppingNumbers TerrainRandomShooter::kNumbers{
    .setup = {0x8023F3D0},
    .wait = {0x8023F3DC},
    .wait_at_left = {0x8023F3E8},
    .act = {0x8023F3F4},
    .act_from_left = {0x8023F400},
    .zero = {0x8039BD88},
    .unit = {0x8039BDA0},
    .model_scale = {0x8039BDA4},
    .weight = {0x8039BDAC},
    .right_entry = {0x8039BDA8},
    .left_entry = {0x8039BDB0},
    .upside_down = {0x8039BD94},
    .gun_height = {0x8039BD8C},
    .gun_height_upside_down = {0x8039BDD4},
    .speed = {0x8039BDF8},
    .first_fall = {0x8039BDFC},
    .fastest_fall = {0x8039BDE0},
    .fastest_fall_up = {0x8039BDDC},
    .gravity = {0x8039BDC0},
    .slow_enough_to_stop = {0x8039BDC0},
    .standing_up_speed = {0x8039BDD8},
    .hopping = 18,
    .stopping = 19,
};

void TerrainRandomShooter::land() {
    f32 speed = random_generator->next_float(kLowestBounce, kHighestBounce);
    velocity.y = on_ceiling ? speed : -speed;
    // One landing in three allows a shot, whatever happened on the landings before.
    if (random_generator->next_u32() % 3 == 0) ready_to_fire = 1;
    // While steady hops remain, the sideways velocity is left as it is.
    if (steady_hops != 0) {
        --steady_hops;
        return;
    }
    // In the left part it goes right without a draw; elsewhere both ways are equally likely.
    bool to_left = position.x >= kLeftPart && random_generator->next_u32() % 2 == 0;
    velocity.x = to_left ? -kNumbers.speed : kNumbers.speed;
}

void TerrainRandomShooter::fire() {
    // Two separate tests, because begin_sweep() changes the phase and the sweep should start in
    // the same call.
    if (phase == kStopped) begin_sweep();
    if (phase == kSweeping) sweep(sweep_state);
}

void TerrainRandomShooter::begin_sweep() {
    // Rank 0 gives 4 shots and rank 7 gives 7; from rank 24 on it stays at 16. The count is never
    // zero, so the division below is sound.
    u32 shots = std::min(u32(rank_level) / 2 + 4, 16u);
    f32 step = kSweepAngle / f32(shots);
    f32 start = velocity.x > kStandingStill ? kSweepFromRight : kSweepFromLeft;
    // Shifts the whole sweep by a random part of one step, so its gaps don't always lie at the
    // same angles.
    f32 angle = start + random_generator->next_float(kNoTurn, step);
    bool to_left = velocity.x < kStandingStill;
    // The step is negated on a ceiling when moving left, and on the floor when not moving left.
    sweep_state = {angle, (on_ceiling != 0) == to_left ? -step : step, s32(shots), 2};
    phase = kSweeping;
}

static void random_shooter_static_init() {
    pair_static_init<0x8039A6C8, 0x8039BDD4, 0x8039BD88>();
    pair_static_init<0x8039A6D0, 0x8039BDF8, 0x8039BDFC>();
}
GUEST_FUNCTION(80037020, random_shooter_static_init)
