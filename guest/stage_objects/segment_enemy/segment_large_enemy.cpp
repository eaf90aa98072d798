/*
 * Runs the body of the segment enemy and, through it, the whole fight. construct makes the strips
 * and arms, and update then calls one state after another: setup, the fight and the end. In the
 * fight, hits are settled first, then the body moves up or down, the phases open and shut the
 * hatch, and hit boxes and ground are added for the frame. Arms and model lean on this object:
 * arms ask it for their shoulders and strips, and the model reads strut_angles.
 */
#include "guest/stage_objects/segment_enemy/segment_large_enemy.h"

#include "guest/data/palette_manager.h"
#include "guest/display/interpolation.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/screen_flash.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/segment_enemy/debris_piece.h"
#include "guest/stage_objects/segment_enemy/segment_array.h"
#include "guest/stage_objects/segment_enemy/segment_enemy_model.h"
#include "guest/stage_objects/segment_enemy/segment_pod.h"
#include "guest/stage_objects/segment_enemy/surface_strip.h"
#include "guest/stage_play/map_speed_action.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<Member> kSetup{0x802401F8}, kMain{0x80240204}, kDestroyed{0x8024021C};

constexpr Constant<f32> kZero{0x8039C2E0}, kUnit{0x8039C304}, kBackwards{0x8039C324}, kModelScale{0x8039C300};
constexpr Constant<f32> kHitPoints{0x8039C2E4}, kWeight{0x8039C2E4};
constexpr Constant<f32> kBodyX{0x8039C2FC}, kCoreX{0x8039C394};
constexpr Constant<f32> kShoulderX{0x8039C398}, kUpperShoulder{0x8039C39C}, kLowerShoulder{0x8039C370};

constexpr s32 kBodyAnimation = 113, kHatchAnimation = 112, kSealAnimation = 114;
constexpr u32 kGlowPalette = 325;
constexpr s32 kFirstWait = 400;

// The fight
constexpr u32 kTimeLimit = 5400;
constexpr s32 kPoints = 5000;
constexpr u32 kClearRed = 0xFFFFFF00;
constexpr Constant<f32> kFullTint{0x8039C308};
constexpr Constant<f32> kUpperPlace{0x8039C30C}, kLowerPlace{0x8039C310}, kMiddle{0x8039C314};
constexpr Constant<f32> kFramesPerPixel{0x8039C318}, kMoveExponent{0x8039C31C};
constexpr Constant<f32> kStopX{0x8039C320}, kQuarterTurn{0x8039C330};
constexpr Constant<f32> kPodSpeed{0x8039C328}, kFirstPodHeading{0x8039C32C}, kLastPodHeading{0x8039C2E4};

// The struts: from their roots at the body to the left
constexpr Constant<f32> kUpperSide{0x8039C324}, kLowerSide{0x8039C304};
constexpr Constant<f32> kUpperStrutHeight{0x8039C344}, kLowerStrutHeight{0x8039C340}, kStrutLength{0x8039C348};
constexpr Constant<f32> kUpperStrutAngle{0x8039C350}, kLowerStrutAngle{0x8039C34C};
constexpr Constant<f32> kRootX{0x8039C348}, kRootY{0x8039C354};
constexpr Constant<f32> kStrutHeading{0x8039C338}, kStrutSpread{0x8039C34C}, kStrutStep{0x8039C358};
constexpr s32 kStrutBoxes = 9, kStrutRadius = 20;

// The end
constexpr u32 kExplosionImages = 6;
constexpr Constant<f32> kExplosionsTop{0x8039C35C}, kExplosionsBottom{0x8039C360}, kExplosionsRight{0x8039C364};
constexpr Constant<f32> kFleeing{0x8039C368}, kRightEnd{0x8039C36C};
constexpr s32 kFlashKey = 5;

}  // namespace

GUEST_FUNCTION(8004B700, SegmentLargeEnemy::construct)
void SegmentLargeEnemy::construct(PlayStage* owner_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    hit_points = full_hit_points = kHitPoints * hit_point_factor(owner);

    // They run in this order, the enemy last: the arms find the strips' ground, but not yet the body's.
    for (u8 is_upper : {1, 0}) strips[!is_upper] = create<SurfaceStrip>(owner, is_upper);
    for (SurfaceStrip* strip : strips) owner->add_object(strip, PlayStage::kEarly);
    for (u8 is_upper : {1, 0}) {
        arms[!is_upper] = create<SegmentArray>(owner, this, is_upper);
        owner->add_object(arms[!is_upper], PlayStage::kEarly);
    }
    moves = make_parallel_list(0);
    children.append(moves);
    // state_main starts a move when this list is empty, so the wait puts off the first one by 400
    // frames.
    moves->append(wait(kFirstWait));
    state_function = kSetup;
}

GUEST_FUNCTION(8004BBE0, SimpleObject::destroy)

GUEST_FUNCTION(8004BC40, SegmentLargeEnemy::update)
void SegmentLargeEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    // The first call is state_setup, which makes the models that the lines below place.
    state_function.call(this);
    body->set_position(body_place());
    for (ModelInstance* model : {hatch, hatch_glow, seal}) model->set_position(centre());
    ++frames;
}

Vec2 SegmentLargeEnemy::body_place() { return position + Vec2{kBodyX, kZero}; }

GUEST_FUNCTION(8004D680, SegmentLargeEnemy::centre)
Vec2 SegmentLargeEnemy::centre() { return position + Vec2{kCoreX, kZero}; }

// Goes by the hatch's picture and not by the phase, so the core can still be hit while the hatch
// swings shut.
GUEST_FUNCTION(8004C0B0, SegmentLargeEnemy::is_closed)
u32 SegmentLargeEnemy::is_closed() { return hatch->get_frame() == 0; }

GUEST_FUNCTION(8004D6C0, SegmentLargeEnemy::segment_anchor)
Vec2 SegmentLargeEnemy::segment_anchor(s32 is_upper) {
    return centre() + Vec2{kShoulderX, is_upper ? kUpperShoulder : kLowerShoulder};
}

GUEST_FUNCTION(8004EC90, SegmentLargeEnemy::part)

GUEST_FUNCTION(8004D740, SegmentLargeEnemy::parts_both_clear)
bool SegmentLargeEnemy::parts_both_clear() { return !strips[0]->is_jolting() && !strips[1]->is_jolting(); }

GUEST_FUNCTION(8004BD80, SegmentLargeEnemy::state_setup)
void SegmentLargeEnemy::state_setup() {
    body = create<SegmentEnemyModel>(this);
    body->set_scale(kModelScale);
    body->set_key(8);
    body->play(kBodyAnimation, kLoop, 0, kUnit);
    body->start_trail(body_place());
    children.append(body);
    seal = add_model({4, kSealAnimation, kLoop, kUnit, kModelScale, 8});
    // Both hatch models start at speed 0 and so stand at their first frame. They share an
    // animation and get their speeds together from swing_hatch, which keeps the glow on the hatch.
    hatch_glow = add_model({4, kHatchAnimation, kStopAtEnd, kZero, kModelScale, 9});
    hatch_glow->set_palette(palette_manager->convert(kGlowPalette));
    hatch_glow->set_colour(kClearRed);
    hatch = add_model({4, kHatchAnimation, kStopAtEnd, kZero, kModelScale, 10});
    set_weight(kWeight);
    state_function = kMain;
}

GUEST_FUNCTION(8004C0E0, SegmentLargeEnemy::state_main)
void SegmentLargeEnemy::state_main() {
    const bool in_time = frames < kTimeLimit;
    if (was_hit() || !in_time) {
        bool destroyed = take_core_hit();
        // Returns before hit boxes and ground are added. When the time is up the fight ends
        // without points, even if this very hit destroyed the enemy.
        if (destroyed || !in_time) return end_fight(in_time);
    }
    if (moves->empty()) move_up_or_down();
    run_phase();
    if (is_closed()) seal->show();
    else seal->hide();
    aim_at_player();
    add_hit_boxes(Rect::around(floored(centre()), 32, 32), kUnit);
    add_ground();
}

// -> whether that destroys it
bool SegmentLargeEnemy::take_core_hit() {
    bool destroyed = false;
    if (is_closed()) {
        sound_interface->play_sound(kSoundBlocked);
    } else {
        sound_interface->play_sound(kSoundHit);
        destroyed = take_damage(hit_strength);
    }
    // Cleared for blocked hits too, or their strength would count once the hatch is open.
    hit_strength = kZero;
    // The fewer hit points are left, the stronger the glow. With a kFullTint of 255 and half the
    // points left, the opacity is 255 - 127 = 128. It goes into the low byte, which kClearRed
    // leaves at 0.
    s32 opacity = 255 - to_s32(kFullTint * hit_points / full_hit_points);
    hatch_glow->set_colour(kClearRed | u8(opacity));
    return destroyed;
}

void SegmentLargeEnemy::end_fight(bool in_time) {
    if (in_time) owner->add_score(0, kPoints);
    // Drops a move under way, so that the tween no longer pulls at the position while the enemy
    // flees.
    moves->clear();
    for (SegmentArray* arm : arms) arm->go_limp();
    for (SurfaceStrip* strip : strips) strip->leave_after(60);
    phase = kStays;
    state_function = kDestroyed;
}

void SegmentLargeEnemy::move_up_or_down() {
    // The goal is the place on the other side of the middle, so the body goes up and down in turn.
    f32 height = position.y > kMiddle ? kUpperPlace : kLowerPlace;
    // The time grows with the distance, so long and short ways have the same average speed.
    u32 frames_there = to_u32(kFramesPerPixel * std::fabs(position.y - height));
    moves->append(make_tween(&position, {position.x, height}, s32(frames_there), kMoveExponent, 0, 1));
}

void SegmentLargeEnemy::run_phase() {
    switch (phase) {
    case kComing:
        // Until then the scroll that update applies carries the enemy along. Stopping the map
        // leaves it in place for the fight.
        if (!(position.x < kStopX)) return;
        sound_interface->play_sound(kSoundScrollStops);
        owner->stage_map()->set_speed(0, kZero);
        phase = kShut;
        return;
    case kShut:
        // Entered as soon as the hatch begins to swing shut, so the 120 frames include the
        // closing.
        timer = 120;
        phase = kWaiting;
        return;
    case kWaiting:
        if (--timer != 0) return;
        sound_interface->play_sound(kSoundCoreOpens);
        swing_hatch(kUnit);
        phase = kSwingsOpen;
        return;
    case kSwingsOpen:
        if (hatch->is_running()) return;
        timer = 200;
        phase = kOpen;
        return;
    case kOpen:
        if (--timer == 0) {
            // Backwards, the animation returns to its first frame, at which is_closed holds again.
            swing_hatch(kBackwards);
            // At rank_level 0 a pod comes at each multiple of 16 below 200, from 192 down to 16:
            // 12 pods. At 32 the divisor is 8 and there are 24. rank_level has to stay below 64,
            // where the divisor would be 0.
            phase = kShut;
        } else if (timer % (16 - u32(rank_level) / 4) == 0) {
            let_out_pod();
        }
        return;
    }
}

void SegmentLargeEnemy::swing_hatch(f32 speed) {
    for (ModelInstance* model : {hatch, hatch_glow}) model->set_speed(speed);
}

void SegmentLargeEnemy::let_out_pod() {
    sound_interface->play_sound(kSoundPodComes);
    f32 heading = random_generator->next_float(kFirstPodHeading, kLastPodHeading);
    owner->add_object(create<SegmentPod>(owner, centre(), turned({kPodSpeed, kZero}, heading)));
}

void SegmentLargeEnemy::aim_at_player() {
    // The aim is kept from frame to frame and steered towards the player, and both hatch models
    // take it, so they stay on top of each other.
    steer_angle(this, aim, owner->player()->centre() - centre(), kUnit);
    for (ModelInstance* model : {hatch, hatch_glow}) model->set_rotation(kQuarterTurn + aim);
}

void SegmentLargeEnemy::add_ground() {
    ground_list->add(Rect{176, -32, 272, 32} + floored(position), kSolidObject, nullptr);
    for (u32 number : {0, 1}) add_strut(number);
}

// While the body moves up and down, the struts' ends stay where they are.
void SegmentLargeEnemy::add_strut(u32 number) {
    const bool upper = number == 0;
    const f32 side = upper ? kUpperSide : kLowerSide;
    f32 height = position.y - (kMiddle + (upper ? kUpperStrutHeight : kLowerStrutHeight));
    // The clamp keeps the slope within -1 and 1, outside which asin has no result. A height of
    // half the strut's length gives 0.5, so 30 degrees.
    f32 slope = std::clamp<f32>(height, -kStrutLength, kStrutLength) / kStrutLength;
    f32 angle = degrees(std::asin(f64(slope))) + (upper ? kUpperStrutAngle : kLowerStrutAngle);
    // The picture and the boxes below use the same angle, so the ground follows the strut that is
    // seen.
    strut_angles[number] = angle;

    Vec2i shoulder = floored(position) + Vec2i{0, 64 * to_s32(side)};
    ground_list->add(Rect{152, -32, 232, 32} + shoulder, kSolidObject, nullptr);
    Vec2 place = position + Vec2{kRootX, kRootY * side};
    Vec2 step = turned({kZero, kStrutStep}, kStrutHeading - kStrutSpread * side + angle);
    for (s32 i = 0; i < kStrutBoxes; ++i) {
        // The strut tapers away from its root: the radii are 20, 20, 19, 19, 18, 18, 17, 17, 16.
        s32 radius = kStrutRadius - i / 2;
        ground_list->add(Rect::around(floored(place), radius, radius), kSolidObject, nullptr);
        place += step;
    }
}

GUEST_FUNCTION(8004CF40, SegmentLargeEnemy::state_destroyed)
void SegmentLargeEnemy::state_destroyed() {
    explode();
    if (wait_frames != 0) --wait_frames;
    else run_end_phase();
    position += velocity;
}

void SegmentLargeEnemy::explode() {
    // Three random bits, one for each puff: 5 is binary 101 and sets off puffs 0 and 2. The sound
    // comes when none is set, in one of eight frames on average.
    u32 chances = random_generator->next_u32() & 7;
    for (s32 i : {0, 1, 2}) {
        if (!(chances >> i & 1)) continue;
        f32 y = random_generator->next_float(kExplosionsTop, kExplosionsBottom);
        f32 x = random_generator->next_float(kZero, kExplosionsRight);
        EffectObject* explosion = owner->spawn_effect(kExplosionImages, kFirstPuff + i, position + Vec2{x, y});
        explosion->set_palette(palette_manager->convert(kExplosionPalette));
    }
    if (chances == 0) sound_interface->play_sound(kSoundExplosion);
}

// It flees to the right and bursts there. When the debris has settled, the stage goes on.
void SegmentLargeEnemy::run_end_phase() {
    switch (phase) {
    case kStays:
        wait_frames = 120;
        velocity = {kZero, kZero};
        phase = kFlees;
        return;
    case kFlees:
        // Added in each frame, so the enemy flees faster and faster. The velocity is kept after
        // the burst as well.
        velocity.x += kFleeing;
        if (!(position.x >= kRightEnd)) return;
        sound_interface->play_sound(kSoundCoreBursts);
        children.append(create<ScreenFlash>(kFlashKey));
        wait_frames = 60;
        phase = kBursts;
        return;
    case kBursts:
        // The pieces become children of the enemy, so it has to outlive them.
        scatter_debris(&children);
        phase = kIsGone;
        return;
    case kIsGone:
        // The arms go before the enemy, since they ask it for their shoulders whenever they are
        // drawn. The enemy finishes itself last, after the wait that leaves its debris time to fly
        // off.
        actions.append_all({finish_later(arms[0]), finish_later(arms[1]), wait(180),
                            create<MapSpeedAction>(owner->stage_map(), kUnit), finish_later(this)});
        return;
    }
}

// Once more, for the tables of this file's classes.
GUEST_FUNCTION(80051C50, TaskNode::destroy)
GUEST_FUNCTION(80051310, SimpleObject::always_one)
