/*
 * Runs a turret that turns its barrel towards the player and fires along it. Both constructors
 * share begin() and differ in the carrier: without one the turret scrolls with the stage, with one
 * its position is an offset that origin() turns into a place on the field. The first update()
 * creates the model through init(); later ones go to state_track(), which handles hits, aims,
 * fires when the timer says so and registers the hit boxes.
 */
#include "guest/stage_objects/pattern_shooter_enemy.h"

#include "guest/data/game_params.h"
#include "guest/data/palette_manager.h"
#include "guest/display/model_instance_b.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kZero{0x8039BE60}, kModelScale{0x8039BE7C}, kWeight{0x8039BE7C}, kHitStrength{0x8039BE94};
constexpr Constant<f32> kLeftmost{0x8039BE64}, kRightmost{0x8039BE6C}, kFastestTurn{0x8039BE88};  // of the barrel
constexpr Constant<f32> kLeftEnd{0x8039BE80};
constexpr Constant<f32> kCentreHeight{0x8039BE68}, kForward{0x8039BE84};
constexpr Constant<f32> kPivotHeight{0x8039BE8C}, kBarrelLength{0x8039BE90};
constexpr Constant<Member> kInit{0x8023F5E8}, kInitCarried{0x8023F5F4}, kTrack{0x8023F600};

constexpr s32 kDrawKey = 16;

// Pictures of 17 barrel angles, from left to right and on in a second row.
struct Look {
    u32 texture;
    s32 top, columns;
    u32 item_palette;  // when it carries one

    // With 9 columns and top 80, picture 8 is at (128, 80), picture 9 at (0, 96) and picture 16 at
    // (112, 96). With 16 columns just the last picture falls into the second row.
    Vec2i picture(s32 number) const { return {number % columns * 16, top + number / columns * 16}; }
};
constexpr s32 kDegreesToPicture = 11;

const Look& look_of(PlayStage* stage) {
    static constexpr Look kUsual{1, 80, 9, 32}, kSecondStage{2, 0, 9, 128}, kFourthStage{2, 216, 16, 192};
    return stage->stage == 2 ? kSecondStage : stage->stage == 4 ? kFourthStage : kUsual;
}

}  // namespace

void PatternShooterEnemy::begin(PlayStage* owner_, const Vec2& place, f32 angle) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    mounting_angle = angle;
    barrel_angle = angle + kLeftmost;
    unused_212 = 0;
    // The value shrinks by 3 per rank level: 200 at level 0, 170 at level 10.
    fire_timer.init(200 - 3 * owner->rank_level(), 0, 0);
}

GUEST_FUNCTION(80038510, constructor<PatternShooterEnemy, PlayStage*, const Vec2&, u8, const PlacementRecord*, f32>)
void PatternShooterEnemy::construct(PlayStage* owner_, const Vec2& place, u8 other_look_, const PlacementRecord* record,
                                    f32 angle) {
    begin(owner_, place, angle);
    carries_item = record->carries_item();
    other_look = other_look_;
    carrier = nullptr;
    state_function = kInit;
}

GUEST_FUNCTION(80038630, constructor<PatternShooterEnemy, PlayStage*, SimpleObject*, const Vec2&, s32, u8, f32>)
void PatternShooterEnemy::construct(PlayStage* owner_, SimpleObject* carrier_, const Vec2& place, s32, u8 carries_item_,
                                    f32 angle) {
    begin(owner_, place, angle);
    carries_item = carries_item_;
    other_look = 0;
    carrier = carrier_;
    state_function = kInitCarried;
}

GUEST_FUNCTION(80038920, PatternShooterEnemy::update)
void PatternShooterEnemy::update() {
    update_base();
    // A carried turret moves through origin() instead; scrolling its offset as well would shift it
    // against its carrier.
    if (!carrier) owner->apply_scroll(position);
    // Has to come before the model is placed, since in the first update this call is what creates
    // the model.
    state_function.call(this);
    model->set_position(position + origin());
}

GUEST_FUNCTION(80038A00, PatternShooterEnemy::init)
void PatternShooterEnemy::init() {
    set_weight(kWeight);
    const Look& look = look_of(owner);
    // Picture 0 is the leftmost barrel angle; aim() picks the fitting one from the next update on.
    Vec2i first = look.picture(0);
    model = create<ModelInstanceB>(ImageRect{look.texture, first.x, first.y, 16, 16, 8, 16, 0});
    model->set_scale(kModelScale);
    model->set_key(kDrawKey);
    model->set_rotation(mounting_angle);
    model->set_palette(carries_item ? palette_manager->convert(look.item_palette) : nullptr);
    children.append(model);
    state_function = kTrack;
}

GUEST_FUNCTION(80038BA0, PatternShooterEnemy::state_track)
void PatternShooterEnemy::state_track() {
    // One hit is enough, as no hit points are counted here. The return skips aiming, firing and
    // the hit boxes.
    if (was_hit()) {
        u32 palette = other_look ? kExplosionPalette : 0;
        return shot_down({.points = 200, .drops_item = carries_item, .palette = palette}, kSoundShooterLost);
    }
    if (position.x < kLeftEnd) return finish();
    aim();
    if (fire_timer.tick(nullptr, 0)) fire();
    add_hit_boxes(Rect::around(floored(centre()), 16, 16), kHitStrength);
}

void PatternShooterEnemy::aim() {
    // barrel_angle is relative to the mounting, so the two are added to get the direction on the
    // field.
    Vec2 barrel = turned({kZero, kForward}, mounting_angle + barrel_angle);
    auto [step, side] = bearing(this, barrel, owner->player()->get_position() - centre());
    // The negated test also catches a NaN, which fails every comparison, and replaces it with the
    // limit.
    if (!(step < kFastestTurn)) step = kFastestTurn;  // in old recordings it can be no number
    barrel_angle = std::clamp<f32>(barrel_angle + (side > kZero ? step : -step), kLeftmost, kRightmost);
    // Shifts -90 to 90 degrees to 0 to 180 and divides by 11: -90 gives picture 0, 0 gives 8 and
    // 90 gives 16, the last one.
    model->set_source_origin(look_of(owner).picture((to_s32(barrel_angle) + 90) / kDegreesToPicture));
}

void PatternShooterEnemy::fire() {
    PlayerObject* player = owner->player();
    Vec2 distance = player->centre() - centre();
    // The squared distance is compared, so hold_fire_distance must be a square too: 1600 holds
    // fire within 40 units. The shot is dropped, not put off, as nothing here tries again before
    // the timer's next signal.
    if (!(dot(distance, distance) > game_params->hold_fire_distance)) return;
    f32 angle = mounting_angle + barrel_angle;
    // The pivot turns with the mounting alone, the barrel with the sum of both angles. The
    // carrier's position is added once, at the muzzle.
    Vec2 pivot = position + turned({kZero, kPivotHeight}, mounting_angle);
    Vec2 muzzle = pivot + turned({kZero, kBarrelLength}, angle) + origin();
    s32 variant = call<vt::shot_variant>();
    owner->add_object(create<EnemyBullet>(owner, muzzle, variant, angle, bullet_speed_scaled(rank_level)));
}

Vec2 PatternShooterEnemy::origin() { return carrier ? carrier->get_position() : Vec2{}; }

GUEST_FUNCTION(80038750, PatternShooterEnemy::centre)
Vec2 PatternShooterEnemy::centre() { return position + turned({kZero, kCentreHeight}, mounting_angle) + origin(); }

GUEST_FUNCTION(80038740, PatternShooterEnemy::shot_variant)
GUEST_FUNCTION(800394E0, SimpleObject::destroy)
GUEST_FUNCTION(80039540, pair_static_init<0x8039A6E0, 0x8039BE98, 0x8039BE60>)
