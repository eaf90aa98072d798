/*
 * Supplies what sets this shooter apart from other users of the HoppingShooter base: its numbers,
 * its bounces and its way of firing. land() takes the bounce speeds from a table in turn and
 * reports readiness after the last one. Once the shooter has stopped, fire() sends a fan towards
 * the player and lets it stand up again.
 */
#include "guest/stage_objects/terrain_aimed_shooter.h"

#include "guest/kernel/mt_random.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Table<be_f32> kBounces{0x80230720};
constexpr s32 kBounceCount = 3;

constexpr Constant<f32> kFanHalfStep{0x8039BD40}, kFanStep{0x8039BD50}, kLeastError{0x8039BD44}, kMostError{0x8039BD48};

constexpr Constant<f64> kStandingStill{0x8039BD60};
constexpr Constant<f32> kSweepFromRight{0x8039BD18}, kSweepFromLeft{0x8039BD68};
constexpr Constant<f32> kSweepStep{0x8039BD40}, kOtherSweepStep{0x8039BD58};

}  // namespace

constinit const HoppingNumbers TerrainAimedShooter::kNumbers{
    .setup = {0x8023F338},
    .wait = {0x8023F344},
    .wait_at_left = {0x8023F350},
    .act = {0x8023F35C},
    .act_from_left = {0x8023F368},
    .zero = {0x8039BD10},
    .unit = {0x8039BD28},
    .model_scale = {0x8039BD2C},
    .weight = {0x8039BD34},
    .right_entry = {0x8039BD30},
    .left_entry = {0x8039BD38},
    .upside_down = {0x8039BD1C},
    .gun_height = {0x8039BD14},
    .gun_height_upside_down = {0x8039BD4C},
    .speed = {0x8039BD2C},
    .first_fall = {0x8039BD80},
    .fastest_fall = {0x8039BD70},
    .fastest_fall_up = {0x8039BD6C},
    .gravity = {0x8039BD74},
    .slow_enough_to_stop = {0x8039BD3C},
    .standing_up_speed = {0x8039BD54},
    .hopping = 16,
    .stopping = 17,
};

// bounce stays between 0 and 2, because reaching 3 sets it back to 0 and allows the next shot.
// After begin() has set it to 1, the second landing already does so. On a ceiling the bounce goes
// downwards, hence the other sign.
void TerrainAimedShooter::land() {
    f32 speed = kBounces[bounce];
    velocity.y = on_ceiling ? speed : -speed;
    if (++bounce < kBounceCount) return;
    bounce = 0;
    ready_to_fire = 1;
}

void TerrainAimedShooter::fire() {
    switch (phase) {
    case kStopped: return fire_fan();
    case kSweepStart: begin_sweep(); [[fallthrough]];
    case kSweeping: return sweep(sweep_state);
    }
}

void TerrainAimedShooter::fire_fan() {
    // Nothing is fired until the running animation is over; until then each call returns here.
    if (model->is_running()) return;
    // Rank 0 gives 3 bullets, rank 5 gives 5.
    u32 bullets = u32(rank_level) / 2 + 3;
    f32 aim = angle_to(owner->player());
    f32 error = random_generator->next_float(kLeastError, kMostError);
    // The error is drawn once for the whole fan, so the aim varies but the bullets keep their even
    // spacing. The start lies back by one half step for each bullet.
    f32 angle = aim - (kFanHalfStep * f32(bullets) + error);
    for ([[maybe_unused]] u32 i : times(bullets)) {
        shoot(angle);
        angle += kFanStep;
    }
    stand_up();
}

void TerrainAimedShooter::begin_sweep() {
    bool to_left = velocity.x < kStandingStill;
    f32 start = velocity.x > kStandingStill ? kSweepFromRight : kSweepFromLeft;
    sweep_state = {start, (on_ceiling != 0) == to_left ? kOtherSweepStep : kSweepStep, 16, 2};
    phase = kSweeping;
}

static void aimed_shooter_static_init() {
    pair_static_init<0x8039A6B8, 0x8039BD4C, 0x8039BD10>();
    pair_static_init<0x8039A6C0, 0x8039BD2C, 0x8039BD80>();
}
GUEST_FUNCTION(80035F50, aimed_shooter_static_init)
