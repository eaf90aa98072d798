#include "tpl.h"

#include "runtime/core/loops.h"
#include "runtime/gx/texture_formats.h"

namespace {

constexpr u32 kVersion = 2142000;

// A file that isn't bound yet: what its pointers hold are offsets.
struct Unbound {
    TplFile* file;
    u32 size;

    template<class T> T* part(const Ptr<T>& offset) const { return at<T>(address_of(file) + offset.address); }
    template<class T> bool holds(const Ptr<T>& offset, u64 bytes) const { return offset.address + bytes <= size; }

    // An image or palette can belong to several descriptors, and is bound with the first.
    template<class T> void bind(Ptr<T>& offset) const {
        if (offset.address < size) offset.address += address_of(file);
    }

    bool is_sound(const TplDescriptor& descriptor) const {
        if (!holds(descriptor.image, sizeof(TplImage))) return false;
        const TplImage* image = part(descriptor.image);
        u64 bytes = texture_bytes(image->format, image->width, image->height);
        if (!bytes || !holds(image->texels, bytes)) return false;

        if (!descriptor.palette) return true;
        if (!holds(descriptor.palette, sizeof(TplPalette))) return false;
        const TplPalette* palette = part(descriptor.palette);
        return holds(palette->colors, palette->entries * sizeof(u16));
    }

    bool is_sound() const {
        if (file->version != kVersion) return false;
        if (!holds(file->descriptors, u64(file->count) * sizeof(TplDescriptor))) return false;
        for (const TplDescriptor& descriptor : each(part(file->descriptors), file->count))
            if (!is_sound(descriptor)) return false;
        return true;
    }
};

}  // namespace

bool tpl_bind(TplFile* file, u32 size) {
    if (size < sizeof(TplFile)) return false;
    if (file->descriptors.address - address_of(file) < size) return file->count > 0;
    Unbound unbound{file, size};
    if (!unbound.is_sound()) {
        file->count = 0;
        return false;
    }
    unbound.bind(file->descriptors);
    for (TplDescriptor& descriptor : each<TplDescriptor>(file->descriptors, file->count)) {
        unbound.bind(descriptor.image);
        unbound.bind(descriptor.image->texels);
        if (!descriptor.palette) continue;
        unbound.bind(descriptor.palette);
        unbound.bind(descriptor.palette->colors);
    }
    return true;
}

TplDescriptor* tpl_get_descriptor(TplFile* file, u32 index) {
    return file->count ? file->descriptors + index % file->count : nullptr;
}
