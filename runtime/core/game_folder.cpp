#include "game_folder.h"

#include "log.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>

std::string game_folder;

namespace {

bool holds_game(const std::string& folder) { return std::filesystem::is_regular_file(folder + "/tmd.bin"); }

}  // namespace

std::string find_game_folder(const std::string& argument, const std::vector<std::string>& folders) {
    if (!argument.empty()) {
        if (holds_game(argument)) return argument;
        fail(kStartFailure, "[setup] %s is no game folder: it holds no tmd.bin", argument.c_str());
    }
    std::string tried;
    for (const std::string& folder : folders)
        for (const char* place : {"/game", "/../game", "/../../game", "/../../../game"}) {
            std::string candidate = std::filesystem::path(folder + place).lexically_normal();
            if (holds_game(candidate)) return candidate;
            if (tried.find("\n" + candidate) == std::string::npos) tried += "\n" + candidate;
        }
    fail(kStartFailure,
         "[setup] No game folder found. Start with ./run FOLDER, or put your game, with its tmd.bin, into one of "
         "these:%s",
         tried.c_str());
}

// The lock goes with the process, and at a restart, too. A folder that can't be locked is played without.
void lock_game_folder() {
    int folder = ::open(game_folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder >= 0 && ::flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        fail(kStartFailure, "[setup] The game in %s is running already.", game_folder.c_str());
}
