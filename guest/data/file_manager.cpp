#include "guest/data/file_manager.h"

#include "guest/data/read_error_screen.h"
#include "guest/kernel/runtime_library.h"
#include "guest/platform/compression.h"

#include <cstring>

constexpr u32 kArchives = 5;
constexpr Text kPlainPrefixes[] = {{0x80399180}, {0x80399188}};

namespace {

bool is_plain(const char* name) {
    return std::any_of(std::begin(kPlainPrefixes), std::end(kPlainPrefixes),
                       [&](const char* prefix) { return std::strncmp(name, prefix, 6) == 0; });
}

// Null when the block is damaged. Its size can then be any number, so lack of memory isn't the end.
u8* unpack(const u8* block, u32 block_size, u32 size) {
    void* unpacked = heap_a_alloc(size);
    if (!unpacked) unpacked = heap_b_alloc(size);
    if (unpacked && lz_uncompress(block, block_size, unpacked, size)) return static_cast<u8*>(unpacked);
    game_delete(unpacked);
    return nullptr;
}

}  // namespace

GUEST_FUNCTION(800A6470, FileManager::read_archive_file)
u8* FileManager::read_archive_file(s32 content, const char* name, be_u32* size) {
    *size = 0;
    u32 index = u32(content) - kFirstContent;
    ContentFile file;
    if (index >= archives.size() || content_file_open(&archives[index], name, &file) != 0) return nullptr;
    u32 rounded = (content_file_get_length(&file) + 31) & ~31u;
    u8* block = static_cast<u8*>(game_new_array(rounded));
    if (content_file_read(&file, block, rounded) < 0) {
        game_delete_array(block);
        read_error_screen(name);
    }
    content_file_close(&file);
    if (is_plain(name) || rounded == 0) {  // an empty one isn't packed
        *size = rounded;
        return block;
    }
    *size = compressed_size_from_header(block, rounded);
    u8* unpacked = unpack(block, rounded, *size);
    game_delete_array(block);
    if (!unpacked) read_error_screen(name);
    return unpacked;
}

GUEST_FUNCTION(800A63A0, FileManager::destroy)
void* FileManager::destroy(s32 flag) {
    for (ContentArchive& archive : archives) content_close_archive(&archive);
    content_lib_shutdown();
    archives.destroy(-1);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800A8030, file_system_static_init)
void file_system_static_init() {
    file_manager->vtable = FileManager::kTable;
    file_manager->archive_count = kArchives;
    content_lib_init();
    file_manager->archives.resize(kArchives);
    for (u32 i = 0; i < kArchives; ++i)
        content_open_archive(FileManager::kFirstContent + i, &file_manager->archives[i]);
    __register_global_object(&file_manager);
}
