#include "files.h"

#include "log.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace {

struct Descriptor {
    int number;

    ~Descriptor() { if (number >= 0) ::close(number); }
};

bool write_all(int file, std::string_view contents) {
    while (!contents.empty()) {
        ssize_t written = ::write(file, contents.data(), contents.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) contents.remove_prefix(std::size_t(written));
    }
    return true;
}

bool write_to_disk(const std::string& path, std::string_view contents) {
    Descriptor file{::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666)};
    return file.number >= 0 && write_all(file.number, contents) && ::fsync(file.number) == 0;
}

}  // namespace

bool replace_file(const std::string& path, std::string_view contents) {
    std::string folder = std::filesystem::path(path).parent_path(), fresh = path + ".new";
    std::error_code ignored;
    if (!folder.empty()) std::filesystem::create_directories(folder, ignored);
    if (!write_to_disk(fresh, contents) || std::rename(fresh.c_str(), path.c_str()) != 0) {
        log_line("[files] can't write %s: %s", path.c_str(), std::strerror(errno));
        std::filesystem::remove(fresh, ignored);
        return false;
    }
    // The new name itself must reach the disk, too.
    Descriptor names{::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (names.number >= 0) ::fsync(names.number);
    return true;
}
