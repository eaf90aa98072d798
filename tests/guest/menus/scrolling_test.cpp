/*
 * Runs a picture scroller and a text list inside the menu scene, with the title paused, and checks
 * their positions once enough frames have passed for the movement to settle.
 */
#include "guest/display/model_instance_b.h"
#include "guest/display/text_object.h"
#include "guest/menus/buffered_text_list.h"
#include "guest/menus/picture_scroller.h"
#include "tests/support/menu.h"

using Scrolling = MenuTest;

TEST_F(Scrolling, PicturesPassUntilThePlayerMovesThem) {
    auto* scroller = create<PictureScroller>(controls, 5u);
    title->pause();
    scene->children.append(scroller);
    run_frames(100);
    f32 y = scroller->place.y;
    EXPECT_LT(y, 480);
    press(kLeftButton);
    y = scroller->place.y;
    EXPECT_GT(y, 0);
    for (u32 button : {0u, u32(kDownButton), u32(kUpButton | kDownButton)}) {
        // The same button in held and previous means that it is kept down, not newly pressed.
        controls->held = controls->previous = button;
        run_frames(10);
        EXPECT_EQ(scroller->place.y, y) << "they are lower than the player can move them";
    }

    controls->held = controls->previous = kUpButton;
    run_frames(2000);
    EXPECT_EQ(scroller->place.y, -2270);
    // Picture 2 hangs 2 * 1024 below the place that scrolls.
    EXPECT_EQ(scroller->pictures[2]->get_position().y, 2 * 1024 - 2270);
    controls->held = controls->previous = kDownButton;
    run_frames(2000);
    EXPECT_EQ(scroller->place.y, 0);

    controls->held = kCancelButton;
    run_frames(60);
    EXPECT_EQ(scene->children.head->next, nullptr) << "it is gone";
}

TEST_F(Scrolling, LinesShowWhereThereAreMore) {
    auto* list = create<BufferedTextList>();
    for (u32 i = 0; i < 12; ++i) list->add_row("LINE");
    title->pause();
    scene->children.append(list);
    struct Step {
        s32 line, first_y;
        bool up, down;
    };
    for (Step step : {Step{0, 128, false, true}, {1, 104, true, true}, {2, 80, true, false}, {0, 128, false, true}}) {
        list->scroll_to(step.line);
        run_frames(12);
        EXPECT_EQ(list->rows[0]->get_position().y, step.first_y);
        EXPECT_EQ(list->up_arrow->is_hidden(), !step.up);
        EXPECT_EQ(list->down_arrow->is_hidden(), !step.down);
    }
}
