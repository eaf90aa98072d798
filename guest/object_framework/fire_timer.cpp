/*
 * Counts down to an enemy's next shot and fires a bullet towards the player. init sets the period
 * and a first delay; each tick takes one off, and when time is up it restarts the count with new
 * jitter before it shoots.
 */
#include "guest/object_framework/fire_timer.h"

#include "guest/data/game_params.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kMostLeft{0x8039B964}, kMostRight{0x8039B968};

s32 next_jitter() { return s32(random_generator->next_u32() & 31) - 16; }

void shoot_at_player(StageObject* shooter, s32 variant) {
    PlayStage* stage = shooter->owner;
    PlayerObject* player = stage->player();
    Vec2 distance = player->centre() - shooter->centre();
    // Both sides are squared lengths, which saves a root; at exactly this distance the shooter
    // still holds fire.
    if (dot(distance, distance) <= game_params->hold_fire_distance) return;
    f32 angle = shooter->angle_to(player) + aiming_error();
    f32 speed = bullet_speed_scaled(shooter->rank_level);
    stage->add_object(create<EnemyBullet>(stage, shooter->position, variant, angle, speed));
}

}  // namespace

f32 aiming_error() { return random_generator->next_float(kMostLeft, kMostRight); }

GUEST_FUNCTION(8001FD30, FireTimer::init)
void FireTimer::init(s32 period_, s32 range, s32 offset) {
    period = period_;
    countdown = period + offset;
    if (range != 0) countdown += s32(random_generator->next_u32() % u32(range));
    jitter = next_jitter();
}

GUEST_FUNCTION(8001FDB0, FireTimer::tick)
bool FireTimer::tick(StageObject* shooter, s32 variant) {
    if (period < 0) return false;
    countdown -= 1;
    if (countdown >= jitter) return false;
    // Adding the period keeps the jitter from piling up: with period 100 and jitter -5, time is up
    // at -6 and the next count starts at 94.
    countdown += period;
    jitter = next_jitter();
    if (shooter) shoot_at_player(shooter, variant);
    return true;
}
