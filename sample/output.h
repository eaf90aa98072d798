#pragma once

#include <filesystem>
#include <string>
#include <vector>

using Bytes = std::vector<unsigned char>;

void write_file(const std::filesystem::path& path, const Bytes& bytes);  // and the folders that lead there
[[noreturn]] void fail(const std::string& what);                         // ends the builder
