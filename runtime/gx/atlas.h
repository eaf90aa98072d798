#pragma once

#include "gl.h"
#include "runtime/core/types.h"

#include <optional>
#include <vector>

// One large texture that holds those of the game, so that a single draw call can use any of them.

struct Place {
    u16 x, y, width, height;
};

struct Atlas {
    std::optional<Place> add(u16 width, u16 height, std::vector<u32> texels);  // nothing when it is full
    void remove(Place place);  // once nothing that is still to be drawn uses it
    void empty();              // makes it larger when it was full of textures in use
    GLuint texture();          // with all texels that were added

private:
    static constexpr u32 kWidth = 4096, kLargestHeight = 8192;

    struct Shelf {
        u32 top, height, filled;
    };
    struct Upload {
        Place place;
        std::vector<u32> texels;
    };

    u32 height = 2048, height_on_card = 0;
    u64 area_in_use = 0;
    std::vector<Shelf> shelves;
    std::vector<Place> gaps;  // left by removed textures, for others of the same size
    std::vector<Upload> uploads;
    GLuint name = 0;

    std::optional<Place> find_place(u16 width, u16 height);
};
