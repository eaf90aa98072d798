#include "guest/stage_objects/map_bounds_enemy.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kAppear{0x8023FF08}, kReachOrbit{0x8023FF14}, kAttack{0x8023FF20}, kDying{0x8023FF2C};

constexpr Constant<f32> kZero{0x8039C1C8};
constexpr Constant<f32> kHitPoints{0x8039C1CC}, kWeight{0x8039C208}, kModelScale{0x8039C218};
constexpr Constant<f32> kStopped{0x8039C1C8};  // the stage's speed

// Its orbit
constexpr Constant<f32> kCentreX{0x8039C258}, kCentreY{0x8039C24C};
constexpr Constant<f32> kFirstRadius{0x8039C248}, kRadius{0x8039C24C}, kLastRadius{0x8039C260}, kRadiusStep{0x8039C208};
constexpr Constant<f32> kTwice{0x8039C218}, kPi{0x8039C25C}, kFullCircle{0x8039C240};

// How it is turned from its place on the circle; the others are upside down
constexpr Constant<f32> kUprightAngle{0x8039C24C}, kModelAngle{0x8039C250}, kGroundAngle{0x8039C254};
constexpr Constant<f32> kHalfTurn{0x8039C1E4};

// Its muzzle, and the lane in front of it
constexpr Constant<f32> kMuzzleX{0x8039C26C}, kMuzzleY{0x8039C268};
constexpr Constant<f32> kAimAngle{0x80230830}, kQuarterTurn{0x8039C1E0}, kLaneSide{0x8039C1D8};
constexpr Constant<f32> kAhead{0x8039C1F4}, kHalfLane{0x8039C264};

constexpr Constant<f32> kFirstDrift{0x8039C208}, kDriftStep{0x8039C274}, kJitter{0x8039C1F4};
constexpr Constant<f32> kWreckLength{0x8039C1F0}, kPuffRadius{0x8039C270};

constexpr s32 kOpenAnimation = 121, kDrawKey = 16;
constexpr Table<SolidShooter::Block> kBlocks{0x80230800};
constexpr u32 kBlockCount = 3;

}  // namespace

GUEST_FUNCTION(800481D0, MapBoundsEnemy::construct)
void MapBoundsEnemy::construct(PlayStage* owner_, const Vec2& place, const Vec2& scale_, s32 stay_frames_, f32 angle_,
                               f32 speed_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    scale = scale_;
    open = 0;
    countdown = 0;
    angle = angle_;
    drift = kZero;
    speed = speed_;
    radius = kFirstRadius;
    stay_frames = stay_frames_;
    hit_points = kHitPoints;
    state_function = kAppear;
    set_weight(kWeight);
    tasks = make_parallel_list(0);
    owner->stage_map()->set_speed(0, kStopped);
}

GUEST_FUNCTION(80048360, MapBoundsEnemy::destroy)
void* MapBoundsEnemy::destroy(s32 flag) {
    delete_node(tasks);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(80048410, MapBoundsEnemy::update)
void MapBoundsEnemy::update() {
    update_base();
    tasks->tick();
    state_function.call(this);
    model->set_rotation(angle + (is_upright() ? kUprightAngle : kModelAngle));
    model->set_position(position);
    add_blocks(kBlocks.begin(), kBlockCount, position, scale, angle + (is_upright() ? kUprightAngle : kGroundAngle));
}

bool MapBoundsEnemy::is_upright() { return scale.y > kZero; }

GUEST_FUNCTION(80048860, MapBoundsEnemy::state_appear)
void MapBoundsEnemy::state_appear() {
    move_to_orbit();
    model = add_model({2, kOpenAnimation, kStopAtEnd, kZero, kModelScale, kDrawKey});
    model->set_scale(scale * kModelScale);
    state_function = kReachOrbit;
}

void MapBoundsEnemy::move_to_orbit() { position = Vec2{kCentreX, kCentreY} + turned({kZero, -radius}, angle); }

// The smaller the circle, the faster it turns.
void MapBoundsEnemy::follow_orbit() {
    angle += speed / (kPi * (kTwice * radius)) * kFullCircle;
    move_to_orbit();
}

GUEST_FUNCTION(80048AE0, MapBoundsEnemy::state_reach_orbit)
void MapBoundsEnemy::state_reach_orbit() {
    follow_orbit();
    if (approach_float(radius, kRadius, kRadiusStep)) state_function = kAttack;
}

GUEST_FUNCTION(80048D40, MapBoundsEnemy::state_attack)
void MapBoundsEnemy::state_attack() {
    if (stay_frames != 0) --stay_frames;
    else if (approach_float(radius, kLastRadius, kRadiusStep)) return finish();
    Vec2 last = position;
    follow_orbit();
    velocity = position - last;

    if (is_destroyed()) {
        countdown = 45;
        drift = kFirstDrift;
        state_function = kDying;
    }
    if (countdown != 0) --countdown;
    else if (phase != kWatch) run_volley({countdown, shots_left, open}, kOpenAnimation, muzzle());
    else if (sees_player()) phase = kOpen;
    if (open) add_target(muzzle());
}

bool MapBoundsEnemy::sees_player() {
    f32 aim = angle + kAimAngle;
    Vec2 start = position + scaled(turned({kZero, kLaneSide}, kQuarterTurn + aim), scale);
    return is_in_lane(owner->player()->centre(), start, scaled(turned({kZero, kAhead}, aim), scale), kHalfLane);
}

Vec2 MapBoundsEnemy::muzzle() {
    return position + turned({kMuzzleX, kMuzzleY * scale.y}, is_upright() ? f32(angle) : angle + kHalfTurn);
}

// The wreck slides on along its last step, shaking, with puffs all over it.
GUEST_FUNCTION(80049BD0, MapBoundsEnemy::state_dying)
void MapBoundsEnemy::state_dying() {
    if (--countdown == 0) return finish();
    u32 frames = countdown;
    if (frames % 5 == 0) {
        f32 along = random_generator->next_float(kWreckLength * scale.y, kZero);
        Vec2 place = muzzle() + turned({along, kZero}, angle);
        owner->push_effect(make_puff(this, frames / 5 % 3, place, kPuffRadius));
    }
    approach_float(drift, kZero, kDriftStep);
    f32 direction = f32(random_generator->next_u32() % 360);
    position += velocity * drift + turned({kZero, kJitter}, direction);
}

GUEST_FUNCTION(80048400, SimpleObject::get_position)
