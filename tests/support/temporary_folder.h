/*
 * Gives a test a folder of its own under the system's temporary one, and deletes it with all it
 * holds in the destructor.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdlib.h>
#include <string>

// An empty folder that goes with the test.
struct TemporaryFolder {
    TemporaryFolder() {
        std::string name = std::filesystem::temp_directory_path() / "kestrix_test_XXXXXX";
        // mkdtemp writes the unique letters over the X's, so it needs a name that can be changed.
        path = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;

    void write(const std::string& name, const std::string& content) {
        // Replaces an existing file. Folders within the name have to be made first.
        std::ofstream(path + "/" + name, std::ios::binary) << content;
    }
    std::string read(const std::string& name) const {
        std::ostringstream content;
        // A file that isn't there reads as empty.
        content << std::ifstream(path + "/" + name, std::ios::binary).rdbuf();
        return content.str();
    }
    void make_folder(const std::string& name) { std::filesystem::create_directory(path + "/" + name); }
    void remove(const std::string& name) { std::filesystem::remove_all(path + "/" + name); }
    bool exists(const std::string& name) const { return std::filesystem::exists(path + "/" + name); }

    std::string path;
};
