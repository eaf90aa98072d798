/*
 * Moves an enemy by interpolations that write straight into its position and velocity, and lets it
 * launch projectiles in step with its animation. In each update the scroll and the sweeps change
 * the position first, then the state function acts on the result, and the model is placed last.
 * The states go from start to main to dying. The launched child is handed to the stage and from
 * then on runs by itself, with a constant velocity, until it hits something or leaves the field.
 */
#include "guest/stage_objects/child_launcher_enemy.h"

#include "guest/display/interpolation.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kStart{0x80241280}, kMain{0x8024128C}, kDying{0x80241298};

constexpr Constant<f32> kZero{0x8039C788}, kUnit{0x8039C78C}, kMinusUnit{0x8039C79C};
constexpr Constant<f32> kHitPoints{0x8039C790}, kWeight{0x8039C7B4}, kModelScale{0x8039C794};
constexpr Constant<f32> kMiddleY{0x8039C798};
constexpr Constant<f32> kFirstDrift{0x8039C7A0}, kLastDrift{0x8039C7A4}, kDriftExponent{0x8039C7A8};
constexpr Constant<f32> kSweepHeight{0x8039C7AC}, kSweepExponent{0x8039C7B0};
constexpr Constant<f32> kLeftEnd{0x8039C7C4};
constexpr Constant<f32> kScatter{0x8039C7D0}, kSlowDown{0x8039C7D4};
constexpr Constant<f32> kMuzzleX{0x8039C7C8}, kChildVelocityX{0x8039C7CC}, kChildMargin{0x8039C7E8};

constexpr s32 kWorkAnimation = 152, kChildAnimation = 153, kDrawKey = 16;
constexpr s32 kPalette = 160;
constexpr s32 kSweepFrames = 60;
constexpr u32 kClosedFrames = 20;
constexpr s32 kDyingFrames = 45;
constexpr u32 kExplosionInterval = 5;
constexpr u32 kPoints = 500;

}  // namespace

GUEST_FUNCTION(80061400, ChildLauncherEnemy::construct)
void ChildLauncherEnemy::construct(PlayStage* owner_, const Vec2& place, s32 drifts_, s32 frames_ahead_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    dying_frames = 0;
    closed_frames = 0;
    start = place;
    drifts = u8(drifts_);
    side = kUnit;
    frames_ahead = frames_ahead_;
    hit_points = kHitPoints;
    sweeps = create<LockedList>(0);
    state_function = kStart;
}

GUEST_FUNCTION(80061530, ChildLauncherEnemy::destroy)
void* ChildLauncherEnemy::destroy(s32 flag) {
    // The list of sweeps isn't among the children; update ticks it by hand, and so it has to be
    // deleted by hand too.
    delete_node(sweeps);
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(800615D0, ChildLauncherEnemy::update)
void ChildLauncherEnemy::update() {
    update_base();
    // Taken before the scroll and the sweeps move it, so that lose can tell how far this frame
    // carried it.
    last_place = position;
    owner->apply_scroll(position);
    sweeps->tick();
    // The first call makes the model and the palette that the next lines need.
    state_function.call(this);
    model->set_position(position);
    model->set_palette(palette->current_palette());
}

GUEST_FUNCTION(80061690, ChildLauncherEnemy::state_start)
void ChildLauncherEnemy::state_start() {
    // The animation starts at speed zero, which matches the closed phase; work sets it going.
    model = add_model({2, kWorkAnimation, kStopAtEnd, kZero, kModelScale, kDrawKey});
    palette = create<PaletteCycle>(kPalette, kUnit);
    children.append(palette);
    if (drifts) start_drifting();
    set_weight(kWeight);
    state_function = kMain;
}

void ChildLauncherEnemy::start_drifting() {
    if (position.y < kMiddleY) side = kMinusUnit;
    // This only changes velocity.x over 60 frames. state_main adds the velocity to the position,
    // and only for a drifting one.
    children.append(
        create<ValueInterpAction>(&velocity.x, ValueInterp(kFirstDrift, kLastDrift, 60, kDriftExponent), 0));
    LockedList* sweep = make_sweep();
    // Ticks spent here put the first sweep ahead, so that drifting ones with different
    // frames_ahead move out of step. Zero still means one tick. Later sweeps come from state_main
    // without this.
    for ([[maybe_unused]] u32 i : times(frames_ahead + 1)) sweep->tick();
    sweeps->append(sweep);
}

LockedList* ChildLauncherEnemy::make_sweep() {
    // A negative side swaps the two ends. If the height were 40 and start.y 200, side 1 would go
    // from 240 to 160 and back, side -1 from 160 to 240 and back.
    f32 height = kSweepHeight * side, low = start.y + height, high = start.y - height;
    auto sweep = [&](f32 from, f32 to) {
        return create<ValueInterpAction>(&position.y, ValueInterp(from, to, kSweepFrames, kSweepExponent, 1), 0);
    };
    // The second half ends where the first began, so the next sweep joins on without a jump.
    return sequence({sweep(low, high), sweep(high, low)});
}

GUEST_FUNCTION(80061A30, ChildLauncherEnemy::state_main)
void ChildLauncherEnemy::state_main() {
    if (take_hit()) return lose();
    if (position.x < kLeftEnd) return finish();
    if (drifts) position += velocity;
    // The old sweep is used up, and the new one gets its first tick in the next update.
    if (sweeps->empty()) sweeps->append(make_sweep());
    work();
    Vec2i middle = floored(position);
    // The box isn't centred: 38 up and 30 down. At (100, 200) it covers 68 to 132 across and 162
    // to 230 down.
    add_hit_boxes({middle.x - 32, middle.y - 38, middle.x + 32, middle.y + 30}, kUnit);
}

void ChildLauncherEnemy::work() {
    if (phase == kClosed) {
        // The twentieth call opens it. The counter goes back to zero for the next time.
        if (++closed_frames < kClosedFrames) return;
        closed_frames = 0;
        model->set_speed(kUnit);
        phase = kOpening;
    } else if (!model->is_running()) {
        // The end of the opening is the turning point: the animation runs back and one child is
        // launched. The phase moves on in the same call, so there is no second launch.
        if (phase == kOpening) {
            model->set_speed(kMinusUnit);
            launch();
        }
        phase = phase == kOpening ? kClosing : kClosed;
    }
}

void ChildLauncherEnemy::launch() {
    sound_interface->play_sound(kSoundChildLaunched);
    owner->add_object(create<LauncherChild>(owner, position + Vec2{kMuzzleX, kZero}));
}

// It glides on the way that it was moving.
void ChildLauncherEnemy::lose() {
    sound_interface->play_sound(kSoundSolidLost);
    // Otherwise update would go on ticking the sweeps, and they would pull position.y away from
    // the glide.
    sweeps->clear();
    Vec2 moved = position - last_place;
    // state_main calls this before it adds the velocity, so the drift of this frame isn't in the
    // difference yet.
    if (drifts) moved += velocity;
    glide_heading = angle_of(moved);
    glide_speed = length(moved);
    owner->add_score(0, kPoints);
    dying_frames = kDyingFrames;
    state_function = kDying;
}

GUEST_FUNCTION(80062050, ChildLauncherEnemy::state_dying)
void ChildLauncherEnemy::state_dying() {
    // Counts before it compares, so lose has to set a count above zero.
    if (--dying_frames == 0) return finish();
    u32 frames = dying_frames;
    if (frames % kExplosionInterval == 0) {
        Vec2 place = position;
        owner->push_effect(make_puff(this, s32(frames / kExplosionInterval % 3), place, kScatter));
    }
    approach_float(glide_speed, kZero, kSlowDown);
    // Heading 0 points to negative y: a speed of 3 gives {0, -3}. The speed was lowered just
    // before, so the first frame of the glide is already slower than the last movement.
    Vec2 glide = turned({kZero, -glide_speed}, glide_heading);
    f32 direction = f32(random_generator->next_u32() % 360);
    position += glide + turned({kZero, kMinusUnit}, direction);
}

void LauncherChild::construct(PlayStage* owner_, const Vec2& place) {
    SimpleObject::construct(owner_, place, {kChildVelocityX, kZero});
    vtable = kTable;
    set_weight(kUnit);
}

GUEST_FUNCTION(80062430, LauncherChild::update)
void LauncherChild::update() {
    // The ending tests come first, so a child that ends in its first frame returns before it has a
    // model.
    if (hit_partner || is_off_field({kChildMargin, kChildMargin})) return finish();
    if (phase == kAppearing) {
        model = add_model({2, kChildAnimation, kLoop, kUnit, kModelScale, kDrawKey});
        phase = kFlying;
    } else if (terrain_hit({0, 0}) != 0) {
        return finish();
    }
    position += velocity;
    model->set_position(position);
    Vec2i middle = floored(position);
    // Set after the move, so the box lies where the model is drawn.
    add_hit_box(kAttack, {middle.x - 24, middle.y - 6, middle.x + 24, middle.y + 8}, kUnit);
}

GUEST_FUNCTION(800626E0, SimpleObject::destroy)
GUEST_FUNCTION(80062740, pair_static_init<0x8039A7A0, 0x8039C7EC, 0x8039C788>)
