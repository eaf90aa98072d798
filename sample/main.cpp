#include "sample/executable.h"

#include <cstdio>
#include <filesystem>

// sample_builder SOURCE OUTPUT: makes the sample game's folder.
int main(int argc, char** argv) {
    if (argc != 3) return std::fprintf(stderr, "sample_builder SOURCE OUTPUT\n"), 1;
    std::string source = argv[1], output = argv[2];
    std::filesystem::create_directories(output);
    build_executable(source + "/executable", {}, output + "/main.dol");
}
