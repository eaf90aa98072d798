#include "guest/data/file_cache.h"

#include "guest/data/loaded_file.h"

#include <cstring>

GUEST_FUNCTION(800A6EB0, FileCache::construct)
void FileCache::construct() {
    vtable = kTable;
    files.construct();
    total_size = 0;
}

GUEST_FUNCTION(800A6EE0, FileCache::destroy)
void* FileCache::destroy(s32 flag) {
    for (auto& [path, file] : files) heap_b_dlfree(file.data);
    files.destroy(-1);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800A7410, FileCache::add)
u32 FileCache::add(const char* path) {
    if (files.find(path)) return 0;
    LoadedFile loaded(path);
    File kept{};
    if (loaded.data()) kept.data = static_cast<u8*>(heap_b_alloc(loaded.size()));
    if (kept.data) {
        kept.size = loaded.size();
        std::memcpy(kept.data, loaded.data(), kept.size);
    }
    total_size += kept.size;
    files[path] = kept;
    return 1;
}
