/*
 * Carries turrets on a platform that the scroll moves sideways and its own speed moves up or down,
 * round and round. construct only keeps the record's numbers; the first update builds the model
 * and the turrets, and later ones move the platform. The scroll is applied before the state runs,
 * so the ends are tested against the scrolled position.
 */
#include "guest/stage_objects/shooter_carrier_enemy.h"

#include "guest/display/model_instance_b.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/pattern_shooter_enemy.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kSetup{0x802418D0}, kMove{0x802418DC};

constexpr Constant<f32> kZero{0x8039C9E0}, kModelScale{0x8039C9F0}, kWeight{0x8039CA04};
constexpr Constant<f32> kUpright{0x8039C9E0}, kUpsideDown{0x8039C9F4};
constexpr Constant<f32> kHalfRow{0x8039C9F8}, kUpperY{0x8039CA00}, kLowerY{0x8039C9FC};
constexpr Constant<f32> kLeftEnd{0x8039CA08};
constexpr Constant<f32> kHighest{0x8039CA0C}, kLowest{0x8039CA14}, kWayRound{0x8039CA10};  // it goes round and round

constexpr ImageRect kImage{2, 0, 0, 64, 16, 32, 8, 0};
constexpr s32 kDrawKey = 16;
constexpr u32 kPlatform = 4;  // as ground

}  // namespace

GUEST_FUNCTION(80067E00, ShooterCarrierEnemy::construct)
void ShooterCarrierEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    // param_a is the vertical speed, and its sign gives the direction. With 0 the platform keeps
    // its height and never wraps.
    StageObject::construct(owner_, place, {kZero, f32(record->param_a)});
    vtable = kTable;
    upper_turrets = s32(record->param_b);
    lower_turrets = s32(record->param_c);
    state_function = kSetup;
}

GUEST_FUNCTION(80067EE0, ShooterCarrierEnemy::update)
void ShooterCarrierEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    state_function.call(this);
    // This must follow the state call, since the first one makes the model.
    model->set_position(position);
}

GUEST_FUNCTION(80067F50, ShooterCarrierEnemy::state_setup)
void ShooterCarrierEnemy::state_setup() {
    model = create<ModelInstanceB>(kImage);
    model->set_key(kDrawKey);
    model->set_scale(kModelScale);
    children.append(model);
    add_turrets(upper_turrets, kUpperY, kUpright);
    add_turrets(lower_turrets, kLowerY, kUpsideDown);
    set_weight(kWeight);
    state_function = kMove;
}

void ShooterCarrierEnemy::add_turrets(u32 digits, f32 y, f32 angle) {
    // Digits are read from the thousands down, one for each place, 32 pixels apart. 1020 puts a
    // plain turret in column 0 and one with an item in column 2, and leaves columns 1 and 3 empty.
    for (u32 unit = 1000, column = 0; unit != 0; unit /= 10, ++column) {
        u32 digit = digits / unit;
        digits %= unit;
        if (digit == 0) continue;
        Vec2 place{f32(32 * column) - kHalfRow, y};
        children.append(create<PatternShooterEnemy>(owner, this, place, 0, digit > 1, angle));
    }
}

GUEST_FUNCTION(80068130, ShooterCarrierEnemy::state_move)
void ShooterCarrierEnemy::state_move() {
    if (position.x < kLeftEnd) return finish();
    position += velocity;
    // Each end counts only for a platform heading towards it. Moving by a whole way round, not to
    // a fixed place, keeps what it had overshot.
    if (velocity.y < kZero && position.y < kHighest) position.y += kWayRound;
    else if (velocity.y > kZero && position.y > kLowest) position.y -= kWayRound;
    // Added again in each moving frame, after the wrap, so the ground is where the model will be
    // placed.
    ground_list->add(Rect::around(floored(position), 64, 16), kPlatform, nullptr);
}

GUEST_FUNCTION(80068260, SimpleObject::destroy)
GUEST_FUNCTION(800682C0, pair_static_init<0x8039A7D0, 0x8039C9FC, 0x8039C9E0>)
