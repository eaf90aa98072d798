#include "guest/data/loaded_file.h"

#include "guest/data/file_cache.h"
#include "guest/data/file_manager.h"
#include "guest/data/read_error_screen.h"
#include "guest/platform/dvd.h"
#include "guest/platform/os.h"

#include <cstring>

constexpr Text kNoSuchFile{0x8024609C};

GUEST_FUNCTION(800A6870, LoadedFile::construct)
void LoadedFile::construct(const char* path) {
    vtable = kTable;
    buffer = nullptr;
    length = 0;
    FileCache::File* cached = file_cache ? file_cache->files.find(path) : nullptr;
    if (cached && cached->data) {
        length = cached->size;
        buffer = static_cast<u8*>(game_new_array(length));
        std::memcpy(buffer, cached->data, length);
    } else if (path[0] && path[1] == '#') {
        buffer = file_manager->read_archive_file(path[0] - '0', path + 2, &length);
    } else {
        read_from_disc(path);
    }
}

// Disc reads come in whole multiples of 32 bytes.
void LoadedFile::read_from_disc(const char* path) {
    DVDFileInfo file;
    if (!DVDOpen(path, &file)) return OSReport(kNoSuchFile, path);
    u32 rounded = (file.length + 31) & ~31u;
    length = file.length;
    buffer = static_cast<u8*>(game_new_array(rounded));
    if (DVDReadPrio(&file, buffer, rounded, 0) < 0) {
        game_delete_array(buffer);
        read_error_screen(path);
    }
    DVDClose(&file);
}

GUEST_FUNCTION(800A6E20, LoadedFile::destroy)
void* LoadedFile::destroy(s32 flag) {
    game_delete_array(buffer);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800A6E90, LoadedFile::data)
GUEST_FUNCTION(800A6EA0, LoadedFile::size)
