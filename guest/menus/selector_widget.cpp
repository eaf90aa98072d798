/*
 * Steps a row's value left or right through a few texts, passing over values whose bit in allowed
 * is clear. Changes go through set_value, which writes the number the row points to and refreshes
 * text and arrows; input then tells whether it moved. The preset selector builds on this with
 * three values, turns a move into a result for the new view, and drops side presses while there
 * are too many recent online requests.
 */
#include "guest/menus/selector_widget.h"

#include "guest/input/controller_buttons.h"
#include "guest/menus/menu_items.h"
#include "guest/online/online_services.h"
#include "guest/sound/sound_interface.h"

#include <bit>
#include <cstring>

namespace {

constexpr Text kLeftArrow{0x80398E00}, kRightArrow{0x80398DFC}, kNoValue{0x80398DD0};
constexpr s32 kLetterWidth = 16;
constexpr u32 kSides = kLeftButton | kRightButton;

constexpr u32 kMostRequests = 6;
constexpr Rgba kGrey = 0x808080FF, kWhite = 0xFFFFFFFF;

}  // namespace

GUEST_FUNCTION(8008F1D0, SelectorWidget::construct)
void SelectorWidget::construct(const char* name_, const Ptr<const char>* texts_, const Layout* layout_,
                               const Vec2i& place_, be_s32* value_, s32 unused_, s32 last_value_, u32 allowed_) {
    Widget::construct(name_, place_);
    value = value_;
    vtable = kTable;
    texts = texts_;
    layout = layout_;
    last_value = last_value_;
    unused = unused_;
    allowed = allowed_;
    left_arrow = add_text(kLeftArrow, place);
    right_arrow = add_text(kRightArrow, place);
    value_text = add_text(kNoValue, place);
    call<vt::refresh>();
}

GUEST_FUNCTION(8008F590, SelectorWidget::refresh)
void SelectorWidget::refresh() {
    s32 shown = *value;
    const char* text = texts[shown];
    Vec2i at = place + Vec2i{layout->value_x, 0};
    value_text->set_position(at);
    value_text->set_text(text);
    // A 0 in the layout puts the arrow by the text: the left one two letters before it, the right
    // one a letter's width past its end. With 5 letters that is 16 * 6 = 96.
    s32 left_x = layout->left_x != 0 ? s32(layout->left_x) : -2 * kLetterWidth;
    s32 right_x = layout->right_x != 0 ? s32(layout->right_x) : kLetterWidth * (s32(std::strlen(text)) + 1);
    left_arrow->set_position(at + Vec2i{left_x, 0});
    right_arrow->set_position(at + Vec2i{right_x, 0});

    // Has a bit for each value under the shown one: for 3 it is (1 << 3) - 1 = 7, bits 0 to 2.
    // Shifting by 32 or more is undefined, so such values take all the bits instead.
    u32 below = u32(shown) < 32 ? (1u << shown) - 1 : ~0u;
    if (shown != 0 && allowed & below) left_arrow->show();
    else left_arrow->hide();
    if (shown != last_value) right_arrow->show();
    else right_arrow->hide();
}

GUEST_FUNCTION(8008F900, SelectorWidget::set_value)
void SelectorWidget::set_value(s32 value_) {
    *value = value_;
    call<vt::refresh>();
}

GUEST_FUNCTION(8008F400, SelectorWidget::set_enabled_mask)
u32 SelectorWidget::set_enabled_mask(u32 allowed_) {
    allowed = allowed_;
    // An empty mask has no value to move to, so it leaves the current one in place.
    if (is_allowed(*value) || allowed == 0) return 0;
    // Takes the highest set bit: for a mask of 5 that is 31 - 29 = 2. It is not held against
    // last_value, so the mask must have no bits above that, or refresh reads past the texts.
    set_value(31 - std::countl_zero(u32(allowed)));
    return 1;
}

GUEST_FUNCTION(8008F480, SelectorWidget::input)
s32 SelectorWidget::input(u32 buttons) {
    s32 before = *value, chosen = before;
    if ((buttons & kSides) == kLeftButton) {
        // Stops at the first allowed value, since chosen then differs from before. If there is
        // none, the value stays. Both sides pressed at once match neither branch.
        for (s32 i = before - 1; i >= 0 && chosen == before; --i, irq_check())
            if (is_allowed(i)) chosen = i;
    } else if ((buttons & kSides) == kRightButton) {
        for (s32 i = before + 1; i <= last_value && chosen == before; ++i, irq_check())
            if (is_allowed(i)) chosen = i;
    }
    set_value(chosen);
    if (chosen == before) return 0;
    play_move_sound();
    return kChanged;
}

GUEST_FUNCTION(8008F750, TaskNode::nothing)

GUEST_FUNCTION(8008F760, PresetSelectorWidget::construct)
void PresetSelectorWidget::construct(const char* name_, const Ptr<const char>* texts_, const Layout* layout_,
                                     const Vec2i& place_, be_s32* value_) {
    // The last value is 2, and 7 has bits 0 to 2 set, so all three views are allowed.
    SelectorWidget::construct(name_, texts_, layout_, place_, value_, 0, 2, 7);
    vtable = kTable;
}

GUEST_FUNCTION(8008F840, PresetSelectorWidget::input)
s32 PresetSelectorWidget::input(u32 buttons) {
    if (online_recent_request_count() >= kMostRequests && buttons & kSides) {
        sound_interface->play_sound(kSoundRefused);
        // Only the sides are taken out, so the base still gets the other buttons and refreshes the
        // row.
        buttons &= ~kSides;
    }
    if (SelectorWidget::input(buttons) != kChanged) return 0;
    return *value == kSecond ? kToSecond : *value == kOnline ? kToOnline : kToLocal;
}

GUEST_FUNCTION(8008F920, PresetSelectorWidget::update_arrow_tint)
void PresetSelectorWidget::update_arrow_tint() {
    bool refuses = online_recent_request_count() >= kMostRequests && *value == kLocal;
    // White is set as well as grey, so the arrows recover once the count has dropped or the view
    // is another.
    for (TextObject* arrow : {left_arrow, right_arrow}) arrow->set_colour(refuses ? kGrey : kWhite);
}
