/*
 * Keeps the textures found by key until their memory changes. Texels are decoded when a key is
 * first asked for and go to the graphics card at the first texture_bind_name(); a texture made
 * from a picture uses the picture's name instead. textures_forget() moves textures aside rather
 * than deleting them, so pointers handed out stay good until textures_free_forgotten().
 */
#include "textures.h"

#include "runtime/core/log.h"
#include "texture_formats.h"

#include <algorithm>

TlutRegion tlut_regions[kTlutRegions];

namespace {

constexpr u32 kLargestSide = 1024;

struct Entry {
    TextureKey key;
    u64 end;
    std::unique_ptr<Texture> texture;
};

std::vector<Entry> entries;
std::vector<std::unique_ptr<Texture>> forgotten;

std::unique_ptr<Texture> decode(const TextureKey& key) {
    auto texture = std::make_unique<Texture>();
    u64 bytes = texture_bytes(key.format, key.width, key.height);
    if (!bytes || std::max(key.width, key.height) > kLargestSide || !memory_contains(key.texels, bytes)) {
        // The caller still gets a texture, one zero texel, and its entry keeps the message from
        // repeating at the next texture_find().
        log_line("[tex] no texture of format %u, %u x %u, at %08X", key.format, key.width, key.height, key.texels);
        texture->size = {1, 1};
        texture->texels.resize(1);
        return texture;
    }
    texture->size = {key.width, key.height};
    texture->texels.resize(key.width * key.height);
    decode_texture(key.format, key.width, key.height, at<u8>(key.texels), texture->texels.data());
    return texture;
}

// The pointer stays valid when the vector grows, since the entry owns the texture on the heap.
Texture* add(const TextureKey& key, std::unique_ptr<Texture> texture) {
    u64 end = key.texels + texture_bytes(key.format, key.width, key.height);
    return entries.emplace_back(Entry{key, end, std::move(texture)}).texture.get();
}

}  // namespace

Texture::~Texture() {
    // Needs a current OpenGL context. A texture made from a picture has name 0, and the picture
    // looks after its own.
    if (name) gl::DeleteTextures(1, &name);
}

Texture* texture_find(const TextureKey& key) {
    for (Entry& entry : entries)
        if (entry.key == key) return entry.texture.get();
    return add(key, decode(key));
}

void texture_put(const TextureKey& key, std::shared_ptr<Picture> picture) {
    textures_forget(key.texels, texture_bytes(key.format, key.width, key.height));
    auto texture = std::make_unique<Texture>();
    texture->size = picture->size;
    texture->picture = std::move(picture);
    add(key, std::move(texture));
}

void textures_forget(Address start, u64 size) {
    for (std::size_t i = 0; i < entries.size();) {
        if (entries[i].key.texels >= start + size || entries[i].end <= start) {
            ++i;
            continue;
        }
        forgotten.push_back(std::move(entries[i].texture));
        // The last entry fills the gap and i stays put, so that the moved entry is checked as
        // well; the order of entries is lost.
        entries[i] = std::move(entries.back());
        entries.pop_back();
    }
}

void textures_free_forgotten() { forgotten.clear(); }

GLuint texture_bind_name(Texture& texture) {
    if (texture.picture) return texture.picture->texture;
    // A name other than 0 means that the texels have been uploaded.
    if (texture.name) return texture.name;
    gl::GenTextures(1, &texture.name);
    gl::BindTexture(GL_TEXTURE_2D, texture.name);
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.size.width, texture.size.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   texture.texels.data());
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    texture.texels = {};
    return texture.name;
}
