/*
 * Draws a small square that circles its vent while it drifts up or down, and ends after 600
 * updates. Its x is worked out anew from the vent in each frame, so it follows a moving vent,
 * while its y runs on by itself. The vent is read in every update and must therefore live as long
 * as the particle.
 */
#include "guest/stage_objects/burst_particle.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_objects/effect_burst_enemy.h"

namespace {

constexpr Constant<f32> kZero{0x8039C908}, kSize{0x8039C920};
constexpr Constant<f32> kMiddleY{0x8039C928}, kRise{0x8039C92C}, kSink{0x8039C920};
constexpr Constant<f32> kLeastRadius{0x8039C918}, kMostRadius{0x8039C91C};
constexpr Constant<f32> kSlowestSpin{0x8039C920}, kFastestSpin{0x8039C924};
constexpr Constant<f32> kMiddleLight{0x8039C978}, kLightRange{0x8039C97C};

constexpr s32 kFrames = 600, kDrawKey = 17;

}  // namespace

void BurstParticle::construct(EffectBurstEnemy* vent_, Rgba colour) {
    TaskNode::construct(kTable);
    vent = vent_;
    position = vent->position;
    frames_left = kFrames;
    radius = random_generator->next_float(kLeastRadius, kMostRadius);
    spin = random_generator->next_float(kSlowestSpin, kFastestSpin);
    angle = f32(random_generator->next_u32() % 360);
    square = {position, {kSize, kSize}, colour};
    velocity = {kZero, position.y > kMiddleY ? kRise : kSink};
}

GUEST_FUNCTION(800667B0, BurstParticle::update)
void BurstParticle::update() {
    position += velocity;
    Vec2 orbit = turned({kZero, radius}, angle);
    position.x = vent->position.x + orbit.x;
    if (--frames_left == 0) return finish();
    // A hidden particle still moves and ages, so it is in the right place when it is shown again.
    if (vent->shows_particles) draw(orbit.y);
    angle += spin;
}

// In front it is bright, at the back dark. Colours that get too bright start again from black.
void BurstParticle::draw(f32 depth) {
    // The depth runs from -radius to radius, so the quotient stays between -1 and 1.
    f32 light = kMiddleLight + kLightRange * depth / radius;
    // A part of 200 at a light of 1.5 makes 300, which the u8 turns into 44.
    auto lit = [&](u8 part) { return u8(to_s32(f32(part) * light)); };
    square.position = position;
    // The lit colour goes into a copy, because square keeps the unlit one for the next frame.
    FillRect shaded = square;
    const Rgba& colour = square.colour;
    shaded.colour = {lit(colour.red), lit(colour.green), lit(colour.blue), colour.alpha};
    draw_buffer_single->push_rect(shaded, kDrawKey);
}

GUEST_FUNCTION(80066AC0, TaskNode::destroy)
