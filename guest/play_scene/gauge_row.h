#pragma once

#include "guest/display/draw_object.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct ModelInstanceB;
struct TextObject;

// The powers that the player can choose from, in a row of slots. Each item that the player collects moves the selection
// on by one slot. A power that isn't to be had any more has a locked slot.
struct GaugeRow : FrameworkObject {
    static constexpr Address kTable = 0x802442C8;

    enum Kind : s32 { kSpeed = 1, kMissiles, kSpread, kBeam, kOption, kShield };  // of items

    GuestVector<be_u32> items, saved_items;  // one a slot
    GuestVector<Ptr<ModelInstanceB>> pictures, covers;
    be_u32 selected_slot;  // from 1 on; 0: none
    be_u32 locks;          // a bit each for the first 32 slots; further ones are never locked
    u8 items_changed;
    Ptr<TextObject> caption;  // names the selected item
    Ptr<ModelInstanceB> cursor;
    u8 compact;  // higher up, for the small stage of a demonstration

    void construct(u8 compact);
    void* destroy(s32 flag);

    u32 select_next();  // -> whether the selection went back to the first slot
    void clear_selection() { select(0); }
    void select(u32 slot);
    u32 selection() { return selected_slot; }
    u32 selected_item();  // 0 when there is none or when it is locked

    // These change all slots of an item, or of a kind of items.
    void lock_item(u32 item);
    void unlock_item(u32 item);
    void lock_kind(s32 kind);
    void unlock_kind(s32 kind);
    void set_item(u32 item, u32 replacement);
    void clear_mask();  // unlocks everything

    // After these the caller has the row rebuilt; all of the above do it themselves.
    void clear_items();
    void add_item(u32 item);
    void save_items() { saved_items = items; }
    void restore_items() { items = saved_items; }

    void rebuild();  // makes the row look as it is

private:
    Vec2i origin();
    DrawTarget* target();
    ModelInstanceB* add_picture(const ImageRect& image, s32 key);
    void add_frame();
    void add_slots();
    void show_slot(u32 slot);
    void put_cursor(u32 slot, bool locked);
    void show_caption(const char* text);
    bool is_locked(u32 slot) { return slot < 32 && locks >> slot & 1; }
    u32 slots_with_item(u32 item);
    u32 slots_with_kind(s32 kind);
};
static_assert(sizeof(GaugeRow) == 184 && offsetof(GaugeRow, pictures) == 136 &&
              offsetof(GaugeRow, selected_slot) == 160 && offsetof(GaugeRow, cursor) == 176);

s32 gauge_record_value(u32 item);  // its kind
