/*
 * Builds small bitmaps in memory and checks where FileBuffer finds the palette and pixels, and
 * that it refuses files too short for what their header claims. A refused or missing file shows as
 * bits_per_pixel 0, which callers can test before using the pixels.
 */
#include "guest/stage_maps/file_buffer.h"

#include "tests/support/cached_files.h"
#include "tests/support/damaged.h"

#include <gtest/gtest.h>

namespace {

constexpr char kPath[] = "2#test.bmp";

// A bitmap whose bytes after the header count up.
std::string bitmap(u32 width, u32 height, u32 bits, u32 colours, u32 size) {
    std::string file(54 + size, 0);
    auto set = [&](u32 place, u32 value) { std::memcpy(&file[place], &value, 4); };
    set(18, width), set(22, height), set(28, bits), set(46, colours);
    for (u32 i = 0; i < size; ++i) file[54 + i] = char(i);
    return file;
}

}  // namespace

TEST(FileBuffer, PixelsFollowThePalette) {
    // Palette entries take 4 bytes. With a colour count of 0, 8 bits mean 256 entries and 4 bits
    // mean 16, while 1 and 24 bits have no palette. Rows aren't padded: 8 by 1 at 1 bit is a
    // single byte.
    const struct {
        u32 width, height, bits, colours, palette, pixels;
    } cases[] = {
        {4, 2, 8, 0, 1024, 8},  {16, 2, 4, 0, 64, 16}, {8, 8, 4, 3, 12, 32},
        {64, 32, 1, 0, 0, 256}, {8, 1, 1, 2, 8, 1},    {2, 2, 24, 0, 0, 12},
    };
    CachedFiles files;
    for (auto& c : cases) {
        std::string bytes = bitmap(c.width, c.height, c.bits, c.colours, c.palette + c.pixels);
        files.put(kPath, bytes);
        FileBuffer picture(kPath);
        EXPECT_EQ(picture.bits_per_pixel, c.bits);
        EXPECT_EQ(picture.width, c.width);
        EXPECT_EQ(picture.height, c.height);
        EXPECT_EQ(picture.palette != nullptr, c.palette != 0);
        ASSERT_TRUE(picture.pixels);
        EXPECT_EQ(std::memcmp(picture.pixels, &bytes[54 + c.palette], c.pixels), 0);

        bytes.pop_back();
        files.put(kPath, bytes);
        EXPECT_EQ(FileBuffer(kPath).bits_per_pixel, 0u) << "a byte is missing";
    }
}

TEST(FileBuffer, NoDamageLeadsOutOfTheFile) {
    CachedFiles files;
    u32 refused = 0;
    auto read = [&](const std::string& bytes) {
        files.put(kPath, bytes);
        FileBuffer picture(kPath);
        if (picture.bits_per_pixel == 0) {
            ++refused;
            EXPECT_EQ(picture.pixels, nullptr);
        } else {
            // The 64-bit product keeps a picture of 65536 by 65536 from passing as an empty one.
            EXPECT_LE(u64(picture.width) * picture.height * picture.bits_per_pixel / 8, bytes.size());
        }
    };
    each_damaged(bitmap(16, 8, 8, 16, 64 + 128), read);
    read(bitmap(0x10000, 0x10000, 8, 1, 4));  // no bytes, once the product has wrapped around
    // In 32 bits this product wraps around to 8, which would seem to fit into the 64 bytes.
    read(bitmap(0xFFFFFFF8, 0xFFFFFFFF, 8, 1, 64));
    // Four bytes for each of 0x40000000 colours wrap around to 0, so the palette would seem to
    // take no room.
    read(bitmap(8, 8, 8, 0x40000000, 64));
    EXPECT_GT(refused, 300u);
    EXPECT_EQ(FileBuffer("2#missing.bmp").bits_per_pixel, 0u);
}
