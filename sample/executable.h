#pragma once

#include "sample/output.h"

#include <map>

// Writes the sample's main.dol from the text files of a folder. ARCHITECTURE.md describes their lines. `made` holds
// data made by code, by name, for the lines that place such data.
void build_executable(const std::string& folder, const std::map<std::string, Bytes>& made, const std::string& output);
