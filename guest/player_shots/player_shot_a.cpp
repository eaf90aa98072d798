/*
 * Flies a bullet in two states: launch creates the model and the muzzle flash, and fly moves it
 * and looks for hits, the field's edge and ground. update runs the state first, then places the
 * model and records an attack if the shot is still running. The kind chooses pictures, direction
 * and hit box.
 */
#include "guest/player_shots/player_shot_a.h"

#include "guest/player_shots/attached_model.h"
#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kUnit{0x8039BB98}, kModelScale{0x8039BBA0}, kFieldMargin{0x8039BBB0};
constexpr Constant<f32> kBarrelLength{0x8039BBA4};
constexpr Constant<f32> kDownwards{0x8039BBA8}, kUpwards{0x8039BBAC};       // angles
constexpr Constant<f32> kFirstPart{0x8039BB98}, kPartsOfAStep{0x8039BBB4};  // where it looks for the ground
constexpr Constant<Member> kLaunch{0x8023EBA0}, kFly{0x8023EBAC};

constexpr s32 kShotAnimation = 48, kDiagonalAnimation = 47, kFlashAnimation = 44, kDiagonalFlashAnimation = 45;

GUEST_FUNCTION(8002C640, PlayerShotA::construct)
void PlayerShotA::construct(PlayStage* owner_, SimpleObject* firer_, const Vec2& place, const Vec2& velocity_,
                            s32 kind_, const Vec2& flash_shift_) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    kind = kind_;
    firer = firer_;
    flash_shift = flash_shift_;
    state_function = kLaunch;
}

GUEST_FUNCTION(8002C700, PlayerShotA::update)
void PlayerShotA::update() {
    // The state has to run before the model is used, since the first call, launch, is what creates
    // it.
    state_function.call(this);
    model->set_position(position);
    // fly may have finished the shot just now, and then it must not attack once more.
    if (state != kRunning) return;

    // Kinds not named below keep this box, which reaches further down than up: at 100, 50 it
    // covers 92 to 108 across and 48 to 62 down.
    Rect box = {-8, -2, 8, 12};
    if (kind == kDiagonal) box = {-2, -10, 10, 2};
    if (kind == kUpward || kind == kDownward) box = {-8, -10, 8, 4};
    add_attack(floored(position), box, kUnit);
}

// It stays where it is in its first frame.
GUEST_FUNCTION(8002C880, PlayerShotA::launch)
void PlayerShotA::launch() {
    model = add_animation(kind == kDiagonal ? kDiagonalAnimation : kShotAnimation, kLoop, kUnit, kModelScale);
    auto* flash = create<AttachedModel>(firer);
    flash->set_tint_source(owner);
    // AttachedModel adds the firer's position when it draws, so that is taken off here: a shot at
    // x 110 from a firer at 100 with a shift of 4 gives 14. This comes before the shot itself is
    // moved back by the barrel's length.
    flash->set_position(flash_shift + (position - firer->get_position()));
    flash->set_scale(kModelScale);
    flash->play(kind == kDiagonal ? kDiagonalFlashAnimation : kFlashAnimation, kFinishAtEnd, 0, kUnit);
    children.append(flash);

    if (kind == kForward) {
        position.x -= kBarrelLength;
    } else if (kind == kBackward) {
        model->set_flip(1);
        flash->set_scale(-kModelScale, kModelScale);
    } else if (kind == kUpward || kind == kDownward) {
        f32 angle = kind == kUpward ? kUpwards : kDownwards;
        model->set_rotation(angle);
        flash->set_rotation(angle);
    }
    set_weight(kUnit);
    state_function = kFly;
}

GUEST_FUNCTION(8002CBC0, PlayerShotA::fly)
void PlayerShotA::fly() {
    if (hit_partner) {
        spark(position, struck_hard());
        return finish();
    }
    Vec2 start = position;
    position += velocity;
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    // Tests points along the whole step, so that a fast shot can't pass through thin ground. With
    // a first part of 1 and 4 parts, say, it looks at a quarter, a half, three quarters and the
    // end. The nearest ground is found first, and that point is the one struck.
    for (f32 part = kFirstPart; part <= kPartsOfAStep; part += kFirstPart) {
        Vec2 step = velocity * part;
        Vec2 point = start + Vec2{step.x / kPartsOfAStep, step.y / kPartsOfAStep};
        if (ground_at(point)) return end_at_ground(point);
    }
}

GUEST_FUNCTION(800303F0, SimpleObject::destroy)
