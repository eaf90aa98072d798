#pragma once

#include <string>
#include <string_view>
#include <system_error>

// The whole file, or a failure that names it.
std::string read_host_file(const std::string& path);

// Puts a new file into the place of an old one. Whatever happens meanwhile, a power cut included, the place holds the
// old file or the new one, whole. -> no error when it holds the new one; else the log has it, too.
std::error_code replace_file(const std::string& path, std::string_view contents);
