/*
 * Shows a text element and finishes on a confirm or cancel press from its channel. The caller
 * either passes a channel or lets construct_with_input add one among the children; with none,
 * close_on_input does nothing.
 */
#include "guest/menus/label_item.h"

#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/text_element.h"

// The wait keeps the press that opened it from closing it.
GUEST_FUNCTION(8008C7D0, LabelItem::construct)
void LabelItem::construct(const GameString& text, RemoteChannel* controls_, s32 key, u32 backdrop) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    children.append(create<TextElement>(text, key, backdrop));
    actions.append(wait(1));
}

GUEST_FUNCTION(8008C620, LabelItem::construct_with_input)
void LabelItem::construct_with_input(const GameString* text, s32 with_input, s32 key, u32 backdrop) {
    // Starts without a channel, which stays null unless one is asked for. It is added afterwards
    // because construct sets up children first.
    construct(*text, nullptr, key, backdrop);
    if (!with_input) return;
    controls = add_controls(&children);
}

GUEST_FUNCTION(8008C930, LabelItem::close_on_input)
GUEST_FUNCTION(800A2D70, LabelItem::close_on_input)
void LabelItem::close_on_input() {
    if (controls && controls->pressed() & (kConfirmButton | kCancelButton)) finish();
}
