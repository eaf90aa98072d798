/*
 * Two small animations are played on a TrailingModel moving 10 pixels a frame, and the places of
 * the drawn parts are read back from the draw buffer. ProbeModel puts its own change_part in a
 * copy of the virtual table, so that tagged parts can be told apart in the output. The tests go
 * through places(), which moves the model, empties the buffer, ticks and turns the last frame's
 * commands into a string.
 */
#include "guest/display/trailing_model.h"
#include "tests/support/animations.h"

#include <gtest/gtest.h>

namespace {

using Maker = AnimationFileMaker;

enum : s32 { kPlain, kTrailing };
constexpr s16 kShifted = 1, kLeftOut = 2;

// Does something with the parts that have a tag.
struct ProbeModel : TrailingModel {
    static constexpr Address kTable = 0x80003000;

    void construct() {
        TrailingModel::construct(0);
        std::copy_n(at<be_u32>(TrailingModel::kTable), 22, at<be_u32>(kTable));
        // One entry differs from TrailingModel's table. Its value must be the address that
        // GUEST_FUNCTION gives ProbeModel::change_part below.
        at<be_u32>(kTable + vt::change_part::offset)[0] = 0xF1012000;
        vtable = kTable;
    }
    void change_part(DrawCommand* command, s32 tag) {
        if (tag == kShifted) command->position.y += 1000;
        if (tag == kLeftOut) command->size.x = 0;
    }
};

class TrailingModels : public testing::Test {
protected:
    void SetUp() override {
        draw_buffer_single = create<DrawCommandBuffer>(0x2000);
        animation_set = Maker::load({
            {{{1, {{.x = 5}}}, {1}}},
            {{{2, {{.lag = 100}, {.lag = 95}, {.lag = 0}, {.lag = -50}, {.tag = kShifted}, {.tag = kLeftOut}}}, {1}},
             true},
        });
        model = create<ProbeModel>();
        model->start_trail({0, 0});
    }

    // The places of the parts after some frames on a path of 10 pixels a frame.
    std::string places(s32 frames) {
        // x carries on between calls, so places(1) and then places(11) end at 120. The buffer is
        // emptied before each tick and so holds the last frame alone.
        for (; frames > 0; --frames) {
            x += 10;
            model->set_position(x, 0);
            draw_buffer_single->reset();
            model->tick();
        }
        std::string places;
        for (u32 i = draw_buffer_single->count; i-- > 0;) {  // the last part was drawn first
            Vec2 place = reinterpret_cast<DrawCommand*>(draw_buffer_single->index[i].record + 1)->position;
            places += std::to_string(s32(place.x)) + (place.y == 1000 ? "! " : " ");
        }
        return places;
    }

    ProbeModel* model;
    f32 x = 0;
};

}  // namespace

GUEST_FUNCTION(F1012000, ProbeModel::change_part)

TEST_F(TrailingModels, PartsFollowThePath) {
    model->play(kTrailing, kStopAtEnd, 0, 0);
    // A part stands 100 - lag pixels back on the path. At x = 120 the lags 100, 95 and 0 give 120,
    // 115 and 20, while -50 would reach back past the start and stays at 0. The sixth part got no
    // width and is missing from the list.
    EXPECT_EQ(places(1), "10 5 0 0 10! ");
    EXPECT_EQ(places(11), "120 115 20 0 120! ");
    EXPECT_EQ(places(28), "400 395 300 250 400! ");  // the trail has gone round
}

TEST_F(TrailingModels, HiddenTheyOnlyGoOnWithTheirAnimation) {
    model->play(kTrailing, kStopAtEnd, 0, 1);
    model->hide();
    EXPECT_EQ(places(1), "");
    EXPECT_EQ(model->frame, 0);
    EXPECT_EQ(places(1), "");
    EXPECT_EQ(model->frame, 1);
    // No place was added to the trail in the two hidden frames.
    EXPECT_EQ(model->newest, 0);
    EXPECT_TRUE(model->is_hidden());
}

TEST_F(TrailingModels, OtherAnimationsAreDrawnAsByAnyModel) {
    model->play(kPlain, kLoop, 0, 1);
    EXPECT_EQ(places(1), "15 ");
    model->play(99, kLoop, 0, 1);  // there is none
    EXPECT_EQ(places(1), "");
}
