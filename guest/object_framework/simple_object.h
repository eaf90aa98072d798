#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"
#include "guest/object_framework/effect_object.h"
#include "guest/sound/sound_numbers.h"

enum HitRole : s32;

// What becomes of a shot object:
//     die({.points = 200, .drops_item = carries_item});
struct Death {
    s32 points;
    s32 score_slot = 0;
    Vec2 offset{};  // of the explosion and the parting shots from the object's centre
    u8 drops_item = false;
    bool shoots = true;  // parting shots at the player, in later loops and from every second enemy
    s32 explosion = kExplosion;
    u32 palette = 0;  // of the explosion; 0: its own colours
};

// How the picture of a play object starts:
//     model = add_model({1, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
struct ModelSetup {
    u32 image_base;
    s32 animation;
    s32 mode;
    f32 speed;
    f32 scale;
    s32 key;
};

// The base of everything on the play field: the player, shots, items, enemies and their parts. The collision pass
// leaves its results in the hit fields, and the object acts on them in its next update; each class clears what it used.
struct SimpleObject : FrameworkObject {
    static constexpr Address kTable = 0x8023E580;

    struct vt : FrameworkObject::vt {
        using is_registered = Slot<24, s32()>;  // whether the stage moves it when its map wraps
        using centre = Slot<28, Vec2()>;
        using hit_kind = Slot<32, u32()>;      // what its attackers learn
        using shot_variant = Slot<36, s32()>;  // of its parting shots
    };

    Vec2 velocity;
    Vec2 position;
    be_s32 phase;  // the class's own; 0 at first
    Ptr<PlayStage> owner;
    Ptr<SimpleObject> hit_partner;  // what it hit last
    be_u32 hit_kind;                // and of which kind that is
    Rect hit_rect;                  // where they overlap
    be_f32 hit_strength;            // of the strongest attack that it took
    u8 entered_field;
    be_f32 weight;  // its share of what slows the game down

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity);
    void* destroy(s32 flag);

    ModelInstance* add_model(const ModelSetup& setup);  // among its children

    // Where others aim at, and where it explodes.
    Vec2 centre() { return call<vt::centre>(); }
    Vec2 get_position() { return position; }
    void set_position(const Vec2& place) { position = place; }
    PlayStage* get_owner() { return owner; }
    void set_weight(f32 weight);
    s32 always_one() { return 1; }
    s32 always_zero() { return 0; }

    void set_hit(SimpleObject* partner, u32 kind, const Rect& overlap);
    void note_hit_strength(f32 strength);
    bool was_hit();  // by an attack

    // An enemy's, for this frame.
    void add_hit_box(HitRole role, const Rect& box, f32 strength);
    void add_hit_boxes(const Rect& box, f32 strength);  // where it can be shot, and harms whom it touches

    // Both return the explosion, or null without one. The caller finishes the object.
    EffectObject* die(const Death& death);
    EffectObject* die_with_sound(const Death& death);

    // The end of small enemies: an explosion with their sound.
    void shot_down(const Death& death, u32 sound = kSoundEnemyLost);

    // The field is as wide as the screen and as high as the stage's map, or as the screen when the map wraps.
    bool is_off_field(const Vec2& margin);
    bool is_point_off_field(const Vec2& point, const Vec2& margin);
    bool has_left_field();        // never before it has been inside
    bool has_left_field_sides();  // whatever its height

    // At its position: 0 for free, 1 for ground, else the flags of an object that acts as ground.
    u32 terrain_hit(const Vec2i& offset);

    // In degrees, see angles.h.
    f32 angle_to(SimpleObject* target);
    f32 angle_to_point(const Vec2& point);
};
static_assert(sizeof(SimpleObject) == 172 && offsetof(SimpleObject, hit_strength) == 160);
