/*
 * Builds the enemy, runs its frame, decides what a hit does to it and stages its end. update calls
 * the current state through state_function: init first, then phase_machine or second_state. The
 * timelines tick after the state, then the tweens, and the models are placed last, so they show
 * where this frame's movement ended. phase_machine begins by asking has_ended, which turns a spent
 * countdown or a fatal shot into a withdrawal or the end sequence, depending on comes_back.
 */
#include "guest/stage_objects/parts_enemy/interp_parts_enemy.h"

#include "guest/display/draw_actions.h"
#include "guest/display/interpolation.h"
#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/death_shot_emitter.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/display_cluster.h"
#include "guest/stage_objects/parts_enemy/parts_body_model.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kZero{0x8039B6C0}, kUnit{0x8039B6BC}, kModelScale{0x8039B6B8}, kBackwards{0x8039B6D8};
constexpr Constant<f32> kHitPoints{0x8039B6C4}, kStartX{0x8039B6C8}, kStartY{0x8039B6CC};
constexpr Constant<f32> kHopExponent{0x8039B6BC};
constexpr Constant<Member> kInit{0x8023CEFC}, kPhaseMachine{0x8023CF08}, kHideHatch{0x8023CF14};
constexpr Constant<Member> kSecondState{0x8023CF3C}, kSecondStateWhenBeaten{0x8023CF48};
constexpr Address kUnusedChildTable = 0x8023D530;
constexpr Text kEndTexture{0x8023CF20};

constexpr u32 kBodyImages = 4, kSideImages = 5;
constexpr s32 kBodyAnimation = 177, kWingsAnimation = 181, kHatchAnimation = 182;
constexpr f32 kWeight = 30;

constexpr u32 kHull = 20, kBlockedCore = 28;  // as ground
constexpr s32 kWingReach = 80;

constexpr u32 kPlatePoints = 100, kBonus = 5000;
constexpr u32 kHops = 68;
constexpr s32 kHopFrames = 3, kEndFrames = 203;

}  // namespace

GUEST_FUNCTION(80012A80, InterpPartsEnemy::construct)
void InterpPartsEnemy::construct(PlayStage* owner_, const Vec2& place, s32 comes_back_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    wait_frames = has_returned = leave_countdown = 0;
    shielded = gives_bonus = 1;
    comes_back = u8(comes_back_);
    has_withdrawn = untouchable = 0;
    hit_points = kHitPoints;
    // destroy takes this back, so the two have to stay paired.
    ++owner->large_objects;
    position = {kStartX, kStartY};
    // Neither list is put among the children: update ticks both by hand and destroy deletes them.
    tweens = make_parallel_list(0);
    timelines = make_parallel_list(0);
    state_function = kInit;
    unused_child = create<SimpleObject>(owner, Vec2{kZero, kZero}, Vec2{kZero, kZero});
    unused_child->vtable = kUnusedChildTable;
    children.append(unused_child);
}

GUEST_FUNCTION(80012D30, InterpPartsEnemy::destroy)
void* InterpPartsEnemy::destroy(s32 flag) {
    delete_node(tweens);
    delete_node(timelines);
    --owner->large_objects;
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(80012F30, InterpPartsEnemy::init)
void InterpPartsEnemy::init() {
    body = create<PartsBodyModel>(this);
    body->play(kBodyAnimation, kLoop, 0, kUnit);
    body->set_scale(kModelScale);
    body->set_speed(kZero);
    body->start_trail(position);
    body->set_tint_source(owner);

    hatch = create<ModelInstance>(kBodyImages);
    hatch->play(kHatchAnimation, kStopAtEnd, 0, kUnit);
    hatch->set_scale(kModelScale);
    // Holds the hatch at its start, closed. open_hatch lets it run forwards, and raise_shield runs
    // it backwards.
    hatch->set_speed(kZero);
    hatch->set_tint_source(owner);

    for (Ptr<ModelInstance>& side : sides) {
        side = create<ModelInstance>(kSideImages);
        side->set_scale(kModelScale);
        side->hide();
        children.append(side);
    }
    beams = make_parallel_list(0);
    children.append_all({beams, hatch, body});
    // return_to_place sets these same four keys after turn_round has changed them, so a change
    // here belongs there too.
    set_keys(9, 8, 8, 10);
    set_weight(comes_back ? 0 : kWeight);
    state_function = kPhaseMachine;
}

void InterpPartsEnemy::set_keys(s32 body_key, s32 hatch_key, s32 upper_key, s32 lower_key) {
    body->set_key(body_key);
    hatch->set_key(hatch_key);
    sides[0]->set_key(upper_key);
    sides[1]->set_key(lower_key);
}

GUEST_FUNCTION(80012DF0, InterpPartsEnemy::update)
void InterpPartsEnemy::update() {
    update_base();
    state_function.call(this);
    // The timelines go first, so whatever they start in tweens or change on the enemy takes effect
    // within this frame.
    timelines->tick();
    tweens->tick();
    for (ModelInstance* model : {static_cast<ModelInstance*>(body), +hatch, +sides[0], +sides[1]})
        model->set_position(position);
    // withdraw sets untouchable and return_to_place clears it. In between, the enemy is neither
    // target, attack nor ground.
    if (!untouchable && state == kRunning) add_hit_rects();
}

// Its mouth is open to the left, between the halves of the hull.
GUEST_FUNCTION(800151E0, InterpPartsEnemy::add_hit_rects)
void InterpPartsEnemy::add_hit_rects() {
    // Counts from the first plate and stops at the first one missing, so a plate beyond a gap
    // doesn't count. A counted plate moves the target's left edge out by 10: with none it is at
    // -38, with two at -58.
    s32 plates = 0;
    while (plates < PartsBodyModel::kPlates && body->part_intact(PartsBodyModel::kFirstPlate + plates)) ++plates;
    const Vec2i place = floored(position);
    const Rect core = Rect{16, -20, 64, 20} + place;
    add_hit_box(kTarget, Rect{-38 - 10 * plates, -20, 16, 20} + place, kUnit);
    add_hit_box(kAttack, core, kUnit);

    ground_list->add(core, kBlockedCore, nullptr);
    ground_list->add(Rect{-72, -56, 88, -20} + place, kHull, nullptr);
    ground_list->add(Rect{-72, 20, 88, 56} + place, kHull, nullptr);
    // The wings are ground of their own, but just while the body plays their animation.
    if (body->get_anim() != kWingsAnimation) return;
    u32 frames = animation_set->frame_count(kWingsAnimation);
    // The reach grows with the frame. At frame 5 of 20 it is 5 * 80 / 20 = 20, so the lower wing
    // spans 56 to 76 and the upper one -76 to -56. When the animation runs backwards the wings
    // shrink again. A frame count of zero would divide by zero, hence the test.
    s32 reach = frames == 0 ? 0 : s32(u32(body->get_frame() * kWingReach) / frames);
    ground_list->add(Rect{0, 56, 64, 56 + reach} + place, kHull, nullptr);
    ground_list->add(Rect{0, -56 - reach, 64, -56} + place, kHull, nullptr);
}

GUEST_FUNCTION(80013370, InterpPartsEnemy::drop_shield)
void InterpPartsEnemy::drop_shield() { open_hatch(kHideHatch); }

// May run while the timelines do: the new one then starts in the same frame.
void InterpPartsEnemy::open_hatch(const Member& then) {
    sound_interface->play_sound(kSoundShieldDown);
    // Shots count from this moment, while the hatch is still moving; the callback waits for its
    // animation to end.
    shielded = 0;
    hatch->set_speed(kUnit);
    timelines->append(sequence({make_wait_anim_action(hatch), call_later(hatch, then)}));
}

GUEST_FUNCTION(800134C0, InterpPartsEnemy::raise_shield)
void InterpPartsEnemy::raise_shield() {
    // Blocks shots at once, before the hatch has closed. It has to be shown first because it may
    // have been hidden after opening.
    shielded = 1;
    hatch->show();
    hatch->set_speed(kBackwards);
}

GUEST_FUNCTION(80013510, InterpPartsEnemy::start_leave_countdown)

// -> whether it has left, or been beaten, and does nothing more in this state
bool InterpPartsEnemy::has_ended() {
    // Zero means that no countdown runs. Once set to 60, it ends on the sixtieth call, without the
    // bonus that a fatal shot earns.
    if (leave_countdown != 0 && --leave_countdown == 0) {
        if (comes_back) withdraw_to(kSecondState);
        else actions.append(build_end_sequence());
        return true;
    }
    if (!was_hit() || !take_shot()) return false;
    // Drops the steps still pending, so a raised shield or a leave countdown can't come up after
    // the defeat.
    timelines->clear();
    if (comes_back) {
        withdraw_to(kSecondStateWhenBeaten);
        return true;
    }
    if (gives_bonus) owner->add_score(0, kBonus);
    actions.append(build_end_sequence());
    return true;
}

void InterpPartsEnemy::withdraw_to(const Member& state) {
    // Both state machines share phase but number it differently, so it has to be reset together
    // with the state. Clearing the wait makes the withdrawal start on the next frame.
    wait_frames = 0;
    phase = kCloseUp;
    state_function = state;
}

// -> whether that destroys it
bool InterpPartsEnemy::take_shot() {
    // Scales the damage before it is applied: a factor of 2 halves the shot.
    hit_strength /= hit_point_factor(owner);
    if (shielded) {
        sound_interface->play_sound(kSoundBlocked);
        // Discards the blocked damage, so it can't be taken later.
        hit_strength = kZero;
        return false;
    }
    bool intact[PartsBodyModel::kPlates];
    // Remembers which plates were there before the hit. Comparing afterwards finds those that this
    // hit broke, even several at once, and passes over those lost earlier.
    for (s32 i = 0; i < PartsBodyModel::kPlates; ++i) intact[i] = body->part_intact(PartsBodyModel::kFirstPlate + i);
    bool destroyed = take_hit();
    for (s32 i = 0; i < PartsBodyModel::kPlates; ++i) {
        s32 plate = PartsBodyModel::kFirstPlate + i;
        if (intact[i] && !body->part_intact(plate)) lose_plate(plate);
    }
    return destroyed;
}

void InterpPartsEnemy::lose_plate(s32 tag) {
    DrawCommand plate;
    // Also fills in the plate's position, which is relative to the enemy. If the part isn't found,
    // there is neither explosion nor score.
    if (!find_model_part(body, &plate, tag)) return;
    die_with_sound({.points = 0, .offset = plate.position, .explosion = kNoExplosion});
    explode_with_shots(this, plate.position + position);
    if (owner->plays_by_current_rules()) owner->add_score(0, kPlatePoints);
}

// It shakes among explosions, and is gone once they are over.
GUEST_FUNCTION(80013520, InterpPartsEnemy::build_end_sequence)
LockedList* InterpPartsEnemy::build_end_sequence() {
    owner->request_texture(kSideImages, kEndTexture);
    auto* show = make_parallel_list(0);
    // As a child, the show runs by itself beside the sequence returned here, which the caller has
    // to append to actions.
    children.append(show);
    show->append(build_display_cluster(this, centre()));
    show->append(make_death_throes());
    // The hops take 68 * 3 = 204 frames, so body and hatch are disabled just about when the
    // shaking stops. The enemy itself finishes after the show has emptied, however long its
    // explosions last.
    return sequence({wait(kEndFrames), make_disable_action(body), make_disable_action(hatch), wait_until_empty(show),
                     finish_later(this)});
}

LockedList* InterpPartsEnemy::make_death_throes() {
    // The beams are ended as the first step of the sequence, when it runs, and not while it is
    // being built.
    LockedList* hops = sequence({finish_later(beams)});
    Vec2 from = position;
    for ([[maybe_unused]] u32 i : times(kHops)) {
        // Two statements keep the order of the random draws fixed; as arguments of one call their
        // order would be unspecified.
        f32 angle = f32(random_generator->next_u32() % 360);
        f32 distance = f32(random_generator->next_u32() & 15);
        // Measured from the resting position and not from the previous hop, so the shaking stays
        // within 15 units and doesn't wander off.
        Vec2 to = position + turned({kZero, distance}, angle);
        hops->append(together({make_move_action(body, from, to, kHopFrames, kHopExponent),
                               make_move_action(hatch, from, to, kHopFrames, kHopExponent)}));
        hops->append(wait(kHopFrames));
        from = to;
    }
    return hops;
}

// Pictures of the enemy, and of what glows at its end.
static void interp_parts_static_init() {
    constexpr u32 kAddedLight = 1 << kBlendShift;
    constexpr ImageRect kPictures[] = {
        {4, 0, 0, 112, 96, 56, 48, 0},
        {4, 184, 0, 8, 16, 4, 8, 0},
        {5, 1, 1, 126, 126, 63, 63, kAddedLight},
        {5, 129, 1, 102, 102, 51, 51, kAddedLight},
    };
    // send_children reads the pivot of the first entry at this address, so that entry has to stay
    // in front.
    std::copy(std::begin(kPictures), std::end(kPictures), at<ImageRect>(0x802D63D0));
    pair_static_init<0x8039A620, 0x8039B7D8, 0x8039B6C0>();
}
GUEST_FUNCTION(80018B60, interp_parts_static_init)

// Once more, for the tables of the enemy's and its parts' classes.
GUEST_FUNCTION(80012CD0, SimpleObject::destroy)
GUEST_FUNCTION(80018840, SimpleObject::destroy)
GUEST_FUNCTION(800188A0, SimpleObject::destroy)
GUEST_FUNCTION(80018940, SimpleObject::destroy)
GUEST_FUNCTION(800132B0, TaskNode::destroy)
GUEST_FUNCTION(800132F0, TaskNode::destroy)
GUEST_FUNCTION(80013330, TaskNode::destroy)
GUEST_FUNCTION(80018900, TaskNode::destroy)
GUEST_FUNCTION(800189A0, TaskNode::destroy)
GUEST_FUNCTION(800189E0, TaskNode::destroy)
GUEST_FUNCTION(80018A20, TaskNode::destroy)
GUEST_FUNCTION(80018A60, TaskNode::destroy)
GUEST_FUNCTION(80018AA0, TaskNode::destroy)
GUEST_FUNCTION(80018170, TaskNode::nothing)
GUEST_FUNCTION(80017C60, SimpleObject::always_zero)
GUEST_FUNCTION(80018180, SimpleObject::always_one)
