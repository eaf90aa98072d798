/*
 * Gives play objects their place, hits, weight and death. construct and destroy pair what an
 * object adds to the stage: its registration and its weight. Objects put hit boxes into the shared
 * hit list, set_hit and note_hit_strength store what came of them, and was_hit tells the object's
 * own code. die pays out the score and spawns the explosion, item or parting shots, but leaves it
 * to others to finish the object.
 */
#include "guest/object_framework/simple_object.h"

#include "guest/data/palette_manager.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/death_shot_emitter.h"
#include "guest/object_framework/drop_item.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<f32> kNone{0x8039B908};  // no weight, no hit
constexpr Constant<f32> kFieldWidth{0x8039B930}, kScreenHeight{0x8039B934};
constexpr Constant<f32> kFieldMargin{0x8039B95C};

// An object may come from outside: it can't have left before it was inside.
bool has_left(SimpleObject* object, bool outside) {
    // An object that starts beyond the edge gets false until its first test inside, which sets
    // entered_field; from then on, being outside counts as having left.
    if (object->entered_field) return outside;
    object->entered_field = !outside;
    return false;
}

// With the arguments one by one, as the game's tables would call it.
template<EffectObject* (SimpleObject::*die)(const Death&)>
EffectObject* one_by_one(SimpleObject* object, s32 score_slot, s32 points, const Vec2& offset, s32 drops_item,
                         s32 silent, s32 explosion) {
    // silent turns round into shoots, and drops_item becomes a plain truth value.
    return (object->*die)({points, score_slot, offset, drops_item != 0, silent == 0, explosion});
}

}  // namespace

// The stage hears of the object while it is still a plain SimpleObject: the classes can't change that answer.
GUEST_FUNCTION(8001DED0, SimpleObject::construct)
void SimpleObject::construct(PlayStage* owner_, const Vec2& position_, const Vec2& velocity_) {
    FrameworkObject::construct();
    vtable = kTable;
    velocity = velocity_;
    position = position_;
    phase = 0;
    owner = owner_;
    hit_partner = nullptr;
    hit_strength = kNone;
    entered_field = 0;
    weight = kNone;
    if (call<vt::is_registered>()) owner->object_registry_add(this);
}

GUEST_FUNCTION(8001DFA0, SimpleObject::destroy)
GUEST_FUNCTION(800204E0, SimpleObject::destroy)
void* SimpleObject::destroy(s32 flag) {
    // Back to the base table, so that is_registered gives the same answer as in construct and the
    // registry is left exactly if it was joined.
    vtable = kTable;
    if (call<vt::is_registered>()) owner->object_registry_remove(this);
    // The stage adds up the weights, so what this object put in has to come off again.
    if (weight != kNone) owner->add_weight(-weight);
    // Hit records point at their object and must go before it does.
    hit_list->forget(this);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8001E070, SimpleObject::get_position)
GUEST_FUNCTION(8001E0B0, SimpleObject::get_position)
GUEST_FUNCTION(8001E080, SimpleObject::set_position)
GUEST_FUNCTION(8001E0F0, SimpleObject::get_owner)
GUEST_FUNCTION(8001E0A0, SimpleObject::always_one)
GUEST_FUNCTION(8001F250, SimpleObject::always_zero)

GUEST_FUNCTION(8001E120, SimpleObject::set_weight)
void SimpleObject::set_weight(f32 share) {
    // The old share comes off first, so a second call replaces it: from 1 to 3 the stage gets -1
    // and then +3.
    if (weight != kNone) owner->add_weight(-weight);
    weight = share;
    owner->add_weight(share);
}

GUEST_FUNCTION(8001E0C0, SimpleObject::set_hit)
void SimpleObject::set_hit(SimpleObject* partner, u32 kind, const Rect& overlap) {
    hit_partner = partner;
    hit_kind = kind;
    hit_rect = overlap;
}

GUEST_FUNCTION(8001E100, SimpleObject::note_hit_strength)
void SimpleObject::note_hit_strength(f32 strength) {
    // Only a stronger hit counts: 2 and then 1 leaves 2. The value never falls here, so whoever
    // uses the hit has to reset it, or was_hit stays true.
    if (strength > hit_strength) hit_strength = strength;
}

ModelInstance* SimpleObject::add_model(const ModelSetup& setup) {
    auto* model = create<ModelInstance>(setup.image_base);
    model->play(setup.animation, setup.mode, 0, setup.speed);
    model->set_scale(setup.scale);
    model->set_key(setup.key);
    children.append(model);
    return model;
}

bool SimpleObject::was_hit() { return hit_strength > kNone; }

void SimpleObject::add_hit_box(HitRole role, const Rect& box, f32 strength) {
    HitRecord record{this, kEnemySide, role, box, strength};
    hit_list->add(record);
}

void SimpleObject::add_hit_boxes(const Rect& box, f32 strength) {
    add_hit_box(kTarget, box, strength);
    add_hit_box(kAttack, box, strength);
}

GUEST_FUNCTION(8001E880, one_by_one<&SimpleObject::die>)
EffectObject* SimpleObject::die(const Death& death) {
    // Taken once, before anything is spawned. The explosion and the parting shots add the offset
    // to it, the item doesn't.
    Vec2 place = centre();
    EffectObject* explosion = nullptr;
    if (death.explosion != kNoExplosion) {
        explosion = make_explosion(owner, place + death.offset, death.explosion);
        if (death.palette != 0) explosion->set_palette(palette_manager->convert(death.palette));
        owner->push_effect(explosion);
    }
    owner->add_score(death.score_slot, death.points);
    // An item rules out parting shots, and count_kill is not even called then, nor when shoots is
    // false.
    if (death.drops_item) owner->add_object(create<DropItem>(owner, place, owner->next_drop_kind(), 1));
    else if (death.shoots && owner->count_kill(1) != 0)
        owner->add_object(create<DeathShotEmitter>(owner, place + death.offset, call<vt::shot_variant>()));
    return explosion;
}

GUEST_FUNCTION(8001E820, one_by_one<&SimpleObject::die_with_sound>)
EffectObject* SimpleObject::die_with_sound(const Death& death) {
    EffectObject* explosion = die(death);
    sound_interface->play_sound(kSoundExplosion);
    return explosion;
}

void SimpleObject::shot_down(const Death& death, u32 sound) {
    die(death);
    sound_interface->play_sound(sound);
    finish();
}

GUEST_FUNCTION(8001E490, SimpleObject::is_off_field)
bool SimpleObject::is_off_field(const Vec2& margin) { return is_point_off_field(position, margin); }

GUEST_FUNCTION(8001E5E0, SimpleObject::is_point_off_field)
bool SimpleObject::is_point_off_field(const Vec2& point, const Vec2& margin) {
    StageMap* map = owner->stage_map();
    f32 y = point.y;
    f32 bottom = f32(map->height * StageMap::kCellSize);
    // On a wrapping map the point is measured from the top of the screen: with a scroll of 900, a
    // y of 1000 becomes 100 and is held against the screen's height instead of the map's.
    if (map->wraps) {
        y -= map->scroll.y;
        bottom = kScreenHeight;
    }
    return point.x < -margin.x || point.x > kFieldWidth + margin.x || y < -margin.y || y > bottom + margin.y;
}

GUEST_FUNCTION(8001F260, SimpleObject::has_left_field)
bool SimpleObject::has_left_field() { return has_left(this, is_off_field({kFieldMargin, kFieldMargin})); }

GUEST_FUNCTION(8001F510, SimpleObject::has_left_field_sides)
bool SimpleObject::has_left_field_sides() {
    // Shares entered_field with has_left_field; here an object above the field but between its
    // sides already counts as having entered.
    return has_left(this, position.x < -kFieldMargin || position.x > kFieldWidth + kFieldMargin);
}

GUEST_FUNCTION(8001F630, SimpleObject::terrain_hit)
u32 SimpleObject::terrain_hit(const Vec2i& offset) {
    return owner->stage_map()->hit_test(floored(position) + offset, 1);
}

GUEST_FUNCTION(8001F6F0, SimpleObject::angle_to)
f32 SimpleObject::angle_to(SimpleObject* target) { return angle_to_point(target->centre()); }

// Measured from centre(), which a class may answer in its own way, and not from position.
GUEST_FUNCTION(8001F790, SimpleObject::angle_to_point)
f32 SimpleObject::angle_to_point(const Vec2& point) { return angle_of(point - centre()); }
