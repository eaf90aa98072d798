#include "guest/stage_objects/particle_emitter.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039C6D0}, kMiddleY{0x8039C6D8}, kUp{0x8039C6D0}, kDown{0x8039C700};
constexpr Constant<f32> kLeastTurn{0x8039C778}, kMostTurn{0x8039C77C};
constexpr Constant<f32> kLeftmost{0x8039C754}, kRightmost{0x8039C6F8};
constexpr Constant<f32> kSlowest{0x8039C718}, kFastest{0x8039C780}, kSize{0x8039C718}, kGravity{0x8039C74C};
constexpr Rgba kColours[] = {0xE4C58BFF, 0xE4B57BFF, 0xCE965DFF};
constexpr s32 kKey = 14;

}  // namespace

void ParticleEmitter::construct(PlayStage* owner_, const Vec2& place, s32 frames, u32 particles_) {
    TaskNode::construct(kTable);
    owner = owner_;
    position = place;
    frames_left = frames;
    particles = particles_;
}

GUEST_FUNCTION(80060EA0, ParticleEmitter::update)
void ParticleEmitter::update() {
    owner->apply_scroll(position);
    if (frames_left-- == 0) return finish();
    f32 direction = (position.y < kMiddleY ? kDown : kUp) + random_generator->next_float(kLeastTurn, kMostTurn);
    for ([[maybe_unused]] u32 i : times(particles)) throw_particle(direction);
}

void ParticleEmitter::throw_particle(f32 direction) {
    f32 side = random_generator->next_float(kLeftmost, kRightmost);
    f32 speed = random_generator->next_float(kSlowest, kFastest);
    Vec2 place = position + Vec2{side, kZero};
    owner->push_effect(create<ColourParticle>(owner, place, turned({kZero, -speed}, direction)));
}

void ColourParticle::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_) {
    TaskNode::construct(kTable);
    owner = owner_;
    position = place;
    velocity = velocity_;
    rect = {position, {kSize, kSize}, kColours[random_generator->next_u32() % 3]};
    frames_left = s32(random_generator->next_u32() % 60) + 30;
}

GUEST_FUNCTION(800612A0, ColourParticle::update)
void ColourParticle::update() {
    owner->apply_scroll(position);
    if (--frames_left == 0) return finish();
    velocity.y += position.y > kMiddleY ? f32(kGravity) : -f32(kGravity);
    position += velocity;
    rect.position = position;
    draw_buffer_single->push_rect(rect, kKey);
}

GUEST_FUNCTION(80061360, TaskNode::destroy)
GUEST_FUNCTION(800613A0, TaskNode::destroy)
GUEST_FUNCTION(800613E0, pair_static_init<0x8039A790, 0x8039C710, 0x8039C6D0>)
