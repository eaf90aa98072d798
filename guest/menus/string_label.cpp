/*
 * Keeps a pointer to the string and puts its text on the screen; nothing here watches the string
 * for changes, so whoever edits it calls refresh_text afterwards, as TextBox does.
 */
#include "guest/menus/string_label.h"

#include "guest/menus/text_box.h"

constexpr Constant<f32> kScale{0x8039CE28};

GUEST_FUNCTION(8009D910, StringLabel::construct)
void StringLabel::construct(GameString* source_) {
    TextObject::construct(source_->c_str(), kSmallFont, &current_draw_buffer_small);
    source = source_;
    vtable = kTable;
    set_scale(kScale);
}

GUEST_FUNCTION(8009D9A0, StringLabel::create_text_box)
TextBox* StringLabel::create_text_box(RemoteChannel* controls) { return create<TextBox>(this, controls, source); }

GUEST_FUNCTION(8009DA00, StringLabel::refresh_text)
void StringLabel::refresh_text() { set_text(source->c_str()); }
