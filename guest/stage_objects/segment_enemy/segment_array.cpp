/*
 * Runs one arm of the segment enemy as a chain of segments laid out afresh each frame. arm_state
 * first ticks the tweens in moves, which write reach, angle and head_angle, then lets the phase
 * act, and then lay_out and turn_head turn those values into positions and ground boxes. The
 * phases see the strip contact that lay_out found in the frame before. draw follows in any state,
 * so an arm that has gone limp still shows and moves along with the enemy's body.
 */
#include "guest/stage_objects/segment_enemy/segment_array.h"

#include "guest/display/interpolation.h"
#include "guest/kernel/mt_random.h"
#include "guest/kernel/runtime_library.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/segment_enemy/segment_images.h"
#include "guest/stage_objects/segment_enemy/segment_large_enemy.h"
#include "guest/stage_objects/segment_enemy/surface_strip.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

namespace {

constexpr Constant<Member> kArmState{0x80240228}, kNothing{0x80240210};

constexpr Constant<f32> kZero{0x8039C2E0}, kUnit{0x8039C304};
constexpr Constant<f32> kQuarterTurn{0x8039C330}, kHalfTurn{0x8039C334}, kThreeQuarterTurn{0x8039C338};
constexpr Constant<f32> kStraightAhead{0x8039C390};  // the arm's angle, when it comes home from above
constexpr Constant<f32> kEase{0x8039C318};

constexpr s32 kSegments = 16, kFirstSpacing = 16;
constexpr Constant<f32> kRestReach{0x8039C2FC}, kSpacing{0x8039C3AC}, kHeadSpacing{0x8039C3E0};
constexpr Constant<f32> kFirstHeadAngle{0x8039C338}, kLeastHeadAngle{0x8039C3E4}, kMostHeadAngle{0x8039C3E8};
constexpr Constant<f32> kHeadStart{0x8039C3EC}, kHeadLength{0x8039C3F0};
constexpr Constant<f32> kScale{0x8039C300}, kMirrored{0x8039C3A8};
constexpr s32 kOutKey = 15, kHiddenKey = 17;
constexpr u32 kArmGround = 4;

constexpr Constant<f32> kSwayWidth{0x8039C2E4}, kSwayStart{0x8039C2E4}, kSwayEnd{0x8039C3B4};
constexpr Constant<f32> kSwayRadians{0x8039C3D8}, kSwayStep{0x8039C3DC};
constexpr Constant<f32> kUpperSide{0x8039C304}, kLowerSide{0x8039C324};
constexpr s32 kSwayFrames = 90;

// What it does in its phases
constexpr Table<be_u32> kHandlers{0x80240234};  // by phase: which of the cases below it is
constexpr u32 kPhases = 19;

constexpr Constant<f32> kPullExponent{0x8039C3B8}, kDartReach{0x8039C3BC}, kDartExponent{0x8039C3C0};
constexpr Constant<f32> kWindUpAngle{0x8039C3C8};
constexpr Constant<f32> kUpperWindUp{0x8039C3C4}, kLowerWindUp{0x8039C3B4};
constexpr Constant<f32> kUpperOtherWindUp{0x8039C3CC}, kLowerOtherWindUp{0x8039C3D0};
constexpr Constant<f32> kMiddle{0x8039C314}, kMostTearing{0x8039C3B0}, kTearingTime{0x8039C3D4};
constexpr Constant<f32> kJerkExponent{0x8039C3A8};
constexpr u32 kTearingFrames = 120;

}  // namespace

GUEST_FUNCTION(8004DA40, Segment::construct)

GUEST_FUNCTION(8004D780, SegmentArray::construct)
void SegmentArray::construct(PlayStage* owner_, SegmentLargeEnemy* enemy_, u8 is_upper_) {
    SimpleObject::construct(owner_, {kZero, kZero}, {kZero, kZero});
    vtable = kTable;
    is_upper = is_upper_;
    enemy = enemy_;
    segment_count = kSegments;
    head_angle = kFirstHeadAngle;
    reach = rest_reach = kRestReach;
    sways = 1;
    segments = __construct_new_array<Segment>(kSegments);
    // Offsets run 0, -16, -32 and so on to -240, until lay_out replaces them.
    for (s32 i = 0; i < kSegments; ++i) segments[i].offset = {f32(-kFirstSpacing * i), kZero};
    swaying = create<LockedList>(u8(0));
    children.append(swaying);
    // Unlike swaying, this list isn't among the children: arm_state ticks it and destroy deletes
    // it.
    moves = create<LockedList>(u8(0));
    state_function = kArmState;
}

GUEST_FUNCTION(8004DA50, SegmentArray::destroy)
void* SegmentArray::destroy(s32 flag) {
    delete_node(moves);
    __destroy_new_array<Segment>(segments);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(8004DAF0, SegmentArray::update)
void SegmentArray::update() {
    state_function.call(this);
    draw();
}

// From the end of the enemy on: the strips are gone before the arms.
void SegmentArray::go_limp() {
    // The sway list is a child, so it is emptied here. The tweens in moves stop by themselves, as
    // arm_state no longer ticks them.
    swaying->clear();
    state_function = kNothing;
}
GUEST_FUNCTION(8004F400, TaskNode::nothing)

Vec2 SegmentArray::shoulder() { return enemy->segment_anchor(is_upper); }

GUEST_FUNCTION(8004DD20, SegmentArray::arm_state)
void SegmentArray::arm_state() {
    moves->tick();
    if (sways) keep_swaying();
    // This holds up the phases alone; tweens, swaying and layout go on. A wait of 10 skips ten
    // frames, and the phase runs in the eleventh.
    if (wait_frames != 0) --wait_frames;
    else run_phase();
    lay_out();
    turn_head();
}

void SegmentArray::keep_swaying() {
    // Refilled whenever it has run out, so the swaying repeats for as long as sways is set.
    if (swaying->empty()) {
        ValueInterp way_out(kSwayStart, kSwayEnd, kSwayFrames, kEase, 1);
        swaying->append_all({make_tween(&sway_phase, kSwayStart, kSwayFrames, kEase, 0, 1),
                             create<ValueInterpAction>(&sway_phase, way_out, 0)});
    }
    // Set again each time, because a dart brings the width down to 0.
    sway_width = kSwayWidth;
}

void SegmentArray::run_phase() {
    // The cast makes a negative phase a huge number, so this one test keeps both ends of the
    // table.
    if (u32(phase) >= kPhases) return;
    switch (u32 handler = kHandlers[phase]) {
    case 0x8004DFEC: return choose_attack();

    case 0x8004E060: return pull_in();
    case 0x8004E3DC: return wind_up(kWindUpAngle + (is_upper ? kUpperWindUp : kLowerWindUp));
    case 0x8004E4CC: return wind_up(kWindUpAngle - (is_upper ? kUpperOtherWindUp : kLowerOtherWindUp));
    case 0x8004E0EC: return dart();
    case 0x8004E1A8: return watch_dart();

    case 0x8004E5BC:
        // Sets the count once and moves on a phase. Falling through lets the arm dig in during
        // this same frame.
        frames_to_strike = kTearingFrames;
        ++phase;
        [[fallthrough]];
    case 0x8004E5CC: return dig_in();

    case 0x8004E2F0: return pull_back();
    case 0x8004E3C4:
        holds_head = 0;
        sways = 1;
        phase = kChoose;
        return;

    case 0x8004E7C4: return;  // rests
    default: call_address<void, void*>(handler, this);
    }
}

// Every third time it darts to the side, where a strip is.
void SegmentArray::choose_attack() {
    // While either strip still jolts, from the other arm's strike too, no new attack is chosen.
    if (!enemy->parts_both_clear()) return;
    wait_frames = 300;
    // attack runs from 0 to 5: 2 and 5 give kWindUp, the other four kPullIn.
    phase = attack % 3 == 2 ? kWindUp : kPullIn;
    attack = (attack + 1) % 6;
}

void SegmentArray::pull_in() {
    sound_interface->play_sound(kSoundArmPulledIn);
    // The head goes on following the player while the arm draws in, and dart takes its course from
    // the head.
    holds_head = 0;
    sways = 1;
    moves->append(make_tween(&reach, kZero, 60, kPullExponent, 0, 1));
    wait_frames = 120;
    ++phase;
}

void SegmentArray::wind_up(f32 head) {
    sound_interface->play_sound(kSoundArmPulledIn);
    // Held, or turn_head would steer the head back to the player against the tween below.
    holds_head = 1;
    sways = 1;
    moves->append_all(
        {make_tween(&reach, kZero, 60, kPullExponent, 0, 1), make_tween(&head_angle, head, 60, kEase, 0, 1)});
    wait_frames = 120;
    phase = kDart;
}

void SegmentArray::dart() {
    sound_interface->play_sound(kSoundArmDarts);
    // A width of 0 makes each bend 0, so the chain darts in a straight line. straight_neck counts
    // on that.
    sway_width = sway_phase = kZero;
    swaying->clear();
    holds_head = 1;
    sways = 0;
    angle = head_angle + kQuarterTurn;
    moves->append(make_tween(&reach, kDartReach, 60, kDartExponent));
    ++phase;
}

void SegmentArray::watch_dart() {
    // The tween has run out without a catch: the dart reached its full length.
    if (moves->empty()) {
        wait_frames = 30;
        ++phase;
        return;
    }
    if (!neck().touches_strip) return;
    Vec2i place = floored(shoulder() + straight_neck());
    SurfaceStrip* strip = enemy->part(f32(place.y) >= kMiddle);
    // A strip that is already jolting can't be caught; the arm darts on and tries again in the
    // next frame.
    if (strip->is_jolting()) return;
    strip->start_short_jolt(f32(place.x));
    sound_interface->play_sound(kSoundArmDigsIn);
    caught_strip = strip;
    target = last_touch;
    // Stops the dart where it is. From here on dig_in sets reach itself, and a tween still running
    // would write to it as well.
    moves->clear();
    phase = kDigIn;
}

// Where the neck would be if the chain went straight from the shoulder to the head. That of the upper arm starts from
// the shoulder's mirror image.
Vec2 SegmentArray::straight_neck() {
    const f32 side = is_upper ? -1 : 1;
    Vec2 from = segments[0].offset, to = head().offset;
    to.y = side * to.y;
    // With 16 segments the neck lies 14/15 of the way from the shoulder to the head.
    Vec2 neck = Vec2Interp::curve(f32(segment_count - 2) / f32(segment_count - 1), from, to, kUnit);
    return {neck.x, side * neck.y};
}

// It tears at the strip, more and more.
void SegmentArray::dig_in() {
    // The target stays fixed while the shoulder moves with the body, so length and angle are found
    // anew each frame.
    Vec2 way = target - shoulder();
    reach = length(way);
    // The count starts at 120, so the first frame is still; after that the range of the random
    // pull widens as the count falls. The strike comes in the 121st call.
    if (frames_to_strike < kTearingFrames) {
        f32 tearing = ValueInterp::curve(kUnit - f32(frames_to_strike) / kTearingTime, kZero, kMostTearing, kEase);
        reach += random_generator->next_float(-tearing, tearing);
    }
    // atan2 gives -180 to 180 degrees; the half turn shifts that to 0 to 360, the way the arm's
    // angle is counted.
    angle = kHalfTurn + degrees(std::atan2(f64(way.y), f64(way.x)));
    if (frames_to_strike == 0) strike();
    else --frames_to_strike;
}

void SegmentArray::strike() {
    sound_interface->play_sound(kSoundArmStrikes);
    caught_strip->spawn_waves(target.x);
    caught_strip->start_long_jolt();
    wait_frames = 10;
    return_to_rest(20, kJerkExponent, 0);
}

void SegmentArray::pull_back() {
    wait_frames = 60;
    return_to_rest(120, kEase, 1);
}

void SegmentArray::return_to_rest(s32 frames, f32 exponent, u8 two_sided) {
    // An arm at 350 degrees goes on to kStraightAhead. Sent to 0 instead, it would swing back
    // through the half turn.
    f32 home = angle > kHalfTurn ? kStraightAhead : kZero;
    moves->append_all(
        {make_tween(&reach, rest_reach, frames, exponent, 0, two_sided), make_tween(&angle, home, 60, kEase, 60, 1)});
    phase = kSwayAgain;
}

// The chain lies straight inside the body; what is out of it bends.
void SegmentArray::lay_out() {
    const s32 spacing = to_s32(kSpacing), length = to_s32(reach);
    be_f32 heading = angle, wave = kUnit;
    for (u32 i : times(segment_count)) {
        // The head lies at the full reach and each segment before it one spacing less. With a
        // spacing of 16 and a reach of 40 that is 40, 24, 8, -8: three are out. The first segment
        // never counts as out, since bend_out needs one before it.
        s32 distance = length - spacing * (segment_count - 1 - s32(i));
        segments[i].is_out = i > 0 && distance >= 0;
        if (segments[i].is_out) bend_out(i, distance, heading, wave);
        else segments[i].offset = turned({kZero, -f32(distance)}, angle + kThreeQuarterTurn);
    }
}

void SegmentArray::bend_out(u32 number, s32 distance, be_f32& heading, be_f32& wave) {
    Segment& segment = segments[number];
    const bool is_head = &segment == &head();
    f32 bend = sway_width * f32(std::sin(f64(sway_phase * wave * kSwayRadians / kHalfTurn)));
    bend *= is_upper ? kUpperSide : kLowerSide;
    f32 part_out = f32(distance) / kSpacing;
    if (part_out < kUnit) {
        // A segment just coming out bends by its share: at 4 of 16 pixels, a quarter of the bend
        // and of the wave step. Otherwise the chain would jump as each one appears.
        bend *= part_out;
        wave += part_out * kSwayStep;
    } else {
        wave += kSwayStep;
    }
    // heading and wave are passed on from segment to segment, so the bends add up towards the
    // head. This needs the order from the shoulder outwards.
    heading += bend;
    f32 length = is_head ? kSpacing * kHeadSpacing : f32(kSpacing);
    segment.offset = segments[number - 1].offset + turned({kZero, -length}, heading + kThreeQuarterTurn);

    Vec2i place = floored(segment.offset + shoulder());
    segment.touches_strip = owner->stage_map()->hit_test(place, 1) == kSolidObject;
    if (is_head) return;
    // The neck is the last to write this in a frame, as the head has returned above.
    last_touch = Vec2(place);
    ground_list->add(Rect::around(place, 16, 16), kArmGround, nullptr);
}

void SegmentArray::turn_head() {
    Vec2 place = head().offset + shoulder();
    if (!holds_head) steer_angle(this, head_angle, owner->player()->centre() - place, kUnit);
    // The limits hold for a head that is held too, so they also cut off what a tween has written.
    clamp_float(head_angle, kLeastHeadAngle, kMostHeadAngle);
    for (s32 half : {0, 1}) {
        Vec2 along = turned({kZero, kHeadStart - f32(half) * kHeadLength}, head_angle);
        ground_list->add(Rect::around(floored(place + along), 16, 16), kArmGround, nullptr);
    }
}

// From the head on, until one is hidden by the body.
void SegmentArray::draw() {
    for (s32 i = segment_count - 1; i >= 0; --i, irq_check()) {
        const Segment& segment = segments[i];
        const bool is_head = &segment == &head();
        DrawCommand image;
        build_draw_command(&image, &kSegmentImages[is_head ? kArmHeadImage : kArmSegmentImage]);
        image.position = segment.offset + shoulder();
        // Ends the whole loop, not just this segment: the ones still to come lie nearer the
        // shoulder.
        if (!(enemy->centre().x > image.position.x)) return;
        image.scale = {kScale, is_upper ? kScale : kMirrored};
        if (is_head) image.rotation = head_angle + kQuarterTurn;
        draw_buffer_single->push_command(image, segment.is_out ? kOutKey : kHiddenKey);
    }
}
