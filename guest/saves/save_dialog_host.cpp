/*
 * Builds the messages and questions of a save job as task nodes, without showing them: the caller
 * queues or attaches what it gets. The job reaches these functions through the table that
 * construct sets. A question gets a pointer for its answer, which must stay valid for as long as
 * the question is on the screen.
 */
#include "guest/saves/save_dialog_host.h"

#include "guest/menus/label_item.h"
#include "guest/menus/text_block.h"
#include "guest/menus/text_element.h"

void SaveDialogHost::construct(u8 backdrop_) {
    vtable = kTable;
    backdrop = backdrop_;
}

GUEST_FUNCTION(800AE8B0, SaveDialogHost::make_message)
TaskNode* SaveDialogHost::make_message(const GameString* text, s32 with_input) {
    auto* message = static_cast<LabelItem*>(game_new(sizeof(LabelItem)));
    message->construct_with_input(text, with_input, kMessageKey, backdrop);
    return message;
}

GUEST_FUNCTION(800AE9B0, SaveDialogHost::make_question)
TaskNode* SaveDialogHost::make_question(const GameString* question, const GameString* choice_0,
                                        const GameString* choice_1, be_s32* answer) {
    return create<TextBlock>(nullptr, *question, *choice_0, *choice_1, answer, kMessageKey, nullptr, backdrop);
}

GUEST_FUNCTION(800AEBF0, SaveDialogHost::make_list_question)
TaskNode* SaveDialogHost::make_list_question(const GameString* question, const Ptr<GameString>* choices,
                                             be_s32* answer) {
    // choices leads to an array of strings that must hold at least two; later ones aren't used.
    const GameString* texts = *choices;
    // Here the backdrop is on whatever the member says.
    return create<TextBlock>(nullptr, *question, texts[0], texts[1], answer, kMessageKey, nullptr, 1);
}
