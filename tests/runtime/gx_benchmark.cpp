#include "guest/platform/gx.h"
#include "runtime/gx/screen.h"
#include "tests/support/no_driver.h"
#include "tests/support/offscreen.h"

#include <benchmark/benchmark.h>

#include <random>

// A frame of 7,000 sprites: mixed textures, some with palettes, blendings and colors, drawn the way the game does it.

namespace {

constexpr u32 kSprites = 7000, kTextures = 12;
constexpr Address kTexels = 0x80900000, kColors = 0x80800000;

GXTexObj textures[kTextures];

GXTlutRegion* region_of(u32 name) {
    static GXTlutRegion regions[32];
    GXInitTlutRegion(&regions[name], 0, 16);
    return &regions[name];
}

struct Sprite {
    u16 texture, blending;
    s16 x, y;
    u32 color;
};

std::vector<Sprite> make_sprites() {
    std::mt19937 random(1);
    std::vector<Sprite> sprites(kSprites);
    for (Sprite& s : sprites)
        s = {u16(random() % kTextures), u16(random() % 3), s16(random() % 640), s16(random() % 480), u32(random())};
    return sprites;
}

void draw_frame(const std::vector<Sprite>& sprites) {
    u32 blending = 3;
    GXSetTevOp(0, kGXModulate);
    for (const Sprite& s : sprites) {
        gx_load_texture_object(&textures[s.texture], 0);
        if (s.blending != blending) {
            constexpr u32 kFactors[3][2] = {{4, 5}, {1, 5}, {1, 1}};
            blending = s.blending;
            gx_set_blend_mode(kGXBlend, kFactors[blending][0], kFactors[blending][1], 0);
        }
        GXBegin(kGXTriangleStrip, 0, 4);
        for (u32 i = 0; i < 4; ++i) {
            GXPosition3s16(s16(s.x + (i & 1) * 16), s16(s.y + (i >> 1) * 16), 0);
            GXColor1u32(s.color);
            GXTexCoord2f32(f32(i & 1), f32(i >> 1));
        }
    }
    screen.finish(*screen.copy(kWholeScreen, true, display_picture_size()));
}

void open_screen() {
    open_offscreen_display();
    GXInit(nullptr, 0);
    gx_set_tlut_region_callback(region_of);
    for (u32 i = 0; i < kTextures; ++i) {
        GXTlutObj colors;
        gx_init_tlut_object(&colors, at<be_u16>(kColors), kGXTlutRGB5A3, 256);
        gx_load_tlut(&colors, i);
        GXInitTexObjCI(&textures[i], at(kTexels + i * 0x10000), 256, 256, i % 2 ? kGXC8 : kGXRGB565, 0, 0, 0, i);
    }
    static const std::vector<Sprite> sprites = make_sprites();
    draw_frame(sprites);  // the textures are on the graphics card from now on
}

}  // namespace

// With the driver: on a machine without a graphics card it also transforms the vertices and paints the pixels.
static void BM_frame_of_7000_sprites_with_driver(benchmark::State& state) {
    open_screen();
    const std::vector<Sprite> sprites = make_sprites();
    for (auto _ : state) draw_frame(sprites);
}
BENCHMARK(BM_frame_of_7000_sprites_with_driver)->Unit(benchmark::kMillisecond);

// The program's own share: every call of OpenGL is made, to functions that do nothing.
static void BM_frame_of_7000_sprites(benchmark::State& state) {
    open_screen();
    leave_out_driver();
    const std::vector<Sprite> sprites = make_sprites();
    for (auto _ : state) draw_frame(sprites);
    gl::load();
}
BENCHMARK(BM_frame_of_7000_sprites)->Unit(benchmark::kMillisecond);
