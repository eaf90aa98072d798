#include "guest/app/command_renderer.h"
#include "guest/app/render_passes.h"
#include "guest/kernel/heap.h"
#include "tests/support/canvas.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr u32 kSlot = 5, kWhiteSlot = 6;
constexpr u32 kWide = 16, kHigh = 8;  // the texture; each texel has its own colour

// A bitmap with texels 1, 2, 3, ... from the top; their colours have the number in red.
std::vector<u8> numbered_bitmap() {
    std::vector<u8> file(54 + 4 * 256);
    file[18] = kWide, file[22] = kHigh, file[28] = 8;
    for (u32 i = 0; i < 256; ++i) file[54 + 4 * i + 2] = u8(i), file[54 + 4 * i + 1] = 0x80;
    for (u32 y = kHigh; y-- > 0;)
        for (u32 x = 0; x < kWide; ++x) file.push_back(u8(1 + y * kWide + x));
    return file;
}

class Rendering : public Canvas {
protected:
    static void SetUpTestSuite() {
        Canvas::SetUpTestSuite();
        create<VideoSystem>();
        put_bitmap(kSlot, numbered_bitmap(), kGXTlutRGB565);
        std::vector<u8> white(54 + 16 * 3, 0xFF);
        std::fill_n(white.begin(), 54, 0);
        white[18] = white[22] = 4, white[28] = 24;
        put_bitmap(kWhiteSlot, white, 0);
    }
    void SetUp() override {
        video_reset_2d_state(video_system);
        look();
    }

    static void put_bitmap(u32 slot, const std::vector<u8>& file, u32 tlut_format) {
        auto* copy = static_cast<u8*>(game_new_array(u32(file.size())));
        std::copy(file.begin(), file.end(), copy);
        video_system->load_texture_data(slot, copy, tlut_format);
        game_delete_array(copy);
    }

    static DrawCommand sprite(Vec2 position) {
        ImageRect image{kSlot, 0, 0, kWide, kHigh, 0, 0, 0};
        DrawCommand command;
        build_draw_command(&command, &image);
        command.position = position;
        return command;
    }
    void draw(DrawCommand command) { render_draw_command(video_system, &command); }
    u32 number(s32 x, s32 y) const { return pixel(x, y) >> 24; }  // to 5 bits
};

testing::AssertionResult is_near(u32 a, u32 b) {
    for (u32 shift = 0; shift < 32; shift += 8)
        if (std::abs(s32(a >> shift & 255) - s32(b >> shift & 255)) > 1)
            return testing::AssertionFailure() << std::hex << a << " is not " << b;
    return testing::AssertionSuccess();
}

}  // namespace

TEST_F(Rendering, EveryTexelLandsWherePivotScaleAndRotationPutIt) {
    struct Case {
        const char* what;
        Vec2 pivot, scale;
        f32 rotation;
        u32 flags;
        s32 mirror_x = 1, mirror_y = 1;
    };
    const Case cases[] = {
        {"plain", {0, 0}, {1, 1}, 0, 0},
        {"pivot in the middle", {8, 4}, {1, 1}, 0, 0},
        {"scaled", {8, 4}, {5, 3}, 0, 0},
        {"mirrored by its scale", {3, 2}, {-2, 4}, 0, 0},
        {"mirrored by its flags", {3, 2}, {2, 4}, 0, kMirrorX | kMirrorY, -1, -1},
        {"mirrored in one direction", {3, 2}, {2, -4}, 0, kMirrorY, 1, -1},
        {"turned a quarter", {4, 2}, {4, 4}, 90, 0},
        {"turned by half, mirrored", {4, 2}, {4, 4}, 180, kMirrorX, -1, 1},
        {"turned", {8, 4}, {16, 16}, 30, 0},
        {"turned back, as a grid", {8, 4}, {16, 16}, -71, kGrid},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Vec2 position{320.5f, 240.5f};
        DrawCommand command = sprite(position);
        command.pivot = c.pivot, command.scale = c.scale, command.rotation = c.rotation, command.flags = c.flags;
        draw(command);
        look();
        f64 cosine = std::cos(c.rotation * M_PI / 180), sine = std::sin(c.rotation * M_PI / 180);
        for (u32 texel = 0; texel < kWide * kHigh; ++texel) {
            f64 x = (texel % kWide + 0.5 - c.pivot.x) * c.scale.x * c.mirror_x;
            f64 y = (texel / kWide + 0.5 - c.pivot.y) * c.scale.y * c.mirror_y;
            s32 on_x = s32(std::floor(320 + x * cosine - y * sine));
            s32 on_y = s32(std::floor(240 + x * sine + y * cosine));
            ASSERT_EQ(number(on_x, on_y) >> 3, (texel + 1) >> 3) << "texel " << texel % kWide << ", " << texel / kWide;
        }
        f64 covered = kWide * kHigh * std::abs(c.scale.x * c.scale.y);
        auto empty = std::count(pixels.begin(), pixels.end(), 0u);
        EXPECT_NEAR(f64(640 * 480 - empty), covered, covered / 50);
    }
}

TEST_F(Rendering, AWindowShowsItsPartOfTheTexture) {
    DrawCommand command = sprite({10, 20});
    command.source = {4, 2}, command.size = {3, 5};
    draw(command);
    look();
    EXPECT_EQ(number(10, 20) >> 3, (1 + 2 * kWide + 4) >> 3);
    EXPECT_EQ(number(12, 24) >> 3, (1 + 6 * kWide + 6) >> 3);
    EXPECT_EQ(std::count(pixels.begin(), pixels.end(), 0u), 640 * 480 - 15);
}

// Each way of blending over the same ground, with a tint that is half transparent.
TEST_F(Rendering, BlendsAndTints) {
    constexpr u32 kGround = 0x204060FF, kTint = 0xC0804080;
    const u32 results[] = {
        0x706050FF,  // half of each
        0x808080FF,  // 60 40 20 added
        0x000040FF,  // taken away
        0x747074FF,  // added, but never beyond white
        0x80807FFF,  // added by opacity
        0x706050FF,  // by opacity, of a colour that holds it already
        0x404040FF,  // there are only six; as the first
    };
    for (u32 i = 0; i < std::size(results); ++i) {
        FillRect ground{{0, 0}, {20, 20}, kGround};
        draw_fill_rect(video_system, &ground);
        DrawCommand command = sprite({2, 2});
        command.texture = kWhiteSlot, command.size = {4, 4}, command.colour = kTint, command.flags = i << kBlendShift;
        draw(command);
        look();
        EXPECT_EQ(pixel(10, 10), kGround);
        EXPECT_TRUE(is_near(pixel(3, 3) | 255, results[i] | 255)) << "blend " << i;
    }
}

TEST_F(Rendering, NothingIsDrawnOfWhatCannotBeSeen) {
    auto draw_changed = [&](auto change) {
        DrawCommand command = sprite({50, 50});
        change(command);
        draw(command);
    };
    draw_changed([](DrawCommand& c) { c.scale.x = 0; });
    draw_changed([](DrawCommand& c) { c.size.y = 0; });
    draw_changed([](DrawCommand& c) { c.colour.alpha = 0; });
    draw_changed([](DrawCommand& c) { c.texture = 7; });
    draw_changed([](DrawCommand& c) { c.texture = 32; });
    draw_changed([](DrawCommand& c) { c.texture = 0x80000000; });
    look();
    EXPECT_EQ(std::count(pixels.begin(), pixels.end(), 0u), 640 * 480);
}

TEST_F(Rendering, EachSpriteHasThePaletteOfItsCommand) {
    auto* palettes = static_cast<be_u16*>(game_new_array(1024));
    palettes[1] = 0xF800, palettes[256 + 1] = 0x001F;
    for (u32 frame = 0; frame < 3; ++frame) {
        for (u32 i = 0; i < 30; ++i) {
            DrawCommand command = sprite({f32(i * 20), 0});
            command.palette = i % 3 == 2 ? nullptr : palettes + 256 * (i % 3);
            draw(command);
        }
        look();
        for (u32 i = 0; i < 30; ++i) {
            constexpr u32 kFirstTexel[] = {0xFF0000FF, 0x0000FFFF, 0x008200FF};
            EXPECT_EQ(pixel(s32(i * 20), 0), i % 3 == 0 && frame == 2 ? 0x00FF00FF : kFirstTexel[i % 3]) << i;
        }
        if (frame == 1) palettes[1] = 0x07E0;  // edited in place: seen since others were selected in between
    }
    game_delete_array(palettes);
}

TEST_F(Rendering, ACapturedPassIsATextureAndLeavesTheScreenEmpty) {
    auto* buffer = create<DrawCommandBuffer>(0x1000);
    buffer->push_rect({{0, 0}, {640, 480}, 0x102030FF}, 10);
    buffer->push_command(sprite({100, 100}), 5);
    DrawCommand hidden = sprite({100, 100});
    hidden.source.x = 8;
    buffer->push_command(hidden, 7);
    render_pass(video_system, buffer);
    look();
    std::vector<u32> expected = pixels;
    EXPECT_EQ(pixel(300, 300), 0x102030FF);
    EXPECT_EQ(number(100, 100) >> 3, 0);

    TextureSlot& target = video_system->texture_slots[kPlayFieldSlot];
    render_pass_with_copy(video_system, buffer, &target);
    look();
    EXPECT_EQ(pixel(300, 300), 0);  // no texture, no pass

    video_system->create_texture_target(kPlayFieldSlot, {640, 480}, kGXRGBA8);
    render_pass_with_copy(video_system, buffer, &target);
    look();
    EXPECT_EQ(std::count(pixels.begin(), pixels.end(), 0u), 640 * 480);
    for (int i = 0; i < 2; ++i) {
        DrawCommand picture = sprite({320, 240});
        picture.texture = kPlayFieldSlot, picture.size = {640, 480}, picture.pivot = {320, 240};
        draw(picture);
        look();
        EXPECT_EQ(pixels, expected);
    }
    buffer->destroy(1);
}
