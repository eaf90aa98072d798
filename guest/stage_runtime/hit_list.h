#pragma once

#include "guest/object_framework/simple_object.h"

// What a hit box does in the collision pass. Attacks meet targets, and pickups meet collectors, of the other side.
enum HitRole : s32 {
    kAttack,  // its object learns what it struck, and where
    kTarget,  // its object learns the strength of the strongest attack
    kPickup,  // its object learns who collects it
    kCollector,
    kRetired,  // its object is gone
};

enum HitSide : u32 { kPlayerSide, kEnemySide };

//     HitRecord hit{this, kEnemySide, kTarget, Rect::around(floored(position), 12, 12), 1};
//     hit_list->add(hit);
struct HitRecord {
    Ptr<SimpleObject> object;
    be_u32 side;
    be_s32 role;
    Rect box;         // its edges belong to it: boxes that touch meet
    be_f32 strength;  // of an attack

    void construct() { box = {}; }
};
static_assert(sizeof(HitRecord) == 32);

// The hit boxes of one frame. Objects add theirs while they update; then the collision pass tells them who met whom,
// and they act on it in their next update.
struct HitList : Object {
    static constexpr Address kTable = 0x80241E14;
    static constexpr u32 kCapacity = 1024;  // a frame's further boxes are dropped

    Ptr<HitRecord> records;
    be_u32 count;
    u8 debug_draw;  // the pass shows all boxes

    void construct(u32);  // room for kCapacity, whatever is asked for
    void* destroy(s32 flag);

    void clear() { count = 0; }
    void add(HitRecord& record);  // cuts all but targets off at the field's right edge, in the caller's record too
    void add_unclipped(const HitRecord& record);
    void forget(SimpleObject* object);

    void collide();

private:
    void draw_boxes();
};
static_assert(sizeof(HitList) == 16);

// A part of an object that acts as ground for others.
struct HitRecord24 {
    be_u32 flags;              // never 0
    Rect box;                  // its right and bottom edges don't belong to it
    Ptr<SimpleObject> object;  // null: nothing can settle on it

    void construct() {}
};
static_assert(sizeof(HitRecord24) == 24);

constexpr u32 kSolidObject = 2;  // the flags of most enemies that act as ground

// The ground of one frame that isn't the map's. It is there for those that update after the objects that added it.
struct HitList24 : Object {
    static constexpr Address kTable = 0x80241DF8;
    static constexpr u32 kCapacity = 1024;

    be_u32 count;
    be_u32 unused;
    Ptr<HitRecord24> records;

    void construct(u32);
    void* destroy(s32 flag);

    void clear() { count = 0; }
    void add(const Rect& box, u32 flags, SimpleObject* object);
    u32 query(const Vec2i& point, Ptr<SimpleObject>* object);  // -> the flags there, or 0; object may be null
};
static_assert(sizeof(HitList24) == 16);

// There as long as the play scene is.
constexpr Global<Ptr<HitList>> hit_list{0x8039A85C};
constexpr Global<Ptr<HitList24>> ground_list{0x8039A860};
