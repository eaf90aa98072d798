#pragma once

#include "runtime/core/types.h"

#include <string>

// Files of a disc game: the folder files of the game folder.

struct DVDFileInfo {
    std::string path;
    u32 length;
};

void DVDInit();
u32 DVDOpen(const char* path, DVDFileInfo* file);                                // -> whether it is there
s32 DVDReadPrio(const DVDFileInfo* file, void* buffer, u32 length, u32 offset);  // -> length, or negative
void DVDClose(DVDFileInfo* file);
