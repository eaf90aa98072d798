#pragma once

#include "guest/saves/save_catalog.h"

// The game's save files in the console's flash memory. Each of these keeps the flash memory for itself while it works,
// leaves the last result in the catalogue, and says whether it went well. A missing or damaged file is no failure: the
// file's status tells.

u32 nand_read_verify(SaveCatalog* catalog);  // finds out the status of all files
u32 nand_safe_write(SaveCatalog* catalog);   // makes those that are missing
u32 nand_read_file(SaveCatalog* catalog, u32 number, void* target);
u32 nand_write_file(SaveCatalog* catalog, u32 number, const void* source);
u32 nand_delete_damaged(SaveCatalog* catalog);

// What the missing files need, in blocks of 16 KiB, and how much of that isn't there.
struct SpaceNeeded {
    be_u32 blocks, files;
    be_u32 lacking_blocks, lacking_files;
};
u32 nand_free_space_check(SaveCatalog* catalog, SpaceNeeded* space);
