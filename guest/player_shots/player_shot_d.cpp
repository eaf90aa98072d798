#include "guest/player_shots/player_shot_d.h"

constexpr Constant<f32> kUnit{0x8039BB98}, kModelScale{0x8039BBA0}, kFieldMargin{0x8039BBB0}, kStrength{0x8039BBE8};

constexpr s32 kAnimation = 51;

GUEST_FUNCTION(8002ECC0, PlayerShotD::construct)
void PlayerShotD::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_, s32 upgraded_) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    kind = kBall;
    upgraded = u8(upgraded_);
    model = add_animation(kAnimation + (upgraded ? 1 : 0), kStopAtEnd, kUnit, kModelScale);
    set_weight(kUnit);
}

GUEST_FUNCTION(8002EE10, PlayerShotD::update)
void PlayerShotD::update() {
    if (hit_partner) {
        spark(position, struck_hard());
        return finish();
    }
    position += velocity;
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    if (terrain_hit({0, 0})) return end_at_ground(position);

    s32 half_height = upgraded ? 18 : 14;
    add_attack(floored(position), {-18, -half_height, 18, half_height}, kStrength);
    model->set_position(position);
}

GUEST_FUNCTION(80030510, SimpleObject::destroy)
