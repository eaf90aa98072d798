/*
 * Creates the spark of a strike and hands it to the stage's effects, so it doesn't depend on the
 * projectile that caused it. The point is scattered first, if a radius is given, and the palette
 * is replaced for a hard target.
 */
#include "guest/player_shots/player_effect.h"

#include "guest/data/palette_manager.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/effect_object.h"
#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kZero{0x8039BB9C}, kSpeed{0x8039BB98}, kScale{0x8039BBA0};

constexpr u32 kImages = 6, kHardColours = 320;
constexpr s32 kSparkAnimation = 84, kDrawKey = 23;

GUEST_FUNCTION(8002D000, spawn_player_effect)
void spawn_player_effect(PlayStage* stage, Vec2& point, s32 hard, f32 radius) {
    if (radius != kNoScatter) {
        f32 angle = f32(random_generator->next_u32() % 360);
        f32 distance = random_generator->next_float(kZero, radius);
        // The point is a reference, so the caller's own variable moves too. A caller that must
        // keep its place has to pass a copy.
        point += turned({kZero, distance}, angle);
    }
    auto* spark = create<EffectObject>(stage, kImages);
    spark->set_tint_source(stage);
    spark->set_position(point);
    spark->set_key(kDrawKey);
    spark->set_scale(kScale);
    spark->play(kSparkAnimation, kFinishAtEnd, 0, kSpeed);
    if (hard) spark->set_palette(palette_manager->convert(kHardColours));
    stage->push_effect(spark);
}
