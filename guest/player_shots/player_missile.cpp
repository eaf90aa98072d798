/*
 * Flies a missile by a state function: launch sets up velocity and model, then hands over to
 * fly_drop or fly_follow_terrain for the rest of the flight. Both fly states look for a hit, move,
 * look at the terrain and then record an attack for the frame. Along the ground, a feeler point
 * beside the missile decides between sinking, running on and climbing. A strike ends a dropping
 * missile at once, while one along the ground goes through detonate, which may create blasts.
 */
#include "guest/player_shots/player_missile.h"

#include "guest/data/game_params.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/player_shots/missile_blast.h"
#include "guest/player_shots/projectile_images.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

constexpr Constant<f32> kZero{0x8039BB18}, kUnit{0x8039BB28}, kModelScale{0x8039BB54}, kStrength{0x8039BB54};
constexpr Constant<f32> kScatter{0x8039BB58}, kFieldMargin{0x8039BB5C}, kHighest{0x8039BB84}, kLowest{0x8039BB88};
constexpr Constant<Member> kLaunch{0x8023EA50}, kFlyDrop{0x8023EA5C}, kFlyFollowTerrain{0x8023EA68};

// Along the ground; angles are in degrees, 0 is to the right
constexpr Constant<f32> kSpeed{0x8039BB20}, kUpgradedSpeed{0x8039BB1C};
constexpr Constant<f32> kFeelDown{0x8039BB28}, kFeelUp{0x8039BB24};
constexpr Constant<f32> kLaunchDown{0x8039BB40}, kLaunchUp{0x8039BB3C};
constexpr Constant<f32> kSteepest{0x8039BB40}, kSinkTurn{0x8039BB78}, kLookAhead{0x8039BB58};
constexpr Constant<f32> kClimbStep{0x8039BB28}, kLevelTurn{0x8039BB7C};
constexpr Constant<f32> kHeightAboveGround{0x8039BB20}, kHeightBelowCeiling{0x8039BB94};
constexpr Constant<f32> kFrameShift{0x8039BB8C}, kFrameWidth{0x8039BB90};
constexpr Constant<f32> kDustScale{0x8039BB54}, kMirroredDustScale{0x8039BB80};

// Dropping
constexpr Constant<f32> kFirstFall{0x8039BB2C}, kUpgradedFactor{0x8039BB30};
constexpr Constant<f32> kFallStep{0x8039BB38}, kUpgradedFallStep{0x8039BB34};
constexpr Constant<f32> kFastestFall{0x8039BB64}, kFastestRise{0x8039BB60}, kDropHeight{0x8039BB20};

constexpr Constant<f32> kNearestBlast{0x8039BB64}, kFarthestBlast{0x8039BB5C}, kBlastTurn{0x8039BB68};

constexpr u32 kDetonatesMissiles = 4;  // of an object that acts as ground
constexpr s32 kDustKey = 24, kDustInterval = 5;

GUEST_FUNCTION(8002A260, PlayerMissile::construct)
void PlayerMissile::construct(PlayStage* owner_, const Vec2& place, u8 upwards_, u8 bursts_, s32 upgraded_,
                              u8 flight_) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    kind = bursts_ ? kBurstingMissile : kMissile;
    dust_countdown = 0;
    upwards = upwards_;
    bursts = bursts_;
    upgraded = upgraded_;
    flight = flight_;
    speed = upgraded ? kUpgradedSpeed : kSpeed;
    // The feeler lies on the side of the surface that the missile follows. Its y is also a factor
    // of the steepest angle in sink, so it decides which way the missile turns.
    feeler = {kZero, upwards ? kFeelUp : kFeelDown};
    set_weight(kUnit);
    image = &kPlayerSideCells[known_ship_kind(owner->player()->ship_kind)];
    state_function = kLaunch;
}

GUEST_FUNCTION(8002A3B0, PlayerMissile::update)

GUEST_FUNCTION(8002A3E0, PlayerMissile::launch)
void PlayerMissile::launch() {
    if (flight == kAlongGround) {
        velocity = turned({speed, kZero}, upwards ? kLaunchUp : kLaunchDown);
        state_function = kFlyFollowTerrain;
    } else {
        // A dropping missile starts from the same numbers either way: they are worked out for
        // falling, and the vertical part changes its sign for the twin that goes upwards.
        velocity = {game_params->missile_speed, kFirstFall};
        if (upgraded) velocity = velocity * kUpgradedFactor;
        if (upwards) velocity.y = -velocity.y;
        // From here on speed is the change of velocity.y per frame, no longer a speed along the
        // path. approach_float in fly_drop takes it as its step.
        speed = upgraded ? kUpgradedFallStep : kFallStep;
        state_function = kFlyDrop;
    }
    model = add_sprite(*image, kModelScale);
    model->set_rotation(heading());
    // The new state runs in the same update, so the missile already moves in its first frame.
    state_function.call(this);
}

GUEST_FUNCTION(8002A710, PlayerMissile::fly_drop)
void PlayerMissile::fly_drop() {
    if (hit_partner) return strike(struck_hard());
    position += velocity;
    // The field is tested before the terrain, so a missile that leaves it ends without a spark.
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    if (terrain_hit({0, 0})) return strike(true);
    approach_float(velocity.y, upwards ? kFastestRise : kFastestFall, speed);
    model->set_rotation(heading());
    model->set_position(position - Vec2{kZero, kDropHeight});
    add_hit_box();
}

GUEST_FUNCTION(8002AE90, PlayerMissile::fly_follow_terrain)
void PlayerMissile::fly_follow_terrain() {
    if (hit_partner) return strike(struck_hard());
    // This catches a missile that climb couldn't free in the frame before: it is still in the
    // ground, and strikes before it moves again.
    if (terrain_hit({0, 0})) return strike(true);
    position += velocity;
    // There are three cases after the move. Without ground at the feeler it sinks; with ground
    // there but not at its own place it runs on as it is; with ground at both it climbs.
    if (!ground_at(position + feeler)) {
        sink();
    } else {
        u32 ground = terrain_hit({0, 0});
        if (ground & kDetonatesMissiles) {
            strike(true);
            return finish();
        }
        if (ground) climb();
        leave_dust();
    }
    if (has_gone()) return finish();

    if (game_params->rotated_projectiles) {
        model->set_rotation(heading());
    } else {
        s32 frame = s32(to_u32((heading() + kFrameShift) / kFrameWidth));
        model->set_source_origin({16 * frame, kPlayerSideCells[known_ship_kind(game_params->ship_kind)].y});
    }
    model->set_position(position - Vec2{kZero, upwards ? kHeightBelowCeiling : kHeightAboveGround});
    add_hit_box();
}

// Turns to the ground, unless that way is blocked.
void PlayerMissile::sink() {
    // The model's rotation keeps the flight angle from frame to frame. This works on a copy, which
    // is written back only if the way is clear.
    be_f32 angle = model->get_rotation();
    approach_float(angle, feeler.y * kSteepest, kSinkTurn);
    // The point looked at lies ahead in the new direction. If there is ground, angle and velocity
    // both stay as they were, so the missile doesn't turn into a surface that it would strike.
    if (ground_at(position + feeler + turned({kLookAhead, kZero}, angle))) return;
    model->set_rotation(angle);
    velocity = turned({speed, kZero}, angle);
}

// Out of the ground, by as much as it sank in this frame. If that isn't enough it strikes.
void PlayerMissile::climb() {
    Vec2 place = position;
    f32 step;
    // The last step is cut to what is left: for a depth of 2.5 and steps of 1 it tries 1, 2 and
    // 2.5. When it runs level the depth is 0 and nothing is tried, so a wall ahead makes it strike
    // in the next update.
    for (f32 depth = std::abs(velocity.y); depth > kZero; depth -= step) {
        step = std::min<f32>(depth, kClimbStep);
        place.y += upwards ? step : -step;
        if (ground_at(place)) continue;
        position.y = place.y;
        be_f32 angle = model->get_rotation();
        approach_float(angle, kZero, kLevelTurn);
        model->set_rotation(angle);
        // The velocity is level at once, while the angle above turns by one step. If there is no
        // ground at the feeler afterwards, sink goes on from the kept angle.
        velocity = turned({speed, kZero}, kZero);
        return;
    }
}

void PlayerMissile::leave_dust() {
    // The countdown starts at 0, so the first call leaves dust. After that the values 5 to 1
    // return and 0 makes the next one, which is every sixth call. Frames without ground at the
    // feeler don't count.
    if (dust_countdown-- != 0) return;
    dust_countdown = kDustInterval;
    EffectObject* dust = make_scaled_dust(owner, position - velocity, kUnit, kDustScale, kMirroredDustScale);
    dust->set_tint_source(owner);
    dust->set_key(kDustKey);
    owner->push_effect(dust);
}

bool PlayerMissile::has_gone() {
    StageMap* map = owner->stage_map();
    f32 y = position.y - map->scroll.y;
    // The height is taken relative to the scroll, since position is in the map's coordinates. A
    // map that wraps has no upper or lower end here, and the field test alone decides.
    if (!map->wraps && (y < kHighest || y > kLowest)) return true;
    return is_off_field({kFieldMargin, kFieldMargin});
}

void PlayerMissile::strike(bool hard) {
    spark(position, hard, kScatter);
    // This way out comes before the finish below, because detonate has to keep the missile for a
    // while. A dropping missile doesn't get there, so bursts makes no blasts for it.
    if (flight == kAlongGround) return detonate();
    model->hide();
    finish();
}

void PlayerMissile::add_hit_box() { add_attack(truncated(position), {-4, -8, 8, 4}, kStrength); }

// It stays, hidden, until its blasts are over. As long as it is there its firer can't launch the next.
GUEST_FUNCTION(8002AA70, PlayerMissile::detonate)
void PlayerMissile::detonate() {
    model->hide();
    if (!bursts) return actions.append_all({wait(8), finish_later(this)});
    auto* blasts = make_parallel_list(0);
    f32 angle = f32(random_generator->next_u32() % 360);
    for (s32 i = 0; i < 3; ++i) {
        f32 distance = random_generator->next_float(kNearestBlast, kFarthestBlast);
        // All three blasts are created now and differ in their delays of 0, 10 and 20. Each has
        // its own random distance, and the angle goes on by a fixed turn, so they spread around
        // the point of the strike.
        blasts->append(create<MissileBlast>(owner, position + turned({kZero, distance}, angle), 10 * i));
        angle += kBlastTurn;
    }
    children.append(blasts);
    // The missile finishes when the list has run empty, so the longest delay and animation decide
    // how long it stays.
    actions.append_all({wait_until_empty(blasts), finish_later(this)});
}

GUEST_FUNCTION(8002C350, SimpleObject::destroy)
