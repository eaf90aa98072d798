#pragma once

#include "guest/display/model_instance.h"
#include "guest/menus/label_item.h"
#include "guest/menus/selector_widget.h"

struct WidgetScreen;

// Chooses whose records the ranking screen shows: those of one kind of ship, or all.
struct KindSelector : SelectorWidget {
    static constexpr Address kTable = 0x80245AD8;

    Ptr<WidgetScreen> screen;

    void construct(WidgetScreen* screen, const char* name, const Ptr<const char>* texts, const Layout* layout,
                   const Vec2i& place, be_s32* value, s32 unused, s32 last_value, u32 allowed);
};
static_assert(sizeof(KindSelector) == 168);

// The way back from the ranking screen.
struct ScreenLabelWidget : Widget {
    static constexpr Address kTable = 0x80245B38;
    static constexpr s32 kLeave = -1;

    void construct(const Vec2i& place);
    s32 input(u32 buttons);  // -> kLeave or 0
};
static_assert(sizeof(ScreenLabelWidget) == 128);

// What an online request has ended with. Without a controller it stays until somebody ends it.
struct NoticeBox : LabelItem {
    static constexpr Address kTable = 0x80245A98;

    void construct(RemoteChannel* controls, const GameString& text);
};

// Says what is going on, with something that moves below the text.
struct MessagePanel : FrameworkObject {
    static constexpr Address kTable = 0x80245A58;

    Ptr<ModelInstance> model;

    void construct(const GameString& text);
};
static_assert(sizeof(MessagePanel) == 116);
