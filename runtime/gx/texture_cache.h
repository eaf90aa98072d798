#pragma once

#include "atlas.h"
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
    TextureKey key;
    Place place;                          // of its texels in the atlas
    std::shared_ptr<GpuPicture> picture;  // or in a copy of the screen
};

struct TextureCache {
    Atlas atlas;

    const Texture* find(const TextureKey& key);  // decodes new texels; null when there is no room left for them
    void put(const TextureKey& key, std::shared_ptr<GpuPicture> picture);
    void forget(Address start, u64 size);  // the texels there are no longer what they were
    void tidy();                           // makes room, once everything is drawn

private:
    std::vector<Texture> textures;
    std::vector<Place> forgotten;  // may still be drawn with
    bool full = false;

    const Texture* decode(const TextureKey& key);
};

extern TextureCache texture_cache;

// The palettes in texture memory. An indexed texture is drawn with what its region holds at that time.
constexpr u32 kTlutRegions = 32;

struct TlutRegion {
    std::vector<u32> colors = std::vector<u32>(256);  // always whole rows of 256
    s32 row = -1;                                     // where they are in the batch's palettes; -1: not there yet
};
extern TlutRegion tlut_regions[kTlutRegions];
