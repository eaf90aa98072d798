#pragma once

#include "runtime/core/types.h"

// The console's packed blocks. They come from files, so nothing is read or written beyond the given sizes.

// The size of what a block unpacks to; 0 when it can't be one.
u32 compressed_size_from_header(const void* block, u32 size);

// Each unpacks a whole block. -> false when it is damaged; the target's rest is zeros then.
bool lz_uncompress(const void* block, u32 size, void* target, u32 target_size);
bool huffman_uncompress(const void* block, u32 size, void* target, u32 target_size);

// -> the block's size, or 0 when it wouldn't be smaller than the source; the target takes size bytes.
u32 lz_compress(const void* source, u32 size, void* target);
