/*
 * Builds a small texture file in guest memory and checks that tpl_bind() turns its offsets into
 * addresses, and that it refuses files whose parts don't fit. The tests work on the same memory,
 * which make_file() writes afresh.
 */
#include "guest/platform/tpl.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

constexpr Address kFile = 0x80900000;
constexpr u32 kSize = 160;

// Two descriptors: an 8 x 4 image with 8-bit indexes and its palette of 2 colors, and the same image without it.
TplFile* make_file() {
    std::memset(at(kFile), 0, kSize);
    auto* words = at<be_u32>(kFile);
    // Offsets count bytes: the image at 28 is word 7 and the palette at 64 is word 16. The 32
    // texel bytes lie from 96 to 128, where the colors begin.
    const u32 header[] = {0x0020AF30, 2, 12, 28, 64, 28, 0, 4 << 16 | 8, 9, 96};
    std::copy(std::begin(header), std::end(header), words);
    const u32 palette[] = {2 << 16, 1, 128};
    std::copy(std::begin(palette), std::end(palette), words + 16);
    return at<TplFile>(kFile);
}

}  // namespace

TEST(Tpl, BindingMakesAddressesOfOffsetsOnce) {
    TplFile* file = make_file();
    // The second round binds a file that holds addresses already, which must not be moved again.
    for (u32 round = 0; round < 2; ++round) {
        ASSERT_TRUE(tpl_bind(file, kSize));
        TplDescriptor* first = tpl_get_descriptor(file, 0);
        EXPECT_EQ(first->image->texels.address, kFile + 96);
        EXPECT_EQ(first->palette->colors.address, kFile + 128);
        // Index 3 is beyond the two descriptors and yields the second, which shares the image and
        // has no palette.
        EXPECT_EQ(tpl_get_descriptor(file, 3)->image, first->image);
        EXPECT_EQ(tpl_get_descriptor(file, 3)->palette, nullptr);
    }
}

TEST(Tpl, ADamagedFileHasNoImages) {
    struct Damage {
        u32 word, value;
    };
    // The values lie close to the limits or overflow: texels at 129 would end at 161, one byte
    // beyond the file, and 0xFFFFFFF0 + 32 wraps round to 16.
    for (Damage damage : {Damage{0, 2142001},
                          {1, 0x40000000},
                          {2, 150},
                          {3, 0xFFFFFFFC},
                          {4, 159},
                          {7, 0x00FF0008},
                          {8, 7},
                          {9, 129},
                          {9, 0xFFFFFFF0},
                          {16, 99 << 16}}) {
        TplFile* file = make_file();
        at<be_u32>(kFile)[damage.word] = damage.value;
        EXPECT_FALSE(tpl_bind(file, kSize)) << damage.word;
        EXPECT_EQ(tpl_get_descriptor(file, 0), nullptr);
    }
    EXPECT_FALSE(tpl_bind(make_file(), 100));
}
