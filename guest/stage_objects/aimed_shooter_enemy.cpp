/*
 * Runs an enemy that walks on the ground or a ceiling, turns round at intervals and stops to shoot
 * when the player is in its line of fire. Each frame update settles hits and leaving the field,
 * puts the feet on the surface, calls the current state and then copies the result to the model.
 * The states share the field step, which enter resets, and the animation's end moves most of them
 * on. The shooting sequence in shoot serves two states, each with its own first step.
 */
#include "guest/stage_objects/aimed_shooter_enemy.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039BC50}, kUnit{0x8039BC54}, kModelScale{0x8039BC88}, kWeight{0x8039BC8C};
constexpr Constant<f32> kUpright{0x8039BC50}, kUpsideDown{0x8039BC68};  // angles
constexpr Constant<f32> kBodyHeight{0x8039BC6C};
constexpr Constant<f32> kSlowest{0x8039BC54}, kSpeedPerLevel{0x8039BC58};
constexpr Constant<f32> kLeftEntry{0x8039BC90};

// Walking
constexpr Constant<f32> kRightwards{0x8039BC94}, kLeftwards{0x8039BC98}, kHalted{0x8039BCA0};
constexpr Constant<f32> kTurningSpeed{0x8039BC88};
constexpr Constant<f32> kPatrolRight{0x8039BC8C}, kPatrolLeft{0x8039BCC4};
constexpr Constant<f32> kRightLimit{0x8039BCC8}, kLeftLimit{0x8039BCCC};

// Shooting
constexpr Constant<f32> kConeA{0x8039BCD0}, kConeB{0x8039BCD4}, kConeHalfWidth{0x8039BC9C};
constexpr Constant<f32> kGunHeight{0x8039BCA4}, kGunLength{0x8039BCC0};
constexpr Constant<f32> kCeilingLeft{0x8039BCA8}, kCeilingRight{0x8039BCAC};
constexpr Constant<f32> kGroundLeft{0x8039BCB0}, kGroundRight{0x8039BCB4};
constexpr Constant<f32> kFirstOfTwo{0x8039BCBC}, kSecondOfTwo{0x8039BCB8};

constexpr Constant<Member> kStart{0x8023EF30};
constexpr Constant<Member> kWalk{0x8023EF54}, kHiddenWait{0x8023EF60}, kWalkFromBehind{0x8023EF6C};
constexpr Constant<Member> kTurnAtRight{0x8023EF78}, kTurnAtLeft{0x8023EF84}, kPopShot{0x8023EF90};
constexpr Constant<Member> kWalkAfterShot{0x8023EF9C}, kWalkAfterTurn{0x8023EFA8};

// Only compared with: records of one function are equal, so both are true in state_hidden_wait.
constexpr Constant<Member> kHiddenOffField{0x8023EF3C}, kHiddenFromShots{0x8023EF48};

struct Animations {
    be_u32 turn, unused, stand_up, walk;
};
constexpr Table<Animations> kAnimations{0x802306E8};  // by variant

constexpr s32 kDrawKey = 16;
constexpr s32 kFastestClimb = 8;
constexpr s32 kHoldFrames = 30;

}  // namespace

GUEST_FUNCTION(800311A0, AimedShooterEnemy::construct)
void AimedShooterEnemy::construct(PlayStage* owner_, const Vec2& place, u8 on_ceiling_, s32 variant_,
                                  const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    // Fixed at creation from the rank; it scales walking, turning and the crouch after a shot.
    speed = kSlowest + kSpeedPerLevel * f32(u32(rank_level));
    faces_right = record->flags & 1;
    carries_item = record->carries_item();
    step = 0;
    walk_frames = 90;
    // Counted down only in walk, so the first shot can come on the 60th walking frame, before the
    // first turn after 90.
    fire_cooldown = 60;
    on_ceiling = on_ceiling_;
    variant = variant_;
    halted = 0;
    state_function = kStart;
}

GUEST_FUNCTION(80031460, AimedShooterEnemy::update)
void AimedShooterEnemy::update() {
    update_base();
    // Never cleared again, so one request is enough to end its shooting from state_walk.
    if (owner->halt_requested()) halted = 1;
    owner->apply_scroll(position);
    if (was_hit()) return shot_down({.points = 300, .drops_item = carries_item, .shoots = false}, kSoundShooterLost);
    // While it waits hidden it may be outside the field, and must not be removed for that.
    if (state_function != kHiddenOffField && has_left_field()) return finish();

    stand_on_surface();
    // Must run before the model is used below: on the first frame it is state_start that creates
    // the model.
    state_function.call(this);
    model->set_position(position);
    // A model on the ceiling is turned over, which swaps its left and right. So it is flipped when
    // facing right on the ground or left on the ceiling.
    model->set_flip((faces_right == 0) == (on_ceiling != 0));
    model->set_palette(palette->current_palette());
    // Tested after the state has run, so it has no body on the frame that hides it, and gets one
    // on the frame it appears.
    if (state_function != kHiddenFromShots) add_body();
}

// It falls or climbs a few pixels a frame, until its feet are on the ground, or on the ceiling.
void AimedShooterEnemy::stand_on_surface() {
    const s32 down = on_ceiling ? -1 : 1;
    // Inside terrain it backs out; with nothing below its feet it falls; otherwise it already
    // stands. Either move ends with the feet free and terrain one pixel further. Sunk 3 pixels
    // deep, it is out after 3 rounds; beyond 8 the rest waits for the next frame.
    if (terrain_hit({0, 0})) {
        for (s32 i = 0; i < kFastestClimb; ++i) {
            position.y -= f32(down);
            if (!terrain_hit({0, 0})) return;
        }
    } else if (!terrain_hit({0, down})) {
        for (s32 i = 0; i < kFastestClimb; ++i) {
            position.y += f32(down);
            if (terrain_hit({0, down})) return;
        }
    }
}

// It is taller while it stands up to shoot.
void AimedShooterEnemy::add_body() {
    s32 height = 40;
    // At frame 6 of standing up the body is 40 + 12 = 52 high. It shrinks again as the animation
    // runs back.
    if (u32(model->get_anim()) == kAnimations[variant].stand_up) height += 2 * model->get_frame();
    add_hit_boxes(turned_box({-16, -height, 16, 0}, model->get_rotation()) + floored(position), kUnit);
}

GUEST_FUNCTION(800312D0, AimedShooterEnemy::aim_point)
Vec2 AimedShooterEnemy::aim_point() {
    return position + turned({kZero, kBodyHeight}, on_ceiling ? kUpsideDown : kUpright);
}

GUEST_FUNCTION(80031C00, AimedShooterEnemy::state_start)
void AimedShooterEnemy::state_start() {
    s32 walk = s32(kAnimations[variant].walk);
    model = add_model({variant == 0 ? 1u : 2u, walk, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_tint_source(owner);
    if (on_ceiling) model->set_rotation(kUpsideDown);
    // The first palette depends on both variant and item: variant 1 with an item starts at 224 +
    // 32 = 256.
    palette = create<PaletteCycle>((variant == 0 ? 0 : 224) + (carries_item ? 32 : 0), kUnit);
    children.append(palette);

    if (faces_right) {
        model->hide();
        state_function = kHiddenWait;
    } else {
        // The hidden one gets its weight only in state_hidden_wait, once it is shown.
        set_weight(kWeight);
        state_function = kWalk;
    }
}

GUEST_FUNCTION(80031DF0, AimedShooterEnemy::state_hidden_wait)
void AimedShooterEnemy::state_hidden_wait() {
    // It takes no step of its own here; it waits for the position that update passes to
    // apply_scroll to fall below kLeftEntry.
    if (!(position.x < kLeftEntry)) return;
    model->show();
    set_weight(kWeight);
    state_function = kWalkFromBehind;
}

GUEST_FUNCTION(80031E70, AimedShooterEnemy::state_walk)
void AimedShooterEnemy::state_walk() {
    switch (step) {
    case kSettingOff:
        velocity.x = speed * (faces_right ? kRightwards : kLeftwards);
        step = kWalking;
        [[fallthrough]];
    case kWalking: return walk();
    case kTurning: return turn_round();
    case kPatrolling: return patrol();
    }
    // Steps 50 to 53 have no case above and end up here. shoot counts them from kShooting, and
    // walk_frames stands still meanwhile, so the interrupted stretch is finished afterwards.
    if (!shoot(kShooting, variant == 0 ? 1 : 2)) return;
    // Between 120 and 239 walking frames, less 2 for each rank level: at level 10 it is 100 to
    // 219.
    fire_cooldown = s32(random_generator->next_u32() % 120 + 120) - 2 * rank_level;
    play(kAnimations[variant].walk, kLoop);
    step = kWalking;
}

void AimedShooterEnemy::walk() {
    position.x += velocity.x;
    if (walk_frames == 0) {
        play(kAnimations[variant].turn, kStopAtEnd);
        model->set_speed(kTurningSpeed * speed);
        step = kTurning;
        return;
    }
    --walk_frames;
    // The cooldown goes on below zero while the player is out of its sights, so it shoots as soon
    // as both conditions hold.
    if (--fire_cooldown <= 0 && sees_player()) step = kShooting;
}

// It goes on towards the player, backwards if need be.
void AimedShooterEnemy::turn_round() {
    if (model->is_running()) return;
    walk_frames = s32(random_generator->next_u32() % 90 + 30);
    // Facing changes at every turn, wherever the player is; only the direction of walking follows
    // the player.
    faces_right = !faces_right;
    bool player_on_right = owner->player()->get_position().x > position.x;
    velocity.x = speed * (halted ? kHalted : player_on_right ? kRightwards : kLeftwards);
    play(kAnimations[variant].walk, kLoop);
    // If it walks against the way it faces, the animation gets a negative speed and its steps run
    // backwards.
    model->set_speed((velocity.x > kZero) == (faces_right != 0) ? f32(speed) : -speed);
    step = kWalking;
}

void AimedShooterEnemy::patrol() {
    position.x += faces_right ? kPatrolRight : kPatrolLeft;
    // The limit counts only for one that faces it. Otherwise an enemy that has just turned, and is
    // still beyond it, would turn again at once.
    if (position.x > kRightLimit && faces_right) return enter(kTurnAtRight);
    if (position.x < kLeftLimit && !faces_right) return enter(kTurnAtLeft);
    // Once walk_frames is used up, each frame has a chance of 1 in 128 to start a shot.
    if (walk_frames != 0) --walk_frames;
    else if (random_generator->next_u32() % 128 == 0) enter(kPopShot);
}

bool AimedShooterEnemy::sees_player() {
    if (halted) return false;
    Vec2 player = owner->player()->get_position();
    // A player at exactly the same x counts as being on the left.
    if ((player.x > position.x) != (faces_right != 0)) return false;
    // For one on the ceiling the angle is turned over first, so that the same two cones serve both
    // surfaces; wrapping brings the sum back into range.
    f32 angle = wrap_angle(angle_to_point(player) + (on_ceiling ? kUpsideDown : kUpright));
    for (f32 middle : {f32(kConeA), f32(kConeB)})
        if (middle - kConeHalfWidth <= angle && angle <= middle + kConeHalfWidth) return true;
    return false;
}

// Stands up, fires, and crouches again, in four steps -> whether that is over.
bool AimedShooterEnemy::shoot(s32 first_step, u32 bullets) {
    // Both callers keep their position in step: state_walk starts at 50, state_pop_shot at 0. When
    // this returns true step is left as it is, and the caller has to set it.
    switch (step - first_step) {
    case 0:
        play(kAnimations[variant].stand_up, kStopAtEnd);
        ++step;
        [[fallthrough]];
    case 1:
        if (model->is_running()) return false;
        fire(bullets);
        hold_frames = kHoldFrames;
        ++step;
        return false;
    case 2:
        // The gun stays up for 30 frames after the shot, then the same animation is run backwards
        // to crouch.
        if (--hold_frames != 0) return false;
        model->set_speed(-speed);
        ++step;
        return false;
    case 3: return !model->is_running();
    default: return false;
    }
}

void AimedShooterEnemy::fire(u32 bullets) {
    Vec2 gun = position + Vec2{kZero, on_ceiling ? -kGunHeight : kGunHeight};
    // The player's position decides when it fires, not where: the angle depends only on its facing
    // and its surface.
    f32 aim = on_ceiling ? (faces_right ? kCeilingRight : kCeilingLeft) : (faces_right ? kGroundRight : kGroundLeft);
    auto fire_at = [&](f32 angle) {
        // Computed for each bullet, since the end of the gun moves with the angle.
        Vec2 muzzle = gun + turned({kZero, kGunLength}, angle);
        owner->add_object(create<EnemyBullet>(owner, muzzle, 0, angle, bullet_speed_scaled(rank_level)));
    };
    if (bullets == 1) return fire_at(aim);
    fire_at(aim + kFirstOfTwo);
    fire_at(aim + kSecondOfTwo);
}

GUEST_FUNCTION(800328A0, AimedShooterEnemy::state_pop_shot)
void AimedShooterEnemy::state_pop_shot() {
    // One bullet for either variant, unlike in state_walk. The count from 0 relies on enter having
    // reset step.
    if (!shoot(0, 1)) return;
    play(kAnimations[variant].walk, kLoop);
    enter(kWalkAfterShot);
}

GUEST_FUNCTION(80032C20, AimedShooterEnemy::state_turn)
void AimedShooterEnemy::state_turn() {
    if (step == kToTurn) {
        play(kAnimations[variant].turn, kStopAtEnd);
        step = kInTurn;
    } else if (step == kInTurn && !model->is_running()) {
        play(kAnimations[variant].walk, kLoop);
        // Changed only when the animation has ended; update sets the flip later in the same frame,
        // so the walk starts facing the new way.
        faces_right = !faces_right;
        enter(kWalkAfterTurn);
    }
}

void AimedShooterEnemy::play(u32 animation, s32 mode) { model->play(s32(animation), mode, 0, kUnit); }

void AimedShooterEnemy::enter(const Member& state) {
    state_function = state;
    // The states begin at step 0, so a step left over from the last one would skip their start.
    step = 0;
}

GUEST_FUNCTION(80032D10, SimpleObject::destroy)
GUEST_FUNCTION(80032D70, pair_static_init<0x8039A6A8, 0x8039BCD8, 0x8039BC50>)
