#include "guest/platform/clib.h"
#include "guest/kernel/strings.h"

#include <gtest/gtest.h>

TEST(Format, PrintsAsTheConsoleDoes) {
    GameString name = "ship";
    struct Case {
        std::string printed;
        const char* expected;
    };
    for (const Case& c : {
             Case{format_text("%d %i %u", {be_s32(-5), u8(200), -1}), "-5 200 4294967295"},
             Case{format_text("%x %X %#x %o %p", {0xBEEFu, -1, 16, 8, at(0x80001234)}),
                  "beef FFFFFFFF 0x10 10 80001234"},
             Case{format_text("[%5d|%-5d|%05d|%+d|%.3d]", {42, 42, 42, 42, 7}), "[   42|42   |00042|+42|007]"},
             Case{format_text("%hd %hhu %ld", {0x18000, 0x1FF, -3}), "-32768 255 -3"},
             Case{format_text("%llu %lld", {u64(1) << 40, s64(-1) << 40}), "1099511627776 -1099511627776"},
             Case{format_text("%f %.2f %g %e", {1.5, be_f32(2.345f), 0.1, 12345.0}), "1.500000 2.35 0.1 1.234500e+04"},
             Case{format_text("%s|%6s|%-6s|%.2s|%c%%", {name, "ab", "ab", "abcdef", 'x'}), "ship|    ab|ab    |ab|x%"},
             Case{format_text("%*d %-*d| %.*f", {4, 1, 4, 1, 1, 0.25}), "   1 1   | 0.2"},
         })
        EXPECT_EQ(c.printed, c.expected);
}

TEST(Format, FromAFileDoesNoHarm) {
    const char* text = nullptr;
    EXPECT_EQ(format_text("%s %d %n %s", {1}), "1 %d %n %s");
    EXPECT_EQ(format_text("%d %s %f %s", {"text", 7, 3, text}), "text 7 3.000000 (null)");
    EXPECT_EQ(format_text("%d", {1e300}), "2147483647");
    EXPECT_EQ(format_text("100%", {}), "100%");
    EXPECT_EQ(format_text("%-5", {1}), "%-5");
    EXPECT_LE(format_text("%99999999999d%.99999999f%*s", {1, 1e308, 0x7FFFFFFF, "x"}).size(), 3000u);

    char buffer[8] = "-------";
    EXPECT_EQ(game_sprintf(buffer, 4, "%s", "abcdef"), 3u);
    EXPECT_EQ(std::string(buffer, 8), std::string("abc\0---\0", 8));
    EXPECT_EQ(game_sprintf(buffer, "%d", 123456789), 7u);
    EXPECT_STREQ(buffer, "1234567");
}

TEST(Numbers, AreReadUpToTheFirstOtherCharacter) {
    struct Case {
        const char* text;
        s32 integer;
        f64 real;
    };
    for (const Case& c : {
             Case{"42", 42, 42},
             {" \t-17.5x", -17, -17.5},
             {"+3e2", 3, 300},
             {".5", 0, .5},
             {"0x10", 0, 0},
             {"", 0, 0},
             {"abc", 0, 0},
             {"--1", 0, 0},
             {"nan", 0, 0},
             {"inf", 0, 0},
             {"1e", 1, 1},
             {"-", 0, 0},
             {".", 0, 0},
             {"99999999999", 0x7FFFFFFF, 99999999999},
             {"-99999999999", -0x7FFFFFFF - 1, -99999999999},
         }) {
        EXPECT_EQ(game_atoi(c.text), c.integer) << c.text;
        EXPECT_EQ(game_strtod(c.text), c.real) << c.text;
    }
}
