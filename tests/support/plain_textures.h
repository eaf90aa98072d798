#pragma once

#include "guest/app/video_system.h"
#include "guest/kernel/heap.h"
#include "tests/support/offscreen.h"

// For benchmarks of drawing: a video system with a texture of 256 x 256 texels in each of the first slots.
constexpr u32 kPlainTextures = 14;

inline void open_plain_textures() {
    static bool open = false;
    if (std::exchange(open, true)) return;
    open_offscreen_display();
    create<VideoSystem>();
    auto* bitmap = static_cast<u8*>(game_new_array(54 + 1024 + 256 * 256));
    bitmap[19] = 1, bitmap[23] = 1, bitmap[28] = 8;  // 256 x 256, 8 bits
    for (u32 slot = 0; slot < kPlainTextures; ++slot) video_system->load_texture_data(slot, bitmap, kGXTlutRGB5A3);
    game_delete_array(bitmap);
}
