/*
 * Runs a falling block as a chain of states, with one call of state_function per update.
 * state_blast() queues the dust and hands over to state_fall(), which brings the block down to
 * landing_height and then keeps it there as ground. It stays in that state until crumble() is
 * called; state_crumble() then sets off explosions for a while and ends the object.
 */
#include "guest/stage_objects/summoner_enemy/falling_block_part.h"

#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/approach.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/summoner_enemy/summoner_images.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kFall{0x80240618}, kCrumble{0x802405F4};

constexpr Constant<f32> kZero{0x8039C468}, kMiddleX{0x8039C46C}, kScale{0x8039C494}, kMirrored{0x8039C514};
constexpr s32 kDrawKey = 13;

// Dust where it comes through the ceiling
constexpr Constant<f32> kCeiling{0x8039C4D8}, kDustTop{0x8039C568}, kDustBottom{0x8039C4D4};
constexpr Constant<f32> kDustLeft{0x8039C544}, kDustRight{0x8039C548};
constexpr s32 kPuffs = 32;

constexpr Constant<f32> kFallSpeed{0x8039C528}, kFallStep{0x8039C56C};
constexpr Constant<f32> kLandingShake{0x8039C570}, kLandingShakeDecay{0x8039C4DC};

// Explosions when it crumbles
constexpr Constant<f32> kExplosionsTop{0x8039C478}, kExplosionsBottom{0x8039C574};
// kExplosionsRight and kFallSpeed read the same address, so another value there would change both.
constexpr Constant<f32> kExplosionsLeft{0x8039C4CC}, kExplosionsRight{0x8039C528};
constexpr u32 kExplosionImages = 6;
constexpr s32 kCrumbleFrames = 180;

}  // namespace

void FallingBlockPart::construct(PlayStage* owner_, const Vec2& place, f32 landing_height_, const Member& first_state) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    landing_height = landing_height_;
    state_function = first_state;
}

GUEST_FUNCTION(80057ED0, SimpleObject::destroy)
GUEST_FUNCTION(80056A00, FallingBlockPart::update)

GUEST_FUNCTION(80056A30, FallingBlockPart::state_blast)
void FallingBlockPart::state_blast() {
    // All puffs are queued in this one call but start one after another: their waits are 1, 5, 9
    // and so on up to 125.
    for (s32 i = 0; i < kPuffs; ++i) {
        f32 x = position.x + random_generator->next_float(kDustLeft, kDustRight);
        f32 y = kCeiling + random_generator->next_float(kDustTop, kDustBottom);
        EffectObject* dust = make_dust(owner, {x, y});
        owner->push_effect(together({sequence({wait(1 + 4 * i), dust})}));
    }
    actions.append(wait(60));
    state_function = kFall;
}

GUEST_FUNCTION(80056C50, FallingBlockPart::state_fall)
void FallingBlockPart::state_fall() {
    if (position.y < landing_height) fall();
    draw();
    // Comes after the move, so that the ground is where the block was just drawn. At position
    // (100, 300) it reaches from x 68 to 132 and from y 172 to 300.
    ground_list->add(Rect{-32, -128, 32, 0} + floored(position), kSolidObject, nullptr);
}

void FallingBlockPart::fall() {
    approach_float(velocity.y, kFallSpeed, kFallStep);
    position += velocity;
    if (!(landing_height <= position.y)) return;
    sound_interface->play_sound(kSoundBlockLands);
    owner->start_shake(kLandingShake, kLandingShakeDecay);
    // With exactly this height the test in state_fall() fails from now on, so the sound and the
    // shake come only once.
    position.y = landing_height;
}

// Those on the left are mirrored.
void FallingBlockPart::draw() {
    DrawCommand block;
    build_draw_command(&block, &kSummonerImages[kBlockImage]);
    block.position = position;
    block.scale = {position.x < kMiddleX ? kMirrored : kScale, kScale};
    draw_buffer_single->push_command(block, kDrawKey);
}

void FallingBlockPart::crumble() {
    // state_crumble() counts its calls in phase, so the count has to start at 0.
    phase = 0;
    state_function = kCrumble;
}

GUEST_FUNCTION(80056E30, FallingBlockPart::state_crumble)
void FallingBlockPart::state_crumble() {
    u32 chances = random_generator->next_u32();
    for (s32 i : {0, 1, 2}) {
        // One random number serves three chances, a byte each. Bytes from 225 to 255 set off an
        // explosion, 31 values of 256. With 0x00F010E1 the bytes are 225, 16 and 240, so the first
        // and the third do.
        if ((chances >> 8 * i & 255) <= 224) continue;
        f32 y = random_generator->next_float(kExplosionsTop, kExplosionsBottom);
        f32 x = random_generator->next_float(kExplosionsLeft, kExplosionsRight);
        owner->spawn_effect(kExplosionImages, kFirstPuff + i, position + Vec2{x, y});
    }
    // The block is drawn in 179 calls and finished in the 180th.
    if (++phase < kCrumbleFrames) draw();
    else finish();
}
