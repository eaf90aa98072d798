#include "guest/stage_objects/solid_part_enemy.h"

#include "guest/data/palette_manager.h"
#include "guest/display/interpolation.h"
#include "guest/stage_objects/enemy_part.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

namespace {

constexpr Constant<Member> kSetup{0x802413B0}, kActive{0x802413BC}, kDestroyed{0x802413C8};

constexpr Constant<f32> kZero{0x8039C810}, kHitPoints{0x8039C818}, kWeight{0x8039C828};
constexpr Constant<f32> kModelScale{0x8039C820}, kModelSpeed{0x8039C824}, kHitStrength{0x8039C824};
constexpr Constant<f32> kLeftEnd{0x8039C81C};
constexpr Constant<f32> kLowerSlide{0x8039C82C}, kUpperSlide{0x8039C830}, kSlideExponent{0x8039C834};

// Its pace rises and falls with its distance from the player.
constexpr Constant<f32> kSpeed{0x8039C814}, kPacePerDistance{0x8039C838}, kFullPace{0x8039C814}, kTwicePace{0x8039C828};
constexpr Constant<f64> kPacePeriod{0x8039C840};
constexpr Constant<f32> kBelow{0x8039C848}, kAbove{0x8039C84C};  // where it feels the ground

constexpr s32 kBodyAnimation = 108, kColumnAnimation = 109, kDrawKey = 35;
constexpr s32 kSlideFrames = 30;

}  // namespace

GUEST_FUNCTION(80062C00, SolidPartEnemy::construct)
void SolidPartEnemy::construct(PlayStage* owner_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    for (Column& column : columns) column = {nullptr, {kZero, kZero}};
    speed = kSpeed;
    settled_parts = make_parallel_list(0);
    children.append(settled_parts);
    hit_points = kHitPoints;
    state_function = kSetup;
}

GUEST_FUNCTION(80062EB0, SolidPartEnemy::update)
void SolidPartEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    if (position.x < kLeftEnd) return finish();
    state_function.call(this);
    if (model) model->set_position(position);
    place_columns();
}

void SolidPartEnemy::place_columns() {
    for (s32 i = 0; i < 2; ++i) {
        Vec2i place = floored(columns[i].offset) + floored(position);
        if (columns[i].model) columns[i].model->set_position(place);
        s32 top = i == 0 ? -500 : 20;
        ground_list->add(Rect{-20, top, 20, top + 480} + place, kSolidObject, this);
    }
}

GUEST_FUNCTION(800630F0, SolidPartEnemy::state_setup)
void SolidPartEnemy::state_setup() {
    model = add_model({2, kBodyAnimation, kLoop, kModelSpeed, kModelScale, kDrawKey});
    velocity.y = position.y < owner->player()->get_position().y ? -speed : f32(speed);
    set_weight(kWeight);
    state_function = kActive;
}

GUEST_FUNCTION(800631F0, SolidPartEnemy::state_active)
void SolidPartEnemy::state_active() {
    if (take_hit()) return fall_apart();
    f32 distance = length(owner->player()->centre() - position);
    f32 pace = f32(std::fmod(f64(kPacePerDistance * distance), f64(kPacePeriod)));
    if (pace > kFullPace) pace = kTwicePace - pace;
    position += velocity * pace;
    bounce();
    add_hit_boxes(Rect::around(floored(centre()), 24, 30), kHitStrength);
}

void SolidPartEnemy::bounce() {
    bool sinks = velocity.y > kZero;
    Vec2 feeler = position + Vec2{kZero, sinks ? kBelow : kAbove};
    if (owner->stage_map()->hit_test(floored(feeler), 1)) velocity.y = sinks ? -speed : f32(speed);
}

void SolidPartEnemy::fall_apart() {
    const be_u16* palette = palette_manager->convert(kExplosionPalette);
    children.append(scatter_explosions(owner, position, 6, 4, palette));
    owner->add_score(0, 800);
    model->finish();
    model = nullptr;
    for (s32 i = 0; i < 2; ++i) {
        columns[i].model = add_model({2, kColumnAnimation + i, kLoop, kModelSpeed, kModelScale, kDrawKey});
        f32 end = i == 0 ? kUpperSlide : kLowerSlide;
        children.append(make_tween(&columns[i].offset.y, end, kSlideFrames, kSlideExponent));
    }
    state_function = kDestroyed;
}

GUEST_FUNCTION(80063730, SolidPartEnemy::state_destroyed)

// What settles moves with the column that it is on. Both slide equally far, so adding the other one's offset takes away
// its own.
GUEST_FUNCTION(80062D80, SolidPartEnemy::settle)
void SolidPartEnemy::settle(const Vec2& place, s32 frame) {
    Vec2 offset = place - centre();
    offset.y = columns[offset.y > kZero ? 0 : 1].offset.y + offset.y;
    settled_parts->append(create<EnemyPart>(owner, offset, this, frame));
}

GUEST_FUNCTION(80062E90, SolidPartEnemy::column_offset)
GUEST_FUNCTION(80063740, SimpleObject::destroy)
GUEST_FUNCTION(800637A0, pair_static_init<0x8039A7A8, 0x8039C850, 0x8039C810>)
