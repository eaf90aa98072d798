#pragma once

#include "runtime/core/types.h"

// How textures and palettes lie in the console's memory. Decoded texels are 32 bits with red in the lowest byte, the
// order of OpenGL; those of an indexed format are the index instead.

// clang-format off
enum GXTextureFormat : u32 {
    kGXI4, kGXI8, kGXIA4, kGXIA8, kGXRGB565, kGXRGB5A3, kGXRGBA8, kGXC4 = 8, kGXC8, kGXC14X2, kGXCMPR = 14
};
// clang-format on
enum GXTlutFormat : u32 { kGXTlutIA8, kGXTlutRGB565, kGXTlutRGB5A3 };

constexpr bool is_indexed(u32 format) { return format >= kGXC4 && format <= kGXC14X2; }

u64 texture_bytes(u32 format, u32 width, u32 height);  // 0 for an unknown format
void decode_texture(u32 format, u32 width, u32 height, const u8* tiles, u32* texels);
void decode_palette(u32 tlut_format, const be_u16* colors, u32 count, u32* decoded);
