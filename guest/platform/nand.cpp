#include "guest/platform/nand.h"

#include "guest/platform/contents.h"
#include "runtime/core/files.h"
#include "runtime/core/game_folder.h"
#include "runtime/core/log.h"
#include "runtime/core/threads.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr u32 kBlockSize = 0x4000;
constexpr u32 kMostFree = 0x10000;  // blocks; the host has more than the game could count
constexpr u32 kBannerSignature = 0x5749424E;

fs::path data_folder() {
    char name[64];
    std::snprintf(name, sizeof name, "nand/title/%08x/%08x/data", u32(title_id() >> 32), u32(title_id()));
    return fs::path(game_folder) / name;
}

// All files of the game lie in one folder, whichever path their names begin with. Empty for a name that isn't allowed.
std::string host_path(std::string_view name) {
    fs::path file = fs::path(name).filename();
    return file.empty() || file.native()[0] == '.' ? "" : data_folder() / file;
}

// Players link data, or a folder above it, to where they keep their saves. What lies so far below a linked nand are
// saves in any case. But another link may have come with the game, and lead to ~/.ssh.
bool is_behind_link(const fs::path& file) {
    std::error_code ignored;
    for (fs::path folder = file.parent_path(); folder.filename() != "nand"; folder = folder.parent_path())
        if (fs::is_symlink(folder, ignored)) return true;
    return false;
}

// Whether the file can be made or deleted: behind a link only *.bin can, for main.dol may name a file authorized_keys.
// The game goes on with others that are there, because it takes none but those of a save's exact size.
bool can_come_and_go(const fs::path& file) {
    if (file.extension() == ".bin" || !is_behind_link(file)) return true;
    log_line("[nand] %s can't be made or deleted behind a link: make nand the link instead", file.c_str());
    return false;
}

s32 result_of(const std::error_code& error) {
    if (!error) return kNandOk;
    return error.value() == ENOSPC || error.value() == EDQUOT ? kNandNoSpace : kNandFailed;
}

// A passing trouble of the host gets some time before the player hears of it. A game folder that was moved isn't made
// anew: the next start would look for the save in the moved one.
s32 save(const std::string& path, const std::string& contents) {
    std::error_code error;
    if (!fs::exists(game_folder, error)) {
        log_line("[nand] can't write %s: the game folder isn't there any more", path.c_str());
        return kNandFailed;
    }
    error = replace_file(path, contents);
    for (int tries = 1; error && tries < 3; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        error = replace_file(path, contents);
    }
    return result_of(error);
}

bool holds(const std::string& path, std::string_view contents) {
    std::error_code error;
    if (fs::file_size(path, error) != contents.size()) return false;
    std::ifstream file(path, std::ios::binary);
    return std::equal(contents.begin(), contents.end(), std::istreambuf_iterator<char>(file), {});
}

// Where the player finds what the game deletes or writes anew: the first place that is free or holds the same already.
std::string kept_path(const std::string& path, std::string_view contents) {
    std::error_code error;
    for (int number = 1;; ++number) {
        std::string kept = path + ".deleted" + std::to_string(number);
        if (!fs::exists(kept, error) || holds(kept, contents)) return kept;
    }
}

}  // namespace

s32 NANDOpen(const char* name, NANDFileInfo* file) {
    *file = {.path = host_path(name), .access = kNandRead, .length = 0, .position = 0, .written = {}};
    std::error_code error;
    if (!fs::exists(file->path, error) && !error) return kNandNoFile;
    auto length = fs::file_size(file->path, error);
    if (!error) return file->length = u32(std::min<std::uintmax_t>(length, 0x7FFFFFFF)), kNandOk;
    log_line("[nand] can't open %s: %s", file->path.c_str(), error.message().c_str());
    return kNandFailed;
}

s32 NANDClose(NANDFileInfo* file) {
    *file = {};
    return kNandOk;
}

s32 NANDSimpleSafeOpen(const char* name, NANDFileInfo* file, NandAccess access) {
    if (access == kNandRead) return NANDOpen(name, file);
    *file = {.path = host_path(name), .access = access, .length = 0, .position = 0, .written = {}};
    return file->path.empty() ? kNandFailed : kNandOk;
}

s32 NANDSimpleSafeClose(NANDFileInfo* file) {
    s32 result = kNandOk;
    if (file->access == kNandWrite) {
        std::optional<FinishFirst> finish(std::in_place);
        host_work([&] {
            result = save(file->path, file->written);
            finish.reset();
        });
    }
    NANDClose(file);
    return result;
}

s32 NANDSimpleSafeCancel(NANDFileInfo* file) { return NANDClose(file); }

s32 nand_lib_get_length(const NANDFileInfo* file, u32* length) {
    *length = file->length;
    return kNandOk;
}

s32 nand_lib_read(NANDFileInfo* file, void* buffer, u32 size) {
    u32 there = std::min(size, file->length - file->position);
    bool opened = false, read = false;
    host_work([&] {
        std::ifstream in(file->path, std::ios::binary);
        opened = in.is_open();
        read = bool(in.seekg(file->position).read(static_cast<char*>(buffer), there));
    });
    if (!read) {
        log_line("[nand] can't read %s", file->path.c_str());
        return opened ? kNandDamaged : kNandFailed;
    }
    file->position += there;
    return s32(there);
}

s32 nand_lib_write(NANDFileInfo* file, const void* buffer, u32 size) {
    if (file->access != kNandWrite) return kNandFailed;
    file->written.append(static_cast<const char*>(buffer), size);
    return s32(size);
}

s32 nand_lib_create_file(const char* name) {
    std::string path = host_path(name);
    if (path.empty() || !can_come_and_go(path)) return kNandFailed;
    // A banner replaces whatever has its name, without a question.
    std::error_code ignored;
    return is_behind_link(path) && fs::exists(path, ignored) ? nand_lib_delete(name) : kNandOk;
}

s32 nand_lib_delete(const char* name) {
    std::string path = host_path(name);
    std::error_code error;
    if (!fs::exists(path, error)) return kNandNoFile;
    if (!can_come_and_go(path)) return kNandFailed;
    fs::rename(path, kept_path(path, {}), error);
    if (error) log_line("[nand] can't delete %s: %s", path.c_str(), error.message().c_str());
    return result_of(error);
}

s32 nand_lib_keep(const char* name) {
    NANDFileInfo file;
    if (s32 result = NANDOpen(name, &file); result != kNandOk) return result;
    file.written.resize(file.length);
    if (s32 result = nand_lib_read(&file, file.written.data(), file.length); result < 0) return result;
    std::string path = file.path, kept;
    host_work([&] { kept = kept_path(path, file.written); });
    std::error_code error;
    if (!fs::exists(kept, error)) {
        file.path = kept;
        file.access = kNandWrite;
        if (s32 result = NANDSimpleSafeClose(&file); result != kNandOk) return result;
    }
    log_line("[nand] %s is kept as %s", path.c_str(), kept.c_str());
    return kNandOk;
}

s32 nand_lib_check_space(u32* free_blocks, u32* free_files) {
    std::error_code error;
    fs::path nand = fs::path(game_folder) / "nand";  // may lie on a disk of its own
    auto space = fs::space(fs::exists(nand, error) ? nand : fs::path(game_folder), error);
    *free_blocks = error ? kMostFree : u32(std::min<std::uintmax_t>(space.available / kBlockSize, kMostFree));
    *free_files = 1000;  // the host sets no limit
    return kNandOk;
}

void NANDInitBanner(NANDBanner* banner, u32 flags, const be_u16* title, const be_u16* comment) {
    std::memset(banner, 0, sizeof *banner);
    banner->signature = kBannerSignature;
    banner->flags = flags;
    auto copy = [](be_u16(&target)[32], const be_u16* text) {
        for (u32 i = 0; i < 32 && text[i]; ++i) target[i] = text[i];
    };
    copy(banner->title, title);
    copy(banner->comment, comment);
}
