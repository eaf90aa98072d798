#include "guest/stage_objects/spawned_enemy_b.h"

#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kInit{0x8023FA60}, kAct{0x8023FA6C};

constexpr Constant<f32> kZero{0x8039C0A0}, kSpeed{0x8039C0A4}, kUnit{0x8039C0A8};
constexpr Constant<f32> kModelScale{0x8039C0AC}, kWeight{0x8039C0AC};

// The heights that those of one group spread over, along a power curve.
constexpr Constant<f32> kUpwards{0x8039C0C0}, kNearDistance{0x8039C0C8};
constexpr Constant<f32> kFarAbove{0x8039C0C4}, kFarBelow{0x8039C0CC};
constexpr Constant<f64> kSpreadExponent{0x8039C0D0};

constexpr s32 kFlyAnimation = 157, kDrawKey = 16;
constexpr s32 kPalette = 160;

}  // namespace

// A group of one has no spread: its height is not a number, so it never turns and flies straight on.
GUEST_FUNCTION(8003FE70, SpawnedEnemyB::construct)
void SpawnedEnemyB::construct(PlayStage* owner_, const Vec2& place, const Vec2& direction, u32 index_, u32 count) {
    StageObject::construct(owner_, place, direction);
    vtable = kTable;
    index = index_;
    speed = kSpeed;
    wait_frames = 0;
    fire_timer.init(-1, 96, 0);
    velocity = direction * speed;

    bool up = direction.y < kUpwards;
    f32 near = up ? place.y - kNearDistance : place.y + kNearDistance;
    f32 far = up ? kFarAbove : kFarBelow;
    f32 share = f32(std::pow(f64(f32(index_) / f32(count - 1)), kSpreadExponent));
    target_height = std::fma(near - far, share, far);
    last_height = position.y;
    state_function = kInit;
}

GUEST_FUNCTION(80040020, SpawnedEnemyB::update)
void SpawnedEnemyB::update() {
    update_base();
    state_function.call(this);
    model->set_position(position);
    last_height = position.y;
    model->set_palette(palette->current_palette());
}

GUEST_FUNCTION(800400A0, SpawnedEnemyB::init)
void SpawnedEnemyB::init() {
    set_weight(kWeight);
    model = add_model({2, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    palette = create<PaletteCycle>(kPalette, kUnit);
    children.append(palette);
    fire_timer.init(72 - 2 * rank_level, 16, 0);
    state_function = kAct;
}

GUEST_FUNCTION(800401B0, SpawnedEnemyB::act)
void SpawnedEnemyB::act() {
    if (was_hit() && take_damage(hit_strength)) return shot_down({.points = 200});
    if (has_left_field()) return finish();
    position += velocity;
    if (wait_frames != 0) {
        --wait_frames;
        owner->apply_scroll(position);
    } else {
        follow_course();
    }
    fire_timer.tick(this, 0);
    add_hit_boxes(Rect::around(floored(position), 12, 10), kUnit);
}

// Until it turns towards the player it keeps its place in the stage.
void SpawnedEnemyB::follow_course() {
    if (phase == kSpreading) {
        if ((last_height >= target_height) != (position.y >= target_height)) {
            velocity = {kZero, kZero};
            wait_frames = 60;
            phase = kStopped;
        }
        owner->apply_scroll(position);
    } else if (phase == kStopped) {
        velocity = {position.x >= owner->player()->get_position().x ? -speed : f32(speed), kZero};
        owner->apply_scroll(position);
        phase = kAttacking;
    }
}

GUEST_FUNCTION(80040E60, SimpleObject::destroy)
