/*
 * Builds the small parts of the ranking screen: a selector that knows its screen, the way back,
 * and two kinds of message. Each construct runs that of its base first and then puts in its own
 * table, so that this type's table is the one that stays.
 */
#include "guest/scenes/ranking_items.h"

#include "guest/input/controller_buttons.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/text_element.h"

constexpr Text kWayBack{0x80399130};
constexpr Constant<f32> kScale{0x8039CE28}, kUnit{0x8039CE2C}, kModelX{0x8039CE44}, kModelY{0x8039CE40};
constexpr s32 kAnimation = 41;

GUEST_FUNCTION(8009ECB0, KindSelector::construct)
void KindSelector::construct(WidgetScreen* screen_, const char* name_, const Ptr<const char>* texts_,
                             const Layout* layout_, const Vec2i& place_, be_s32* value_, s32 unused_, s32 last_value_,
                             u32 allowed_) {
    SelectorWidget::construct(name_, texts_, layout_, place_, value_, unused_, last_value_, allowed_);
    screen = screen_;
    vtable = kTable;
}

GUEST_FUNCTION(8009ED40, ScreenLabelWidget::construct)
void ScreenLabelWidget::construct(const Vec2i& place_) {
    Widget::construct(kWayBack, place_);
    vtable = kTable;
}

// Any combination that includes the confirm button leaves; WidgetScreen::state_input ends the
// screen on kLeave.
GUEST_FUNCTION(800A2DB0, ScreenLabelWidget::input)
s32 ScreenLabelWidget::input(u32 buttons) { return buttons & kConfirmButton ? kLeave : 0; }

void NoticeBox::construct(RemoteChannel* controls_, const GameString& text) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    children.append(create<TextElement>(text, kMessageKey, 0u));
}

GUEST_FUNCTION(8009FE70, MessagePanel::construct)
void MessagePanel::construct(const GameString& text) {
    FrameworkObject::construct();
    vtable = kTable;
    auto* element = create<TextElement>(text, kMessageKey, 0u);
    WideTextObject* shown = element->shown_text();
    model = create<ModelInstance>(0, &current_draw_buffer_small);
    model->set_scale(kScale);
    model->set_key(kMessageKey);
    model->play(kAnimation, kLoop, 0, kUnit);
    // Placed below the text however many lines it has: a text at y 100 that is 24 high puts the
    // model at kModelY + 124.
    model->set_position(Vec2{kModelX, kModelY + shown->get_position().y + f32(shown->measure().y)});
    children.append(model);
    // The text element is an action and the end comes after it, so the panel lasts as long as its
    // text does.
    actions.append_all({element, finish_later(this)});
}
