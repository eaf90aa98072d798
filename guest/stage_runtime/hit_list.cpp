/*
 * Collects the boxes that objects add during a frame, finds the pairs that meet and tells the
 * objects behind them, and separately answers which piece of object ground lies at a point. Both
 * lists are arrays of fixed size with a count, so clearing one resets the count and leaves the old
 * records to be overwritten. The collision pass first sorts the boxes by role, then walks the list
 * again in its own order and compares each box only with later partners.
 */
#include "guest/stage_runtime/hit_list.h"

#include "guest/app/draw_commands.h"
#include "guest/kernel/runtime_library.h"

#include <algorithm>

namespace {

constexpr s32 kFieldRight = 640;
constexpr u32 kMeetingRoles = 4;  // attack and target, pickup and collector: a role's partner differs in the lowest bit

constexpr Rgba kBoxColours[] = {0xFF000080, 0x0000FF80, 0xFFFF0080, 0xFFFFFF80};
constexpr s32 kBoxKey = -100;

}  // namespace

GUEST_FUNCTION(80069770, HitRecord::construct)
GUEST_FUNCTION(80069F00, HitRecord24::construct)

GUEST_FUNCTION(800696F0, HitList::construct)
void HitList::construct(u32) {
    vtable = kTable;
    debug_draw = 0;
    records = __construct_new_array<HitRecord>(kCapacity);
    clear();
}

GUEST_FUNCTION(80069790, HitList::destroy)
void* HitList::destroy(s32 flag) {
    __destroy_new_array<HitRecord>(records);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(80069800, HitList::clear)

GUEST_FUNCTION(80069810, HitList::add)
void HitList::add(HitRecord& record) {
    if (record.role != kTarget) {
        // A box from 600 to 700 is stored as 600 to 640, and one that starts at 640 isn't stored
        // at all.
        if (record.box.left >= kFieldRight) return;
        record.box.right = std::min<s32>(record.box.right, kFieldRight);
    }
    add_unclipped(record);
}

GUEST_FUNCTION(80069900, HitList::add_unclipped)
void HitList::add_unclipped(const HitRecord& record) {
    if (count < kCapacity) records[count++] = record;
}

GUEST_FUNCTION(80069960, HitList::forget)
void HitList::forget(SimpleObject* object) {
    for (HitRecord& record : each<HitRecord>(records, count)) {
        // An object may have added several boxes, so the walk goes on after a match. Records stay
        // in place, which keeps the count and the order.
        if (record.object != object) continue;
        record.role = kRetired;
        record.object = nullptr;
    }
}

namespace {

// The boxes of one role in the list's order, as the host reads them fastest.
struct RoleBoxes {
    struct Box {
        s32 left, top, right, bottom;
        u32 side;
        const HitRecord* record;

        bool meets(const Box& b) const {
            // Plain & evaluates all five tests, which needs each to be free of side effects. Equal
            // edges count: a right edge of 10 meets a left edge of 10.
            return (side != b.side) & (left <= b.right) & (right >= b.left) & (top <= b.bottom) & (bottom >= b.top);
        }
    };

    Box boxes[HitList::kCapacity];
    u32 count = 0;
    u32 passed = 0;

    void add(const HitRecord& record) {
        const Rect& box = record.box;
        boxes[count++] = {box.left, box.top, box.right, box.bottom, record.side, &record};
    }
};

void rect_intersect(Rect* overlap, HitList*, const Rect* a, const Rect* b) {
    *overlap = {std::max<s32>(a->left, b->left), std::max<s32>(a->top, b->top), std::min<s32>(a->right, b->right),
                std::min<s32>(a->bottom, b->bottom)};
}

void tell_objects(HitList* list, const HitRecord& a, const HitRecord& b) {
    // Partners' roles differ in the lowest bit, so exactly one of the two is an attack or a
    // pickup, whichever came first in the list.
    bool a_acts = a.role == kAttack || a.role == kPickup;
    const HitRecord &active = a_acts ? a : b, &passive = a_acts ? b : a;
    SimpleObject *object = active.object, *partner = passive.object;
    if (active.role == kPickup) {
        if (object) object->set_hit(partner, 0, Rect{});
        return;
    }
    if (object && partner) {
        Rect overlap;
        rect_intersect(&overlap, list, &a.box, &b.box);
        object->set_hit(partner, partner->call<SimpleObject::vt::hit_kind>(), overlap);
    }
    // This stands outside the test above, so an attack without an object still passes on its
    // strength.
    if (partner) partner->note_hit_strength(active.strength);
}

}  // namespace

GUEST_FUNCTION(80069DA0, rect_intersect)

// All pairs, the first box's first: an object keeps only what it met last, and recorded plays depend on that. Boxes
// whose roles never meet aren't compared.
GUEST_FUNCTION(800699B0, HitList::collide)
void HitList::collide() {
    if (debug_draw) draw_boxes();
    RoleBoxes roles[kMeetingRoles];
    for (const HitRecord& record : each<HitRecord>(records, count))
        if (u32(record.role) < kMeetingRoles) roles[record.role].add(record);
    for (const HitRecord& record : each<HitRecord>(records, count)) {
        if (u32(record.role) >= kMeetingRoles) continue;
        RoleBoxes &own = roles[record.role], &partners = roles[record.role ^ 1];
        // passed stands for this record's place among the boxes of its role, so both walks must
        // see the same records with the same roles.
        const RoleBoxes::Box& box = own.boxes[own.passed++];
        // Partners already passed have met this box in their own turn. With target, attack, target
        // in the list, the first target takes the attack, then the attack takes only the second
        // target, and no pair is told twice.
        for (u32 i = partners.passed; i < partners.count; ++i)
            if (box.meets(partners.boxes[i])) tell_objects(this, record, *partners.boxes[i].record);
    }
}

void HitList::draw_boxes() {
    for (const HitRecord& record : each<HitRecord>(records, count)) {
        const Rect& box = record.box;
        Rgba colour = kBoxColours[std::min<u32>(record.role, kCollector)];
        draw_buffer_single->push_rect(
            {{f32(box.left), f32(box.top)}, {f32(box.right) - f32(box.left), f32(box.bottom) - f32(box.top)}, colour},
            kBoxKey);
    }
}

GUEST_FUNCTION(80069E90, HitList24::construct)
void HitList24::construct(u32) {
    vtable = kTable;
    clear();
    unused = 0;
    records = __construct_new_array<HitRecord24>(kCapacity);
}

GUEST_FUNCTION(80069F10, HitList24::destroy)
void* HitList24::destroy(s32 flag) {
    __destroy_new_array<HitRecord24>(records);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(80069F80, HitList24::clear)

GUEST_FUNCTION(80069F90, HitList24::add)
void HitList24::add(const Rect& box, u32 flags, SimpleObject* object) {
    if (count < kCapacity) records[count++] = {flags, box, object};
}

GUEST_FUNCTION(80069FF0, HitList24::query)
u32 HitList24::query(const Vec2i& point, Ptr<SimpleObject>* object) {
    for (const HitRecord24& record : each<HitRecord24>(records, count)) {
        const Rect& box = record.box;
        if (point.x < box.left || point.x >= box.right || point.y < box.top || point.y >= box.bottom) continue;
        // The first box added wins where several overlap. On a miss the caller's pointer keeps its
        // old value.
        if (object) *object = record.object;
        return record.flags;
    }
    return 0;
}

GUEST_FUNCTION(8006A090, pair_static_init<0x8039A7E0, 0x8039CA78, 0x8039CA7C>)
