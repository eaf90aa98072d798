#pragma once

#include "guest/object_framework/simple_object.h"

// The base of enemies. A class keeps its state function in a Member of its own and runs it in its update, as a rule
// after update_base.
struct StageObject : SimpleObject {
    static constexpr Address kTable = 0x8023E558;

    be_f32 hit_points;
    be_f32 first_hit_points;     // of those that show their damage
    be_s32 rank_level;           // of the stage, when the object came
    be_s32 invulnerable_frames;  // after a hit that it survived

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity);

    void update_base();
    bool take_damage(f32 damage);                         // -> whether that destroys it
    bool take_damage_to(be_f32& hit_points, f32 damage);  // the same for a part with hit points of its own
    f32 get_hit_points() { return hit_points; }

    // Whether this frame's hit destroys it. The hit is heard, and used up.
    bool take_hit();
};
static_assert(sizeof(StageObject) == 188 && offsetof(StageObject, rank_level) == 180);
