/*
 * Moves a bomb through three phases: it falls, is marked as struck, and explodes. While it falls,
 * a hit or terrain leads to strike, which leaves the explosion to the next update; from then on
 * burn attacks a larger area until the animation is over. Leaving the field ends the bomb without
 * a blast.
 */
#include "guest/player_shots/player_bomb.h"

#include "guest/data/game_params.h"
#include "guest/object_framework/approach.h"
#include "guest/player_shots/projectile_images.h"
#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kZero{0x8039BB18}, kUnit{0x8039BB28}, kModelScale{0x8039BB54};
constexpr Constant<f32> kFirstFall{0x8039BB2C}, kUpgradedFirstFall{0x8039BB28};
constexpr Constant<f32> kFallStep{0x8039BB38}, kUpgradedFallStep{0x8039BB34}, kFastestFall{0x8039BB64};
constexpr Constant<f32> kHeight{0x8039BB20};  // of the picture above its place
constexpr Constant<f32> kScatter{0x8039BB58}, kFieldMargin{0x8039BB5C};
constexpr Constant<f32> kFrameShift{0x8039BB8C}, kFrameWidth{0x8039BB90};
constexpr Constant<f32> kStrength{0x8039BB54}, kBlastStrength{0x8039BB28};

constexpr s32 kBlastAnimation = 34;

// The kind of the ship, not the player's: in the demonstration they differ.
static const ImageRect& image() { return kPlayerSideCells[known_ship_kind(game_params->ship_kind)]; }

GUEST_FUNCTION(8002BCC0, PlayerBomb::construct)
void PlayerBomb::construct(PlayStage* owner_, const Vec2& place, s32 upgraded_) {
    SimpleObject::construct(owner_, place, {game_params->bomb_speed, upgraded_ ? kUpgradedFirstFall : kFirstFall});
    vtable = kTable;
    kind = kBomb;
    upgraded = upgraded_;
    fall_step = upgraded ? kUpgradedFallStep : kFallStep;
    sprite = add_sprite(image(), kModelScale);
    set_weight(kUnit);
}

GUEST_FUNCTION(8002BE20, PlayerBomb::update)
void PlayerBomb::update() {
    if (phase == kFalling) return fall();
    // explode sets the next phase and creates the blast, which burn needs, so both run in the same
    // update and the first wide attack comes at once.
    if (phase == kStruck) explode();
    burn();
}

void PlayerBomb::fall() {
    // This is asked before the move, so the spark and the blast start from the place where the
    // bomb was before this step.
    if (hit_partner) return strike(struck_hard());
    position += velocity;
    approach_float(velocity.y, kFastestFall, fall_step);
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    if (terrain_hit({0, 0})) return strike(true);
    show_direction();
    sprite->set_position(position - Vec2{kZero, kHeight});
    // The box goes around the truncated place: at 100, 50 it covers 96 to 108 across and 42 to 54
    // down.
    add_attack(truncated(position), {-4, -8, 8, 4}, kStrength);
}

void PlayerBomb::show_direction() {
    if (game_params->rotated_projectiles) return sprite->set_rotation(heading());
    // The sixteen pictures lie side by side, 16 pixels each, so frame 3 starts at x 48. The
    // remainder brings a heading that rounds up to frame 16 back to frame 0.
    u32 frame = to_u32((heading() + kFrameShift) / kFrameWidth) % 16;
    sprite->set_source_origin({s32(16 * frame), image().y});
}

void PlayerBomb::strike(bool hard) {
    spark(position, hard, kScatter);
    phase = kStruck;
}

void PlayerBomb::explode() {
    sprite->finish();
    blast = add_animation(kBlastAnimation, kStopAtEnd, kUnit, kModelScale);
    phase = kExploding;
}

void PlayerBomb::burn() {
    if (!blast->is_running()) return finish();
    owner->apply_scroll(position);
    blast->set_position(position);
    add_attack(truncated(position), {-40, -40, 40, 40}, kBlastStrength);
}

GUEST_FUNCTION(8002C410, SimpleObject::destroy)
