#include "files.h"

#include "log.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace {

struct Descriptor {
    int number;

    ~Descriptor() {
        if (number >= 0) ::close(number);
    }
};

bool write_all(int file, std::string_view contents) {
    while (!contents.empty()) {
        ssize_t written = ::write(file, contents.data(), contents.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) contents.remove_prefix(std::size_t(written));
    }
    return true;
}

// Never into what lies there already: it may be a link that came with the game folder.
bool write_to_disk(const std::string& path, std::string_view contents) {
    ::unlink(path.c_str());
    Descriptor file{::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666)};
    return file.number >= 0 && write_all(file.number, contents) && ::fsync(file.number) == 0;
}

}  // namespace

std::string read_host_file(const std::string& path) {
    std::string content;
    FILE* file = std::fopen(path.c_str(), "rb");
    if (file) {
        char block[64 << 10];
        while (std::size_t size = std::fread(block, 1, sizeof block, file)) content.append(block, size);
    }
    if (!file || std::ferror(file))
        fail(kStartFailure, "[setup] %s can't be read: %s", path.c_str(), std::strerror(errno));
    std::fclose(file);
    return content;
}

std::error_code replace_file(const std::string& path, std::string_view contents) {
    std::string folder = std::filesystem::path(path).parent_path(), fresh = path + ".new";
    std::error_code error, ignored;
    if (!folder.empty()) std::filesystem::create_directories(folder, error);
    if (!error && (!write_to_disk(fresh, contents) || std::rename(fresh.c_str(), path.c_str()) != 0))
        error = {errno, std::generic_category()};
    if (error) {
        log_line("[files] can't write %s: %s", path.c_str(), error.message().c_str());
        std::filesystem::remove(fresh, ignored);
        return error;
    }
    // The new name itself must reach the disk, too.
    Descriptor names{::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (names.number >= 0) ::fsync(names.number);
    return {};
}
