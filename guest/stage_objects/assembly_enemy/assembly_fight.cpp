#include "guest/display/interpolation.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/death_shot_emitter.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/assembly_enemy/assembly_block.h"
#include "guest/stage_objects/assembly_enemy/assembly_large_enemy.h"
#include "guest/stage_objects/assembly_enemy/assembly_segment.h"
#include "guest/stage_objects/assembly_enemy/assembly_turret.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr u32 kPhases = 13;
constexpr Table<be_u32> kHandlers{0x80240B30};  // by phase: which of the cases below it is

constexpr Constant<f32> kZero{0x8039C588}, kUnit{0x8039C590}, kBackwards{0x8039C594};
constexpr Constant<f32> kLastLayerX{0x8039C5B8}, kLayerWidth{0x8039C5D8};
constexpr u32 kPoints = 5000;
constexpr s32 kLayers = 2;

// The way in
constexpr Constant<f32> kInPlaceX{0x8039C5DC};
constexpr Constant<f32> kThirdBlockY{0x8039C5E0}, kLastBlockY{0x8039C5E8}, kFirstExponent{0x8039C5E4};
constexpr Constant<f32> kFirstBlockY{0x8039C5F0}, kSecondBlockY{0x8039C5EC}, kSecondExponent{0x8039C5F4};
constexpr Constant<f32> kSlideSpeed{0x8039C5F8}, kSlideStep{0x8039C5FC}, kSlideBrake{0x8039C600};
constexpr Constant<f32> kHullExponent{0x8039C604};

// Scrolls
constexpr Constant<f32> kSlowestScroll{0x8039C5CC}, kFastestScroll{0x8039C608}, kFramesPerSpeed{0x8039C60C};
constexpr Constant<f32> kMiddleY{0x8039C5D4}, kUpwardLine{0x8039C610}, kDownwardLine{0x8039C614};
constexpr Constant<f32> kLineWidth{0x8039C618}, kSegmentHeight{0x8039C5A4};
constexpr s32 kCycleFrames = 600;
constexpr u32 kLastCycle = 6;

// Against the walls and back
constexpr Constant<f32> kPushedX{0x8039C61C}, kPushExponent{0x8039C5F4};
constexpr Constant<f32> kPulledX{0x8039C59C}, kPullExponent{0x8039C644};
constexpr Constant<f32> kWallY[] = {{0x8039C5B4}, {0x8039C620}}, kWallDepth[] = {{0x8039C5F8}, {0x8039C5B8}};
constexpr Constant<f32> kDebrisLeft{0x8039C624}, kDebrisRight{0x8039C628};
constexpr Constant<f32> kNaturalScale{0x8039C5CC}, kMirroredScale{0x8039C5D0};
constexpr Constant<f32> kTipShift{0x8039C5F8}, kTipReach{0x8039C63C}, kTipDepth[] = {{0x8039C640}, {0x8039C5F8}};
constexpr f32 kTipY[] = {72, 424};
constexpr s32 kTipAnimation = 83;
constexpr u32 kTransparentToShots = 16;

}  // namespace

GUEST_FUNCTION(80059CB0, AssemblyLargeEnemy::state_main)
void AssemblyLargeEnemy::state_main() {
    Damage damage = take_shots();
    if (damage == kCoreLost) {
        sound_interface->play_sound(kSoundLargeExplosion);
        owner->add_score(0, kPoints);
        return start_ending_sequence();
    }
    if (damage == kLayerLost) {
        Vec2 place = centre() + Vec2{kLastLayerX - kLayerWidth * f32(layers), kZero};
        explode_with_shots(this, place);
        lose_layer(place);
    }
    ++frames;
    if (wait_frames != 0) --wait_frames;
    else if (!run_phase()) return;
    column.y += velocity.y;
    if (model->is_hidden()) return;
    s32 left = layers != 0 ? 12 * (kLayers - layers) - 50 : -14;
    add_boxes(Rect{left, -20, layers != 0 ? 12 : 16, 20} + (floored(display_offset) + floored(position)));
}

bool AssemblyLargeEnemy::run_phase() {
    if (u32(phase) >= kPhases) return true;
    switch (u32 handler = kHandlers[phase]) {
    case 0x80059F44: move_blocks(); break;
    case 0x8005A2D0: slide_in(); break;
    case 0x8005A358: stop_sliding(); break;
    case 0x8005A4D0: lift_lids(); break;
    case 0x8005A544: start_turrets(); break;

    case 0x8005A57C: start_cycle(); [[fallthrough]];
    case 0x8005A594: start_scroll(); break;
    case 0x8005A734: return end_scroll();
    case 0x8005A9B4: stop_scroll(); break;
    case 0x8005AA38: push_column(); break;
    case 0x8005AAF0: scrape_walls(); break;
    case 0x8005B0FC: pull_column(); break;
    case 0x8005B1A0: end_cycle(); break;

    default: call_address<void, void*>(handler, this); return false;
    }
    return true;
}

void AssemblyLargeEnemy::go_on_after(s32 frames_) {
    wait_frames = frames_;
    ++phase;
}

// The stage stops, and the way out is closed.
void AssemblyLargeEnemy::move_blocks() {
    if (!(position.x < kInPlaceX)) return;
    auto move = [this](u32 number, f32 by, f32 exponent, s32 delay) {
        AssemblyBlock* block = blocks[number];
        block->tweens->append(
            make_tween(&block->position, block->get_position() + Vec2{kZero, by}, 60, exponent, delay));
    };
    move(2, kThirdBlockY, kFirstExponent, 0);
    move(3, kLastBlockY, kFirstExponent, 0);
    move(0, kFirstBlockY, kSecondExponent, 40);
    move(1, kSecondBlockY, kSecondExponent, 40);
    owner->stage_map()->set_speed(0, kZero);
    go_on_after(150);
}

void AssemblyLargeEnemy::slide_in() {
    approach_float(velocity.y, kSlideSpeed, kSlideStep);
    if (!(column.y >= kZero)) return;
    wraps = 1;
    ++phase;
}

void AssemblyLargeEnemy::stop_sliding() {
    if (!approach_float(velocity.y, kZero, kSlideBrake)) return;
    velocity = {kZero, kZero};
    wraps = 1;
    children.append(make_tween(&display_offset, {kZero, kZero}, 60, kHullExponent));
    go_on_after(30);
}

void AssemblyLargeEnemy::lift_lids() {
    for (AssemblySegment* segment : segments)
        if (!segment->middle && !segment->open) segment->lift_lid();
    sound_interface->play_sound(kSoundShieldDown);
    go_on_after(20);
}

void AssemblyLargeEnemy::start_turrets() {
    for (AssemblyTurret* turret : turrets) turret->firing = 1;
    phase = kStartCycle;
}

void AssemblyLargeEnemy::start_cycle() {
    cycle_timer = kCycleFrames;
    velocity.y = kZero;
    ++phase;
}

// The other way, at any speed.
void AssemblyLargeEnemy::start_scroll() {
    sound_interface->play_sound(kSoundColumnScrolls);
    f32 speed = random_generator->next_float(kSlowestScroll, kFastestScroll);
    if (velocity.y >= kZero) speed = -speed;
    u32 change = to_u32(kFramesPerSpeed * std::abs(velocity.y - speed));
    u32 frames_ = change + random_generator->next_u32() % 180 + 90;
    tweens->append_all({wait(s32(frames_)), make_tween(&velocity.y, speed, s32(std::max(change, 1u)), kUnit)});
    ++phase;
}

// It goes on until a segment stands before the hull. After some cycles the hull closes, and that is its end.
bool AssemblyLargeEnemy::end_scroll() {
    if (cycle_timer > 0) --cycle_timer;
    if (!tweens->empty() || !is_lined_up()) return true;
    if (cycle_timer > 0) {
        --phase;
    } else if (++cycles < kLastCycle) {
        ++phase;
    } else if (!open) {
        start_ending_sequence();
        return false;
    } else {
        lid->show();
        lid->set_speed(kBackwards);
        open = 0;
        cycle_timer = 5;
        --phase;
    }
    return true;
}

bool AssemblyLargeEnemy::is_lined_up() {
    AssemblySegment* middle = segments[kMiddle];
    if (middle->destroyed) return !(std::abs(middle->centre().y - kMiddleY) > kSegmentHeight);
    f32 line = kMiddleY + (velocity.y < kZero ? kUpwardLine : kDownwardLine);
    return std::any_of(std::begin(segments), std::end(segments), [&](AssemblySegment* segment) {
        return !segment->destroyed && segment->open && std::abs(line - segment->centre().y) < kLineWidth;
    });
}

void AssemblyLargeEnemy::stop_scroll() {
    if (!approach_float(velocity.y, kZero, kSlideStep)) return;
    wait_frames = 60;
    phase = kPushColumn;
}

void AssemblyLargeEnemy::push_column() {
    sound_interface->play_sound(kSoundColumnPushed);
    column_flags = 0;
    tweens->append(make_tween(&column.x, kPushedX, 90, kPushExponent, 0, 1));
    ++phase;
}

void AssemblyLargeEnemy::scrape_walls() {
    if (tweens->empty()) {
        for (ModelInstance* tip : arm_tips) tip->hide();
        return go_on_after(120);
    }
    for (u32 arm : times(2u)) {
        throw_debris(arm);
        place_tip(arm);
    }
}

void AssemblyLargeEnemy::throw_debris(u32 arm) {
    Vec2 tip{position.x + column.x, kWallY[arm]};
    f32 shift = random_generator->next_float(kDebrisLeft, kDebrisRight);
    if (!owner->stage_map()->hit_test(floored(tip + Vec2{kZero, kWallDepth[arm]}), 0)) return;
    f32 direction = f32(random_generator->next_u32() % 360);
    f32 distance = f32(random_generator->next_u32() & 7);
    Vec2 place = tip + Vec2{shift, kZero} + turned({kZero, -distance}, direction);
    s32 key = random_generator->next_u32() & 1 ? 5 : 11;
    EffectObject* debris = make_scaled_dust(owner, place, kUnit, kNaturalScale, kMirroredScale);
    debris->set_tint_source(owner);
    debris->set_key(key);
    children.prepend(debris);
}

void AssemblyLargeEnemy::place_tip(u32 arm) {
    Vec2 place{position.x + column.x - kTipShift, kTipY[arm]};
    ModelInstance* tip = arm_tips[arm];
    if (!owner->stage_map()->hit_test(floored(place + Vec2{kTipReach, kTipDepth[arm]}), 0)) return tip->hide();
    if (tip->is_hidden()) {
        tip->show();
        tip->play(kTipAnimation, kLoop, 0, kUnit);
    }
    tip->set_position(place);
}

void AssemblyLargeEnemy::pull_column() {
    tweens->append(make_tween(&column.x, kPulledX, 120, kPullExponent, 0, 1));
    ++phase;
}

void AssemblyLargeEnemy::end_cycle() {
    if (!tweens->empty()) return;
    column_flags = kTransparentToShots;
    wait_frames = 30;
    phase = kStartCycle;
}
