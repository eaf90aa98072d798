#pragma once

#include "runtime/core/memory.h"

// The title's contents: what tmd.bin lists, each a file of the game folder. Contents 2 to 6 are archives of the game's
// files. The game can't do without them, so one that is missing or damaged ends the start with a message.

void content_lib_init();
void content_lib_shutdown();
u64 title_id();

// An open archive. Copies of the record serve as well.
struct ContentArchive {
    be_u32 index;
    be_u32 unused[8];
    u8 open;
};
static_assert(sizeof(ContentArchive) == 40 && offsetof(ContentArchive, open) == 36);

struct ContentFile {
    u32 content;
    u32 offset, length;
};

constexpr s32 kContentReadError = -5012;

s32 content_open_archive(u32 index, ContentArchive* archive);  // -> 0, as the other functions when they succeed
void content_close_archive(ContentArchive* archive);

s32 content_file_open(const ContentArchive* archive, const char* name, ContentFile* file);
u32 content_file_get_length(const ContentFile* file);
s32 content_file_read(const ContentFile* file, void* buffer, u32 length);  // zeros beyond the file's end
void content_file_close(ContentFile* file);
