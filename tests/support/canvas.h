#pragma once

#include "guest/platform/gx.h"
#include "runtime/gx/screen.h"
#include "tests/support/offscreen.h"

#include <gtest/gtest.h>

#include <vector>

// A screen of 640 x 480 pixels for tests that draw and look at the result. One unit is one pixel, from the left top.
class Canvas : public testing::Test {
protected:
    static constexpr u32 kWhite = 0xFFFFFFFF;

    static void SetUpTestSuite() {
        open_offscreen_display();
        GXInit(nullptr, 0);
    }

    void SetUp() override {
        Mtx44 projection;
        mtx44_ortho(&projection, 0, 480, 0, 640, 0, 1);
        gx_set_projection(&projection, kGXOrthographic);
        Mtx position{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
        gx_load_position_matrix(&position, 0);
        GXSetViewport(0, 0, 640, 480, 0, 1);
        GXSetScissor(0, 0, 640, 480);
        GXSetCopyClear({0, 0, 0, 0}, 0);
        gx_set_blend_mode(kGXBlendNone, 0, 0, 0);
        GXSetTevOp(0, kGXPassColor);
        look();
    }

    // The screen as it is now; it is empty afterwards.
    void look() {
        auto picture = screen.copy(kWholeScreen, true, display_picture_size());
        size = picture->size;
        pixels.resize(std::size_t(size.width) * size.height);
        gl::BindTexture(GL_TEXTURE_2D, picture->texture);
        gl::GetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    }

    // With red in the high byte.
    u32 pixel(s32 x, s32 y) const { return byte_swap(pixels[std::size_t(y) * size.width + x]); }

    static void rectangle(f32 x, f32 y, f32 width, f32 height, u32 color) {
        GXBegin(kGXTriangleStrip, 0, 4);
        for (u32 i = 0; i < 4; ++i) {
            GXPosition2f32(x + width * f32(i & 1), y + height * f32(i >> 1));
            GXColor1u32(color);
            GXTexCoord2f32(f32(i & 1), f32(i >> 1));
        }
    }

    PictureSize size;
    std::vector<u32> pixels;
};
