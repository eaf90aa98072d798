#include "guest/app/texture_object.h"

#include "guest/app/video_system.h"
#include "guest/data/bitmap.h"
#include "guest/data/loaded_file.h"
#include "guest/data/palette_manager.h"
#include "guest/kernel/heap.h"
#include "guest/platform/os.h"
#include "guest/platform/tpl.h"

#include <cstring>

namespace {

constexpr Constant<f32> kLod{0x8039B640};
constexpr u32 kPaletteEntries = 256, kPaletteBytes = 2 * kPaletteEntries;
constexpr u32 kLargestTexture = 1024;

struct Bitmap : BitmapHeader {
    const SourceColour* palette = nullptr;
    const u8* rows = nullptr;

    // False for a bitmap that the texture layout has no room for, or that is longer than its file.
    bool read(const u8* file, u32 size, u32 expand) {
        if (size < kSize || !memory_contains(address_of(file), kSize)) return false;
        BitmapHeader::read(file);
        if (bits != 4 && bits != 8 && bits != 24) return false;
        if (width - 1 >= kLargestTexture || height - 1 >= kLargestTexture) return false;
        if (width % (indexed(expand) ? 8 : 4) != 0) return false;
        if (bits == 24) colours = 0;
        if (colours > kPaletteEntries) return false;
        if (colours) palette = reinterpret_cast<const SourceColour*>(file + kSize);
        u32 start = kSize + 4 * colours, end = start + height * row_size();
        rows = file + start;
        return end <= size && memory_contains(address_of(file), end);
    }

    bool indexed(u32 expand) const { return bits != 24 && !expand; }
    u32 row_size() const { return width * bits / 8; }
    const u8* row(u32 from_top) const { return rows + (height - 1 - from_top) * row_size(); }

    SourceColour colour(const u8* row, u32 x) const {
        if (bits == 24) return {row[3 * x], row[3 * x + 1], row[3 * x + 2]};
        u32 index = bits == 8 ? row[x] : row[x / 2] >> (x % 2 ? 0 : 4) & 15;
        return index < colours ? palette[index] : SourceColour{};
    }
};

constexpr u16 rgb565(SourceColour c) { return u16(c.red >> 3 << 11 | c.green >> 2 << 5 | c.blue >> 3); }

// White, as opaque as the colour is bright.
constexpr u16 bright_as_alpha(SourceColour c) {
    return u16((306 * c.red + 601 * c.green + 117 * c.blue) >> 10 << 8 | 0xFF);
}

void convert_palette(be_u16* palette, const Bitmap& bitmap, u32 format) {
    for (u32 i = 0; i < bitmap.colours; ++i) {
        SourceColour colour = bitmap.palette[i];
        if (format == kGXTlutRGB565) palette[i] = rgb565(colour);
        else if (i == 0) continue;  // transparent
        else if (format == kGXTlutIA8) palette[i] = bright_as_alpha(colour);
        else if (format == kGXTlutRGB5A3) palette[i] = palette_colour(colour);
    }
}

// Textures are stored tile by tile.
struct Tiles {
    u32 width, height;  // of a tile, in texels
    u32 bytes;          // of a tile
    u32 texel_bits;     // RGBA8 tiles hold alpha and red first, green and blue 32 bytes later

    u32 offset(u32 x, u32 y, u32 texture_width) const {
        u32 tile = y / height * (texture_width / width) + x / width;
        return tile * bytes + (y % height * width + x % width) * texel_bits / 8;
    }
};
constexpr Tiles kTiles4{8, 8, 32, 4}, kTiles8{8, 4, 32, 8}, kTiles16{4, 4, 32, 16}, kTiles32{4, 4, 64, 16};

void put_row(u8* pixels, const Bitmap& bitmap, u32 format, u32 y) {
    const u8* row = bitmap.row(y);
    u32 width = bitmap.width;
    switch (format) {
    case kGXC4:
        for (u32 x = 0; x < width; x += 2) pixels[kTiles4.offset(x, y, width)] = row[x / 2];
        break;
    case kGXC8:
        for (u32 x = 0; x < width; ++x) pixels[kTiles8.offset(x, y, width)] = row[x];
        break;
    case kGXRGB565:
        for (u32 x = 0; x < width; ++x) {
            *reinterpret_cast<be_u16*>(pixels + kTiles16.offset(x, y, width)) = rgb565(bitmap.colour(row, x));
        }
        break;
    case kGXRGBA8:
        for (u32 x = 0; x < width; ++x) {
            u8* texel = pixels + kTiles32.offset(x, y, width);
            SourceColour colour = bitmap.colour(row, x);
            texel[0] = 0xFF, texel[1] = colour.red, texel[32] = colour.green, texel[33] = colour.blue;
        }
        break;
    }
}

void construct_members(TextureObject* texture) {
    texture->vtable = TextureObject::kTable;
    texture->reserved_word = 0;
    texture->reserved_byte = 0;
    texture->palette = nullptr;
    texture->pixels = nullptr;
    texture->linear_filter = 0;
    texture->decoded_palette = nullptr;
    texture->tlut_name = TextureObject::kNoTlut;
    texture->palette_source = nullptr;
}

u32 wrap(u32 size) { return (size & (size - 1)) == 0 ? kGXRepeat : kGXClamp; }

}  // namespace

GUEST_FUNCTION(8000B1C0, TextureObject::construct_from_file)
TextureObject* TextureObject::construct_from_file(const char* path, u32 format, u32 expand) {
    construct_members(this);
    LoadedFile file(path);
    if (!file.data()) return this;
    decode_bmp(file.data(), file.size(), format, expand);
    if (!pixels) OSReport("%s is damaged, or no bitmap that can be a texture", path);
    return this;
}

GUEST_FUNCTION(8000B270, TextureObject::construct_from_image)
TextureObject* TextureObject::construct_from_image(const u8* image, u32 format, u32 expand) {
    construct_members(this);
    decode_bmp(image, 0xFFFFFFFF, format, expand);
    if (!pixels) OSReport("the bitmap at %08x can't be a texture", address_of(image));
    return this;
}

GUEST_FUNCTION(8000C1F0, TextureObject::construct_target)
TextureObject* TextureObject::construct_target(const TextureSize& size, u32 format) {
    construct_members(this);
    width = size.width, height = size.height;
    pixels = static_cast<u8*>(game_new_array(width * height * (format == kGXRGBA8 ? 4 : 2)));
    GXInitTexObj(&tex_obj, pixels, u16(width), u16(height), format, kGXClamp, kGXClamp, 0);
    GXInitTexObjLOD(&tex_obj, kGXNearest, kGXNearest, kLod, kLod, kLod, 0, 0, 0);
    return this;
}

GUEST_FUNCTION(8000C380, TextureObject::construct_empty)
TextureObject* TextureObject::construct_empty() {
    construct_members(this);
    return this;
}

GUEST_FUNCTION(8000C2F0, TextureObject::destroy)
void* TextureObject::destroy(s32 flag) {
    if (tlut_name != kNoTlut) video_system->release_tlut_name(u32(tlut_name));
    game_delete_array(palette);
    game_delete_array(decoded_palette);
    game_delete_array(pixels);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(8000B2E0, TextureObject::decode_bmp)
void TextureObject::decode_bmp(const u8* file, u32 size, u32 format, u32 expand) {
    Bitmap bitmap;
    if (!bitmap.read(file, size, expand)) return;
    if (bitmap.palette) {
        tlut_name = video_system->acquire_tlut_name();
        if (tlut_name == kNoTlut) return;
        tlut_format = format;
        palette = static_cast<be_u16*>(game_new_array(kPaletteBytes));
        decoded_palette = static_cast<be_u16*>(game_new_array(kPaletteBytes));
        convert_palette(palette, bitmap, format);
        std::memcpy(decoded_palette, palette, kPaletteBytes);
        DCFlushRange(palette, kPaletteBytes);
    }

    bool indexed = bitmap.indexed(expand);
    u32 texels = !bitmap.palette ? kGXRGB565 : !indexed ? kGXRGBA8 : bitmap.bits == 4 ? kGXC4 : kGXC8;
    u32 bits = !bitmap.palette ? 16 : !indexed ? 32 : bitmap.bits;
    width = bitmap.width, height = bitmap.height;
    u32 bytes = width * ((height + 7) & ~7u) * bits / 8;  // whole tiles
    pixels = static_cast<u8*>(game_new_array(bytes));
    for (u32 y : times(height)) put_row(pixels, bitmap, texels, y);
    DCFlushRange(pixels, bytes);

    if (indexed) {
        gx_init_tlut_object(&tlut_obj, palette, format, u16(bitmap.colours));
        gx_load_tlut(&tlut_obj, u32(tlut_name));
        GXInitTexObjCI(&tex_obj, pixels, u16(width), u16(height), texels, wrap(width), wrap(height), 0, u32(tlut_name));
    } else {
        GXInitTexObj(&tex_obj, pixels, u16(width), u16(height), texels, wrap(width), wrap(height), 0);
    }
    GXInitTexObjLOD(&tex_obj, kGXNearest, kGXNearest, kLod, kLod, kLod, 0, 0, 0);
}

GUEST_FUNCTION(8000C3C0, TextureObject::load_tpl)
void TextureObject::load_tpl(const char* path, u32 index) {
    LoadedFile file(path);
    if (!file.data()) return;
    pixels = static_cast<u8*>(game_new_array(file.size()));
    std::memcpy(pixels, file.data(), file.size());
    auto* tpl = reinterpret_cast<TplFile*>(+pixels);
    TplDescriptor* descriptor = tpl_bind(tpl, file.size()) ? tpl_get_descriptor(tpl, index) : nullptr;
    if (!descriptor) {
        OSReport("%s is damaged, or no texture file", path);
        game_delete_array(pixels);
        pixels = nullptr;
        return;
    }
    const TplImage& image = *descriptor->image;
    DCFlushRange(pixels, file.size());
    GXInitTexObj(&tex_obj, image.texels, image.width, image.height, image.format, image.wrap_s, image.wrap_t, 0);
    width = u32(image.width), height = u32(image.height);
}

GUEST_FUNCTION(8000C4C0, TextureObject::select_palette)
u32 TextureObject::select_palette(const be_u16* source) {
    if (!palette) return 0;
    if (source == palette_source) return 1;
    palette_source = source;
    std::memcpy(palette, source ? source : decoded_palette, kPaletteBytes);
    DCFlushRange(palette, kPaletteBytes);
    gx_init_tlut_object(&tlut_obj, palette, tlut_format, kPaletteEntries);
    gx_load_tlut(&tlut_obj, u32(tlut_name));
    return 1;
}

GUEST_FUNCTION(8000C570, TextureObject::set_filter)
void TextureObject::set_filter(u8 linear) {
    if (linear == linear_filter) return;
    linear_filter = linear;
    u32 filter = linear ? kGXLinear : kGXNearest;
    GXInitTexObjFilter(&tex_obj, filter, filter);
}
