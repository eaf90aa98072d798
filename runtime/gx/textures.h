#pragma once

#include "picture.h"
#include "runtime/core/memory.h"

#include <vector>

// The textures that the game draws with, known by the guest address of their texels.

struct TextureKey {
    Address texels;
    u16 width, height;
    u32 format;
    bool operator==(const TextureKey&) const = default;
};

struct Texture {
    ~Texture();

    PictureSize size;
    std::vector<u32> texels;           // decoded, until they are on the graphics card
    GLuint name = 0;                   // there
    std::shared_ptr<Picture> picture;  // a copy of the screen, instead of texels
    u32 draw = 0, unit = 0;            // the latest draw that uses it, and its number there
};

Texture* texture_find(const TextureKey& key);  // decodes its texels when they are new
void texture_put(const TextureKey& key, std::shared_ptr<Picture> picture);

// The texels there are no longer what they were. Textures made of them live on until what was drawn with them has gone
// to OpenGL and textures_free_forgotten is called.
void textures_forget(Address start, u64 size);
void textures_free_forgotten();

GLuint texture_bind_name(Texture& texture);  // moves new texels to the graphics card

// The palettes in texture memory. An indexed texture is drawn with what its region holds at that time.
constexpr u32 kTlutRegions = 32;

struct TlutRegion {
    std::vector<u32> colors = std::vector<u32>(256);  // always whole rows of 256
    s32 row = -1;  // where they are in the batch's palettes; -1: not there yet
};
extern TlutRegion tlut_regions[kTlutRegions];
