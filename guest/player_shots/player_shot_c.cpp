#include "guest/player_shots/player_shot_c.h"

#include "guest/data/game_params.h"

constexpr Constant<f32> kZero{0x8039BB9C}, kUnit{0x8039BB98}, kModelScale{0x8039BBA0}, kFieldMargin{0x8039BBB0};

constexpr s32 kAnimation = 29;

GUEST_FUNCTION(8002E640, PlayerShotC::construct)
void PlayerShotC::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_, s32 upgraded_) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    kind = kWave;
    upgraded = u8(upgraded_);
    model = add_animation(kAnimation + (upgraded ? 1 : 0), kStopAtEnd, game_params->shot_animation_speed, kModelScale);
    set_weight(kUnit);
}

// Whether it has left the field shows a frame later than with other shots.
GUEST_FUNCTION(8002E790, PlayerShotC::update)
void PlayerShotC::update() {
    if (hit_partner) {
        spark(random_hit_point(), struck_hard());
        return finish();
    }
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    position += velocity;
    if (terrain_hit({0, 0})) return end_at_ground(position);

    // As large as its picture, which is drawn at twice its size.
    DrawCommand picture =
        animation_set->frame_geometry(model->animation, model->frame, 0, 0, {kUnit, kUnit}, 0xFFFFFFFF, kZero);
    Vec2i half = truncated(picture.size);
    add_attack(floored(position), {-half.x, -half.y, half.x, half.y}, kUnit);
    model->set_position(position);
}

GUEST_FUNCTION(800304B0, SimpleObject::destroy)
