#pragma once

#include "guest/display/text_object.h"
#include "guest/display/wide_text_holder.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct ModelInstance;

// Where a page shows the help text of the selected row.
struct HelpTextHolder : WideTextHolder {
    static constexpr Address kTable = 0x802451A8;

    void construct();
    void show_message(u32 message);
};

// A row of a menu page: its name, and in derived classes a value that the player can change. Pages move a cursor from
// row to row and hand on what is pressed.
struct Widget : FrameworkObject {
    static constexpr Address kTable = 0x802453E0, kType = 0x80398FB0;

    struct vt : FrameworkObject::vt {
        using input = Slot<24, s32(u32 buttons)>;  // -> what the page has to do; 0: nothing
        using select = Slot<28, void()>;
        using deselect = Slot<32, void()>;
        using refresh = Slot<36, void()>;  // shows the value as it is now
    };

    Vec2i place;
    Ptr<HelpTextHolder> help_holder;  // the page's; may be null
    Ptr<TextObject> name;

    void construct(const char* name, const Vec2i& place);

    Vec2i position() { return place; }
    void set_help_holder(HelpTextHolder* holder) { help_holder = holder; }
    TextObject* label() { return name; }
    void show_help();

protected:
    TextObject* add_text(const char* text, const Vec2i& place);  // a value's, or an arrow
    void add_bar();                                              // behind the row

    // Left and right change a value by one. -> whether it has changed
    static bool step(be_s32& value, s32 lowest, s32 highest, u32 buttons);
    static void show_arrows(TextObject* left, TextObject* right, s32 value, s32 last);  // where there are more
};
static_assert(sizeof(Widget) == 128 && offsetof(Widget, name) == 124);

// The rows of a page, with a cursor beside the chosen one. Which one that is lies elsewhere in the page.
struct WidgetRows : GuestVector<Ptr<Widget>> {
    Ptr<ModelInstance> cursor;

    void show_in(LockedList* elements);
    void place_cursor(s32 choice);
    bool move_cursor(be_s32& choice, u32 buttons);  // up or down, and round at the ends -> whether it was one of these
    void refresh();
};
static_assert(sizeof(WidgetRows) == 16);
