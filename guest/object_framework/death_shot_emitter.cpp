/*
 * Fires bullets at the player when an enemy dies, in two ways. The emitter is an object of its own
 * that lets off one aimed shot at a time with pauses between, while explode_with_shots adds its
 * whole fan at once. Both turn a shot away if the player is close, comparing the squared distance
 * with the game parameter.
 */
#include "guest/object_framework/death_shot_emitter.h"

#include "guest/data/game_params.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/fire_timer.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kStill{0x8039B908};
constexpr Constant<f32> kRankDivisor{0x8039B940};
constexpr Constant<f32> kFanStep{0x8039B950};
constexpr s32 kLongestInterval = 8;
constexpr s32 kFanShots = 5;

// Who destroys an enemy from close by isn't shot at.
bool is_close(Vec2 distance) { return dot(distance, distance) <= game_params->aim_away_distance; }
// Between 90 and 269 degrees, so a shot leaves at least a quarter turn off its aim.
f32 away() { return f32(random_generator->next_u32() % 180 + 90); }

}  // namespace

void DeathShotEmitter::construct(PlayStage* owner, const Vec2& position, s32 variant_) {
    StageObject::construct(owner, position, {kStill, kStill});
    vtable = kTable;
    s32 level = owner->loop_level();
    // Higher loops shoot faster: level 1 gives 8, level 5 gives 6, and from level 16 on it is 0, a
    // shot in each update.
    interval = std::clamp(kLongestInterval - level / 2, 0, kLongestInterval);
    shots_left = level;
    countdown = 0;
    variant = variant_;
    speed = f32(rank_level) / kRankDivisor + bullet_speed_scaled(rank_level);
}

GUEST_FUNCTION(8001FAF0, DeathShotEmitter::update)
void DeathShotEmitter::update() {
    // An interval of 8 means eight updates that only count, with the next shot in the ninth. The
    // countdown starts at 0, so the first update fires.
    if (countdown != 0) {
        --countdown;
        return;
    }
    PlayerObject* player = owner->player();
    f32 angle = angle_to(player) + aiming_error();
    if (is_close(player->centre() - centre())) angle += away();
    owner->add_object(create<EnemyBullet>(owner, position, variant, angle, speed));

    // The count is tested after the shot, so one is fired even if shots_left began at 0.
    if (--shots_left > 0) countdown = interval;
    else finish();
}

GUEST_FUNCTION(8001EC20, explode_with_shots)
void explode_with_shots(SimpleObject* object, const Vec2& place) {
    PlayStage* stage = object->owner;
    stage->push_effect(make_explosion(stage, place));
    if (stage->loop_level() == 0) return;

    Vec2 distance = stage->player()->centre() - place;
    f32 aim = angle_of(distance);
    for (u32 i : times(kFanShots)) {
        // The index runs from -2 to 2 in steps of kFanStep, so the third shot flies straight along
        // the aim.
        f32 angle = f32(s32(i) - kFanShots / 2) * kFanStep + aim;
        if (is_close(distance)) angle += away();
        s32 variant = object->call<SimpleObject::vt::shot_variant>();
        stage->add_object(create<EnemyBullet>(stage, place, variant, angle, bullet_speed_scaled(stage->rank_level())));
    }
}
