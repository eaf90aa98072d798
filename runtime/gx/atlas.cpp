#include "atlas.h"

#include <algorithm>

std::optional<Place> Atlas::find_place(u16 width, u16 wanted_height) {
    auto gap =
        std::find_if(gaps.begin(), gaps.end(), [&](Place p) { return p.width == width && p.height == wanted_height; });
    if (gap != gaps.end()) {
        Place place = *gap;
        gaps.erase(gap);
        return place;
    }
    auto shelf = std::find_if(shelves.begin(), shelves.end(), [&](const Shelf& s) {
        return s.height >= wanted_height && s.height <= wanted_height * 2u && s.filled + width <= kWidth;
    });
    if (shelf == shelves.end()) {
        u32 top = shelves.empty() ? 0 : shelves.back().top + shelves.back().height;
        if (top + wanted_height > height) return {};
        shelf = shelves.insert(shelves.end(), {top, wanted_height, 0});
    }
    Place place{u16(shelf->filled), u16(shelf->top), width, wanted_height};
    shelf->filled += width;
    return place;
}

std::optional<Place> Atlas::add(u16 width, u16 wanted_height, std::vector<u32> texels) {
    std::optional<Place> place = find_place(width, wanted_height);
    if (!place) return {};
    area_in_use += u64(width) * wanted_height;
    uploads.push_back({*place, std::move(texels)});
    return place;
}

void Atlas::remove(Place place) {
    area_in_use -= u64(place.width) * place.height;
    gaps.push_back(place);
}

void Atlas::empty() {
    if (area_in_use * 2 > u64(kWidth) * height) height = std::min(height * 2, kLargestHeight);
    area_in_use = 0;
    shelves.clear();
    gaps.clear();
    uploads.clear();
}

GLuint Atlas::texture() {
    if (!name) gl::GenTextures(1, &name);
    gl::BindTexture(GL_TEXTURE_2D, name);
    if (height_on_card != height) {
        gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, kWidth, GLsizei(height), 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        height_on_card = height;
    }
    for (const Upload& upload : uploads)
        gl::TexSubImage2D(GL_TEXTURE_2D, 0, upload.place.x, upload.place.y, upload.place.width, upload.place.height,
                          GL_RGBA, GL_UNSIGNED_BYTE, upload.texels.data());
    uploads.clear();
    return name;
}
