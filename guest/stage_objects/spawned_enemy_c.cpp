#include "guest/stage_objects/spawned_enemy_c.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kInit{0x8023FA78}, kAct{0x8023FA84};

constexpr Constant<f32> kZero{0x8039C0A0}, kSpeed{0x8039C0A4}, kUnit{0x8039C0A8};
constexpr Constant<f32> kModelScale{0x8039C0AC}, kWeight{0x8039C0AC}, kFieldMargin{0x8039C0B0};
constexpr Constant<f32> kLowestTurnRate{0x8039C0A4}, kHighestTurnRate{0x8039C0EC};
constexpr Constant<f32> kLowestPhase{0x8039C0E0}, kHighestPhase{0x8039C0A8};
constexpr Constant<f32> kLowestStep{0x8039C0E4}, kHighestStep{0x8039C0E8};
constexpr Constant<f32> kHalfTurn{0x8039C0F4}, kPhaseScale{0x8039C100};
constexpr Constant<f32> kHeadingWave{0x8039C104}, kSpeedWave{0x8039C108};

constexpr s32 kFlyAnimation = 101, kDrawKey = 16;

f32 wave(f32 phase) { return f32(std::sin(f64(phase * kPhaseScale / kHalfTurn))); }

}  // namespace

GUEST_FUNCTION(800404E0, SpawnedEnemyC::construct)
void SpawnedEnemyC::construct(PlayStage* owner_, const Vec2& place, f32 heading_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    fire_timer.init(-1, 96, 0);
    wait_frames = 0;
    heading = heading_;
    speed = kSpeed;
    state_function = kInit;
    fire_timer.init(120 - 2 * rank_level, 16, 0);
    heading_phase = random_generator->next_float(kLowestPhase, kHighestPhase);
    heading_step = random_generator->next_float(kLowestStep, kHighestStep);
    speed_phase = random_generator->next_float(kLowestPhase, kHighestPhase);
    speed_step = random_generator->next_float(kLowestStep, kHighestStep);
}

GUEST_FUNCTION(80040620, SpawnedEnemyC::update)
void SpawnedEnemyC::update() {
    update_base();
    state_function.call(this);
    model->set_position(position);
}

// Of the two random numbers the first has no use any more, but the others come after it.
GUEST_FUNCTION(80040690, SpawnedEnemyC::init)
void SpawnedEnemyC::init() {
    random_generator->next_u32();
    model = add_model({2, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    bool up = heading == kZero;
    f32 rate = random_generator->next_float(kLowestTurnRate, kHighestTurnRate);
    velocity = {kZero, up ? -speed : f32(speed)};
    turn_rate = up ? rate : -rate;
    set_weight(kWeight);
    state_function = kAct;
}

GUEST_FUNCTION(80040800, SpawnedEnemyC::act)
void SpawnedEnemyC::act() {
    if (was_hit()) return shot_down({.points = 200, .palette = kExplosionPalette});
    position += velocity;
    owner->apply_scroll(position);
    if (wait_frames != 0) {
        --wait_frames;
    } else if (phase == kShootingAhead) {
        wait_frames = s32(30 + (random_generator->next_u32() & 7));
        velocity = turned({kZero, -speed}, heading);
        phase = kWeaving;
    } else if (phase == kWeaving) {
        weave();
        if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    }
    fire_timer.tick(this, 1);
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

void SpawnedEnemyC::weave() {
    heading += turn_rate;
    f32 bent = heading + kHeadingWave * wave(heading_phase);
    velocity = turned({kZero, -speed + kSpeedWave * wave(speed_phase)}, bent);
    heading_phase += heading_step;
    speed_phase += speed_step;
}

GUEST_FUNCTION(80040DF0, SimpleObject::always_one)
GUEST_FUNCTION(80040EC0, SimpleObject::destroy)
