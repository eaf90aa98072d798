/*
 * Flies a fixed route: up to the ceiling, left, down, right along the floor, up again and back to
 * the left at the player's height. After the first round it sinks and repeats the floor part, then
 * leaves at the left. Each update scrolls the position, adds the velocity and lets follow_route()
 * test whether the next phase begins; head() sets phase and velocity together. The owner's count
 * of large objects goes up in construct() and down in destroy(), so the two have to stay paired.
 */
#include "guest/stage_objects/fixed_target_enemy.h"

#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/approach.h"
#include "guest/sound/sound_actions.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kSetup{0x80241430}, kRoute{0x8024143C};

constexpr Constant<f32> kZero{0x8039C858}, kHitPoints{0x8039C85C};
constexpr Constant<f32> kModelScale{0x8039C860}, kModelSpeed{0x8039C864}, kHitStrength{0x8039C864};
constexpr Constant<f32> kLeftmost{0x8039C868}, kRightmost{0x8039C86C}, kHighest{0x8039C870}, kLowest{0x8039C874};

constexpr Constant<f32> kBaseSpeed{0x8039C880};
constexpr Constant<f32> kReach{0x8039C86C}, kLongReach{0x8039C88C};  // at which it feels the ground
constexpr Constant<f32> kFloorStep{0x8039C864};
constexpr Constant<f32> kLeftX{0x8039C884}, kRightX{0x8039C888}, kTopY{0x8039C890}, kLeaveX{0x8039C898};
constexpr Constant<f32> kHomingStep{0x8039C864}, kHomingStepPerRound{0x8039C894};

constexpr s32 kAnimation = 94, kBurstingAnimation = 93, kDrawKey = 16;
constexpr u32 kTextures = 2;
constexpr f32 kWeight = 4;
constexpr s32 kMostFloorSteps = 8;

}  // namespace

GUEST_FUNCTION(800637C0, FixedTargetEnemy::construct)
void FixedTargetEnemy::construct(PlayStage* owner_, const Vec2& place, s32 bursts_in_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    bursts_in = u8(bursts_in_);
    rounds = 0;
    hit_points = kHitPoints;
    state_function = kSetup;
    ++owner->large_objects;
}

GUEST_FUNCTION(80063880, FixedTargetEnemy::destroy)
void* FixedTargetEnemy::destroy(s32 flag) {
    // Done first, because the owner is read from this object, which may be gone after the base
    // call.
    --owner->large_objects;
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(80063900, FixedTargetEnemy::update)
void FixedTargetEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    state_function.call(this);
    if (state == kRunning) model->set_position(position);
}

GUEST_FUNCTION(80063980, FixedTargetEnemy::state_setup)
void FixedTargetEnemy::state_setup() {
    model = add_model({1, bursts_in ? kBurstingAnimation : kAnimation, kLoop, kModelSpeed, kModelScale, kDrawKey});
    model->set_texture_base(kTextures);
    if (bursts_in) burst_in();
    set_weight(kWeight);
    if (bursts_in) sound_interface->play_sound(kSoundTargetBursts);
    state_function = kRoute;
}

void FixedTargetEnemy::burst_in() {
    LockedList* burst = make_parallel_list(1);
    for (s32 i = 0; i < 4; ++i) {
        f32 dx = random_generator->next_float(kLeftmost, kRightmost);
        f32 dy = random_generator->next_float(kHighest, kLowest);
        s32 puff = s32(random_generator->next_u32() & 1);
        Vec2 place = position + Vec2{dx, dy};
        EffectObject* explosion = make_explosion(owner, place, kFirstPuff + puff, kModelSpeed, kModelScale);
        // The four explosions start 0, 4, 8 and 12 frames after the burst, each with its sound
        // just before it.
        burst->append(sequence({wait(4 * i), sound_interface->make_play_sound_action(kSoundExplosion), explosion}));
    }
    // The burst belongs to the owner's effects and not to this object's children, so it does not
    // follow the enemy as it moves.
    owner->push_effect(burst);
}

GUEST_FUNCTION(80063CE0, FixedTargetEnemy::state_route)
void FixedTargetEnemy::state_route() {
    if (take_hit()) return shot_down({.points = bursts_in ? 600 : 500, .shoots = false}, kSoundSolidLost);
    // Taken after the scrolling in update(), so the limit in follow_floor() measures the enemy's
    // own movement and not that of the stage.
    Vec2 last_place = position;
    position += velocity;
    if (!follow_route(last_place)) return finish();
    add_hit_boxes(Rect::around(floored(centre()), 24, 24), kHitStrength);
}

// -> whether it goes on.
bool FixedTargetEnemy::follow_route(const Vec2& last_place) {
    switch (phase) {
    case kStart:
        // Whole eighths of the rank count: 7 adds nothing, 17 adds 2. The speed is set once and
        // holds for the whole route, even if the rank changes.
        speed = kBaseSpeed + f32(u32(rank_level) >> 3);
        head(kRise, kZero, -speed);
        [[fallthrough]];
    case kRise:
        // y grows downwards, so the negative reach feels for the ceiling. The start falls through
        // to this test, so an enemy that appears right below a ceiling goes left at once.
        if (is_ground(-kReach)) head(kToTheLeft, -speed, kZero);
        break;
    case kToTheLeft:
        if (position.x < kLeftX) head(kSink, kZero, speed);
        break;
    case kSink:
        if (is_ground(kReach)) head(kAlongTheFloor, speed, kZero);
        break;
    case kAlongTheFloor: follow_floor(last_place); break;
    case kRiseAgain:
        if (position.y < kTopY) head(kBack, -speed, kZero);
        break;
    case kBack:
        approach_player();
        // In the second round the pass to the left ends the route at kLeaveX. This has to come
        // before the test for kLeftX, which would send it down to the floor once more.
        if (rounds != 0) return !(position.x < kLeaveX);
        if (position.x < kLeftX) {
            rounds = 1;
            head(kSink, kZero, speed);
        }
        break;
    }
    return true;
}

void FixedTargetEnemy::head(Phase next, f32 x, f32 y) {
    velocity = {x, y};
    phase = next;
}

bool FixedTargetEnemy::is_ground(f32 dy) {
    return owner->stage_map()->hit_test(floored(position + Vec2{kZero, dy}), 1) != 0;
}

// It keeps to the floor, up and down, but never moves further than its speed.
void FixedTargetEnemy::follow_floor(const Vec2& last_place) {
    if (position.x >= kRightX) {
        head(kRiseAgain, kZero, -speed);
    } else if (is_ground(kReach)) {
        // It climbs until the ground is out of reach, at most 8 steps in a frame. A higher wall is
        // climbed over several frames.
        for (s32 i = 0; i < kMostFloorSteps; ++i) {
            position.y -= kFloorStep;
            if (!is_ground(kReach)) break;
        }
    } else {
        // The longer reach leaves a gap between the two tests: ground that is felt at kLongReach
        // but not at kReach moves it neither up nor down, so it does not tremble on a level floor.
        for (s32 i = 0; i < kMostFloorSteps && !is_ground(kLongReach); ++i) position.y += kFloorStep;
    }
    Vec2 moved = position - last_place;
    // Squares are compared, and no movement at all also returns here, so the division below never
    // meets a length of 0.
    if (dot(moved, moved) <= speed * speed) return;
    f32 distance = length(moved);
    // The direction stays and the length becomes the speed: a move of 3, -4 at speed 3 has length
    // 5 and shrinks to 1.8, -2.4. On a slope it therefore gets ahead more slowly.
    position = last_place + Vec2{moved.x * speed / distance, moved.y * speed / distance};
}

void FixedTargetEnemy::approach_player() {
    // The first round uses kHomingStep alone, the second adds kHomingStepPerRound once. The
    // velocity has no vertical part in this phase, so this step alone sets how fast it follows the
    // player up and down.
    f32 step = kHomingStepPerRound * f32(u32(rounds)) + kHomingStep;
    approach_float(position.y, owner->player()->centre().y, step);
}

GUEST_FUNCTION(80064600, pair_static_init<0x8039A7B0, 0x8039C8A8, 0x8039C858>)
