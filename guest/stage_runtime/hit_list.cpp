#include "guest/stage_runtime/hit_list.h"

#include "guest/app/draw_commands.h"
#include "guest/platform/runtime_library.h"

#include <algorithm>

namespace {

constexpr s32 kFieldRight = 640;
constexpr u32 kMeetingRoles = 4;  // attack and target, pickup and collector: a role's partner differs in the lowest bit

constexpr Rgba kBoxColours[] = {0xFF000080, 0x0000FF80, 0xFFFF0080, 0xFFFFFF80};
constexpr s32 kBoxKey = -100;

}  // namespace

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
        if (record.object != object) continue;
        record.role = kRetired;
        record.object = nullptr;
    }
}

GUEST_FUNCTION(80069DA0, rect_intersect)
void rect_intersect(Rect* overlap, HitList*, const Rect* a, const Rect* b) {
    *overlap = {std::max<s32>(a->left, b->left), std::max<s32>(a->top, b->top), std::min<s32>(a->right, b->right),
                std::min<s32>(a->bottom, b->bottom)};
}
