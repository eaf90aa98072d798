/*
 * Flies a member to the left at a steady speed while its height follows a sine wave. The construct
 * step settles the wave and an optional wait, init creates the model and palette, and fly then
 * moves it each frame. FormationMember::update calls these states and leaves the model alone while
 * it is still null.
 */
#include "guest/stage_objects/formation_enemy_b.h"

#include "guest/kernel/delegate.h"
#include "guest/object_framework/palette_cycle.h"

#include <cmath>

namespace {

constexpr Constant<Member> kInit{0x8023F7B8}, kFly{0x8023F7C4};

constexpr Constant<f32> kZero{0x8039BF68}, kUnit{0x8039BF7C};
constexpr Constant<f32> kUsualHeight{0x8039BF6C}, kUsualStep{0x8039BF70};
constexpr Constant<f32> kPi{0x8039BF74}, kHalfTurn{0x8039BF78};
constexpr Constant<f32> kSpeed{0x8039BF80}, kModelScale{0x8039BF80}, kWeight{0x8039BF80};

constexpr s32 kFlyAnimation = 10, kDrawKey = 16;

}  // namespace

// Each waits a little longer than the one before it.
GUEST_FUNCTION(8003C7F0, FormationEnemyB::construct)
void FormationEnemyB::construct(PlayStage* owner_, FormationGroup* group_, const Vec2& place, s32 delay, f32 side_,
                                f32 height, f32 step) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    model = nullptr;
    group = group_;
    side = side_;
    wave_phase = kZero;
    start = place;
    fire_timer.init(-1, 96, 0);
    // A height equal to zero means the usual one, so a flat wave can't be asked for.
    wave_height = height == kZero ? f32(kUsualHeight) : height;
    // From degrees to radians a frame: with a half turn of 180, a step of 9 gives pi / 20, or 40
    // frames a wave.
    wave_step = kPi * (step == kZero ? f32(kUsualStep) : step) / kHalfTurn;
    if (delay != 0) actions.append(wait(delay));
    state_function = kInit;
}

GUEST_FUNCTION(8003CA20, FormationEnemyB::init)
void FormationEnemyB::init() {
    model = add_model({1, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    palette = create<PaletteCycle>(0, kUnit);
    children.append(palette);
    speed = kSpeed;
    set_weight(kWeight);
    fire_timer.init(180 - 4 * rank_level, 96, 0);
    velocity = {-speed, kZero};
    state_function = kFly;
}

GUEST_FUNCTION(8003CB50, FormationEnemyB::fly)
void FormationEnemyB::fly() {
    if (was_hit()) return lose_formation_member(this, group);
    if (has_left_field()) return finish();
    position.x -= speed;
    // Worked out from the start rather than added up, so the height can't drift. The first frame
    // has phase 0 and lies exactly on the middle.
    position.y = start.y + side * (wave_height * f32(std::sin(f64(wave_phase))));
    wave_phase += wave_step;
    fire_timer.tick(this, 0);
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

GUEST_FUNCTION(8003CDD0, SimpleObject::destroy)
GUEST_FUNCTION(8003CE30, pair_static_init<0x8039A700, 0x8039BF84, 0x8039BF68>)
