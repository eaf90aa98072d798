#include "guest/stage_objects/assembly_enemy/assembly_segment.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/death_shot_emitter.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/assembly_enemy/assembly_large_enemy.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kStart{0x80240AA8}, kActive{0x80240B70}, kDead{0x80240B7C};
constexpr Table<AssemblyRectEntry> kGround{0x80230B50};
constexpr Constant<f32> kZero{0x8039C588}, kUnit{0x8039C590}, kModelScale{0x8039C5CC};
constexpr Constant<f32> kLidX{0x8039C5B8}, kExplosionX{0x8039C5C8};
constexpr Constant<f32> kLastLayerX{0x8039C664}, kLayerWidth{0x8039C5D8};

constexpr s32 kLayers = 6;
constexpr s32 kKey = 16, kLidKey = 14;
constexpr s32 kClosedAnimation = 186, kOpenAnimation = 187, kLostAnimation = 188, kOuterAnimation = 189;
constexpr s32 kCoreExplosion = 82;
constexpr u32 kEffectImages = 6;
constexpr u32 kPoints = 1000;
constexpr s32 kOpeningFrames = 12;

}  // namespace

void AssemblySegment::construct(AssemblyLargeEnemy* assembly_, const Vec2& place_in_column, u8 middle_) {
    AssemblyBody::construct(assembly_->owner, place_in_column, kLayers);
    vtable = kTable;
    assembly = assembly_;
    opening_countdown = 0;
    middle = middle_;
    destroyed = 0;
    state_function = kStart;
}

GUEST_FUNCTION(8005B480, AssemblySegment::destroy)
void* AssemblySegment::destroy(s32 flag) {
    --owner->large_objects;
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(8005B500, AssemblySegment::world_position)
Vec2 AssemblySegment::world_position() { return assembly->place_in_column(position); }

GUEST_FUNCTION(8005BBA0, AssemblySegment::state_start)
void AssemblySegment::state_start() {
    add_models(middle ? kClosedAnimation : kOuterAnimation, kKey, kLidKey);
    state_function = kActive;
}

GUEST_FUNCTION(8005B5E0, AssemblySegment::update)
void AssemblySegment::update() {
    update_base();
    state_function.call(this);
    Vec2 place = centre();
    check_lid();
    model->set_position(place);
    lid->set_position(middle ? place : place + Vec2{kLidX, kZero});
    if (middle && opening_countdown != 0) open_middle();
    for (const AssemblyRectEntry* part = kGround.begin(); part->size.x != 0; ++part, irq_check())
        if (stands(*part)) part->add(place, assembly->column_flags);
}

// The middle one opens with small explosions.
void AssemblySegment::open_middle() {
    if (opening_countdown & 1) {
        f32 angle = f32(random_generator->next_u32() % 360);
        f32 distance = f32(random_generator->next_u32() % 12);
        Vec2 place = centre() - Vec2{f32(u32(opening_countdown)), kZero} + turned({kZero, distance}, angle);
        s32 puff = kFirstPuff + s32(random_generator->next_u32() % 3);
        owner->spawn_effect(kEffectImages, puff, place);
    }
    if (--opening_countdown != 0) return;
    sound_interface->play_sound(kSoundShieldDown);
    model->play(kOpenAnimation, kStopAtEnd, 0, kUnit);
    if (!open) lift_lid();
}

bool AssemblySegment::stands(const AssemblyRectEntry& part) {
    switch (part.condition) {
    case 0: return true;
    case 1: return !middle;
    case 2: return middle && model->get_anim() == kClosedAnimation;
    case 3: return middle && model->get_anim() == kOpenAnimation;
    }
    return false;
}

GUEST_FUNCTION(8005BD10, AssemblySegment::state_active)
void AssemblySegment::state_active() {
    Damage damage = take_shots();
    if (damage == kCoreLost) return explode();
    if (damage == kLayerLost) {
        Vec2 place = centre() + Vec2{kLastLayerX - kLayerWidth * f32(u32(layers)), kZero};
        lose_layer(place);
        explode_with_shots(this, place);
    }
    s32 left = layers != 0 ? 12 * (kLayers - layers) - 72 : middle ? 42 : 0;
    s32 right = layers != 0 ? 40 : left + 30;
    add_boxes(Rect{left, -20, right, 20} + floored(centre()));
}

// With the last but one, the middle segment opens; with the middle one, the hull.
void AssemblySegment::explode() {
    sound_interface->play_sound(kSoundLargeExplosion);
    owner->add_score(0, kPoints);
    AssemblySegment* last = assembly->segments[AssemblyLargeEnemy::kMiddle];
    if (--assembly->segments_left == 1 && last->middle) last->opening_countdown = kOpeningFrames;
    if (middle) {
        model->play(kLostAnimation, kStopAtEnd, 0, kUnit);
        if (!assembly->open) assembly->lift_lid();
        sound_interface->play_sound(kSoundShieldDown);
    }
    Vec2 place = lid->get_position() + Vec2{kExplosionX, kZero};
    owner->push_effect(make_explosion(owner, place, kCoreExplosion, kUnit, kModelScale));
    destroyed = 1;
    state_function = kDead;
}
