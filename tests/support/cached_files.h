#pragma once

#include "guest/data/file_cache.h"

#include <cstring>

// Files that the game's code finds under any path, without a game folder.
struct CachedFiles {
    CachedFiles() { file_cache = create<FileCache>(); }
    ~CachedFiles() {
        file_cache->destroy(1);
        file_cache = nullptr;
    }
    CachedFiles(const CachedFiles&) = delete;

    void put(const char* path, std::string_view bytes) {
        FileCache::File& file = file_cache->files[path];
        heap_b_free(file.data);
        file.data = static_cast<u8*>(heap_b_alloc(u32(bytes.size())));
        file.size = u32(bytes.size());
        std::memcpy(file.data, bytes.data(), bytes.size());
    }
};
