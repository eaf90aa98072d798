#pragma once

#include "runtime/core/types.h"

#include <string>

// The console's flash memory: files in the folder nand/title/.../data of the game folder.

enum NandResult : s32 {
    kNandOk = 0,
    kNandNoSpace = -9,  // on the host's disk
    kNandNoFile = -12,
    kNandDamaged = -15,  // the file can't be read
    kNandFailed = -64,   // the host refuses; the log says why
};
enum NandAccess : u32 { kNandRead = 1, kNandWrite = 2 };

// An open file. Nothing stays behind when it is dropped without being closed.
struct NANDFileInfo {
    std::string path;
    NandAccess access;
    u32 length, position;  // of a file open for reading
    std::string written;
};

s32 NANDOpen(const char* name, NANDFileInfo* file);  // for reading
s32 NANDClose(NANDFileInfo* file);

// Safe files: what is written to one replaces the old file when it is closed, all at once or not at all.
// The old file may be damaged or missing.
s32 NANDSimpleSafeOpen(const char* name, NANDFileInfo* file, NandAccess access);
s32 NANDSimpleSafeClose(NANDFileInfo* file);
s32 NANDSimpleSafeCancel(NANDFileInfo* file);

s32 nand_lib_get_length(const NANDFileInfo* file, u32* length);
s32 nand_lib_read(NANDFileInfo* file, void* buffer, u32 size);         // -> bytes read
s32 nand_lib_write(NANDFileInfo* file, const void* buffer, u32 size);  // -> bytes written

s32 nand_lib_create_file(const char* name);  // it appears with its first contents
s32 nand_lib_delete(const char* name);       // the player finds it beside the others, under another name
s32 nand_lib_keep(const char* name);         // a copy lies there, too
s32 nand_lib_check_space(u32* free_blocks, u32* free_files);  // blocks of 16 KiB

// The record by which the console's data manager shows a save.
struct NANDBanner {
    be_u32 signature;
    be_u32 flags;
    be_u16 icon_speeds;  // two bits an icon
    u8 unused[22];
    be_u16 title[32], comment[32];
    u8 picture[0x6000];
    u8 icons[8][0x1200];
};
static_assert(sizeof(NANDBanner) == 61600 && offsetof(NANDBanner, icons) == 0x60A0);

void NANDInitBanner(NANDBanner* banner, u32 flags, const be_u16* title, const be_u16* comment);
