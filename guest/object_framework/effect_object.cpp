/*
 * Makes short animations that move with the stage and finish at their end. The makers here set up
 * an effect and start it, but leave handing it to the stage to the caller. scatter_explosions
 * instead returns one list that holds its explosions together with the timed actions that start
 * them. Places, turns and mirrorings come from the shared random generator, so the number and
 * order of draws affect what later users of it get.
 */
#include "guest/object_framework/effect_object.h"

#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_actions.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039B908};
constexpr Constant<f32> kSpeed{0x8039B910}, kScale{0x8039B92C};
constexpr Constant<f32> kLowest{0x8039B954}, kHighest{0x8039B958}, kLeftmost{0x8039B95C}, kRightmost{0x8039B960};

constexpr Constant<f32> kDustSpeed{0x8039C208}, kDustScale{0x8039C218}, kMirroredDustScale{0x8039C21C};

constexpr u32 kImages = 6;
constexpr s32 kKey = 5, kDustAnimation = 37;

// Not playing yet.
EffectObject* make_effect(PlayStage* owner, const Vec2& place, f32 scale) {
    auto* effect = create<EffectObject>(owner, kImages);
    effect->set_key(kKey);
    effect->set_scale(scale);
    effect->set_position(place);
    return effect;
}

}  // namespace

GUEST_FUNCTION(8001E730, EffectObject::construct)
void EffectObject::construct(PlayStage* owner_, u32 image_base) {
    ModelInstance::construct(image_base);
    vtable = kTable;
    owner = owner_;
}

GUEST_FUNCTION(8001E790, EffectObject::scroll_and_draw)
void EffectObject::scroll_and_draw() {
    // The scroll is applied to a copy, which is written back before drawing, so the picture
    // matches the stage in the same frame.
    Vec2 place = get_position();
    owner->apply_scroll(place);
    set_position(place);
    draw();
}

EffectObject* make_explosion(PlayStage* owner, const Vec2& place, s32 animation) {
    return make_explosion(owner, place, animation, kSpeed, kScale);
}

EffectObject* make_explosion(PlayStage* owner, const Vec2& place, s32 animation, f32 speed, f32 scale) {
    EffectObject* explosion = make_effect(owner, place, scale);
    explosion->play(animation, kFinishAtEnd, 0, speed);
    return explosion;
}

// Only the direction is random: the offset has the full length, so points lie on a circle and not
// inside it.
Vec2 random_offset(f32 distance) { return turned({kZero, distance}, random_generator->next_float(kZero, kFullTurn)); }

GUEST_FUNCTION(8001E230, make_puff)
EffectObject* make_puff(SimpleObject* object, s32 puff, Vec2& point, f32 radius) {
    // A radius of 0 skips the draw as well, which leaves the random sequence untouched. Otherwise
    // the caller's point moves too, so repeated calls with the same point wander.
    if (radius != kZero) point += random_offset(radius);
    return make_explosion(object->owner, point, kFirstPuff + puff);
}

GUEST_FUNCTION(80046200, make_dust)
EffectObject* make_dust(PlayStage* owner, const Vec2& place) {
    return make_scaled_dust(owner, place, kDustSpeed, kDustScale, kMirroredDustScale);
}

EffectObject* make_scaled_dust(PlayStage* owner, const Vec2& place, f32 speed, f32 scale, f32 mirrored_scale) {
    auto* dust = create<EffectObject>(owner, 0);
    dust->set_key(kKey);
    // The two lowest bits give 0 to 3, so the dust is turned by 0, 90, 180 or 270 degrees.
    dust->set_rotation(f32(90 * (random_generator->next_u32() & 3)));
    u32 sides = random_generator->next_u32();
    dust->play(kDustAnimation, kFinishAtEnd, 0, speed);
    // Bit 0 decides the horizontal scale and bit 1 the vertical one, independently: sides of 1
    // keeps the width at scale and gives the height mirrored_scale.
    dust->set_scale(sides & 1 ? scale : mirrored_scale, sides & 2 ? scale : mirrored_scale);
    dust->set_position(place);
    return dust;
}

GUEST_FUNCTION(8001EFB0, scatter_explosions)
LockedList* scatter_explosions(PlayStage* owner, const Vec2& centre, s32 count, s32 interval, const be_u16* palette) {
    auto* group = make_parallel_list(1);
    for (u32 i : times(count)) {
        // The vertical offset is drawn first; changing the order would give each axis the other's
        // random number.
        f32 dy = random_generator->next_float(kLowest, kHighest);
        f32 dx = random_generator->next_float(kLeftmost, kRightmost);
        EffectObject* explosion = make_effect(owner, centre + Vec2{dx, dy}, kScale);
        explosion->set_palette(palette);

        // The explosion joins the group at once but isn't playing yet; its sequence starts it
        // later.
        group->append(explosion);
        // The sequences run side by side, so each waits from the common start: with an interval of
        // 5 the third one waits 2 * 5 = 10 and then sounds and plays.
        group->append(sequence({wait(i * interval), sound_interface->make_play_sound_action(kSoundExplosion, 8),
                                make_play_anim_action(explosion, kExplosion, kFinishAtEnd, kSpeed)}));
    }
    return group;
}
