#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct DrawCommandBuffer;
struct TextObject;

// Rows of text that scroll in a window: they are drawn into a texture of their own, which the owner shows. Arrows tell
// whether there are more.
struct BufferedTextList : FrameworkObject {
    static constexpr Address kTable = 0x80244FA8;
    static constexpr s32 kShownRows = 10;

    GuestVector<Ptr<TextObject>> rows;
    Ptr<TextObject> up_arrow, down_arrow;
    Ptr<DrawCommandBuffer> buffer;
    Ptr<LockedList> scrolling;
    be_f32 shift_x, scroll;  // in pixels
    be_s32 first_row;        // that is shown, or will be when the scrolling has ended
    be_s32 row_count;

    void construct();
    void* destroy(s32 flag);

    void add_row(const char* text);
    void scroll_to(s32 row);
    void draw_frame();

private:
    void update_arrows();
};
static_assert(sizeof(BufferedTextList) == 156 && offsetof(BufferedTextList, scroll) == 144);
