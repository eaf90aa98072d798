#include "guest/data/text_table.h"
#include "guest/display/wide_text_object.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

// What is longer runs out of the picture, or into something else.
TEST(SampleTexts, EveryMessageFitsItsPlace) {
    text_table_fill();
    constexpr struct {
        u32 first, last;
        s32 width;
    } kPlaces[] = {{0, 15, 624}, {16, 31, 600}, {32, 36, 96}, {37, 41, 588}, {42, 63, 600}};  // help, questions, ships
    for (auto& place : kPlaces) {
        for (u32 message = place.first; message <= place.last; ++message) {
            GameString text = text_get(message);
            auto* shown = create<WideTextObject>(text, Vec2i{512, 512}, nullptr, 1.0f);
            EXPECT_LE(shown->measure().x, place.width) << text.c_str();
            delete_node(shown);
        }
    }
}
