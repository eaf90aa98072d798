/*
 * The height of this flyer is computed anew each frame from a sine about wave_middle, while x
 * advances by a fixed step. Construction notes the settings of its record, init() makes the model
 * and its colours, and act() then flies, fires and adds the hit boxes. Whatever moves the object
 * between two calls of act() is found by comparing its place with last_place.
 */
#include "guest/stage_objects/wave_shooter_enemy.h"

#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kInit{0x8023F6D8}, kAct{0x8023F6E4};

constexpr Constant<f32> kZero{0x8039BEE8}, kUnit{0x8039BEFC};
constexpr Constant<f32> kModelScale{0x8039BEF8}, kWeight{0x8039BEF8};
constexpr Constant<f32> kVelocityX{0x8039BF00};
constexpr Constant<f32> kWaveStep{0x8039BEEC}, kWaveHeight{0x8039BF0C};
constexpr Constant<f32> kPi{0x8039BF04}, kHalfTurn{0x8039BF08};

constexpr s32 kFlyAnimation = 9, kDrawKey = 16;

}  // namespace

GUEST_FUNCTION(8003B770, WaveShooterEnemy::construct)
void WaveShooterEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    wave_step = kWaveStep;
    wave_middle = place;
    fire_timer.init(-1, 96, 0);
    last_place = position;
    carries_item = record->carries_item();
    // The starting angle: 90 starts it at wave_middle.y + kWaveHeight.
    wave_phase = f32(record->param_a);
    state_function = kInit;
}

GUEST_FUNCTION(8003B890, WaveShooterEnemy::update)
void WaveShooterEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    // Scrolled along with position, so that scrolling alone doesn't look like a push.
    owner->apply_scroll(last_place);
    state_function.call(this);
    model->set_position(position);
    model->set_palette(palette->current_palette());
}

GUEST_FUNCTION(8003B920, WaveShooterEnemy::init)
void WaveShooterEnemy::init() {
    model = add_model({1, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    palette = create<PaletteCycle>(carries_item ? 32 : 0, kUnit);
    children.append(palette);
    // Replaces the -1 from construct(). Level 0 gives 180, level 10 gives 140: a higher rank
    // shortens it.
    fire_timer.init(180 - 4 * rank_level, 96, 0);
    set_weight(kWeight);
    state_function = kAct;
}

GUEST_FUNCTION(8003BA40, WaveShooterEnemy::act)
void WaveShooterEnemy::act() {
    if (was_hit()) return shot_down({.points = 200, .drops_item = carries_item});
    if (position.x == last_place.x && position.y == last_place.y) {
        if (has_left_field_sides()) return finish();
    } else {
        // If last_place.y is 100 and position.y is now 110, the difference is -10 and the middle
        // moves down by 10.
        wave_middle -= last_place - position;
    }
    velocity = {kVelocityX, kZero};
    position.x += kVelocityX;
    // Ticks between the two movements: x is already new, the height is still that of the last
    // frame.
    fire_timer.tick(this, 0);
    position.y = wave_middle.y + kWaveHeight * f32(std::sin(f64(wave_phase * kPi / kHalfTurn)));
    wave_phase += wave_step;
    // Has to follow both movements, or its own flight would count as a push in the next frame.
    last_place = position;
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

GUEST_FUNCTION(8003BD00, SimpleObject::destroy)
GUEST_FUNCTION(8003BD60, pair_static_init<0x8039A6F0, 0x8039BF10, 0x8039BEE8>)
