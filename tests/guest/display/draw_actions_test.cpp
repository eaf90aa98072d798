/*
 * Runs tweens and other actions in a LockedList and compares the values they leave behind after
 * each tick. each_frame ticks the list and then samples, so its first entry already shows one step
 * of progress. The actions write to a DrawObject or straight into numbers on the guest heap. Each
 * test starts with a new list, whose actions run one after another.
 */
#include "guest/display/draw_actions.h"
#include "guest/display/interpolation.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

class DrawActions : public testing::Test {
protected:
    void SetUp() override {
        drawable = create<DrawObject>();
        actions = create<LockedList>(0);
    }

    // What value() is after each of the next frames.
    template<class F> auto each_frame(u32 frames, F value) {
        std::vector<decltype(value())> values;
        while (frames-- > 0) {
            actions->tick();
            values.push_back(value());
        }
        return values;
    }

    DrawObject* drawable;
    LockedList* actions;
};

}  // namespace

TEST_F(DrawActions, ColoursFadeByteByByteAlongTheCurve) {
    struct Case {
        f32 exponent;
        std::vector<u32> colours;
    };
    const Case cases[] = {
        {1, {0x403FFF00, 0x807FFF01, 0xBFBFFF02, 0xFFFFFF03}},   // towards the end colour by quarters, cut off
        {2, {0x100FFF00, 0x403FFF00, 0x8F8FFF01, 0xFFFFFF03}},   // gathers speed
        {-2, {0x706FFF01, 0xBFBFFF02, 0xEFEFFF02, 0xFFFFFF03}},  // slows down
        {0, {0x0100FF00, 0x0100FF00, 0x0100FF00, 0x0100FF00}},   // stays
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.exponent);
        // Exponent 2 squares the progress: after one of four frames it is 1/16, and the top byte
        // is 1 + 254/16 = 16.9, cut to 0x10. Exponent -2 mirrors that curve, 1 - (3/4)² = 7/16,
        // which gives 0x70.
        actions->append(make_colour_tween(drawable, 0x0100FF00, 0xFFFFFF03, 4, c.exponent));
        EXPECT_EQ(each_frame(4, [&] { return u32(drawable->get_colour()); }), c.colours);
        // The finished tween has left the list, so the next case starts at once.
        EXPECT_TRUE(actions->empty());
    }
}

TEST_F(DrawActions, ActionsInASequenceMoveScaleTurnAndHide) {
    // When an action ends, the next one takes its first step in the same tick. Frame 2 therefore
    // shows the end of the move and half of the scaling; in frame 3 the scaling ends, the turn of
    // no frames jumps to 90 and the object is hidden.
    actions->append(make_move_action(drawable, {0, 10}, {8, 20}, 2, 1));
    actions->append(make_scale_action_uniform(drawable, {1, 2}, 2, 3, 1));
    actions->append(make_rotation_action(drawable, 0, 10, 90, 1));
    actions->append(make_disable_action(drawable));
    auto state = [&] {
        Vec2 position = drawable->get_position(), scale = drawable->get_scale();
        return std::vector<f32>{
            position.x, position.y, scale.x, scale.y, drawable->get_rotation(), f32(drawable->is_hidden())};
    };
    // clang-format off
    const std::vector<std::vector<f32>> expected = {
        {4, 15, 1, 1, 0, 0}, {8, 20, 2, 2.5f, 0, 0}, {8, 20, 3, 3, 90, 1}, {8, 20, 3, 3, 90, 1},
    };
    // clang-format on
    EXPECT_EQ(each_frame(4, state), expected);
}

TEST_F(DrawActions, TwoSidedCurvesMeetInTheMiddleAfterTheirDelay) {
    auto* number = static_cast<be_f32*>(game_new(4));
    actions->append(create<ValueInterpAction>(number, ValueInterp(10, 20, 4, 2, 1), 2));
    // Each half of the curve has its own square: at a quarter of the time progress is 2 · (1/4)² =
    // 1/8, hence 11.25, and at three quarters it is 7/8, hence 18.75. During the two frames of
    // delay the number isn't written.
    EXPECT_EQ(each_frame(7, [&] { return f32(*number); }), (std::vector<f32>{0, 0, 11.25f, 15, 18.75f, 20, 20}));

    auto* count = static_cast<be_s32*>(game_new(4));
    actions->append(make_tween(count, -3, 4, 1));
    EXPECT_EQ(each_frame(4, [&] { return s32(*count); }), (std::vector<s32>{-1, -2, -2, -3}));  // to the nearest
}

TEST_F(DrawActions, TweensBeginWhereTheValueIsWhenTheyAreMade) {
    auto* place = static_cast<Vec2*>(game_new(sizeof(Vec2)));
    *place = {10, 40};
    actions->append(make_tween(&place->x, 20, 4, 2, 2, 1));
    actions->append(make_tween(place, {0, 0}, 2, 1));
    *place = {50, 40};
    // Both tweens took 10 as their start. In frame 6 the first reaches 20, but the second at once
    // overwrites it with 5, half way from 10 to 0.
    EXPECT_EQ(each_frame(7, [&] { return f32(place->x); }), (std::vector<f32>{50, 50, 11.25f, 15, 18.75f, 5, 0}));
    EXPECT_EQ(place->y, 0);
}
