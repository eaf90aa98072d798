/*
 * Drives an enemy that hangs still until the player is near, then drifts, rests and sometimes
 * splits in two. Each update ticks the tweens, calls the state function and then places the model.
 * The states go from init to wait to wander, and within wander the phase picks the step.
 * wait_frames is shared by the phases, so whatever starts a count sets it anew.
 */
#include "guest/stage_objects/self_spawning_enemy.h"

#include "guest/data/palette_manager.h"
#include "guest/display/interpolation.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kInit{0x80240178}, kWait{0x80240184}, kWander{0x80240190};

constexpr Constant<f32> kZero{0x8039C288}, kUnit{0x8039C294};
constexpr Constant<f32> kModelScale{0x8039C2A0}, kWeight{0x8039C2A0};
constexpr Constant<f32> kNear{0x8039C2B0}, kFieldMargin{0x8039C298};

constexpr Constant<f32> kMostLeft{0x8039C2B4}, kMostRight{0x8039C2B8};  // of the player
constexpr Constant<f32> kDriftVelocity{0x8039C2BC}, kDriftExponent{0x8039C2D0};

// A split: how both jump, and how they fly apart
constexpr Constant<f32> kJumpX{0x8039C29C}, kJumpY{0x8039C2D4}, kHalfX{0x8039C2D8}, kHalfY{0x8039C29C};
constexpr Constant<f32> kAway{0x8039C28C}, kAwayOtherwise{0x8039C290};
constexpr s32 kSeparationFrames = 16;

constexpr s32 kFloatAnimation = 102, kBudAnimation = 103, kDrawKey = 35;
constexpr u32 kItemPalette = 128;

}  // namespace

GUEST_FUNCTION(8004A840, constructor<SelfSpawningEnemy, PlayStage*, const Vec2&, const PlacementRecord*>)
void SelfSpawningEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    start(owner_, place);
    wait_frames = 0;
    splits_left = s32(record->param_a);
    carries_item = record->carries_item();
}

// It waits for the player like a new one, before it flies off.
void SelfSpawningEnemy::construct(SelfSpawningEnemy* other_half) {
    // split has already made its jump when this reads the position, so the offset is from the
    // place after it.
    start(other_half->owner, other_half->position + Vec2{kHalfX, kHalfY});
    splits_left = other_half->splits_left;
    carries_item = other_half->carries_item;
    // The phase and velocity set here lie idle through init and wait, and take effect when wander
    // begins.
    fly_apart({kAway, kAwayOtherwise});
}

void SelfSpawningEnemy::start(PlayStage* owner_, const Vec2& place) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    unused_189 = 0;
    state_function = kInit;
    movements = make_parallel_list(0);
}

GUEST_FUNCTION(8004A960, SelfSpawningEnemy::destroy)
void* SelfSpawningEnemy::destroy(s32 flag) {
    // The tweens write to this object's velocity and the list isn't among its children, so it has
    // to be deleted here, before the base goes.
    delete_node(movements);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(8004A9F0, SelfSpawningEnemy::update)
void SelfSpawningEnemy::update() {
    // Ticking first gives the state this frame's velocity, and lets kDrift see in the same frame
    // that its tween has ended.
    movements->tick();
    state_function.call(this);
    // The first state is init, which makes the model, so it is there by now.
    model->set_position(position);
}

GUEST_FUNCTION(8004AA80, SelfSpawningEnemy::init)
void SelfSpawningEnemy::init() {
    model = add_model({2, kFloatAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_palette(carries_item ? palette_manager->convert(kItemPalette) : nullptr);
    state_function = kWait;
}

GUEST_FUNCTION(8004AD10, SelfSpawningEnemy::wait)
void SelfSpawningEnemy::wait() {
    if (is_lost()) return shot_down(death());
    owner->apply_scroll(position);
    // Only the horizontal distance counts, however far above or below the player is.
    if (std::abs(owner->player()->get_position().x - position.x) < kNear) {
        set_weight(kWeight);
        state_function = kWander;
    }
    add_hit_boxes(8);
}

GUEST_FUNCTION(8004AF10, SelfSpawningEnemy::wander)
void SelfSpawningEnemy::wander() {
    if (is_lost()) {
        die_with_sound(death());
        sound_interface->play_sound(kSoundEnemyLost);
        return finish();
    }
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    run_phase();
    // The velocity counts in each phase, but the scroll is applied only while it rests, splits or
    // separates. During a drift it moves by its velocity alone.
    position += velocity;
    add_hit_boxes(16);
}

void SelfSpawningEnemy::run_phase() {
    switch (phase) {
    case kAim: return aim();
    case kDrift:
        // The end of the tween ends the drift; wait_frames isn't counted down here.
        if (!movements->empty()) return;
        wait_frames = 0;
        phase = kStop;
        return;
    case kStop:
        velocity = {kZero, kZero};
        phase = kRest;
        // From 40 to 79 frames: a random 125 leaves 5 and gives 45. Falling through makes this
        // update the first of the rest.
        wait_frames = s32(random_generator->next_u32() % 40 + 40);
        [[fallthrough]];
    case kRest:
        if (wait_frames == 0) return decide();
        --wait_frames;
        return owner->apply_scroll(position);
    case kBud:
        model->play(kBudAnimation, kStopAtEnd, 0, kUnit);
        phase = kSplit;
        return;
    case kSplit:
        owner->apply_scroll(position);
        // The split waits for the bud animation, which must therefore stop at its end and not
        // loop.
        if (!model->is_running()) split();
        return;
    case kSeparate:
        owner->apply_scroll(position);
        if (wait_frames == 0) phase = kStop;
        else --wait_frames;
        return;
    }
}

void SelfSpawningEnemy::aim() {
    f32 error = random_generator->next_float(kMostLeft, kMostRight);
    f32 angle = angle_to(owner->player()) + error;
    // From 90 to 149 frames: a random 125 leaves 5 and gives 95. It serves as the length of the
    // tween.
    wait_frames = s32(random_generator->next_u32() % 60 + 90);
    movements->append(make_tween(&velocity, turned({kZero, kDriftVelocity}, angle), wait_frames, kDriftExponent, 0, 1));
    phase = kDrift;
}

void SelfSpawningEnemy::decide() {
    // One time in five, while splits are left. With none left no random number is drawn, so
    // swapping the two tests would change the numbers that others get from the generator.
    bool splits = splits_left > 0 && random_generator->next_u32() % 5 == 0;
    // Lowered before the split, so the new half copies the lower number. Starting with 2, both
    // halves have 1, and their four halves have 0.
    if (splits) --splits_left;
    phase = splits ? kBud : kAim;
}

void SelfSpawningEnemy::split() {
    model->play(kFloatAnimation, kLoop, 0, kUnit);
    // The jump comes before the other half is made, because that one takes its place from this
    // position.
    position += {kJumpX, kJumpY};
    owner->add_object(create<SelfSpawningEnemy>(this));
    fly_apart({kAwayOtherwise, kAway});
}

void SelfSpawningEnemy::fly_apart(const Vec2& velocity_) {
    velocity = velocity_;
    wait_frames = kSeparationFrames;
    phase = kSeparate;
}

// At the stage's end all of them go.
bool SelfSpawningEnemy::is_lost() { return was_hit() || owner->ending; }

Death SelfSpawningEnemy::death() { return {.points = 200, .drops_item = carries_item, .palette = kExplosionPalette}; }

void SelfSpawningEnemy::add_hit_boxes(s32 half_size) {
    // This differs from flooring below zero: -0.5 becomes 0 and not -1.
    Vec2i place{to_s32(position.x), to_s32(position.y)};  // not floored
    SimpleObject::add_hit_boxes(Rect::around(place, half_size, half_size), kUnit);
}

GUEST_FUNCTION(8004B6D0, SimpleObject::always_one)
GUEST_FUNCTION(8004B6E0, pair_static_init<0x8039A758, 0x8039C2DC, 0x8039C288>)
