#include "guest/menus/widget.h"

#include "guest/data/text_table.h"
#include "guest/display/wide_text_object.h"
#include "guest/menus/menu_items.h"

constexpr Constant<f32> kHelpSpeed{0x8039CDA0}, kHelpScale{0x8039CD98};
constexpr u32 kUsualHelp = 15;

GUEST_FUNCTION(8009C650, HelpTextHolder::destroy)
void* HelpTextHolder::destroy(s32 flag) {
    delete_node(shown);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(8009C5A0, HelpTextHolder::update)
void HelpTextHolder::update() {
    if (!shown) return;
    shown->set_position(get_position());
    shown->set_key(get_key());
    shown->run();
}

void HelpTextHolder::show_message(u32 message) {
    delete_node(shown);
    shown = create<WideTextObject>(text_get(message), Vec2i{512, 512}, &current_draw_buffer_small, kHelpSpeed);
    shown->set_scale(kHelpScale);
}

GUEST_FUNCTION(80094570, Widget::construct)
void Widget::construct(const char* name_, const Vec2i& place_) {
    FrameworkObject::construct();
    vtable = kTable;
    place = place_;
    help_holder = nullptr;
    name = add_text(name_, place);
}

TextObject* Widget::add_text(const char* text, const Vec2i& at) {
    TextObject* added = ui_create_named_element(text, at, kSmallFont);
    children.append(added);
    return added;
}

GUEST_FUNCTION(80094660, Widget::position)
GUEST_FUNCTION(80094670, Widget::set_help_holder)
GUEST_FUNCTION(80094780, Widget::label)

GUEST_FUNCTION(80094680, Widget::show_help)
void Widget::show_help() { if (help_holder) help_holder->show_message(kUsualHelp); }
