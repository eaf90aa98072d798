/*
 * Texts are typed into a draw buffer and the drawn letters, their places and their scales are
 * compared with what is expected. drawn() empties the buffer, ticks the text once and decodes the
 * commands of that frame; typed() first draws until the typing has ended. The language lies in
 * guest memory and decides the cell width, so the fixture sets it before each test and puts it
 * back after.
 */
#include "guest/display/wide_text_object.h"
#include "tests/support/drawn_text.h"

#include <gtest/gtest.h>

namespace {

// Letters a frame, more than any text here has.
constexpr f32 kAtOnce = 1000;

class WideTexts : public testing::Test {
protected:
    void SetUp() override {
        build_glyph_rows();
        current_draw_buffer_large = create<DrawCommandBuffer>(0x10000);
        language = 1;
    }
    void TearDown() override { language = 1; }

    static DrawnText drawn(WideTextObject* text) {
        current_draw_buffer_large->reset();
        text->tick();
        return DrawnText(*current_draw_buffer_large);
    }
    // All of it: a line break ends the typing of a frame.
    static std::string typed(WideTextObject* text) {
        // The limit of 100 frames makes a text that doesn't end fail the test instead of hanging
        // it. What these frames draw is dropped by the reset in drawn().
        for (int frame = 0; frame < 100 && !text->is_done(); ++frame) text->draw();
        EXPECT_TRUE(text->is_done());
        return drawn(text).text;
    }

    be_u32& language = *at<be_u32>(0x80398CB0);
};

}  // namespace

TEST_F(WideTexts, GlyphRowsCanBeBuiltAgain) {
    u32 rows = wide_glyph_rows->size();
    ASSERT_GT(rows, 1u);
    build_glyph_rows();
    EXPECT_EQ(wide_glyph_rows->size(), rows);
    EXPECT_EQ(typed(create<WideTextObject>("First and last ~", Vec2i{640, 256}, nullptr, kAtOnce)), "First and last ~");
}

TEST_F(WideTexts, TypingKeepsItsSpeed) {
    struct Case {
        f32 speed;
        const char* letters;  // on the screen after each frame; a dot once typing has ended
    };
    // The counts follow 1 + speed * frame, rounded down and at most 6. With 0.25 the fourth frame
    // gives 1 + 1 = 2 letters; with 2.5 the first gives 3.5, so 3, and the second 6. A negative
    // speed ends at once with nothing drawn.
    const Case cases[] = {
        {1, "234566.666"},       {0.25f, "1112222333"}, {2.5f, "366.666666"},
        {kAtOnce, "6.66666666"}, {0, "234566.666"},  // the default
        {-1, "0.00000000"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.speed);
        auto* text = create<WideTextObject>("letter", Vec2i{640, 256}, nullptr, c.speed);
        std::string letters;
        bool done = false;
        while (letters.size() < 10) {
            letters += char('0' + drawn(text).commands.size());
            if (!done && text->is_done()) letters += '.', done = true;
        }
        // The dot can make the string one longer than 10, so it is cut before comparing.
        EXPECT_EQ(letters.substr(0, 10), c.letters);
    }
}

TEST_F(WideTexts, LinesWrapAndTheBoxCutsOffTheRest) {
    struct Case {
        const char* text;
        Vec2i box;  // in cells
        const char* drawn;
        Vec2i extent;  // likewise
    };
    // A box 4 cells wide takes three letters a line, and one 3 cells high takes two lines. The
    // extent knows nothing of the box: "abcdefg" is drawn in three lines but measures 7 by 1. A
    // backslash followed by n breaks the line like a real line break, other backslashes are
    // letters, and a break at the very end adds no line. Even an empty box shows one letter.
    const Case cases[] = {
        {"", {9, 9}, "", {0, 0}},
        {"abc", {9, 9}, "abc", {3, 1}},
        {"ab\nc", {9, 9}, "ab/c", {2, 2}},
        {"ab\\nc\n", {9, 9}, "ab/c", {2, 2}},
        {"a\\b\\", {9, 9}, "a\\b\\", {4, 1}},
        {"\n\na", {9, 9}, "a", {1, 3}},
        {"abcdefg", {4, 9}, "abc/def/g", {7, 1}},
        {"abcdefghi", {4, 3}, "abc/def", {9, 1}},
        {"a\nb\nc", {9, 3}, "a/b", {1, 3}},
        {"abc", {0, 0}, "a", {3, 1}},
    };
    for (u32 language_ : {1, 0}) {
        for (const Case& c : cases) {
            SCOPED_TRACE(testing::Message() << "\"" << c.text << "\", language " << language_);
            language = language_;
            Vec2i cell{language_ ? 16 : 24, 32};
            // Letters are drawn at half the size of their cell, so a box of 4 cells is 4 * 16 / 2
            // = 32 pixels wide in language 1. measure() answers in full cells, hence no halving
            // below.
            Vec2i box{c.box.x * cell.x / 2, c.box.y * cell.y / 2};
            auto* text = create<WideTextObject>(c.text, box, nullptr, kAtOnce);
            EXPECT_EQ(typed(text), c.drawn);
            EXPECT_EQ(text->measure().x, c.extent.x * cell.x);
            EXPECT_EQ(text->measure().y, c.extent.y * cell.y);
            delete_node(text);
        }
    }
}

TEST_F(WideTexts, UnknownLettersShowAsQuestionMarks) {
    for (u32 language_ : {1, 0}) {
        language = language_;
        // One question mark for a whole character, whether it takes two bytes or three.
        EXPECT_EQ(typed(create<WideTextObject>("\xC3\x84-\xE3\x81\x82", Vec2i{640, 256}, nullptr, kAtOnce)), "?-?");
    }
}

TEST_F(WideTexts, PlacedByTheDrawableAtHalfTheSizeOfTheFontsPicture) {
    auto* text = create<WideTextObject>("old text that is long", Vec2i{640, 256}, nullptr, kAtOnce);
    text->draw();
    text->set_text("ab", kAtOnce);
    text->set_position(100, 50);
    text->set_scale(3, 2);
    text->set_linear_filter(1);
    text->hide();  // which it ignores
    DrawnText now = drawn(text);
    ASSERT_EQ(now.text, "ab");
    // The second letter stands one cell further: 16 pixels halved are 8, times the horizontal
    // scale of 3. The scales 3 and 2 reach the command halved too, as 1.5 and 1.
    EXPECT_EQ(now.commands[1].position.x, 100 + 8 * 3);
    EXPECT_EQ(now.commands[1].position.y, 50);
    EXPECT_EQ(now.commands[1].scale.x, 1.5f);
    EXPECT_EQ(now.commands[1].scale.y, 1);
    EXPECT_EQ(now.commands[1].flags, kLinearFilter);
}
