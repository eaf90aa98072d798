#pragma once

#include <filesystem>

// The sample game's folder lies beside the test program.
inline std::string sample_game() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "sample_game";
}
