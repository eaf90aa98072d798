#pragma once

#include "guest/object_framework/stage_object.h"

// What DualStateSolidEnemy and MapBoundsEnemy have in common. They act as ground, and wait until the player is in front
// of their muzzle. Then they open, fire a volley and close again; only an open one can be hit.
struct SolidShooter : StageObject {
    enum Phase : s32 { kWatch = 0, kOpen = 3, kOpening, kFire, kClose, kClosing };

    // A part of it that acts as ground, before it is mirrored and turned.
    struct Block {
        be_s32 x, y, width, height;
    };
    struct Stretch {  // of the blocks' places, from left to right
        be_f32 factor, shift;
    };

    Member state_function;
    Ptr<ModelInstance> model;

protected:
    // Each class keeps these in a place of its own.
    struct Volley {
        be_s32& wait_frames;
        be_s32& shots_left;
        u8& open;
    };

    void add_blocks(const Block* blocks, u32 count, const Vec2& place, const Vec2& scale, f32 angle,
                    Stretch stretch = {1, 0});
    void run_volley(const Volley& volley, s32 opening_animation, const Vec2& muzzle);
    void add_target(const Vec2& muzzle);
    bool is_destroyed();  // by this frame's hit: that scores

private:
    void fire(const Vec2& muzzle);
};
static_assert(sizeof(SolidShooter) == 204);

// Each coordinate by its own factor; a negative one mirrors.
inline Vec2 scaled(const Vec2& v, const Vec2& scale) { return {v.x * scale.x, v.y * scale.y}; }

// Whether a place lies in a lane that leads from the start in that direction.
bool is_in_lane(const Vec2& place, const Vec2& start, const Vec2& direction, f32 half_width);
