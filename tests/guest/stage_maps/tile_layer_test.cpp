/*
 * Draws tile layers and checks both the commands they put into the buffer and the pixels that come
 * of them. push fills the buffer with the commands of the map's layers; frame goes on to render it
 * and fetch the picture for pixel and pixels. The sheets are loaded once for the suite, while the
 * buffer, palette manager and map are new for each test. One sheet is a chequerboard in which a
 * tile is green if its row and column add up to an odd number, the other is all blue, so a colour
 * tells which tile and which sheet was drawn.
 */
#include "guest/stage_maps/tile_layer.h"
#include "guest/app/render_passes.h"
#include "guest/data/palette_manager.h"
#include "guest/kernel/heap.h"
#include "guest/stage_maps/stage_map.h"
#include "tests/support/canvas.h"

#include <algorithm>
#include <functional>

namespace {

constexpr u32 kSheet = 7, kOtherSheet = 8;
constexpr s32 kSide = 256;  // of a sheet in texels
constexpr u32 kGreen = 0x00FF00FF, kBlue = 0x0000FFFF;

void load_sheet(u32 slot, const std::function<u32(s32 x, s32 y)>& colour) {
    auto* file = static_cast<u8*>(game_new_array(54 + kSide * kSide * 3));
    // The sizes are little-endian, so 256 is a 1 in their second byte. 28 holds the bits per
    // texel.
    file[19] = file[23] = kSide >> 8, file[28] = 24;
    u8* texel = file + 54;
    // The lowest row comes first in a bitmap, and a texel is stored as blue, green, red. The alpha
    // is dropped.
    for (s32 y = kSide; y-- > 0;)
        for (s32 x = 0; x < kSide; ++x)
            for (u32 part : {8, 16, 24}) *texel++ = u8(colour(x, y) >> part);
    video_system->load_texture_data(slot, file, 0);
    game_delete_array(file);
}

class TileLayers : public Canvas {
protected:
    static void SetUpTestSuite() {
        Canvas::SetUpTestSuite();
        create<VideoSystem>();
        video_system->create_texture_target(kLayerSlotB, {640, 480}, kGXRGBA8);
        load_sheet(kSheet, [](s32 x, s32 y) { return (x / 8 + y / 8) % 2 ? kGreen : 0xFF00FFFF; });
        load_sheet(kOtherSheet, [](s32, s32) { return kBlue; });
    }
    void SetUp() override {
        buffer = create<DrawCommandBuffer>(0x80000);
        current_draw_buffer_large = buffer;
        palette_manager = create<PaletteManager>(0);
        // No constructor runs; the tests themselves use only the map's layers and shake.
        map = static_cast<StageMap*>(game_new(sizeof(StageMap)));
    }

    TileLayer* add_layer(s32 width, s32 height, u32 sheet = kSheet) {
        auto* layer = create<TileLayer>(map, sheet, 0u, u8(255), Vec2{1, 1}, u8(0));
        layer->width = width, layer->height = height;
        layer->cells = static_cast<be_u16*>(game_new_array(u32(width * height) * 2));
        map->layers.push_back(layer);
        return layer;
    }
    void push() {
        buffer->reset();
        for (TileLayer* layer : map->layers) layer->draw();
    }
    void frame() {
        push();
        // The state has to be reset before the pass, since the layers' commands are drawn in 2D.
        video_reset_2d_state(video_system);
        render_pass(video_system, buffer);
        look();
    }
    DrawCommand& command(u32 i) { return *reinterpret_cast<DrawCommand*>(buffer->index[i].record + 1); }

    // The pieces of a layer's top row: where they begin, how long they are, and whether they're mirrored.
    std::string pieces(std::initializer_list<u16> cells) {
        // The layer before must go, or its pieces would be in the buffer too.
        map->layers.clear();
        TileLayer* layer = add_layer(s32(cells.size()), 2);
        std::copy(cells.begin(), cells.end(), layer->tiles());
        push();
        std::string text;
        for (u32 i = 0; i < buffer->count; ++i) {
            const DrawCommand& c = command(i);
            // Row 0 is 16 pixels high and its commands are at its middle. Other rows, and the
            // layer's repeats further down, are left out.
            if (c.position.y != 8) continue;
            // A tile is 16 pixels on the screen but 8 texels in the sheet, hence the two divisors.
            text += std::to_string(s32(c.position.x) / 16) + "+" + std::to_string(s32(c.size.x) / 8);
            text += c.flags & kMirrorX ? "x " : c.flags & kMirrorY ? "y " : " ";
        }
        return text;
    }

    DrawCommandBuffer* buffer;
    StageMap* map;
};

}  // namespace

TEST_F(TileLayers, JoinsTilesThatLieSideBySideInTheTexture) {
    EXPECT_EQ(pieces({5, 6, 7, 0, 9}), "0+3 4+1 ");
    // A piece has at most 16 tiles.
    EXPECT_EQ(pieces({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17}), "0+16 16+1 ");
    EXPECT_EQ(pieces({5, 6, 8, 9}), "0+2 2+2 ");
    EXPECT_EQ(pieces({62, 63, 64, 65}), "0+2 2+2 ");  // the texture's row ends
    // Tiles upside down still follow each other from left to right and can be joined, but not with
    // the upright 7.
    EXPECT_EQ(pieces({0x8005, 0x8006, 7}), "0+2y 2+1 ");
    EXPECT_EQ(pieces({0x4005, 0x4006}), "0+1x 1+1x ");  // the other way round in the texture
    map->layers.clear();
    TileLayer* layer = add_layer(2, 2);
    for (u16 i = 0; i < 4; ++i) layer->tiles()[i] = u16(i + 1);
    push();
    // 2 and 3 are neighbours in the texture but lie in different rows of the map, so the piece is
    // two tiles of 8 texels.
    EXPECT_EQ(command(0).size.x, 16);  // the map's row ends
}

// Every tile is green and lies between others that aren't, so any gap, overlap or neighbour shows.
TEST_F(TileLayers, HasNoSeamsWhereverItIsAndHoweverLargeTheWindow) {
    TileLayer* layer = add_layer(60, 7);
    u32 random = 1;
    for (u32 i = 0; i < 60 * 7; ++i) {
        random = random * 1103515245 + 12345;
        // An even row gets an odd column and an odd row an even one, so the sum is odd and the
        // tile green. The two top bits mirror it at random, which mustn't show.
        u32 row = random >> 16 & 15, column = (random >> 20 & 7) * 2 + (row + 1) % 2;
        layer->tiles()[i] = u16((row * 64 + column) | (random >> 24 & 3) << 14);
    }
    const PictureSize sizes[] = {{640, 480}, {1440, 1080}, {1000, 750}, {1366, 768}, {427, 320}};
    // The layer is 960 pixels wide and has no repeats sideways, so 319.9 + 640 just stays within
    // it. Downwards it repeats, and any distance will do.
    const Vec2 places[] = {{0, 0}, {1, 1}, {15, 15}, {37.7f, -5.2f}, {160, 111}, {8.5f, 1e5f}, {319.9f, -1e5f}};
    for (PictureSize window : sizes) {
        for (u32 i = 0; i < std::size(places); ++i) {
            SCOPED_TRACE(testing::Message() << window.width << " x " << window.height << ", place " << i);
            screen.copy(kWholeScreen, true, window);
            layer->scroll = places[i];
            layer->opacity = i % 2 ? 128 : 255;
            layer->flags = i % 3 ? 0 : u32(kLinearFilter);
            frame();
            // One odd pixel at a joint would make the count too small.
            EXPECT_EQ(std::count(pixels.begin(), pixels.end(), pixels[0]), window.width * window.height);
            // Half opaque green over black is 128. An overlap would be drawn twice and be
            // brighter.
            EXPECT_EQ(pixels[0] & 0xFFFFFF, i % 2 ? 0x008000 : 0x00FF00);
        }
    }
}

TEST_F(TileLayers, ScrollsAtItsOwnPaceShakesAndEndsAtTheSides) {
    TileLayer* layer = add_layer(4, 3);
    std::fill_n(layer->tiles(), 12, 1);
    layer->parallax = {0.5f, 0.25f};
    // Half of -100.5 puts the left edge at 50.25, which is rounded up to 51. The layer is 4 * 16 =
    // 64 pixels wide and so ends before 115.
    layer->scroll = {-100.5f, 0};
    frame();
    EXPECT_EQ(pixel(50, 470), 0);
    EXPECT_EQ(pixel(51, 0), kGreen);
    EXPECT_EQ(pixel(51, 470), kGreen);  // repeats itself downwards
    EXPECT_EQ(pixel(51 + 63, 0), kGreen);
    EXPECT_EQ(pixel(51 + 64, 0), 0);
    // The shake isn't slowed by the parallax: 50.25 - 7.5 = 42.75, rounded up to 43.
    map->shake = {-7.5f, 0};
    frame();
    EXPECT_EQ(pixel(42, 0), 0);
    EXPECT_EQ(pixel(43, 0), kGreen);
}

TEST_F(TileLayers, NearerLayersAreOnTop) {
    TileLayer* near = add_layer(2, 30);
    TileLayer* far = add_layer(40, 30, kOtherSheet);
    std::fill_n(near->tiles(), 60, 1);
    std::fill_n(far->tiles(), 1200, 1);
    // With equal keys the layer added first is on top, also when it takes the way through the
    // offscreen texture.
    for (bool offscreen : {false, true}) {
        near->set_offscreen(offscreen);
        frame();
        EXPECT_EQ(pixel(31, 100), kGreen);
        EXPECT_EQ(pixel(32, 100), kBlue);
    }
    // The lower key wins over the order in which they were added.
    near->set_key(5);
    far->set_key(4);
    frame();
    EXPECT_EQ(pixel(31, 100), kBlue);
}

TEST_F(TileLayers, FadesToAnotherTexture) {
    TileLayer* layer = add_layer(40, 30);
    std::fill_n(layer->tiles(), 1200, 1);
    auto fade = [&] {
        layer->set_texture(kSheet, 0, 0);
        // Four frames of fading after two of waiting: the blue is 0 twice, then 63, 127, 191 and
        // 255, quarters of 255 cut to whole numbers.
        layer->set_texture(kOtherSheet, 4, 2);
        std::vector<u32> blue;
        // Every frame draws the layer once, and that is what moves the fade on.
        for (u32 i = 0; i < 6; ++i) frame(), blue.push_back(pixel(100, 100) >> 8 & 255);
        EXPECT_EQ(layer->texture, kOtherSheet);
        return blue;
    };
    EXPECT_EQ(fade(), (std::vector<u32>{0, 0, 63, 127, 191, 255}));
    layer->set_colour(0xFFFFFF80);
    EXPECT_EQ(fade(), (std::vector<u32>{0, 0, 63, 127, 191, 128}));  // only the old texture is seen through
    layer->set_offscreen(1);
    // Off the screen there are no steps in between; the new texture shows only when the fade is
    // over.
    EXPECT_EQ(fade(), (std::vector<u32>{0, 0, 0, 0, 0, 255}));

    layer->set_texture(kSheet, 10, 0);
    // A change in no frames also ends a fade that has just begun.
    layer->set_texture(kSheet, 0, 0);
    frame();
    EXPECT_EQ(layer->texture, kSheet);
    EXPECT_EQ(layer->fading, 0);
}

TEST_F(TileLayers, LooksTheSameOffTheScreen) {
    TileLayer* layer = add_layer(50, 30);
    // Every third tile is empty, so what lies behind has to stay visible as well. Numbers up to 31
    // stay in the first row of a sheet 32 tiles wide.
    for (u32 i = 0; i < 1500; ++i) layer->tiles()[i] = i % 3 ? u16(i % 31 + 1) : u16(0);
    for (Vec2 place : {Vec2{0, 0}, Vec2{77, 5}, Vec2{-30, -21}}) {
        layer->scroll = place;
        layer->set_offscreen(0);
        frame();
        std::vector<u32> direct = pixels;
        layer->set_offscreen(1);
        frame();
        EXPECT_TRUE(direct == pixels) << place.x;
    }
}

TEST_F(TileLayers, ShareOneTextureOffTheScreen) {
    TileLayer* layers[] = {add_layer(2, 30), add_layer(40, 30, kOtherSheet)};
    std::fill_n(layers[0]->tiles(), 60, 1);
    std::fill_n(layers[1]->tiles(), 1200, 1);
    for (TileLayer* layer : layers) layer->set_offscreen(1);
    frame();
    // In one shared texture the layer drawn last covers the first, although the first would be on
    // top if only it were off the screen.
    EXPECT_EQ(pixel(20, 100), kBlue);
    layers[1]->hide();  // is still drawn into it
    frame();
    EXPECT_EQ(pixel(20, 100), kBlue);
    // The first layer is just 32 pixels wide; the blue out here comes from the shared texture it
    // shows.
    EXPECT_EQ(pixel(600, 100), kBlue);
}

TEST_F(TileLayers, RunsThroughItsPalettesAndBack) {
    TileLayer* layer = add_layer(1, 1);
    layer->palette_base = 10, layer->palette_speed = 1;
    std::vector<u32> palettes;
    // A draw moves the palette on by one: up to 10 + 31 = 41, which is shown twice, and down to
    // 10, also twice. That makes 64 draws a round, and 130 see two of them.
    for (u32 i = 0; i < 130; ++i) layer->draw(), palettes.push_back(layer->palette);
    EXPECT_EQ(palettes[0], 11);
    EXPECT_EQ(palettes[30], 41);
    EXPECT_EQ(palettes[31], 41);
    EXPECT_EQ(palettes[32], 40);
    EXPECT_EQ(palettes[62], 10);
    EXPECT_EQ(palettes[63], 10);
    EXPECT_EQ(palettes[64], 11);
}
