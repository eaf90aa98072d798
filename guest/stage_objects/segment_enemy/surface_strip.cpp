/*
 * Bends, moves and draws a strip of ground column by column. Each update rebuilds the profile from
 * the waves, then draws the columns in view and adds a ground box for each at the same height, so
 * picture and ground stay together. A column's height is the sum of position.y, which the entry
 * tween and leaving change, shift, which the jolts change, and the profile. Jolts and touches only
 * append tweens and waves, which later updates play out.
 */
#include "guest/stage_objects/segment_enemy/surface_strip.h"

#include "guest/display/interpolation.h"
#include "guest/kernel/delegate.h"
#include "guest/object_framework/approach.h"
#include "guest/stage_objects/segment_enemy/segment_images.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039C2E0}, kUnit{0x8039C304};

// Coming and leaving
constexpr Constant<f32> kUpperStart{0x8039C2E8}, kLowerStart{0x8039C2F8};
constexpr Constant<f32> kUpperPlace{0x8039C2EC}, kLowerPlace{0x8039C2F0}, kEntryExponent{0x8039C2F4};
constexpr Constant<f32> kUpperSpeed{0x8039C410}, kLowerSpeed{0x8039C3B0}, kAcceleration{0x8039C40C};
constexpr Constant<f32> kUpperEnd{0x8039C414}, kLowerEnd{0x8039C418};
constexpr s32 kEntryFrames = 90;

// Jolts: away from the arm, and towards it
constexpr Constant<f32> kUpperShortJolt{0x8039C410}, kLowerShortJolt{0x8039C3B0}, kShortJoltExponent{0x8039C3A8};
constexpr Constant<f32> kUpperLongJolt{0x8039C3F0}, kLowerLongJolt{0x8039C2EC}, kJoltExponent{0x8039C300};

// Waves
constexpr Constant<f32> kPixelsToColumns{0x8039C44C};
constexpr Constant<f32> kLowWave{0x8039C444}, kHighWave{0x8039C354}, kLeftwards{0x8039C324}, kRightwards{0x8039C304};
constexpr Constant<f32> kHalf{0x8039C3E0}, kHeightToWidth{0x8039C42C};
constexpr Constant<f32> kRising{0x8039C42C}, kSinking{0x8039C438};
constexpr Constant<f64> kWaveExponent{0x8039C430};

// Its picture, cut into columns
constexpr Table<be_u32> kFrames{0x80230898};  // which of the three pictures comes when
// The counter wraps at 72, so frame / 12 runs from 0 to 5 and kFrames is read at six places. These
// numbers and the table must change together.
constexpr u32 kPictureFrames = 12, kAllFrames = 72;
constexpr Constant<f32> kScale{0x8039C300}, kMirrored{0x8039C3A8}, kColumnTexels{0x8039C3B0};
constexpr Constant<f64> kStartPeriod{0x8039C420};
constexpr Constant<f32> kLeftMargin{0x8039C428}, kLeftEnd{0x8039C43C}, kRightEnd{0x8039C448}, kColumnWidth{0x8039C444};
constexpr Constant<f32> kTextureWidth{0x8039C440};
constexpr s32 kColumnPixels = 8, kDrawKey = 16;

// As ground, each column is a box around its place
constexpr Table<be_f32> kSurface{0x802308B0};  // how high the ground is in the picture
constexpr s32 kLowestSurface = 48, kGroundRadius = 128;

}  // namespace

void SurfaceStrip::construct(PlayStage* owner_, u8 is_upper_) {
    StageObject::construct(owner_, {kZero, is_upper_ ? kUpperStart : kLowerStart}, {kZero, kZero});
    vtable = kTable;
    is_upper = is_upper_;
    children.append(make_tween(&position.y, is_upper ? kUpperPlace : kLowerPlace, kEntryFrames, kEntryExponent));
}

GUEST_FUNCTION(80051380, SurfaceStrip::destroy)
void* SurfaceStrip::destroy(s32 flag) {
    // The strip's own member goes first, while the object still stands; the base comes last.
    waves.destroy(0);
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(8004F920, SurfaceStrip::update)
void SurfaceStrip::update() {
    update_base();
    // After leave_after(2) two updates count down and the third is the first to move the strip.
    // Until then kLeaving has no effect.
    if (wait_frames != 0) --wait_frames;
    else if (phase == kLeaving && leave()) return finish();
    shape_surface();
    draw();
    frame = (frame + 1) % kAllFrames;
}

void SurfaceStrip::leave_after(u32 frames) {
    phase = kLeaving;
    wait_frames = frames;
}

// -> whether it is out of sight
bool SurfaceStrip::leave() {
    approach_float(velocity.y, is_upper ? kUpperSpeed : kLowerSpeed, kAcceleration);
    position += velocity;
    return is_upper ? position.y < kUpperEnd : position.y > kLowerEnd;
}

void SurfaceStrip::shape_surface() {
    // Waves add themselves to the profile, so it must start from zero each frame. Where waves
    // overlap, their heights add up.
    for (be_f32& column : profile) column = 0;
    for (u32 i = 0; i < waves.size(); irq_check()) {
        SurfaceWave& wave = waves[i];
        // y grows downwards, so 1 pushes the upper strip's columns down and -1 the lower strip's
        // up: both bulge into the space between.
        bool seen = wave.raise(profile, is_upper ? 1 : -1);
        // A rising wave may reach no column yet and must stay. A running one that reaches none has
        // sunk or left the strip. After erasing, i stays as it is, because the next wave has moved
        // into this place.
        if (!seen && wave.phase != SurfaceWave::kRises) {
            waves.erase(i);
            continue;
        }
        wave.move();
        ++i;
    }
}

// A new wave has no height yet: the divisions by it give infinity, or no number, and neither reaches a column.
bool SurfaceWave::raise(be_f32* profile, f32 direction) const {
    bool seen = false;
    for (u32 column : times(SurfaceStrip::kColumns)) {
        // Distance is measured in half widths, and a higher wave is wider. If height /
        // kHeightToWidth is 2 and middle is 40, column 41 is at 0.5 and column 42 at 1.
        f32 distance = std::fabs(f32(column) - middle) / (height / kHeightToWidth);
        if (!(distance < kUnit)) continue;
        profile[column] += direction * ValueInterp::curve(distance, height, kZero, f32(kWaveExponent), 1);
        seen = true;
    }
    return seen;
}

void SurfaceWave::move() {
    if (phase == kRises) {
        // The wave stands still until it has half its wanted height. Then it runs, and its height
        // goes on towards a wanted height that is itself sinking to zero, so it grows, meets it
        // and sinks with it.
        if (approach_float(height, wanted_height * kHalf, kRising)) phase = kRuns;
    } else if (phase == kRuns) {
        approach_float(height, wanted_height, kRising);
        approach_float(wanted_height, kZero, kSinking);
        middle += speed;
    }
}

void SurfaceStrip::draw() {
    DrawCommand image;
    build_draw_command(&image, &kSegmentImages[kStripImage + kFrames[frame / kPictureFrames]]);
    image.scale = {kScale, is_upper ? kMirrored : kScale};
    image.size.x = kColumnTexels;
    // The source starts at the same texel each frame, so the picture follows position.x through
    // this remainder alone. The picture has to repeat after kStartPeriod, or it would jump when
    // the remainder wraps.
    f32 x = f32(std::fmod(std::floor(f64(position.x)), f64(kStartPeriod))) - kLeftMargin;
    for (; x < kRightEnd; x += kColumnWidth, irq_check()) {
        // As unsigned, a negative column becomes huge, so one test covers both ends: x = -16 gives
        // -2, which is not below 88.
        u32 column = u32(to_s32(x) / kColumnPixels);
        if (x > kLeftEnd && column < kColumns) draw_column(column, x, image);
        // This moves on for skipped columns too, or the picture would fall out of step with x.
        image.source.x += image.size.x;
        if (image.source.x >= kTextureWidth) image.source.x -= kTextureWidth;
    }
}

void SurfaceStrip::draw_column(u32 column, f32 x, DrawCommand& image) {
    image.position = {x, shift + (profile[column] + position.y)};
    // A surface of 40 gives a depth of 8, which puts the box 8 pixels below the picture's place in
    // the lower strip and 8 above it in the upper one. A greater value brings the ground nearer to
    // the space between.
    s32 depth = kLowestSurface - to_s32(kSurface[column]);
    Vec2i place = floored(image.position) + Vec2i{0, is_upper ? -depth : depth};
    ground_list->add(Rect{0, -kGroundRadius, kColumnPixels, kGroundRadius} + place, kSolidObject, nullptr);
    draw_buffer_single->push_command(image, kDrawKey);
}

GUEST_FUNCTION(800506E0, SurfaceStrip::is_jolting)

GUEST_FUNCTION(800506F0, SurfaceStrip::start_short_jolt)
void SurfaceStrip::start_short_jolt(f32 x) {
    f32 distance = is_upper ? kUpperShortJolt : kLowerShortJolt;
    jolt(distance, make_tween(&shift, distance, 3, kShortJoltExponent), 2);
    add_waves(x, kLowWave);
    jolting = 1;
}

GUEST_FUNCTION(80050000, SurfaceStrip::spawn_waves)
void SurfaceStrip::spawn_waves(f32 x) { add_waves(x, kHighWave); }

GUEST_FUNCTION(80050F90, SurfaceStrip::start_long_jolt)
void SurfaceStrip::start_long_jolt() {
    f32 distance = is_upper ? kUpperLongJolt : kLowerLongJolt;
    jolt(distance, make_tween(&shift, distance, 30, kJoltExponent, 1), 20);
    jolting = 0;
}

void SurfaceStrip::jolt(f32 distance, TaskNode* way_there, s32 frames_back) {
    // The way back starts from the given distance and not from the current shift, so way_there
    // must end at that same distance or the strip would jump.
    ValueInterp way_back(distance, kZero, frames_back, kJoltExponent);
    children.append(sequence({way_there, create<ValueInterpAction>(&shift, way_back, 1)}));
}

// One to each side.
void SurfaceStrip::add_waves(f32 x, f32 height) {
    // raise compares middle with column numbers, so x is converted here. Both waves rise at the
    // same spot before they part: each gets to half of height, and together they show about all of
    // it.
    f32 column = x * kPixelsToColumns;
    for (f32 speed : {f32(kLeftwards), f32(kRightwards)})
        waves.push_back({SurfaceWave::kRises, 0, column, kZero, height, speed, 0});
}
