#include "guest/stage_objects/spawned_enemy_a.h"

#include "guest/data/palette_manager.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kInit{0x8023FA48}, kAct{0x8023FA54};

constexpr Constant<f32> kZero{0x8039C0A0}, kSpeed{0x8039C0A4}, kUnit{0x8039C0A8};
constexpr Constant<f32> kModelScale{0x8039C0AC}, kWeight{0x8039C0AC}, kFieldMargin{0x8039C0B0};

constexpr s32 kFlyAnimation = 11, kOtherAnimation = 157, kDrawKey = 16;

}  // namespace

GUEST_FUNCTION(8003F7C0, SpawnedEnemyA::construct)
void SpawnedEnemyA::construct(PlayStage* owner_, const Vec2& place, s32 look_, f32 direction_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    direction = direction_;
    speed = kSpeed;
    palette_step = 0;
    wait_frames = 8;
    look = look_;
    fire_timer.init(-1, 96, 0);
    state_function = kInit;
}

GUEST_FUNCTION(8003F8A0, SpawnedEnemyA::update)
void SpawnedEnemyA::update() {
    update_base();
    state_function.call(this);
    model->set_position(position);
}

GUEST_FUNCTION(8003F910, SpawnedEnemyA::init)
void SpawnedEnemyA::init() {
    if (look == 0) model = add_model({1, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    else model = add_model({2, kOtherAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    fire_timer.init(200 - 4 * rank_level, 16, 0);
    velocity = {kZero, direction == kZero ? -speed : f32(speed)};
    set_weight(kWeight);
    state_function = kAct;
}

GUEST_FUNCTION(8003FA50, SpawnedEnemyA::act)
void SpawnedEnemyA::act() {
    if (was_hit() && take_damage(hit_strength)) return shot_down({.points = 200});
    position += velocity;
    owner->apply_scroll(position);
    if (phase == kFindingHeight && wait_frames != 0) {
        --wait_frames;
    } else if (phase == kFindingHeight) {
        Vec2 player = owner->player()->get_position();
        if (has_reached(player.y)) {
            velocity = {position.x > player.x ? -speed : f32(speed), kZero};
            phase = kAttacking;
        }
    } else if (phase == kAttacking && is_off_field({kFieldMargin, kFieldMargin})) {
        return finish();
    }
    fire_timer.tick(this, 0);
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
    model->set_palette(palette_manager->convert(next_palette_step(palette_step)));
}

bool SpawnedEnemyA::has_reached(f32 height) { return direction == kZero ? position.y <= height : position.y >= height; }

GUEST_FUNCTION(80040E00, SimpleObject::destroy)
GUEST_FUNCTION(80040F20, pair_static_init<0x8039A728, 0x8039C0E8, 0x8039C0A0>)
