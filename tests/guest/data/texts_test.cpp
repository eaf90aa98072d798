/*
 * Feeds raw bytes through the line splitter, the tokeniser, the message table and the document
 * parser, and compares what comes out. The helpers joined and rows flatten the resulting
 * containers into one string, so a case is just an input beside its expected text. The message
 * test works on guest globals at fixed addresses, which it clears and fills before calling the
 * code under test.
 */
#include "guest/data/document.h"
#include "guest/data/text_table.h"
#include "guest/data/tokeniser.h"
#include "runtime/core/threads.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

using namespace std::string_literals;

// The brackets keep empty strings and boundaries visible: "[a][][b]" cannot be mistaken for
// "[a][b]".
template<class Texts> std::string joined(const Texts& texts) {
    std::string all;
    for (GameString& text : texts) all += "[" + std::string(std::string_view(text)) + "]";
    return all;
}

std::string rows(const DocumentTable& table) {
    std::string all;
    for (StringVector& row : table) all += joined(row) + "\n";
    return all;
}

}  // namespace

TEST(Tokeniser, Lines) {
    struct {
        std::string text;
        u32 mode;
        std::string lines;
    } cases[] = {
        {"", kUtf8, ""},
        {"\r\n", kUtf8, "[]"},
        {"abc\r\ndef", kUtf8, "[abc][def]"},
        {"abc\r\ndef\r\n", kUtf8, "[abc][def]"},
        {"a\rbc", kUtf8, "[a][c]"},  // the byte after a return is lost, whatever it is
        {"a\0b\r\nc"s, kUtf8, "[a][c]"},
        {"abc\r", kUtf8, "[abc]"},
        {"a\x81\rb\r\nc", kShiftJis, "[a\x81\rb][c]"},
        {"a\x81", kShiftJis, "[a\x81]"},  // cut short within a character
        {"\xE3\x81", kUtf8, "[\xE3\x81]"},
    };
    // The size is passed along with the pointer, so a zero byte inside a case reaches the splitter
    // instead of ending the input early.
    for (auto& [text, mode, lines] : cases)
        EXPECT_EQ(joined(string_list_build(text.data(), u32(text.size()), mode)), lines);
}

TEST(Tokeniser, Tokens) {
    struct {
        const char *line, *tokens, *with_lists;
    } cases[] = {
        {"", "", ""},
        {" \t ; nothing = here", "", ""},
        {"key=value", "[key][=][value]", "[key][=][value]"},
        {"key = 1, 2,,3 ; comment", "[key][=][1][2][3]", "[key][=][1][,][2][,][,][3]"},
        {"word;comment", "[word]", "[word]"},
        {R"("a; b = c, 'd'" 'e "f"')", R"([a; b = c, 'd'][e "f"])", R"([a; b = c, 'd'][e "f"])"},
        {R"("a""b"c"d")", R"([a][b][c"d"])", R"([a][b][c"d"])"},
        {R"(a "" b)", "[a][][b]", "[a][][b]"},
        {R"(a "open; end)", "[a][open; end]", "[a][open; end]"},
        {R"(a ")", "[a]", "[a]"},
        {"\xE3\x81\x82,\xE3\x81", "[\xE3\x81\x82][\xE3\x81]", "[\xE3\x81\x82][,][\xE3\x81]"},
    };
    // The second argument decides what becomes of commas outside quotes: with 0 they only
    // separate, with 1 each is a token too, so "2,,3" gives two of them in a row.
    for (auto& [line, tokens, with_lists] : cases) {
        EXPECT_EQ(joined(tokenize_line(GameString(line), 0, kUtf8)), tokens);
        EXPECT_EQ(joined(tokenize_line(GameString(line), 1, kUtf8)), with_lists);
    }
}

TEST(TextTable, NumbersMessagesByTheirLines) {
    constexpr Global<char[256]> list{0x8029AEA0};
    constexpr Global<StringVector> messages{0x802D7AEC};
    const char text[] = "; comment\r\n\r\nfirst - \"A text, in quotes\"\r\nsecond - \r\n\"\" - none\r\nthird - c\r\n";
    std::memset(&list, 0, 10743);
    std::memcpy(&list, text, sizeof text);
    messages->clear();
    text_table_fill();
    text_table_fill();
    // The second fill must not append the messages again. The comment, the blank line and the line
    // with the empty name take no number, so "third" is message 2.
    EXPECT_EQ(messages->size(), 3u);
    EXPECT_EQ(text_get(0), "A text, in quotes");
    EXPECT_EQ(text_get(1), "?");  // a line without a text keeps its number
    EXPECT_EQ(text_get(2), "c");
    EXPECT_EQ(text_get(0xFFFFFFFF), "?");
}

TEST(Document, Rows) {
    struct {
        std::string text, rows;
    } cases[] = {
        {"", "\n"},
        {"a,b\r\nc,d", "[a][b]\n[c][d]\n"},
        {"a,b\nc,d\n", "[a][b]\n[c][d]\n\n"},
        {"a,,b,\n", "[a][][b]\n\n"},
        {"  a b\t, \"c, d\r\n\" e\n", "[a b][c, d\ne]\n\n"},
        {"\"a\"\"b\",'c''d',\"it's\",e\"f\"", "[a\"b][c'd][it's][e\"f\"]\n"},
        {"a\0b"s, "[a]\n"},
        {"\xE3,\"", "[\xE3,\"]\n"},
        {"\"\xE3,", "[\xE3,\xFF]\n"},  // ends within a character
    };
    for (auto& [text, expected] : cases) EXPECT_EQ(rows(document_parse(GameString(text), 0)), expected) << text;
    // With 1 each row is filled up to the widest one, here three cells, even the empty row after
    // the last newline.
    EXPECT_EQ(rows(document_parse(GameString("a\nb,c,d\n"), 1)), "[a][][]\n[b][c][d]\n[][][]\n");
}
