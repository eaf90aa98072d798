#pragma once

#include <string>
#include <string_view>

// Puts a new file into the place of an old one. Whatever happens meanwhile, a power cut included, the place holds the
// old file or the new one, whole. -> whether it holds the new one; if not, the log says why.
bool replace_file(const std::string& path, std::string_view contents);
