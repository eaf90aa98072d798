#include "guest/stage_maps/file_buffer.h"

#include "guest/data/loaded_file.h"
#include "guest/kernel/heap.h"

#include <cstring>

namespace {

constexpr u32 kHeaderSize = 54, kLongestSide = 0xFFFF, kMostBits = 32;

u8* copy_of(const u8* bytes, u32 size) { return static_cast<u8*>(std::memcpy(game_new_array(size), bytes, size)); }

}  // namespace

// A damaged file is like a missing one. So is a packed picture: the depth is read together with half of the number that
// says how it is packed.
GUEST_FUNCTION(80081FE0, FileBuffer::construct)
void FileBuffer::construct(const char* path) {
    vtable = kTable;
    bits_per_pixel = width = height = 0;
    pixels = palette = nullptr;
    LoadedFile loaded(path);
    const u8* file = loaded.data();
    if (!file || loaded.size() < kHeaderSize) return;
    u32 columns = little_endian(file + 18), rows = little_endian(file + 22), bits = little_endian(file + 28);
    u32 colours = little_endian(file + 46);
    if (colours == 0 && (bits == 4 || bits == 8)) colours = 1 << bits;
    if (columns - 1 >= kLongestSide || rows - 1 >= kLongestSide || bits - 1 >= kMostBits) return;
    u64 palette_size = u64(colours) * 4, pixel_size = u64(columns) * rows * bits / 8;
    if (kHeaderSize + palette_size + pixel_size > loaded.size()) return;
    if (colours) palette = copy_of(file + kHeaderSize, u32(palette_size));
    pixels = copy_of(file + kHeaderSize + palette_size, u32(pixel_size));
    width = columns, height = rows, bits_per_pixel = bits;
}

GUEST_FUNCTION(800821A0, FileBuffer::destroy)
void* FileBuffer::destroy(s32 flag) {
    game_delete_array(pixels);
    game_delete_array(palette);
    if (flag > 0) game_delete(this);
    return this;
}
