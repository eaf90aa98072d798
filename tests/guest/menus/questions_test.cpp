/*
 * Feeds buttons frame by frame to questions, messages and a repeater on a parallel list, and
 * checks the answer, the cursor and whether they have left the list. A press is new when it is in
 * held but not in previous, so frame shifts held into previous first. A frame without buttons
 * between two presses makes the second one new.
 */
#include "guest/app/video_system.h"
#include "guest/display/wide_text_object.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/menus/input_repeater.h"
#include "guest/menus/label_item.h"
#include "guest/menus/text_block.h"
#include "guest/platform/gx.h"
#include "tests/support/offscreen.h"
#include "tests/support/stage.h"

namespace {

class Questions : public StageTest {
protected:
    RemoteChannel* controls = nullptr;
    LockedList* list = nullptr;

    void SetUp() override {
        open_offscreen_display();
        GXInit(nullptr, 0);
        create<VideoSystem>();
        StageTest::SetUp();
        current_draw_buffer_small = create<DrawCommandBuffer>(0x8000);
        controls = static_cast<RemoteChannel*>(game_new(sizeof(RemoteChannel)));
        list = make_parallel_list(0);
    }

    void frame(u32 held = 0) {
        controls->previous = controls->held;
        controls->held = held;
        current_draw_buffer_small->reset();
        list->tick();
    }
};

}  // namespace

TEST_F(Questions, AreAnsweredWithTheMarkedChoice) {
    OnGuestStack<be_s32> answer(1);
    auto* question = create<TextBlock>(controls, "Really?", "Yes", "No", answer.get(), -150);
    list->append(question);
    struct Step {
        u32 held;
        s32 answer;
        u32 place;
    };
    // Yes is answer 1 at place 0, No is answer 0 at place 1. Left at Yes and a right still held at
    // No leave the mark alone, and so do both buttons together.
    for (Step s : {Step{0, 1, 0},
                   {kLeftButton, 1, 0},
                   {0, 1, 0},
                   {kRightButton, 0, 1},
                   {kRightButton, 0, 1},
                   {0, 0, 1},
                   {kLeftButton | kRightButton, 0, 1},
                   {0, 0, 1},
                   {kLeftButton, 1, 0},
                   {0, 1, 0}}) {
        frame(s.held);
        EXPECT_EQ(*answer, s.answer);
        EXPECT_EQ(question->cursor->position.x, question->cursor_places[s.place].x);
    }
    frame(kConfirmButton);
    frame();
    EXPECT_TRUE(list->empty());
    EXPECT_EQ(*answer, 1);
}

TEST_F(Questions, CanListenLater) {
    OnGuestStack<be_s32> answer(1);
    auto* question = create<TextBlock>(controls, "Really?", "Yes", "No", answer.get(), -150, nullptr, 1, 3);
    list->append(question);
    // This press comes too early and is ignored; after the 60 locked frames the cursor is shown
    // and the same button counts.
    frame(kConfirmButton);
    EXPECT_EQ(question->locked_frames, 60);
    for (int i = 0; i < 60; ++i) frame();
    EXPECT_FALSE(question->cursor->is_hidden());
    frame(kConfirmButton);
    frame();
    EXPECT_TRUE(list->empty());
}

TEST_F(Questions, MessagesCloseWithANewPress) {
    // The button is down before the message exists, so the first frame copies it into previous and
    // it is no new press.
    controls->held = kConfirmButton;
    list->append(create<LabelItem>("Saved.", controls, -150, 0u));
    for (int i = 0; i < 5; ++i) frame(kConfirmButton);
    EXPECT_FALSE(list->empty());
    frame();
    frame(kCancelButton);
    EXPECT_TRUE(list->empty());
}

TEST_F(Questions, HeldButtonsRepeat) {
    auto* repeater = create<InputRepeater>(controls, kLeftButton | kRightButton);
    list->append(repeater);
    std::string heard;
    for (int i = 0; i < 20; ++i) {
        frame(kRightButton | kUpButton);
        heard += repeater->buttons & kRightButton ? repeater->buttons & kUpButton ? 'B' : 'R' : '.';
    }
    // The first repeat comes 10 frames after the press and the others 4 apart. Up is not in the
    // repeater's mask and is heard only once.
    EXPECT_EQ(heard, "B.........R...R...R.");
}
