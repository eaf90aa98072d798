#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/strings.h"

// Makes the messages and questions of a save job, which shows them.
struct SaveDialogHost : Object {
    static constexpr Address kTable = 0x8024692C;

    struct vt {
        using make_message = Slot<8, TaskNode*(const GameString* text, s32 with_input)>;
        using make_question = Slot<12, TaskNode*(const GameString* question, const GameString* choice_0,
                                                 const GameString* choice_1, be_s32* answer)>;
    };

    u8 backdrop;  // the rest of the screen is dimmed

    void construct(u8 backdrop);

    TaskNode* make_message(const GameString* text, s32 with_input);
    TaskNode* make_question(const GameString* question, const GameString* choice_0, const GameString* choice_1,
                            be_s32* answer);
    TaskNode* make_list_question(const GameString* question, const Ptr<GameString>* choices, be_s32* answer);
};
static_assert(sizeof(SaveDialogHost) == 8);
