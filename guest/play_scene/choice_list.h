#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/framework_object.h"

struct ModelInstanceB;

// The rows of the mode-select screen's choices, which scroll through a window and fade towards its ends.
struct ChoiceList : FrameworkObject {
    static constexpr Address kTable = 0x80244068;

    Ptr<LockedList> content;  // the moves, then the rows
    Ptr<LockedList> moves;
    Ptr<ModelInstanceB> rows[5];
    Ptr<DrawCommandBuffer> buffer;  // the rows'
    be_s32 choice;                  // the row that is in the middle, or on its way there

    void construct();
    void* destroy(s32 flag);

    void step();
    void scroll_to(s32 choice);

private:
    Vec2 place_of(s32 row);
};
static_assert(sizeof(ChoiceList) == 148 && offsetof(ChoiceList, buffer) == 140);
