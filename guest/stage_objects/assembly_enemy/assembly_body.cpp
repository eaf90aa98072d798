#include "guest/stage_objects/assembly_enemy/assembly_body.h"

#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kZero{0x8039C588}, kUnit{0x8039C590}, kHitStrength{0x8039C590}, kModelScale{0x8039C5CC};
constexpr Constant<f32> kCorePoints{0x8039C598}, kArmourPoints{0x8039C58C}, kWeakCore{0x8039C60C};
constexpr Address kShieldTable = 0x8023D530;

constexpr u32 kImages = 4;
constexpr s32 kLidAnimation = 191;
constexpr u32 kLayerPoints = 100;
constexpr s32 kFirstLayerTag = 10, kLastLayerTag = 15, kCoreTag = 20;

}  // namespace

void AssemblyBody::construct(PlayStage* owner_, const Vec2& place, s32 layers_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    open = 0;
    armour_points = kArmourPoints * hit_point_factor(owner);
    core_points = kCorePoints * hit_point_factor(owner);
    layers = layers_;
    lid = nullptr;
    shield = create<SimpleObject>(owner, Vec2{kZero, kZero}, Vec2{kZero, kZero});
    shield->vtable = kShieldTable;
    children.append(shield);
    ++owner->large_objects;
}

void AssemblyBody::add_models(s32 animation, s32 key, s32 lid_key) {
    lid = add_model({kImages, kLidAnimation, kStopAtEnd, kUnit, kModelScale, lid_key});
    lid->set_speed(kZero);
    model = create<AssemblyOwnedModel>(this);
    model->play(animation, kLoop, 0, kUnit);
    model->set_scale(kModelScale);
    model->set_key(key);
    model->start_trail(centre());
    children.append(model);
}

void AssemblyBody::lift_lid() { lid->play(kLidAnimation, kStopAtEnd, 0, kUnit); }

void AssemblyBody::check_lid() {
    if (open || lid->is_running()) return;
    if (lid->get_frame() != s32(animation_set->frame_count(lid->get_anim())) - 1) return;
    lid->hide();
    open = 1;
}

AssemblyBody::Damage AssemblyBody::take_shots() {
    if (!was_hit() || !open) return kNoDamage;
    be_f32& points = layers != 0 ? armour_points : core_points;
    take_damage_to(points, hit_strength);
    hit_strength = kZero;
    if (points > kZero) return kNoDamage;
    if (layers == 0) {
        core_points = kZero;
        return kCoreLost;
    }
    armour_points = kArmourPoints;
    --layers;
    return kLayerLost;
}

// Parting shots count the place from its centre, so they start far from it, mostly outside the field.
void AssemblyBody::lose_layer(const Vec2& place) {
    die_with_sound({.points = 0, .offset = place, .explosion = kNoExplosion});
    if (owner->plays_by_current_rules()) owner->add_score(0, kLayerPoints);
}

void AssemblyBody::add_boxes(const Rect& box) { (open ? this : +shield)->add_hit_boxes(box, kHitStrength); }

void AssemblyOwnedModel::construct(AssemblyBody* owner_) {
    TrailingModel::construct(kImages);
    vtable = kTable;
    owner = owner_;
}

// The damaged core lies behind the sound one in the texture.
GUEST_FUNCTION(8005CE40, AssemblyOwnedModel::filter_part)
void AssemblyOwnedModel::filter_part(DrawCommand* command, s32 tag) {
    bool is_layer = tag >= kFirstLayerTag && tag <= kLastLayerTag;
    if (is_layer ? tag - kFirstLayerTag >= owner->layers : tag == kCoreTag && owner->core_points == kZero)
        command->size.x = kZero;
    else if (tag == kCoreTag && owner->core_points <= kWeakCore) command->source.x += command->size.x;
}

void AssemblyRectEntry::add(const Vec2& object, u32 more_flags) const {
    Vec2i corner = floored(object) + place;
    ground_list->add({corner.x, corner.y, corner.x + size.x, corner.y + size.y}, flags | more_flags, nullptr);
}

static void assembly_static_init() {
    constexpr u32 kTurnedOver = 0x800000;
    constexpr ImageRect kPictures[] = {
        {4, 160, 16, 16, 16, 16, 8, 0},
        {4, 144, 16, 16, 16, 16, 8, 0},
        {4, 96, 16, 16, 16, 16, 8, 0},
        {4, 112, 16, 16, 16, 16, 8, 0},
        {4, 128, 16, 16, 16, 16, 8, 0},
        {4, 96, 208, 104, 32, 0, 0, 0},
        {4, 96, 208, 104, 32, 0, 32, kTurnedOver},
        {4, 96, 240, 40, 80, 0, 0, 0},
        {4, 136, 240, 40, 80, 0, 0, 0},
    };
    std::copy(std::begin(kPictures), std::end(kPictures), assembly_images.get());
    pair_static_init<0x8039A780, 0x8039C5F8, 0x8039C588>();
}
GUEST_FUNCTION(8005CFA0, assembly_static_init)

// What the tables of the enemy's classes hold besides.
GUEST_FUNCTION(800593D0, SimpleObject::destroy)
GUEST_FUNCTION(8005C230, SimpleObject::destroy)
GUEST_FUNCTION(8005CEE0, TaskNode::destroy)
GUEST_FUNCTION(8005C220, TaskNode::nothing)
GUEST_FUNCTION(8005CD40, TaskNode::nothing)
