#include "guest/platform/dvd.h"

#include "runtime/core/game_folder.h"
#include "runtime/core/log.h"
#include "runtime/core/memory.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <strings.h>

namespace fs = std::filesystem;

namespace {

// Names on a disc don't tell small letters from capitals.
fs::path entry_named(const fs::path& folder, const std::string& name) {
    std::error_code error;
    for (auto& entry : fs::directory_iterator(folder, error))
        if (strcasecmp(entry.path().filename().c_str(), name.c_str()) == 0) return entry.path();
    return {};
}

}  // namespace

void DVDInit() {}

u32 DVDOpen(const char* path, DVDFileInfo* file) {
    fs::path place = game_folder + "/files";
    for (const fs::path& part : fs::path(path).relative_path())
        if (part != "." && !place.empty()) place = entry_named(place, part);
    std::error_code error;
    auto length = fs::file_size(place, error);
    if (error || length > kMem2Size) return 0;
    *file = {place, u32(length)};
    return 1;
}

s32 DVDReadPrio(const DVDFileInfo* file, void* buffer, u32 length, u32 offset) {
    std::memset(buffer, 0, length);
    u32 there = std::min(length, file->length - std::min(offset, file->length));
    std::ifstream in(file->path, std::ios::binary);
    if (in.seekg(offset).read(static_cast<char*>(buffer), there)) return s32(length);
    log_line("[dvd] can't read %s", file->path.c_str());
    return -1;
}

void DVDClose(DVDFileInfo* file) { *file = {}; }
