#pragma once

#include "runtime/core/memory.h"

// Texture files. Before it is bound, a file holds offsets where a bound one has addresses.

struct TplImage {
    be_u16 height, width;
    be_u32 format;
    Ptr<const void> texels;
    be_u32 wrap_s, wrap_t;
    be_u32 min_filter, mag_filter;
    be_f32 lod_bias;
    u8 lod_limits[4];
};
static_assert(sizeof(TplImage) == 36);

struct TplPalette {
    be_u16 entries;
    be_u32 format;
    Ptr<const be_u16> colors;
};
static_assert(sizeof(TplPalette) == 12);

struct TplDescriptor {
    Ptr<TplImage> image;
    Ptr<TplPalette> palette;  // null for direct colours
};

struct TplFile {
    be_u32 version;
    be_u32 count;
    Ptr<TplDescriptor> descriptors;
};
static_assert(sizeof(TplFile) == 12);

// Turns the file's offsets into addresses, in place; a bound file stays as it is. -> false, and the file has no images,
// when it is damaged: anything in it would lie outside its size.
bool tpl_bind(TplFile* file, u32 size);

// The index counts on from the start after the last image. Null for a file without images.
TplDescriptor* tpl_get_descriptor(TplFile* file, u32 index);
