#include "sample/landscape.h"

#include "guest/stage_maps/breakable_tile_handler.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Colour kNight = rgb(0x181030);
constexpr Paint kDepth{kNight, kNight, kNight};

template<class Number> Cells cells_of(const Picture& picture, Number number_of) {
    Cells cells{picture.width / kTile, picture.height / kTile};
    for (int y = 0; y < cells.height; ++y) {
        for (int x = 0; x < cells.width; ++x) {
            Picture tile = picture.part(x * kTile, y * kTile, kTile, kTile);
            bool empty = std::all_of(tile.pixels.begin(), tile.pixels.end(), [](Colour c) { return c.alpha < 0.5f; });
            if (!empty) cells.at(x, y) = number_of(tile);
        }
    }
    return cells;
}

struct Profile {
    Heights heights;
    f32 width;

    f32 operator()(f32 x) const {
        f32 place = std::clamp(x / width, 0.0f, 0.9999f) * f32(heights.size() - 1);
        std::size_t i = std::size_t(place);
        return heights[i] + (heights[i + 1] - heights[i]) * (place - f32(i));
    }
};

Shape stone(Point centre, f32 radius, u32 seed) {
    std::vector<Point> corners;
    for (u32 i = 0; i < 7; ++i) {
        f32 angle = (f32(i) + 0.6f * noise(seed, i)) * 360 / 7;
        corners.push_back(centre + turned(Point{radius * (0.8f + 0.3f * noise(seed, 10 + i)), 0}, angle));
    }
    return polygon(corners, 0.5f);
}

// Deep inside the land the stones repeat themselves, so that few tiles are enough for all of them.
Picture deep_rock(const Paint& paint) {
    constexpr int kColumns = 4, kRows = 4;
    constexpr f32 kAcross = 10, kDown = 6;
    Picture rock(kColumns * int(kAcross), kRows * int(kDown), paint.dark);
    for (u32 i = 0; i < kColumns * kRows; ++i) {
        f32 column = f32(i % kColumns) + 0.7f * noise(41, i), row = f32(i / kColumns) + 0.5f * noise(42, i);
        Point centre{column * kAcross, row * kDown};
        for (f32 y : {-1, 0, 1}) {
            for (f32 x : {-1, 0, 1}) {
                Point copy = centre + Point{x * f32(rock.width), y * f32(rock.height)};
                rock.fill(stone(copy, 5.5f + 2 * noise(43, i), 44 + i), paint);
            }
        }
    }
    return rock;
}

// Heaped stones, the deepest first. Those that reach over an edge of the picture are the same in all pictures, so that
// any two fit together when the land is as high there.
void draw_land(Picture& picture, const Heights& heights, u32 seed, const Paint& paint, bool hanging) {
    constexpr f32 kAcross = 9, kDown = 6;
    constexpr int kRows = 7;
    constexpr f32 kDarkest = 0.75f;
    Profile height{heights, f32(picture.width)};
    int columns = int(f32(picture.width) / kAcross + 0.5f);
    const Picture rock = deep_rock(mixed(paint, kDepth, kDarkest));
    for (int x = 0; x < picture.width; ++x) {
        for (int y = 0; y < int(height(f32(x))) - kRows * int(kDown) + 8; ++y) {
            int row = hanging ? y : picture.height - 1 - y;
            picture.at(x, row) = rock.at(x % rock.width, hanging ? y % rock.height : rock.height - 1 - y % rock.height);
        }
    }
    for (int row = kRows - 1; row >= 0; --row) {
        for (int column = 0; column <= columns; ++column) {
            bool edge = column == 0 || column == columns;
            u32 number = u32(edge ? row : row * 100 + column), from = edge ? 1 : seed;
            f32 x = f32(column * picture.width) / f32(columns) + (edge ? 0 : 5 * noise(from, number) - 2.5f);
            f32 radius = 5.5f + 2 * noise(from, number + 5000);
            f32 reach = height(x) - radius * 0.8f - f32(row) * kDown;
            if (reach < -radius) continue;
            f32 dark = std::min(kDarkest, f32(row) * 0.16f + (hanging ? 0.2f : 0));
            Point centre{x, hanging ? reach : f32(picture.height) - reach};
            picture.fill(stone(centre, radius, from * 77 + number), mixed(paint, kDepth, dark));
        }
    }
}

// Every other column has a lamp, and some of the plates below have vents.
void draw_plates(Picture& picture, const Heights& heights, u32 seed, const Paint& paint, bool hanging) {
    constexpr int kAcross = 16, kDown = 12, kStep = 4;
    Profile height{heights, f32(picture.width)};
    for (int x = 0; x < picture.width; x += kAcross) {
        int reach = int(height(f32(x + kAcross / 2))) / kStep * kStep;
        for (int down = 0; down < reach; down += kDown) {
            f32 top = f32(hanging ? reach - down - kDown : picture.height - reach + down);
            f32 dark = std::min(0.75f, f32(down / kDown) * 0.2f + (hanging ? 0.2f : 0));
            Point corner{f32(x), top};
            picture.fill(box(corner, kAcross, kDown, 1), mixed(rounded(paint, 2), kDepth, dark));
            if (down == 0) {
                if (x / kAcross % 2) picture.fill(box(corner + Point{5, hanging ? 7.0f : 3.0f}, 6, 2), kFire.middle);
            } else if (noise(seed, u32(x + down)) < 0.4f) {
                for (f32 y : {3.0f, 6.0f}) picture.fill(box(corner + Point{4, y}, 8, 1.5f), kNight);
            }
        }
    }
}

// Between the noise of two neighbouring numbers.
f32 wave_noise(u32 seed, f32 place) {
    f32 whole = std::floor(place);
    return noise(seed, u32(whole)) + (noise(seed, u32(whole) + 1) - noise(seed, u32(whole))) * (place - whole);
}

// After a slope they repeat themselves.
constexpr int kSlope = 128, kMountains = 512, kMountainHeight = 128;

Picture mountains(const Heights& heights, u32 seed, const Light& light) {
    constexpr f32 kHazeSteps = 16, kHazeHeight = 100;
    Picture picture(kSlope + kMountains, kMountainHeight);
    Profile land{heights, kMountains};
    auto height = [&](f32 x) {
        return x < kSlope ? (heights[0] + 9) * x / kSlope - 9 : land(std::fmod(x - kSlope, f32(kMountains)));
    };
    for (int x = 0; x < picture.width; ++x) {
        int from_seam = std::min(std::abs(x - kSlope), picture.width - x);
        f32 rough = std::min(1.0f, f32(from_seam) / 16);
        f32 jags = 7 * wave_noise(seed, f32(x) / 7) + 2 * wave_noise(seed + 1, f32(x) / 2);
        int top = int(height(f32(x)) + rough * jags);
        for (int depth = 0; depth < top; ++depth) {
            f32 folds = 26 * wave_noise(seed + 2, f32(depth) / 9) - 13;
            folds += rough * (12 * wave_noise(seed + 3, f32(x + depth) / 12) - 6);
            f32 across = f32(x) + folds * std::min(1.0f, f32(depth) / 16);
            Colour colour = height(across + 1) > height(across - 1) ? light.bright : light.shade;
            f32 haze = std::floor(std::min(0.9f, f32(depth) / kHazeHeight) * kHazeSteps) / kHazeSteps;
            picture.at(x, picture.height - top + depth) = mix(colour, light.haze, haze);
        }
    }
    return picture;
}

}  // namespace

void Cells::place(const Cells& part, int left, int top) {
    for (int y = 0; y < part.height; ++y) {
        for (int x = 0; x < part.width && left + x < width; ++x) {
            if (u16 number = part.at(x, y)) at(left + x, top + y) = number;
        }
    }
}

Cells TileSheet::add(const Picture& source) {
    return cells_of(source, [this](const Picture& tile) {
        std::vector<u32> look;
        for (Colour c : tile.pixels) {
            SourceColour colour = source_colour(c);
            look.push_back(u32(c.alpha >= 0.5f) << 24 | colour.red << 16 | colour.green << 8 | colour.blue);
        }
        if (auto found = known.find(look); found != known.end()) return found->second;
        while (number(count) == BreakableTileHandler::kBreakableTile || taken.count(number(count))) ++count;
        if (count == kColumns * kRows) fail("a sheet of tiles is full");
        put(number(count), tile);
        return known[look] = number(count++);
    });
}

void TileSheet::place(const Picture& sprite, int column, int row) {
    picture.paste(sprite, column * kTile, row * kTile);
    for (int y = row; y * kTile < row * kTile + sprite.height; ++y)
        for (int x = column; x * kTile < column * kTile + sprite.width; ++x) taken.insert(u16(y * 64 + x));
}

MaskSheet::MaskSheet() { add(Picture(kTile, kTile, rgb(0xFFFFFF))); }

Cells MaskSheet::add(const Picture& source) {
    return cells_of(source, [this](const Picture& tile) {
        u64 mask = 0;
        for (int i = 0; i < kTile * kTile; ++i) mask |= u64(tile.pixels[std::size_t(i)].alpha >= 0.5f) << i;
        auto [found, is_new] = numbers.try_emplace(mask, u16(masks.size()));
        if (is_new) masks.push_back(mask);
        return found->second;
    });
}

bool MaskSheet::is_solid(u16 number, int x, int y) const { return masks[number] >> (y * kTile + x) & 1; }

Picture MaskSheet::picture() const {
    constexpr int kColumns = 32;
    Picture sheet(kColumns * kTile, (int(masks.size()) / kColumns + 1) * kTile);
    for (int number = 1; number < int(masks.size()); ++number) {
        for (int i = 0; i < kTile * kTile; ++i) {
            int x = i % kTile, y = i / kTile;
            if (!is_solid(u16(number), x, y)) continue;
            sheet.at(number % kColumns * kTile + x, number / kColumns * kTile + y) = rgb(0xFFFFFF);
        }
    }
    return sheet;
}

void draw_crystals(Picture& picture, Point foot, f32 size, const Paint& paint, bool hanging) {
    for (u32 i = 0; i < 5; ++i) {
        f32 angle = 20 * f32(i) - 40 + 12 * noise(u32(foot.x), i) + (hanging ? 180 : 0);
        f32 length = size * (0.5f + 0.5f * noise(u32(foot.x), 10 + i));
        auto at = [&](f32 x, f32 y) { return foot + turned(Point{x, y}, angle); };
        f32 half = 1.2f + length * 0.09f, shoulder = -length * 0.75f;
        Shape crystal = polygon({at(-half, 2), at(-half, shoulder), at(0, -length), at(half, shoulder), at(half, 2)});
        picture.fill(crystal, rounded(paint, half));
    }
}

void draw_dome(Picture& picture, Point foot, f32 size) {
    picture.fill(cut(circle(foot, size), box(foot + Point{-size, 0}, 2 * size, size)), rounded(kSteel, size * 0.6f));
    picture.fill(box(foot + Point{-size - 2, -3}, 2 * size + 4, 9, 1.5f), rounded(kDark, 2));
    for (f32 x = 3 - size; x < size - 1; x += 6) picture.fill(box(foot + Point{x, -1}, 3, 2), kFire.middle);
}

void draw_tower(Picture& picture, Point foot, f32 height) {
    auto at = [&](f32 x, f32 y) { return foot + Point{x, y}; };
    picture.fill(polygon({at(-7, 4), at(-4, -height), at(4, -height), at(7, 4)}), rounded(kSteel, 3));
    picture.fill(box(at(-7, -height - 6), 14, 7, 2), rounded(kBrass, 2.5f));
    for (f32 y = 6 - height; y < 0; y += 8) picture.fill(box(at(-1.5f, y), 3, 3), kFire.middle);
}

// With room for what stands on the land.
static Picture piece_for(const Heights& heights, int least_height) {
    f32 highest = *std::max_element(heights.begin(), heights.end());
    return {kPieceTiles * kTile, std::max(least_height, (int(highest) / kTile + 2) * kTile)};
}

Picture floor_piece(const Heights& heights, u32 seed, const Paint& paint) {
    Picture piece = piece_for(heights, 96);
    draw_land(piece, heights, seed, paint, false);
    return piece;
}

Picture ceiling_piece(const Heights& heights, u32 seed, const Paint& paint) {
    Picture piece = piece_for(heights, 72);
    draw_land(piece, heights, seed, paint, true);
    return piece;
}

Picture plated_floor(const Heights& heights, u32 seed, const Paint& paint) {
    Picture piece = piece_for(heights, 96);
    draw_plates(piece, heights, seed, paint, false);
    return piece;
}

Picture plated_ceiling(const Heights& heights, u32 seed, const Paint& paint) {
    Picture piece = piece_for(heights, 72);
    draw_plates(piece, heights, seed, paint, true);
    return piece;
}

static void add_mountains(Cells& layer, TileSheet& sheet, const Picture& land) {
    Cells slope = sheet.add(land.part(0, 0, kSlope, kMountainHeight));
    Cells mountains = sheet.add(land.part(kSlope, 0, kMountains, kMountainHeight));
    int top = kMapHeight - slope.height;
    layer.place(slope, 0, top);
    for (int x = slope.width; x < layer.width; x += mountains.width) layer.place(mountains, x, top);
}

Scenery::Scenery(const Light& near, const Light& far, int height)
    : foothills{kMapWidth, height}, peaks{kMapWidth, height}, planet{kMapWidth, height} {
    add_mountains(foothills, sheet, mountains({24, 40, 30, 58, 40, 24, 36, 70, 46, 32, 50, 24}, 8, near));
    add_mountains(peaks, sheet, mountains({52, 82, 68, 108, 74, 94, 60, 114, 86, 66, 96, 52}, 3, far));
    Picture picture(176, 104);
    draw_ringed_planet(picture, {88, 52}, 42);
    planet.place(sheet.add(picture), 22, 4);
}
