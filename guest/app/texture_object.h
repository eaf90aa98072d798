#pragma once

#include "guest/platform/gx.h"
#include "runtime/core/call.h"

// In place of a GXTlutFormat, for bitmaps that get direct colours: their palette isn't converted.
constexpr u32 kRawPalette = 3;

struct TextureSize {
    be_u32 width, height;
};

// A texture with its texels, and for an indexed one a palette and the palette region it is loaded into. One that
// couldn't be made has no pixels.
struct TextureObject : Object {
    static constexpr Address kTable = 0x8023C268;
    static constexpr s32 kNoTlut = -1;

    struct vt {
        using destroy = Slot<8, void*(s32 flag)>;
    };

    be_u32 unused_a;
    be_u32 reserved_word;
    u8 reserved_byte;
    be_u32 tlut_format;
    GXTlutObj tlut_obj;
    GXTexObj tex_obj;
    Ptr<be_u16> palette;  // 256 entries, as last loaded; null for a texture without palette
    Ptr<u8> pixels;       // in tiles; for a TPL texture the whole file
    be_u32 unused_b[2];
    be_u32 width, height;
    u8 linear_filter;
    Ptr<be_u16> decoded_palette;       // the texture's own
    be_s32 tlut_name;                  // palette region 0 to 31, or kNoTlut
    Ptr<const be_u16> palette_source;  // the palette last selected; null: its own

    // tlut_format is what the palette of an indexed bitmap becomes; with expand the texture has direct, opaque colours.
    TextureObject* construct_from_file(const char* path, u32 tlut_format, u32 expand);
    TextureObject* construct_from_image(const u8* image, u32 tlut_format, u32 expand);
    TextureObject* construct_target(const TextureSize& size, u32 format);
    TextureObject* construct_empty();
    void* destroy(s32 flag);

    void decode_bmp(const u8* file, u32 size, u32 tlut_format, u32 expand);
    void load_tpl(const char* path, u32 index);

    // For a texture without palette, 0. A palette whose address is selected already isn't read again.
    u32 select_palette(const be_u16* source);
    void set_filter(u8 linear);  // counts from the next load of the texture
};
static_assert(sizeof(TextureObject) == 104 && offsetof(TextureObject, palette_source) == 100);
