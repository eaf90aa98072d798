#include "tests/support/canvas.h"

#include "runtime/core/call.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

namespace {

constexpr Address kTexels = 0x80900000, kOtherTexels = 0x80A00000, kColors = 0x80B00000;

struct Gx : Canvas {
    GXTexObj texture;

    // A texture whose memory holds these bytes.
    void make(u32 format, u16 width, u16 height, std::initializer_list<u8> bytes, u32 wrap = kGXClamp) {
        std::copy(bytes.begin(), bytes.end(), at<u8>(kTexels));
        DCFlushRange(at(kTexels), u32(bytes.size()));
        GXInitTexObjCI(&texture, at(kTexels), width, height, format, wrap, wrap, 0, 0);
        GXInitTexObjFilter(&texture, kGXNearest, kGXNearest);
    }

    void use(const GXTexObj& object) {
        gx_load_texture_object(&object, 0);
        GXSetTevOp(0, kGXModulate);
    }

    static GXTlutRegion* region_of(u32 name) {
        static GXTlutRegion regions[32];
        GXInitTlutRegion(&regions[name], 0xC0000 + 0x2000 * name, name == 31 ? 64 : 16);
        return &regions[name];
    }

    static void load_palette(u32 name, u32 format, std::initializer_list<u16> colors, u32 first = 0) {
        std::copy(colors.begin(), colors.end(), at<be_u16>(kColors) + first);
        GXTlutObj object;
        gx_init_tlut_object(&object, at<be_u16>(kColors), format, u16(first + colors.size()));
        gx_set_tlut_region_callback(region_of);
        gx_load_tlut(&object, name);
    }
};

// Equal but for rounding.
testing::AssertionResult is_near(u32 a, u32 b, s32 tolerance = 1) {
    for (u32 shift = 0; shift < 32; shift += 8)
        if (std::abs(s32(a >> shift & 255) - s32(b >> shift & 255)) > tolerance)
            return testing::AssertionFailure() << std::hex << a << " is not " << b;
    return testing::AssertionSuccess();
}

TEST_F(Gx, BlendsAsTheCodesSay) {
    constexpr u32 kUnder = 0x4080C0FF, kOver = 0x80402080;
    struct Case {
        u32 type, source, target, logic, result;
    };
    constexpr Case kCases[] = {
        {kGXBlendNone, 4, 5, 0, 0x80402080},
        {kGXBlend, kGXSourceAlpha, kGXInverseSourceAlpha, 0, 0x606070BF},
        {kGXBlend, kGXOne, kGXInverseSourceAlpha, 0, 0xA08080FF},
        {kGXBlend, kGXSourceAlpha, kGXOne, 0, 0x80A0D0FF},
        {kGXBlend, kGXOne, kGXOne, 0, 0xC0C0E0FF},
        {kGXBlend, kGXZero, kGXOtherColor, 0, 0x20201880},
        {kGXBlend, kGXZero, kGXInverseOtherColor, 0, 0x2060A87F},
        {kGXBlend, kGXOtherColor, kGXZero, 0, 0x20201880},
        {kGXBlend, kGXInverseOtherColor, kGXOne, 0, 0xA0A0C8FF},
        {kGXBlend, kGXTargetAlpha, kGXInverseTargetAlpha, 0, 0x80402080},
        {kGXSubtract, kGXOne, kGXOne, 0, 0x0040A0FF},
        {kGXLogic, 0, 0, 6, 0xC0C0E07F},
        {kGXLogic, 0, 0, 3, 0x80402080},
    };
    for (const Case& c : kCases) {
        gx_set_blend_mode(kGXBlendNone, 0, 0, 0);
        rectangle(0, 0, 10, 10, kUnder);
        gx_set_blend_mode(c.type, c.source, c.target, c.logic);
        rectangle(0, 0, 10, 10, kOver);
        look();
        EXPECT_TRUE(is_near(pixel(5, 5), c.result)) << "blend " << c.type << ' ' << c.source << ' ' << c.target;
    }
}

TEST_F(Gx, DecodesEveryTextureFormat) {
    constexpr u16 kRed = 0xF800, kRed5A3 = 0xFC00, kHalfGreen5A3 = 0x30F0;
    load_palette(0, kGXTlutRGB565, {0, kRed}, 0);
    struct Case {
        u32 format;
        std::initializer_list<u8> bytes;
        u32 x, y, color;
    };
    const Case kCases[] = {
        {kGXI4, {0, 0, 0, 0, 0x05}, 1, 1, 0x55555555},
        {kGXI8, {0, 0, 0, 0, 0, 0, 0, 0, 0x12}, 0, 1, 0x12121212},
        {kGXIA4, {0, 0x8F}, 1, 0, 0xFFFFFF88},
        {kGXIA8, {0, 0, 0x80, 0x40}, 1, 0, 0x40404080},
        {kGXRGB565, {0, 0, 0x07, 0xE0}, 1, 0, 0x00FF00FF},
        {kGXRGB5A3, {kRed5A3 >> 8, 0, kHalfGreen5A3 >> 8, kHalfGreen5A3 & 255}, 1, 0, 0x00FF006D},
        {kGXRGB5A3, {kRed5A3 >> 8, 0}, 0, 0, 0xFF0000FF},
        {kGXC4, {0x01}, 1, 0, 0xFF0000FF},
        {kGXC8, {0, 0, 1}, 2, 0, 0xFF0000FF},
        {kGXC14X2, {0, 0, 0xC0, 1}, 1, 0, 0xFF0000FF},
        {kGXRGBA8,
         {0, 0, 0x44, 0x11, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,    0,
          0, 0, 0,    0,    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x22, 0x33},
         1,
         0,
         0x11223344},
        {kGXCMPR, {0xF8, 0, 0, 0x1F, 0x1B, 0, 0, 0}, 1, 0, 0x0000FFFF},
        {kGXCMPR, {0xF8, 0, 0, 0x1F, 0x1B, 0, 0, 0}, 2, 0, 0x9F005FFF},
        {kGXCMPR, {0xF8, 0, 0, 0x1F, 0x1B, 0, 0, 0}, 3, 0, 0x5F009FFF},
        {kGXCMPR, {0, 0x1F, 0xF8, 0, 0x1B, 0, 0, 0}, 2, 0, 0x7F007FFF},
        {kGXCMPR, {0, 0x1F, 0xF8, 0, 0x1B, 0, 0, 0}, 3, 0, 0x7F007F00},
        {kGXCMPR, {0, 0, 0, 0, 0, 0, 0, 0, 0xF8, 0, 0, 0, 0, 0, 0, 0}, 4, 0, 0xFF0000FF},
    };
    for (const Case& c : kCases) {
        make(c.format, 8, 8, c.bytes);
        use(texture);
        rectangle(0, 0, 8, 8, kWhite);
        look();
        EXPECT_TRUE(is_near(pixel(c.x, c.y), c.color)) << "format " << c.format;
    }
}

TEST_F(Gx, ATextureIsRepeatedMirroredOrHeldAtItsEdge) {
    for (auto [wrap, expected] : {std::pair{kGXClamp, "aabbbb"}, {kGXRepeat, "abababab"}, {kGXMirror, "aabbaa"}}) {
        std::string seen;
        make(kGXI8, 2, 1, {0xAA, 0xBB}, wrap);
        use(texture);
        s32 before = wrap == kGXRepeat ? 2 : 1, count = s32(std::string(expected).size());
        GXBegin(kGXTriangleStrip, 0, 4);
        for (u32 i = 0; i < 4; ++i) {
            GXPosition2f32(f32(i & 1) * f32(count), f32(i >> 1));
            GXColor1u32(kWhite);
            GXTexCoord2f32((f32(i & 1) * f32(count) - f32(before)) / 2, f32(i >> 1));
        }
        look();
        for (s32 x = 0; x < count; ++x) seen += pixel(x, 0) == 0xAAAAAAAA ? 'a' : 'b';
        EXPECT_EQ(seen, expected);
    }
}

TEST_F(Gx, EachPrimitiveKeepsThePaletteItWasDrawnWith) {
    make(kGXC8, 8, 4, {1});
    use(texture);
    for (u32 i = 0; i < 2000; ++i) {  // more than one batch holds
        load_palette(0, kGXTlutRGB5A3, {0, u16(0x8000 | i)});
        rectangle(f32(i % 64 * 8), f32(i / 64 * 4), 8, 4, kWhite);
    }
    look();
    for (u32 i : {0u, 1u, 31u, 999u, 1999u}) EXPECT_EQ(pixel(s32(i % 64 * 8), s32(i / 64 * 4)) >> 11 & 31, i & 31) << i;
}

TEST_F(Gx, APaletteCanHaveMoreThan256Colors) {
    load_palette(31, kGXTlutRGB565, {0xF800}, 700);
    make(kGXC14X2, 4, 4, {700 >> 8, 700 & 255});
    texture.tlut = 31;
    use(texture);
    rectangle(0, 0, 4, 4, kWhite);
    look();
    EXPECT_EQ(pixel(0, 0), 0xFF0000FFu);
}

TEST_F(Gx, NewTexelsShowAfterTheirFlushAndNotInWhatWasDrawnBefore) {
    make(kGXI8, 8, 4, {0x11});
    use(texture);
    rectangle(0, 0, 8, 4, kWhite);
    at<u8>(kTexels)[0] = 0x22;
    DCFlushRange(at(kTexels), 32);
    rectangle(8, 0, 8, 4, kWhite);
    look();
    EXPECT_EQ(pixel(0, 0), 0x11111111u);
    EXPECT_EQ(pixel(8, 0), 0x22222222u);
}

TEST_F(Gx, ATextureOutsideGuestMemoryIsBlank) {
    for (Address texels : {0x817FFFF0u, 0xFFFFFFF0u, 0x00001000u}) {
        GXInitTexObj(&texture, nullptr, 1024, 1024, kGXRGBA8, 0, 0, 0);
        texture.texels.address = texels;
        use(texture);
        rectangle(0, 0, 8, 4, kWhite);
        look();
        EXPECT_EQ(pixel(0, 0), 0u);
    }
}

TEST_F(Gx, ACopyOfTheScreenIsATextureWithItsAlpha) {
    rectangle(10, 20, 30, 40, 0x11223344);
    GXSetTexCopySrc(0, 0, 640, 480);
    GXSetTexCopyDst(640, 480, kGXRGBA8, 0);
    GXCopyTex(at(kOtherTexels), 1);
    GXInitTexObj(&texture, at(kOtherTexels), 640, 480, kGXRGBA8, 0, 0, 0);
    for (s32 frame = 0; frame < 3; ++frame) {  // it stays
        use(texture);
        rectangle(0, 0, 640, 480, kWhite);
        look();
        EXPECT_EQ(pixel(10, 20), 0x11223344u);
        EXPECT_EQ(pixel(39, 59), 0x11223344u);
        EXPECT_EQ(pixel(9, 20), 0u);
        EXPECT_EQ(pixel(10, 60), 0u);
    }
    DCFlushRange(at(kOtherTexels + 100), 4);  // until something else lies there
    use(texture);
    rectangle(0, 0, 640, 480, kWhite);
    look();
    EXPECT_NE(pixel(10, 20), 0x11223344u);
}

TEST_F(Gx, ACopyWithoutClearingLeavesTheScreen) {
    rectangle(0, 0, 640, 480, 0x112233FF);
    auto part = screen.copy({320, 0, 64, 48}, false, display_picture_size());
    EXPECT_EQ(part->size, (PictureSize{64, 48}));
    screen.copy({320, 0, 64, 48}, true, display_picture_size());
    look();
    EXPECT_EQ(pixel(319, 0), 0x112233FFu);
    EXPECT_EQ(pixel(320, 0), 0u);
    EXPECT_EQ(pixel(320, 48), 0x112233FFu);
}

// The game's own view: the screen's middle is the origin, x to the right, y down, seen by a camera before the screen.
TEST_F(Gx, SpritesLandOnTheirPixelsThroughTheCamera) {
    Mtx44 projection;
    mtx44_frustum(&projection, 120, -120, -160, 160, 320, 2000);
    gx_set_projection(&projection, kGXPerspective);
    Mtx camera;
    Vec3 position{0, 0, -640}, up{0, -1, 0}, middle{0, 0, 0};
    mtx_look_at(&camera, &position, &up, &middle);
    gx_load_position_matrix(&camera, 0);

    make(kGXI8, 8, 4, {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16,
                       17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32});
    use(texture);
    struct Case {
        s32 x0, y0, x1, y1, x2, y2;  // where left-top, right-top and left-bottom of the texture go
    };
    for (const Case& c : {Case{-320, -240, -312, -240, -320, -236}, Case{100, 50, 92, 50, 100, 54},  // mirrored
                          Case{100, 50, 108, 50, 100, 46}, Case{0, 0, 0, 8, -4, 0},                  // a quarter turn
                          Case{312, 236, 320, 236, 312, 240}}) {
        GXBegin(kGXTriangleStrip, 0, 4);
        for (u32 i = 0; i < 4; ++i) {
            s32 across = i & 1, down = i >> 1;
            GXPosition3s16(s16(c.x0 + across * (c.x1 - c.x0) + down * (c.x2 - c.x0)),
                           s16(c.y0 + across * (c.y1 - c.y0) + down * (c.y2 - c.y0)), 0);
            GXColor1u32(kWhite);
            GXTexCoord2f32(f32(across), f32(down));
        }
        look();
        for (s32 t = 0; t < 4; ++t)
            for (s32 s = 0; s < 8; ++s) {
                f32 across = (f32(s) + 0.5f) / 8, down = (f32(t) + 0.5f) / 4;
                f32 x = f32(c.x0) + across * f32(c.x1 - c.x0) + down * f32(c.x2 - c.x0);
                f32 y = f32(c.y0) + across * f32(c.y1 - c.y0) + down * f32(c.y2 - c.y0);
                EXPECT_EQ(pixel(s32(std::floor(x)) + 320, s32(std::floor(y)) + 240) >> 24, u32(t * 8 + s + 1));
            }
        EXPECT_EQ(std::count(pixels.begin(), pixels.end(), 0u), 640 * 480 - 32);
    }
}

TEST_F(Gx, AnEnlargedSpriteShowsNothingOfItsNeighbours) {
    make(kGXI8, 8, 4, {0xFF, 0x40, 0x40, 0xFF, 0xFF, 0x40, 0x40, 0xFF, 0xFF, 0x40, 0x40, 0xFF});
    for (u32 filter : {kGXNearest, kGXLinear}) {
        GXInitTexObjFilter(&texture, filter, filter);
        use(texture);
        for (f32 scale : {1.5f, 2.25f, 3.0f}) {
            GXBegin(kGXQuads, 0, 4);
            for (auto [across, down] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
                GXPosition2f32(100 + f32(across) * 2 * scale, 100 + f32(down) * scale);
                GXColor1u32(kWhite);
                GXTexCoord2f32(f32(1 + 2 * across) / 8, f32(down) / 4);
            }
            look();
            for (u32 color : pixels) EXPECT_TRUE(color == 0 || color == 0x40404040);
        }
    }
}

TEST_F(Gx, ManyTexturesAndBlendingsKeepTheirOrder) {
    constexpr u32 kTextures = 40;  // more than one draw call can use
    GXTexObj textures[kTextures];
    for (u32 i = 0; i < kTextures; ++i) {
        at<u8>(kTexels + i * 32)[0] = u8(i + 1);
        GXInitTexObj(&textures[i], at(kTexels + i * 32), 8, 4, kGXI8, 0, 0, 0);
        GXInitTexObjFilter(&textures[i], 0, 0);
    }
    DCFlushRange(at(kTexels), kTextures * 32);
    gx_set_blend_mode(kGXBlend, kGXOne, kGXZero, 0);
    for (u32 round = 0; round < 2; ++round)
        for (u32 i = 0; i < kTextures; ++i) {
            use(textures[i]);
            rectangle(f32(i * 8), 0, 8, 4, kWhite);
            rectangle(0, 8, 8, 4, kWhite);  // the last one stays on top
        }
    look();
    for (u32 i = 0; i < kTextures; ++i) EXPECT_EQ(pixel(s32(i * 8), 0) >> 24, i + 1);
    EXPECT_EQ(pixel(0, 8) >> 24, kTextures);
}

TEST_F(Gx, TexturesBeyondTheGraphicsMemoryInUseAreStillDrawn) {
    constexpr u32 kTextures = 12, kSize = 1024 * 1024 / 2;
    GXTexObj textures[kTextures];
    for (u32 i = 0; i < kTextures; ++i) {
        std::fill_n(at<u8>(kTexels + i * kSize), kSize, u8((i + 1) * 17));
        GXInitTexObj(&textures[i], at(kTexels + i * kSize), 1024, 1024, kGXI4, 0, 0, 0);
    }
    DCFlushRange(at(kTexels), kTextures * kSize);
    for (u32 round = 0; round < 2; ++round)
        for (u32 i = 0; i < kTextures; ++i) {
            use(textures[i]);
            rectangle(f32(i * 8), f32(round * 8), 8, 8, kWhite);
        }
    look();
    for (u32 i = 0; i < 2 * kTextures; ++i)
        EXPECT_EQ(pixel(s32(i % kTextures * 8), s32(i / kTextures * 8)) >> 24, (i % kTextures + 1) * 17);
}

}  // namespace
