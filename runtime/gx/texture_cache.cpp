/*
 * Remembers what a texture key is drawn with: texels decoded into the atlas, or a picture handed
 * to put(). forget() drops entries whose memory changed, but their atlas places are freed in
 * tidy(), after the draws that read them. A pointer from find() holds until the next change to the
 * list, as the textures lie in a vector.
 */
#include "texture_cache.h"

#include "runtime/core/log.h"
#include "texture_formats.h"

#include <algorithm>
#include <utility>

TextureCache texture_cache;
TlutRegion tlut_regions[kTlutRegions];

static bool can_decode(const TextureKey& key) {
    constexpr u32 kLargestSide = 1024;
    u64 bytes = texture_bytes(key.format, key.width, key.height);
    return bytes && std::max(key.width, key.height) <= kLargestSide && memory_contains(key.texels, bytes);
}

const Texture* TextureCache::decode(const TextureKey& key) {
    // An impossible key still gets an entry, a single zero texel, if the atlas has room, so the
    // next find() does not log the message again.
    bool sound = can_decode(key);
    u16 width = sound ? key.width : 1, height = sound ? key.height : 1;
    std::vector<u32> texels(std::size_t(width) * height);
    if (sound) decode_texture(key.format, width, height, at<u8>(key.texels), texels.data());
    else log_line("[tex] no texture of format %u, %u x %u, at %08X", key.format, key.width, key.height, key.texels);

    std::optional<Place> place = atlas.add(width, height, std::move(texels));
    full = !place;
    return place ? &textures.emplace_back(Texture{key, *place}) : nullptr;
}

const Texture* TextureCache::find(const TextureKey& key) {
    auto found = std::find_if(textures.begin(), textures.end(), [&](const Texture& t) { return t.key == key; });
    return found != textures.end() ? &*found : decode(key);
}

void TextureCache::put(const TextureKey& key, std::shared_ptr<GpuPicture> picture) {
    forget(key.texels, texture_bytes(key.format, key.width, key.height));
    PictureSize size = picture->size;
    textures.push_back({key, {0, 0, u16(size.width), u16(size.height)}, std::move(picture)});
}

void TextureCache::forget(Address start, u64 size) {
    std::erase_if(textures, [&](const Texture& t) {
        u64 end = t.key.texels + texture_bytes(t.key.format, t.key.width, t.key.height);
        // Touching is not overlapping: a texture that ends at 0x120 survives a change from 0x120
        // on.
        if (t.key.texels >= start + size || end <= start) return false;
        if (!t.picture) forgotten.push_back(t.place);
        return true;
    });
}

void TextureCache::tidy() {
    // After decode() found no room, all decoded textures are dropped and the atlas starts over,
    // which frees the forgotten places too.
    if (std::exchange(full, false)) {
        std::erase_if(textures, [](const Texture& t) { return !t.picture; });
        atlas.empty();
    } else {
        for (Place place : forgotten) atlas.remove(place);
    }
    forgotten.clear();
}
