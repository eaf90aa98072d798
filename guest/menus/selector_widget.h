#pragma once

#include "guest/menus/widget.h"

// A row with a value of a few: arrows beside its text tell where there are more. Some values may be barred.
struct SelectorWidget : Widget {
    static constexpr Address kTable = 0x80245288;

    struct Layout {
        be_s32 value_x;          // from the row's place
        be_s32 left_x, right_x;  // of the arrows, from the value; 0: right beside it
    };

    Ptr<be_s32> value;
    Ptr<TextObject> left_arrow, right_arrow;
    Ptr<const Ptr<const char>> texts;  // of the values
    Ptr<const Layout> layout;
    Ptr<TextObject> value_text;
    be_s32 last_value;
    be_s32 unused;
    be_u32 allowed;  // a bit for each value

    void construct(const char* name, const Ptr<const char>* texts, const Layout* layout, const Vec2i& place,
                   be_s32* value, s32 unused, s32 last_value, u32 allowed);

    void refresh();
    void set_value(s32 value);
    u32 set_enabled_mask(u32 allowed);  // -> whether that moved the value, to the highest one allowed
    s32 input(u32 buttons);             // -> kChanged or 0

    static constexpr s32 kChanged = 11;

protected:
    bool is_allowed(s32 value) { return u32(value) < 32 && allowed >> value & 1; }
};
static_assert(sizeof(SelectorWidget) == 164 && offsetof(SelectorWidget, allowed) == 160);

// Chooses whose rankings are shown. While too many online requests were made lately, it refuses.
struct PresetSelectorWidget : SelectorWidget {
    static constexpr Address kTable = 0x80245228;

    enum View : s32 { kSecond, kLocal, kOnline };  // its values
    enum Result : s32 { kToLocal = 12, kToOnline, kToSecond };

    void construct(const char* name, const Ptr<const char>* texts, const Layout* layout, const Vec2i& place,
                   be_s32* value);

    s32 input(u32 buttons);  // -> a Result; 0: the same view
    void update_arrow_tint();
};
static_assert(sizeof(PresetSelectorWidget) == 164);
