/*
 * Copies the palette and the pixels of a bitmap out of a loaded file into arrays that the object
 * owns until destroy. Each check returns before anything is copied, so a refused file leaves null
 * pointers and bits_per_pixel at 0.
 */
#include "guest/stage_maps/file_buffer.h"

#include "guest/data/bitmap.h"
#include "guest/data/loaded_file.h"
#include "guest/kernel/heap.h"

#include <cstring>

namespace {

constexpr u32 kLongestSide = 0xFFFF, kMostBits = 32;

u8* copy_of(const u8* bytes, u32 size) { return static_cast<u8*>(std::memcpy(game_new_array(size), bytes, size)); }

}  // namespace

// A damaged file is like a missing one, and so is a packed picture.
GUEST_FUNCTION(80081FE0, FileBuffer::construct)
void FileBuffer::construct(const char* path) {
    vtable = kTable;
    bits_per_pixel = width = height = 0;
    pixels = palette = nullptr;
    LoadedFile loaded(path);
    const u8* file = loaded.data();
    if (!file || loaded.size() < BitmapHeader::kSize) return;
    BitmapHeader header;
    header.read(file);
    // Unsigned, 0 - 1 is the largest value, so one comparison refuses 0 as well as sides above
    // 65535 or more than 32 bits.
    if (header.width - 1 >= kLongestSide || header.height - 1 >= kLongestSide || header.bits - 1 >= kMostBits) return;
    // In 64 bits, since 65535 * 65535 * 32 / 8 is about 17 billion. Once both sizes fit into the
    // file, the casts to u32 lose nothing.
    u64 palette_size = u64(header.colours) * 4, pixel_size = u64(header.width) * header.height * header.bits / 8;
    if (BitmapHeader::kSize + palette_size + pixel_size > loaded.size()) return;
    if (header.colours) palette = copy_of(file + BitmapHeader::kSize, u32(palette_size));
    pixels = copy_of(file + BitmapHeader::kSize + palette_size, u32(pixel_size));
    width = header.width, height = header.height, bits_per_pixel = header.bits;
}

GUEST_FUNCTION(800821A0, FileBuffer::destroy)
void* FileBuffer::destroy(s32 flag) {
    game_delete_array(pixels);
    game_delete_array(palette);
    if (flag > 0) game_delete(this);
    return this;
}
