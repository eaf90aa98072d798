/*
 * Turns the console's tiled textures and its palettes into plain rows of 32-bit texels.
 * decode_texture() picks the instance of decode() made for the format, which walks the tiles and
 * asks texel() for each position within one. Tile sizes come from tile_of() throughout, so
 * texture_bytes() counts just the bytes that decode() walks over.
 */
#include "texture_formats.h"

#include <algorithm>

namespace {

// Textures are stored in tiles, from left to right and down.
struct Tile {
    u32 width, height, bytes;
};

constexpr Tile tile_of(u32 format) {
    switch (format) {
    case kGXI4:
    case kGXC4:
    case kGXCMPR: return {8, 8, 32};
    case kGXI8:
    case kGXIA4:
    case kGXC8: return {8, 4, 32};
    case kGXIA8:
    case kGXRGB565:
    case kGXRGB5A3:
    case kGXC14X2: return {4, 4, 32};
    case kGXRGBA8: return {4, 4, 64};
    default: return {};
    }
}

constexpr u32 rgba(u32 r, u32 g, u32 b, u32 a) { return r | g << 8 | b << 16 | a << 24; }
constexpr u32 gray(u32 i, u32 a) { return rgba(i, i, i, a); }

// A field of a few bits, widened to eight.
template<u32 bits> constexpr u32 widen(u32 value, u32 shift) {
    u32 x = value >> shift & ((1 << bits) - 1);
    // The top bits are repeated below, so 0 stays 0 and the largest value becomes 255: a 5-bit 22
    // gives 176 | 5 = 181. Three bits need a third copy to fill eight.
    return bits == 3 ? x << 5 | x << 2 | x >> 1 : x << (8 - bits) | x >> (2 * bits - 8);
}

constexpr u32 rgb565(u32 c) { return rgba(widen<5>(c, 11), widen<6>(c, 5), widen<5>(c, 0), 255); }
// The top bit chooses the layout: set, 5 bits a color and opaque; clear, 3 bits of alpha and 4 a
// color.
constexpr u32 rgb5a3(u32 c) {
    if (c & 0x8000) return rgba(widen<5>(c, 10), widen<5>(c, 5), widen<5>(c, 0), 255);
    return rgba(widen<4>(c, 8), widen<4>(c, 4), widen<4>(c, 0), widen<3>(c, 12));
}

constexpr u32 half(const u8* bytes) { return u32(bytes[0] << 8 | bytes[1]); }

constexpr u32 mix(u32 a, u32 b, u32 parts_a, u32 parts_b) {
    u32 result = 0;
    for (u32 shift = 0; shift < 32; shift += 8)
        result |= ((a >> shift & 255) * parts_a + (b >> shift & 255) * parts_b) / (parts_a + parts_b) << shift;
    return result;
}

// A compressed tile holds four blocks of 4 x 4 texels: two colours, then two bits a texel that choose between them,
// mixtures of both, and nothing.
constexpr u32 compressed(const u8* tile, u32 x, u32 y) {
    // The blocks lie two by two, 8 bytes each: texel (5, 6) is in block 1 * 2 + 1 = 3, which
    // starts at byte 24.
    const u8* block = tile + (y / 4 * 2 + x / 4) * 8;
    u32 a = half(block), b = half(block + 2);
    // There is one byte a row, with the leftmost texel in its top two bits.
    u32 choice = block[4 + y % 4] >> (6 - x % 4 * 2) & 3;
    if (choice < 2) return rgb565(choice == 0 ? a : b);
    // The order of the two stored colors decides: with the first larger there are two mixtures,
    // otherwise one halfway and a transparent choice.
    if (a > b) return choice == 2 ? mix(rgb565(a), rgb565(b), 5, 3) : mix(rgb565(a), rgb565(b), 3, 5);
    u32 middle = mix(rgb565(a), rgb565(b), 1, 1);
    return choice == 2 ? middle : middle & 0xFFFFFF;
}

template<u32 format> constexpr u32 texel(const u8* tile, u32 x, u32 y) {
    constexpr u32 width = tile_of(format).width;
    u32 i = y * width + x;
    u32 nibble = tile[i / 2] >> (i % 2 ? 0 : 4) & 15;
    switch (format) {
    case kGXI4: return gray(nibble * 17, nibble * 17);
    case kGXI8: return gray(tile[i], tile[i]);
    case kGXIA4: return gray((tile[i] & 15) * 17, (tile[i] >> 4) * 17);
    case kGXIA8: return gray(tile[2 * i + 1], tile[2 * i]);
    case kGXRGB565: return rgb565(half(tile + 2 * i));
    case kGXRGB5A3: return rgb5a3(half(tile + 2 * i));
    // Alpha and red pairs fill the first 32 bytes, green and blue the next 32: texel 3 reads bytes
    // 7, 38, 39 and 6.
    case kGXRGBA8: return rgba(tile[2 * i + 1], tile[2 * i + 32], tile[2 * i + 33], tile[2 * i]);
    case kGXC4: return nibble;
    case kGXC8: return tile[i];
    case kGXC14X2: return half(tile + 2 * i) & 0x3FFF;
    default: return compressed(tile, x, y);
    }
}

template<u32 format> void decode(u32 width, u32 height, const u8* tile, u32* texels) {
    constexpr Tile size = tile_of(format);
    // Tiles are whole in memory even at the right and lower edges, so the pointer advances by full
    // tiles while the inner loops cut the texels off: at width 10, the second 8-wide tile gives 2
    // columns.
    for (u32 top = 0; top < height; top += size.height)
        for (u32 left = 0; left < width; left += size.width, tile += size.bytes)
            for (u32 y = 0; y < std::min(size.height, height - top); ++y)
                for (u32 x = 0; x < std::min(size.width, width - left); ++x)
                    texels[(top + y) * width + left + x] = texel<format>(tile, x, y);
}

}  // namespace

u64 texture_bytes(u32 format, u32 width, u32 height) {
    Tile tile = tile_of(format);
    if (!tile.bytes) return 0;
    // Rounds up to whole tiles: 10 x 10 texels of kGXI4 take 2 * 2 tiles of 32 bytes, 128 in all.
    return u64(width + tile.width - 1) / tile.width * ((height + tile.height - 1) / tile.height) * tile.bytes;
}

void decode_texture(u32 format, u32 width, u32 height, const u8* tiles, u32* texels) {
    switch (format) {
    case kGXI4: return decode<kGXI4>(width, height, tiles, texels);
    case kGXI8: return decode<kGXI8>(width, height, tiles, texels);
    case kGXIA4: return decode<kGXIA4>(width, height, tiles, texels);
    case kGXIA8: return decode<kGXIA8>(width, height, tiles, texels);
    case kGXRGB565: return decode<kGXRGB565>(width, height, tiles, texels);
    case kGXRGB5A3: return decode<kGXRGB5A3>(width, height, tiles, texels);
    case kGXRGBA8: return decode<kGXRGBA8>(width, height, tiles, texels);
    case kGXC4: return decode<kGXC4>(width, height, tiles, texels);
    case kGXC8: return decode<kGXC8>(width, height, tiles, texels);
    case kGXC14X2: return decode<kGXC14X2>(width, height, tiles, texels);
    case kGXCMPR: return decode<kGXCMPR>(width, height, tiles, texels);
    }
}

void decode_palette(u32 tlut_format, const be_u16* colors, u32 count, u32* decoded) {
    auto decode = [&](auto color) { std::transform(colors, colors + count, decoded, color); };
    switch (tlut_format) {
    // Alpha is the high byte, intensity the low one.
    case kGXTlutIA8: return decode([](u32 c) { return gray(c & 255, c >> 8); });
    case kGXTlutRGB565: return decode([](u32 c) { return rgb565(c); });
    case kGXTlutRGB5A3: return decode([](u32 c) { return rgb5a3(c); });
    }
}
