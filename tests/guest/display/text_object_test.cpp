/*
 * Ticks text objects and turns the draw commands back into readable text to check layout, number
 * fields, typing and fading. The helper drawn empties the shared buffer, ticks the text once and
 * decodes what was added. A tick both draws and lets time pass, so in the typewriter tests each
 * call of drawn is one frame.
 */
#include "guest/display/typewriter_text_object.h"
#include "tests/support/drawn_text.h"

#include <gtest/gtest.h>

namespace {

class TextObjects : public testing::Test {
protected:
    void SetUp() override { draw_buffer_single = create<DrawCommandBuffer>(0x4000); }

    static DrawnText drawn(TextObject* text) {
        draw_buffer_single->reset();
        text->tick();
        return DrawnText(*draw_buffer_single);
    }
};

}  // namespace

TEST_F(TextObjects, LettersStandInTheCellsThatTheLayoutCounts) {
    struct Case {
        const char *text, *drawn;
        s32 columns, lines;
    };
    // In the decoded text a gap reads as '_' and a line break as '/', while empty space at either
    // end is not seen. The layout counts it all the same: "end\n" has two lines, and the two bytes
    // of the unknown letter take two cells, 2 + 11 = 13.
    const Case cases[] = {
        {"", "", 0, 1},          {"Score 0", "Score_0", 7, 1},
        {"AB\nC", "AB/C", 2, 2}, {"A\n\nlonger?", "A//longer?", 7, 3},
        {"end\n", "end", 3, 2},  {"\xC3\xA4 is unknown", "is_unknown", 13, 1},
    };
    for (const Case& c : cases) {
        for (u8 font : {kSmallFont, kLargeFont}) {
            SCOPED_TRACE(testing::Message() << c.text << " in font " << int(font));
            f32 cell = font == kSmallFont ? 8 : 16;
            auto* text = create<TextObject>(c.text, font);
            EXPECT_EQ(text->layout().x, cell * f32(c.columns));
            EXPECT_EQ(text->layout().y, cell * f32(c.lines));
            EXPECT_EQ(drawn(text).text, c.drawn);
            delete_node(text);
        }
    }
}

TEST_F(TextObjects, PlaceScaleColourAndKeyAreTheDrawables) {
    auto* buffer = create<DrawCommandBuffer>(0x1000);
    OnGuestStack<DrawTarget> target(buffer);
    auto* text = create<TextObject>("A\nB", kLargeFont, target.get());
    text->set_position(100, 50);
    text->set_scale(2, 3);
    text->set_colour(0x12345678);
    text->set_key(-99);
    text->tick();
    // The line break needs no command, so only the two letters are counted.
    ASSERT_EQ(buffer->count, 2);
    const auto& second = *reinterpret_cast<DrawCommand*>(buffer->index[1].record + 1);
    EXPECT_EQ(buffer->index[1].key, -99);
    EXPECT_EQ(second.position.x, 100);
    // The second line returns to x = 100 and lies one cell lower, 16 pixels scaled by 3, at y =
    // 98.
    EXPECT_EQ(second.position.y, 50 + 16 * 3);
    EXPECT_EQ(u32(second.colour), 0x12345678);

    text->hide();
    buffer->reset();
    text->tick();
    EXPECT_EQ(buffer->count, 0);
}

TEST_F(TextObjects, NumbersFillTheirFields) {
    auto* text = create<TextObject>("", kSmallFont);
    auto number = [&](s32 value, u32 width, u32 style) {
        text->set_number(value, width, style);
        return text->text;
    };
    // The width is a minimum, so long numbers aren't cut. Style 0 pads with spaces and style 1
    // with zeros, which go behind the sign; the sign counts towards the width.
    EXPECT_EQ(number(42, 5, 0), "   42");
    EXPECT_EQ(number(-42, 5, 1), "-0042");
    EXPECT_EQ(number(1234567, 3, 0), "1234567");
    // An absurd width must not be filled in full; the result stays below 264 characters.
    EXPECT_LT(number(1, 100000, 0).size(), 264u);
}

TEST_F(TextObjects, TypingStartsLateAndTheCursorBlinks) {
    auto* text = create<TypewriterTextObject>("GO\n!", kLargeFont, nullptr, 0);
    std::string cursor;
    std::string before;
    std::string moments;
    for (int frame = 1; frame <= 100; ++frame) {
        std::string now = drawn(text).text;
        // A '_' at the end is the cursor, because gaps between letters never come last. It is
        // removed so that only typed letters are compared.
        bool blinks = !now.empty() && now.back() == '_';
        cursor += blinks ? '_' : '.';
        if (blinks) now.pop_back();
        while (!now.empty() && now.back() == '/') now.pop_back();
        if (now != before) moments += std::to_string(frame) + now + " ";
        before = now;
    }
    // A letter comes every three frames. The line break takes a turn as well, so "!" follows six
    // frames after "O".
    EXPECT_EQ(moments, "32G 35GO 41GO/! ");
    // The cursor shows for four frames and is gone for four, with the first phase one frame short.
    EXPECT_EQ(cursor.substr(0, 16), "___....____...._");
    // With a hold of 0 the text doesn't finish by itself.
    EXPECT_EQ(text->state, kRunning);
}

TEST_F(TextObjects, AHeldTextFadesAndFinishes) {
    constexpr s32 kHold = 20, kTyped = 31 + 3;  // the frame that finds nothing left to type
    auto* text = create<TypewriterTextObject>("A", kSmallFont, nullptr, kHold);
    text->set_colour(0x102030C8);
    std::vector<int> alphas;
    for (int frame = 1; text->state == kRunning; ++frame) {
        // Stops the test if the text never leaves kRunning.
        ASSERT_LT(frame, 200);
        if (frame == 50) {  // time stands still for a hidden text
            // Frame 50 lies within the hold, frames 35 to 54. If the 99 hidden ticks counted, the
            // hold and the fade would be over by the time the text returns.
            text->hide();
            for (int i = 0; i < 99; ++i) EXPECT_TRUE(drawn(text).commands.empty());
            text->show();
        }
        DrawnText now = drawn(text);
        if (frame > kTyped) alphas.push_back(now.commands.empty() ? -1 : now.commands[0].colour.alpha);
    }
    // Twenty frames at the full alpha, 0xC8 = 200, then steps of 200 / 20 = 10 from 190 down to
    // 10, and two frames that draw nothing.
    std::vector<int> expected(kHold, 200);
    for (int step = 19; step > 0; --step) expected.push_back(10 * step);
    expected.insert(expected.end(), 2, -1);
    ASSERT_EQ(alphas.size(), expected.size());
    for (std::size_t i = 0; i < alphas.size(); ++i) EXPECT_NEAR(alphas[i], expected[i], 1) << i;
}
