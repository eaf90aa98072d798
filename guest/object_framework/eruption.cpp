/*
 * Throws falling objects from a point that scrolls with the stage, on average in one update out of
 * four. The throws start weak and grow to full strength as launch_scale approaches its target.
 * When duration has run out, wind_down is used up step by step before the eruption finishes, and
 * objects are still thrown meanwhile.
 */
#include "guest/object_framework/eruption.h"

#include "guest/data/game_params.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/falling_object.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kZero{0x8039B9E8}, kFullScale{0x8039B9EC}, kFirstScale{0x8039BA1C}, kScaleStep{0x8039BA2C};
constexpr Constant<f32> kWindDown{0x8039BA18}, kWindDownStep{0x8039BA28};
constexpr Constant<f32> kShake{0x8039BA20}, kShakeDecay{0x8039BA1C}, kLeftEnd{0x8039BA24};
constexpr Constant<f32> kWeakestThrow{0x8039BA30}, kStrongestThrow{0x8039BA34};
constexpr Constant<f32> kFarthestLeft{0x8039BA38}, kFarthestRight{0x8039BA3C};
constexpr Constant<f32> kSlowestSpin{0x8039BA40}, kFastestSpin{0x8039B9F0};

constexpr u32 kSizes = 3;

GUEST_FUNCTION(80023230, Eruption::construct)
void Eruption::construct(PlayStage* owner_, const Vec2& place, s32 duration_, u8 reverse_) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    reverse = reverse_;
    wind_down = kWindDown;
    duration = duration_;
    launch_scale = kFirstScale;
    sound_interface->play_sound(kSoundEruption);
    owner->start_shake(kShake, kShakeDecay);
    rng = create<MtRandom>();
}

GUEST_FUNCTION(80023310, Eruption::destroy)
void* Eruption::destroy(s32 flag) {
    // The constructor created this generator for the eruption alone, so it has to go along with
    // it, while the member can still be read.
    rng->destroy(1);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(80023390, Eruption::update)
void Eruption::update() {
    owner->apply_scroll(position);
    if (position.x < kLeftEnd) finish();
    // Duration goes on falling below zero, so from here on each update takes a step off wind_down.
    if (--duration <= 0) {
        wind_down -= kWindDownStep;
        if (wind_down <= kZero) finish();
    }
    approach_float(launch_scale, kFullScale, kScaleStep);
    if (rng->next_u32() % 4 == 0) throw_object();
}

void Eruption::throw_object() {
    // Both parts of the throw are drawn before the limit is tested, so the eruption's own
    // generator advances alike whether or not an object appears. Size and spin come from the
    // shared generator, and only for objects that are really thrown.
    f32 up = kWeakestThrow + launch_scale * rng->next_float(kStrongestThrow, kZero);
    f32 aside = launch_scale * rng->next_float(kFarthestLeft, kFarthestRight);
    // Later loops allow more at once: a limit of 4 with a step of 2 gives 4 + 2 * 3 = 10 at loop
    // level 3.
    u32 limit = u32(game_params->falling_limit) + u32(game_params->falling_limit_step) * owner->loop_level();
    if (falling_object_count >= limit) return;

    s32 size = s32(random_generator->next_u32() % kSizes);
    f32 spin = random_generator->next_float(kSlowestSpin, kFastestSpin);
    // Reversing flips only the vertical part of the throw; the sideways part stays.
    owner->add_object(create<FallingObject>(owner, position, Vec2{aside, reverse ? -up : up}, reverse, size, spin));
}

GUEST_FUNCTION(80023630, pair_static_init<0x8039A660, 0x8039BA44, 0x8039B9E8>)
