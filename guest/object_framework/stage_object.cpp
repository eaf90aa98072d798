/*
 * Keeps an enemy's hit points and a short protection after each hit that it survives. update_base
 * drops hits while the protection runs; take_hit passes the strongest hit to take_damage, which
 * either uses up the points or starts the protection.
 */
#include "guest/object_framework/stage_object.h"

#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kNone{0x8039B908};
constexpr s32 kInvulnerableFrames = 5;

}  // namespace

GUEST_FUNCTION(8001DD00, StageObject::construct)
void StageObject::construct(PlayStage* owner, const Vec2& position, const Vec2& velocity) {
    SimpleObject::construct(owner, position, velocity);
    vtable = kTable;
    hit_points = kNone;
    invulnerable_frames = 0;
    rank_level = owner->rank_level();
}

// In the frame in which the counter ends, too, a hit is still forgotten.
GUEST_FUNCTION(8001DEA0, StageObject::update_base)
void StageObject::update_base() {
    if (invulnerable_frames == 0) return;
    --invulnerable_frames;
    hit_strength = kNone;
}

GUEST_FUNCTION(8001DE00, StageObject::take_damage)
bool StageObject::take_damage(f32 damage) { return take_damage_to(hit_points, damage); }

GUEST_FUNCTION(8001DE50, StageObject::take_damage_to)
bool StageObject::take_damage_to(be_f32& points, f32 damage) {
    if (invulnerable_frames != 0) return false;
    // Damage equal to the points destroys as well: 3 against 3 is the end, while 2 against 3
    // leaves 1 and five protected frames.
    if (damage >= points) {
        points = kNone;
        return true;
    }
    points -= damage;
    invulnerable_frames = kInvulnerableFrames;
    return false;
}

GUEST_FUNCTION(8001DEC0, StageObject::get_hit_points)

bool StageObject::take_hit() {
    if (!was_hit()) return false;
    sound_interface->play_sound(kSoundHit);
    bool destroyed = take_damage(hit_strength);
    // note_hit_strength only raises the value, so a hit left standing here would count again in
    // the next update.
    hit_strength = kNone;
    return destroyed;
}
