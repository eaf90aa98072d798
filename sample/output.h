#pragma once

#include <cstring>
#include <filesystem>
#include <string>
#include <vector>

using Bytes = std::vector<unsigned char>;

// Appends records and numbers as they lie in memory: put(bytes, be_u32(3), be_f32(0.5f), Vec2{1, 2}).
template<class... T> void put(Bytes& bytes, const T&... values) {
    std::size_t at = bytes.size();
    bytes.resize(at + (sizeof values + ...));
    ((std::memcpy(&bytes[at], &values, sizeof values), at += sizeof values), ...);
}

void write_file(const std::filesystem::path& path, const Bytes& bytes);  // and the folders that lead there
[[noreturn]] void fail(const std::string& what);                         // ends the builder
