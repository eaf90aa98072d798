#include "guest/player_shots/player_shot_e.h"

#include "guest/player_shots/projectile_images.h"

constexpr Constant<f32> kWeight{0x8039BB98}, kModelScale{0x8039BBA0}, kFieldMargin{0x8039BBB0};
constexpr Constant<f32> kScatter{0x8039BBD4}, kStrength{0x8039BBEC};

GUEST_FUNCTION(8002F240, PlayerShotE::construct)
void PlayerShotE::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_, s32 upgraded_) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    kind = kWall;
    upgraded = u8(upgraded_);
    model = add_sprite(kPlayerShotCells[upgraded ? kHighWallCell : kWallCell], kModelScale);
    set_weight(kWeight);
}

GUEST_FUNCTION(8002F370, PlayerShotE::update)
void PlayerShotE::update() {
    position += velocity;
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    if (hit_partner) {
        spark(position, struck_hard(), kScatter);
        hit_partner = nullptr;
    }
    s32 half_height = upgraded ? 36 : 28;
    add_attack(floored(position), {-8, -half_height, 14, half_height}, kStrength);
    model->set_position(position);
}

GUEST_FUNCTION(80030570, SimpleObject::destroy)
