/*
 * Keeps a row of items with a selected slot and a mask of locked slots, and makes its pictures
 * follow them. Changes to the selection, the locks or single items go straight on to rebuild(),
 * while clear_items() and add_item() only set items_changed. rebuild() then makes new pictures if
 * that flag is set, and in any case chooses afresh what each slot shows. Slots count from 1 in
 * selected_slot but from 0 in items, locks and pictures.
 */
#include "guest/play_scene/gauge_row.h"

#include "guest/data/game_params.h"
#include "guest/display/model_instance_b.h"
#include "guest/display/rect_object.h"
#include "guest/display/text_object.h"
#include "guest/saves/save_data.h"

namespace {

constexpr Text kFirstCaption{0x80398D70}, kNoCaption{0x80398D78};
constexpr Constant<f32> kCaptionX{0x8039CD50}, kCaptionY{0x8039CD4C}, kCompactCaptionY{0x8039CD48};
constexpr Constant<f32> kScale{0x8039CD54};

// image is an index into kPictures. kind is what the functions for a whole kind of items compare.
struct ItemRecord {
    be_u32 image;
    Ptr<const char> caption;
    be_s32 kind;
};
constexpr Table<ItemRecord> kItems{0x80231790};

constexpr s32 kFirstSlotX = 80, kSlotStep = 40, kSlotY = 464;
constexpr s32 kCaptionMiddle = 456, kCaptionTop = 448;
constexpr s32 kCompactShift = -128;
constexpr Rgba kHalfWhite = 0xFFFFFF80, kLockedCursorColour = 0xFFFFFFC0;

// The items' pictures, and what else is in a slot.
constexpr ImageRect kPictures[] = {
    {0, 192, 232, 24, 8, 12, 8, 0},   {0, 0, 232, 24, 8, 12, 8, 0},   {0, 24, 232, 24, 8, 12, 8, 0},
    {0, 48, 232, 24, 8, 12, 8, 0},    {0, 72, 232, 24, 8, 12, 8, 0},  {0, 96, 232, 24, 8, 12, 8, 0},
    {0, 120, 232, 24, 8, 12, 8, 0},   {0, 144, 232, 24, 8, 12, 8, 0}, {0, 144, 240, 24, 16, 12, 16, 0},
    {0, 168, 240, 24, 16, 12, 16, 0},
};
constexpr const ImageRect &kLocked = kPictures[0], &kCover = kPictures[7];
constexpr const ImageRect &kCursor = kPictures[8], &kLockedCursor = kPictures[9];
constexpr ImageRect kLabel{0, 280, 288, 136, 16, 8, 0, 0};

// An item outside the table is treated as item 0.
const ItemRecord& gauge_item(u32 item) { return kItems[item < kGaugeItemCount ? item : 0]; }
// An image number past the end gives the last picture, so a lookup stays inside the array.
const ImageRect& picture_of(u32 item) {
    return kPictures[std::min<u32>(gauge_item(item).image, std::size(kPictures) - 1)];
}

// A bit for each slot whose item matches.
template<class F> u32 slots_where(const GuestVector<be_u32>& items, F matches) {
    u32 slots = 0;
    // The mask has 32 bits, and a shift by 32 or more would be undefined. Slots from index 32 on
    // are left out, as in is_locked().
    for (u32 i : times(std::min(items.size(), 32u)))
        if (matches(items[i])) slots |= 1u << i;
    return slots;
}

// The executable's initialiser table names it. What it sets is constant here.
void gauge_images_init() {}

}  // namespace

GUEST_FUNCTION(8008A400, gauge_images_init)

GUEST_FUNCTION(80088580, GaugeRow::construct)
void GaugeRow::construct(u8 compact_) {
    FrameworkObject::construct();
    vtable = kTable;
    compact = compact_;

    caption = create<TextObject>(kFirstCaption, kSmallFont, target());
    caption->set_position(kCaptionX, compact ? kCompactCaptionY : kCaptionY);
    caption->set_scale(kScale);
    caption->set_key(2);
    children.append(caption);
    cursor = add_picture(kCursor, 3);
    cursor->set_colour(kHalfWhite);
    if (!compact) add_frame();
    // Nothing is selected by the constructor. rebuild() shows the cursor once a selected slot has
    // a picture.
    cursor->hide();
}

GUEST_FUNCTION(8008A240, GaugeRow::destroy)
void* GaugeRow::destroy(s32 flag) {
    covers.destroy(-1);
    pictures.destroy(-1);
    saved_items.destroy(-1);
    items.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80088920, TaskNode::nothing)

Vec2i GaugeRow::origin() { return compact ? Vec2i{0, kCompactShift} : Vec2i{save_data->gauge_x, save_data->gauge_y}; }

// The compact row draws into the buffer that DemoWindow renders into its texture, so it becomes
// part of the demonstration's strip.
DrawTarget* GaugeRow::target() { return compact ? &draw_buffer_single : &current_draw_buffer_small; }

ModelInstanceB* GaugeRow::add_picture(const ImageRect& image, s32 key) {
    auto* picture = create<ModelInstanceB>(image, target());
    picture->set_scale(kScale);
    picture->set_key(key);
    children.append(picture);
    return picture;
}

// What is said about the whole row, before a dark bar.
void GaugeRow::add_frame() {
    auto* bar = create<RectObject>(origin() + Vec2i{320, 448}, Vec2i{272, 16}, 0x00000080, target());
    add_picture(kLabel, 3)->set_position(origin() + Vec2i{336, 432});
    bar->set_key(3);
    children.append(bar);
}

GUEST_FUNCTION(80088930, GaugeRow::select_next)
u32 GaugeRow::select_next() {
    // With 6 items, slot 5 leads to 6 and returns 0, while slot 6 leads back to 1 and returns 1.
    // With no items slot 1 is selected all the same, and selected_item() gives 0 for it.
    bool starts_over = selected_slot + 1 > items.size();
    select(starts_over ? 1 : selected_slot + 1);
    return starts_over;
}

GUEST_FUNCTION(80088980, GaugeRow::clear_selection)

GUEST_FUNCTION(80088990, GaugeRow::select)
void GaugeRow::select(u32 slot) {
    selected_slot = slot;
    rebuild();
}

GUEST_FUNCTION(80089D30, GaugeRow::selection)

GUEST_FUNCTION(80089CF0, GaugeRow::selected_item)
u32 GaugeRow::selected_item() {
    // The test for 0 must come first, because selected_slot - 1 would wrap around.
    if (selected_slot == 0 || selected_slot > items.size() || is_locked(selected_slot - 1)) return 0;
    return items[selected_slot - 1];
}

u32 GaugeRow::slots_with_item(u32 item) {
    return slots_where(items, [&](u32 other) { return other == item; });
}

u32 GaugeRow::slots_with_kind(s32 kind) {
    return slots_where(items, [&](u32 other) { return gauge_record_value(other) == kind; });
}

GUEST_FUNCTION(800889A0, GaugeRow::lock_item)
void GaugeRow::lock_item(u32 item) {
    // The lock belongs to the slots that hold the item now. If set_item() puts another item there
    // later, the slot stays locked.
    locks |= slots_with_item(item);
    rebuild();
}

GUEST_FUNCTION(80088A30, GaugeRow::unlock_item)
void GaugeRow::unlock_item(u32 item) {
    locks &= ~slots_with_item(item);
    rebuild();
}

GUEST_FUNCTION(80088AE0, GaugeRow::lock_kind)
void GaugeRow::lock_kind(s32 kind) {
    locks |= slots_with_kind(kind);
    rebuild();
}

GUEST_FUNCTION(80088A80, GaugeRow::unlock_kind)
void GaugeRow::unlock_kind(s32 kind) {
    locks &= ~slots_with_kind(kind);
    rebuild();
}

GUEST_FUNCTION(800889F0, GaugeRow::set_item)
void GaugeRow::set_item(u32 item, u32 replacement) {
    // The number of slots stays the same, so items_changed isn't needed: show_slot() reads the
    // items anew and gives the old pictures another rectangle.
    for (be_u32& slot : items)
        if (slot == item) slot = replacement;
    rebuild();
}

GUEST_FUNCTION(80088B60, GaugeRow::clear_mask)
void GaugeRow::clear_mask() {
    locks = 0;
    rebuild();
}

GUEST_FUNCTION(80088B40, gauge_record_value)
s32 gauge_record_value(u32 item) { return gauge_item(item).kind; }

GUEST_FUNCTION(800895F0, GaugeRow::clear_items)
void GaugeRow::clear_items() {
    // An empty row has nothing to clear, and items_changed keeps the value it had.
    if (items.empty()) return;
    items_changed = 1;
    items.clear();
}

GUEST_FUNCTION(80089A00, GaugeRow::add_item)
void GaugeRow::add_item(u32 item) {
    items_changed = 1;
    items.push_back(item);
}

GUEST_FUNCTION(80089620, GaugeRow::save_items)
GUEST_FUNCTION(80089810, GaugeRow::restore_items)

GUEST_FUNCTION(80088B70, GaugeRow::rebuild)
void GaugeRow::rebuild() {
    // This has to come before show_slot(), which uses the pictures and covers by the index of the
    // item.
    if (items_changed) add_slots();
    // The cursor and the caption are taken away first. Only show_slot() for the selected slot
    // brings them back, so selecting 0 leaves neither, and a locked slot gets the cursor without a
    // caption.
    cursor->hide();
    caption->set_text(kNoCaption);
    // The counts can differ, since restore_items() replaces the items without setting
    // items_changed. The smaller one keeps both indices in range.
    for (u32 i : times(std::min(items.size(), pictures.size()))) show_slot(i);
    items_changed = 0;
}

// Pictures and covers are added in pairs, so one count and one index serve both.
void GaugeRow::add_slots() {
    for (u32 i : times(pictures.size())) {
        // The old pictures are children of the row as well. Clearing the vectors alone would leave
        // them there.
        pictures[i]->finish();
        covers[i]->finish();
    }
    pictures.clear();
    covers.clear();
    for (u32 i : times(items.size())) {
        // Slot index 2 lies at x = 80 + 2 * 40 = 160. In a compact row y is 464 - 128 = 336, which
        // is within the strip from 224 to 344 that DemoWindow shows.
        Vec2i place = origin() + Vec2i{kFirstSlotX + kSlotStep * s32(i), kSlotY};
        // kLocked only fills the place until show_slot() sets the right rectangle.
        pictures.push_back(add_picture(kLocked, 2));
        pictures.back()->set_position(place);
        covers.push_back(add_picture(kCover, 2));
        covers.back()->set_colour(kHalfWhite);
        covers.back()->set_position(place);
    }
}

void GaugeRow::show_slot(u32 slot) {
    bool locked = is_locked(slot);
    ImageRect picture = locked ? kLocked : picture_of(items[slot]);
    if (slot + 1 != selected_slot) {
        covers[slot]->show();
    } else {
        // Only the column of the small picture is kept. One at x 48, y 232 with 24 by 8 becomes
        // the one at x 48, y 240 with 24 by 16.
        s32 x = picture.x;
        picture = kLockedCursor;  // the large pictures lie below the small ones
        picture.x = x;
        covers[slot]->hide();
        put_cursor(slot, locked);
        if (!locked) show_caption(gauge_item(items[slot]).caption);
    }
    pictures[slot]->set_rect(picture);
}

void GaugeRow::put_cursor(u32 slot, bool locked) {
    const ImageRect& image = locked ? kLockedCursor : kCursor;
    cursor->set_colour(locked ? kLockedCursorColour : kHalfWhite);
    cursor->show();
    // The slot's picture already has its place from add_slots(), with the origin of the row in it.
    cursor->set_position(pictures[slot]->get_position());
    // Both cursor images are 24 by 16, so moving the source is enough and the size can stay.
    cursor->set_source_origin({image.x, image.y});
}

void GaugeRow::show_caption(const char* text) {
    caption->set_text(text);
    // The width is that of the new text, so set_text() comes first. A width of 30 is shown as 60:
    // the caption starts at 456 - 30 = 426 and ends at 486, evenly about the middle.
    s32 half_width = to_s32(caption->layout().x);  // it is shown twice as large
    caption->set_position(origin() + Vec2i{kCaptionMiddle - half_width, kCaptionTop});
}
