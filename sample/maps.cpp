#include "guest/stage_maps/breakable_tile_handler.h"
#include "guest/stage_maps/growing_tile_field.h"
#include "guest/stage_maps/resource_file.h"
#include "sample/placements.h"
#include "sample/sprites.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr int kTile = 8;                   // texels; the game shows them twice as large
constexpr int kWidth = 320, kHeight = 30;  // of the map in tiles: eight screens, one screen

// A picture as the numbers of its tiles; 0 is empty.
struct Cells {
    int width, height;
    std::vector<u16> numbers = std::vector<u16>(std::size_t(width * height));

    u16& at(int x, int y) { return numbers[std::size_t(y * width + x)]; }

    void place(Cells part, int left, int top) {
        for (int y = 0; y < part.height; ++y) {
            for (int x = 0; x < part.width && left + x < width; ++x) {
                if (u16 number = part.at(x, y)) at(left + x, top + y) = number;
            }
        }
    }
};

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

// The tiles that a texture holds. The game counts 64 in a row, but shows only the first 32.
class TileSheet {
public:
    Picture picture{kColumns * kTile, kRows * kTile};

    Cells add(const Picture& source) {
        return cells_of(source, [this](const Picture& tile) {
            if (number(count) == BreakableTileHandler::kBreakableTile) ++count;
            if (count == kColumns * kRows) fail("a sheet of tiles is full");
            put(number(count), tile);
            return number(count++);
        });
    }
    void put(u16 number, const Picture& tile) { picture.paste(tile, number % 64 * kTile, number / 64 * kTile); }

private:
    static u16 number(int place) { return u16(place / kColumns * 64 + place % kColumns); }

    static constexpr int kColumns = 32, kRows = 64;
    int count = 1;
};

// Where tiles are solid. Tile 1 is so everywhere.
class MaskSheet {
public:
    MaskSheet() { add(Picture(kTile, kTile, rgb(0xFFFFFF))); }

    Cells add(const Picture& source) {
        return cells_of(source, [this](const Picture& tile) {
            u64 mask = 0;
            for (Colour colour : tile.pixels) mask = mask << 1 | (colour.alpha >= 0.5f);
            return numbers.try_emplace(mask, u16(numbers.size() + 1)).first->second;
        });
    }

    Picture picture() const {
        constexpr int kColumns = 32;
        Picture sheet(kColumns * kTile, (int(numbers.size()) / kColumns + 1) * kTile);
        for (auto [mask, number] : numbers) {
            for (int i = 0; i < kTile * kTile; ++i) {
                int x = number % kColumns * kTile + i % kTile, y = number / kColumns * kTile + i / kTile;
                if (mask >> (kTile * kTile - 1 - i) & 1) sheet.at(x, y) = rgb(0xFFFFFF);
            }
        }
        return sheet;
    }

private:
    std::map<u64, u16> numbers;
};

// How far land reaches into its picture, at equal distances.
using Heights = std::vector<f32>;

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

// Heaped stones, the deepest first. Those that reach over an edge of the picture are the same in all pictures, so that
// any two fit together when the land is as high there.
void draw_land(Picture& picture, const Heights& heights, u32 seed, const Paint& paint, bool hanging = false) {
    constexpr f32 kAcross = 9, kDown = 6;
    constexpr Colour kNight = rgb(0x181030);
    constexpr Paint kDepth{kNight, kNight, kNight};
    Profile height{heights, f32(picture.width)};
    int columns = int(f32(picture.width) / kAcross + 0.5f);
    for (int row = 14; row >= 0; --row) {
        for (int column = 0; column <= columns; ++column) {
            bool edge = column == 0 || column == columns;
            u32 number = u32(edge ? row : row * 100 + column), from = edge ? 1 : seed;
            f32 x = f32(column * picture.width) / f32(columns) + (edge ? 0 : 5 * noise(from, number) - 2.5f);
            f32 radius = 5.5f + 2 * noise(from, number + 5000);
            f32 reach = height(x) - radius * 0.8f - f32(row) * kDown;
            if (reach < -radius) continue;
            f32 dark = std::min(0.75f, f32(row) * 0.16f + (hanging ? 0.2f : 0));
            Point centre{x, hanging ? reach : f32(picture.height) - reach};
            picture.fill(stone(centre, radius, from * 77 + number), mixed(paint, kDepth, dark));
        }
    }
}

void draw_crystals(Picture& picture, Point foot, f32 size, bool hanging = false) {
    for (u32 i = 0; i < 5; ++i) {
        f32 angle = 20 * f32(i) - 40 + 12 * noise(u32(foot.x), i) + (hanging ? 180 : 0);
        f32 length = size * (0.5f + 0.5f * noise(u32(foot.x), 10 + i));
        auto at = [&](f32 x, f32 y) { return foot + turned(Point{x, y}, angle); };
        f32 half = 1.2f + length * 0.09f, shoulder = -length * 0.75f;
        Shape crystal = polygon({at(-half, 2), at(-half, shoulder), at(0, -length), at(half, shoulder), at(half, 2)});
        picture.fill(crystal, rounded(kGlass, half));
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

// Between the noise of two neighbouring numbers.
f32 wave_noise(u32 seed, f32 place) {
    f32 whole = std::floor(place);
    return noise(seed, u32(whole)) + (noise(seed, u32(whole) + 1) - noise(seed, u32(whole))) * (place - whole);
}

struct Light {
    Colour bright, shade, haze;
};

// Mountains with the light on their left and haze at their feet. After a slope they repeat themselves.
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

// The near ground and what is behind it are made of pieces that fit together in any order.
constexpr int kPieceTiles = 20;

using Pieces = std::map<char, Picture>;

Picture floor_piece(const Heights& heights, u32 seed, const Paint& paint = rounded(kRock, 3)) {
    Picture piece(kPieceTiles * kTile, 96);
    draw_land(piece, heights, seed, paint);
    return piece;
}

Picture ceiling_piece(const Heights& heights, u32 seed) {
    Picture piece(kPieceTiles * kTile, 72);
    draw_land(piece, heights, seed, rounded(kRock, 3), true);
    return piece;
}

Pieces floor_pieces() {
    Pieces pieces = {
        {'<', floor_piece({-9, 2, 10, 14, 26, 30, 34}, 3)},
        {'h', floor_piece({34, 40, 30, 24, 32, 42, 34}, 4)},
        {'p', floor_piece({34, 40, 56, 72, 60, 44, 34}, 5)},
        {'c', floor_piece({34, 28, 18, 14, 18, 28, 34}, 6)},
        {'d', floor_piece({34, 26, 22, 22, 22, 26, 34}, 7)},
        {'t', floor_piece({34, 44, 46, 30, 20, 26, 34}, 8)},
    };
    draw_crystals(pieces.at('c'), {68, 86}, 30);
    draw_crystals(pieces.at('c'), {96, 84}, 18);
    draw_dome(pieces.at('d'), {66, 76}, 18);
    draw_dome(pieces.at('d'), {100, 77}, 9);
    draw_tower(pieces.at('t'), {112, 76}, 38);
    return pieces;
}

Pieces ceiling_pieces() {
    Pieces pieces = {
        {'<', ceiling_piece({-9, 0, 12, 14, 20, 16, 22}, 12)},
        {'h', ceiling_piece({22, 18, 12, 14, 12, 18, 22}, 13)},
        {'p', ceiling_piece({22, 28, 44, 62, 40, 24, 22}, 14)},
        {'c', ceiling_piece({22, 14, 10, 12, 10, 16, 22}, 15)},
        {'>', ceiling_piece({22, 16, 18, 12, 6, 0, -9}, 16)},
    };
    draw_crystals(pieces.at('c'), {74, 6}, 26, true);
    return pieces;
}

Pieces middle_pieces() {
    constexpr Paint kDusky = {rgb(0x181030), rgb(0x3C3070), rgb(0x7868B8), 3};
    Pieces pieces = {
        {'<', floor_piece({-9, 0, 4, 12, 16, 22, 26}, 21, kDusky)},
        {'h', floor_piece({26, 34, 48, 40, 30, 32, 26}, 22, kDusky)},
        {'p', floor_piece({26, 36, 40, 66, 84, 46, 26}, 23, kDusky)},
        {'c', floor_piece({26, 20, 24, 30, 40, 30, 26}, 24, kDusky)},
    };
    draw_crystals(pieces.at('c'), {50, 76}, 16);
    return pieces;
}

// Lays pieces side by side, in the order of the letters; a space stays empty.
template<class Sheet>
void lay_out(Cells& cells, Sheet& sheet, const Pieces& pieces, const std::string& order, bool at_top = false) {
    for (auto& [name, picture] : pieces) {
        Cells piece = sheet.add(picture);
        for (std::size_t i = 0; i < order.size(); ++i) {
            if (order[i] == name) cells.place(piece, int(i) * kPieceTiles, at_top ? 0 : kHeight - piece.height);
        }
    }
}

// The far layers, which have a sheet of their own.
struct Scenery {
    Cells foothills{kWidth, kHeight}, peaks{kWidth, kHeight}, planet{kWidth, kHeight};
    TileSheet sheet;

    Scenery(const Light& near, const Light& far) {
        add_land(foothills, mountains({24, 40, 30, 58, 40, 24, 36, 70, 46, 32, 50, 24}, 8, near));
        add_land(peaks, mountains({52, 82, 68, 108, 74, 94, 60, 114, 86, 66, 96, 52}, 3, far));
        Picture picture(176, 104);
        draw_ringed_planet(picture, {88, 52}, 42);
        planet.place(sheet.add(picture), 22, 4);
    }

private:
    void add_land(Cells& layer, const Picture& land) {
        Cells slope = sheet.add(land.part(0, 0, kSlope, kMountainHeight));
        Cells mountains = sheet.add(land.part(kSlope, 0, kMountains, kMountainHeight));
        int top = kHeight - slope.height;
        layer.place(slope, 0, top);
        for (int x = slope.width; x < kWidth; x += mountains.width) layer.place(mountains, x, top);
    }
};

// Places for plants: thick stems with branches, which begin to grow at both ends.
Cells plants() {
    Cells cells{kWidth, kHeight};
    for (int foot = 30; foot < kWidth - 10; foot += 14) {
        int x = foot, lowest = kHeight - 5, highest = lowest - 8 - int(14 * noise(1, u32(foot)));
        for (int y = lowest; y >= highest; --y) {
            int way = noise(2, u32(x * kHeight + y)) < 0.5f ? -1 : 1, length = y % 5 == 0 ? 4 : 1;
            for (int i = 0; i <= length; ++i) cells.at(x + way * i, y) = GrowingTileField::kSiteTile;
            if (y % 3 == 0) x += way;
        }
        cells.at(foot, lowest) = cells.at(x, highest) = GrowingTileField::kStartTile;
    }
    return cells;
}

// Walls of blocks that break away, from the ground to the ceiling. Their ends lie behind the land's edge.
Cells walls(Cells land) {
    Cells cells{kWidth, kHeight};
    for (int x = 50; x < kWidth - 10; ++x) {
        for (int y = 0; y < kHeight && x % 30 < 4; ++y) {
            bool open = land.at(x, y) == 0 || (y > 0 && land.at(x, y - 1) == 0) ||
                        (y + 1 < kHeight && land.at(x, y + 1) == 0);
            if (open) cells.at(x, y) = BreakableTileHandler::kBreakableTile;
        }
    }
    return cells;
}

Picture block() {
    Picture picture(kTile, kTile, kDark.dark);
    picture.fill(box({0.5f, 0.5f}, 7, 7, 1), rounded(kBrass, 2));
    return picture;
}

// Everything little-endian, as the game wants it.
Bytes map_file(u32 stage, u32 width, const std::vector<std::pair<ResourceLayerEntry, Cells>>& layers,
               std::span<const Placement> placements, const Cells& ground) {
    Bytes bytes;
    put(bytes, u32(layers.size()), width, u32(ground.height), u32(0), u64(0), stage, u32(sizeof(ResourceHeader)));
    for (auto& [entry, cells] : layers) put(bytes, entry);
    for (auto& [entry, cells] : layers) for (u16 number : cells.numbers) put(bytes, number);
    put(bytes, u32(placements.size()));
    for (const Placement& p : placements) {
        put(bytes, p.type, p.x / 2, p.y / 2, u16(0), p.param_a, p.param_b, u64(0), p.min_level);
    }
    for (u16 number : ground.numbers) put(bytes, number);
    return bytes;
}

constexpr char kDefinition[] = R"(// The first stage: open space, then the ground of a rocky moon
before
space.map
map
ground.map
colour
58, 44, 108
dots
1, 0
// The layers from the nearest on: name, remark, number of the key that they are drawn with
layers
ground, -, 4
hills, -, 3
foothills, -, 2
peaks, -, 1
planet, -, 1
end
x, 4480
speed
1.5
)";

constexpr char kPlantsDefinition[] = R"(// Plants that grow over the stage, and lightning behind them
map
plants.map
dots
1, 0
layers
plants, -, 4
foothills, -, 2
ground, -, 4
hills, -, 3
end
x, 4480
speed
1
)";

constexpr char kWallsDefinition[] = R"(// Walls to shoot a way through. The foothills are drawn off the screen first
map
walls.map
dots
1, 0
layers
walls, -, 3
ground, -, 4
hills, -, 3
foothills, -, 2, off the screen, 1
peaks, -, 1
planet, -, 1
end
x, 4480
speed
1.5
)";

}  // namespace

void make_maps(GameFiles& files) {
    constexpr u32 kPulsingStage = 3;  // its first two layers take their colours from tables in which lights pulse
    constexpr u32 kGrowingStage = 1, kBreakableStage = 6;
    constexpr Light kEvening{rgb(0x9068A8), rgb(0x4C3C78), rgb(0x7C5088)};
    constexpr Light kFarEvening{rgb(0xC88098), rgb(0x7C5490), rgb(0xB86080)};
    constexpr Light kMorning{rgb(0xD89870), rgb(0x704868), rgb(0xB86868)};
    constexpr Light kFarMorning{rgb(0xF8D098), rgb(0xB87480), rgb(0xE08C78)};

    TileSheet near;
    MaskSheet masks;
    Cells land{kWidth, kHeight}, ground{kWidth, kHeight}, hills{kWidth, kHeight};
    auto floor = floor_pieces(), ceiling = ceiling_pieces();
    const std::string floor_order = "<hcphdtchpdhcpth", ceiling_order = "   <hpcphcph>   ";
    near.put(BreakableTileHandler::kBreakableTile, block());
    lay_out(land, near, floor, floor_order);
    lay_out(land, near, ceiling, ceiling_order, true);
    lay_out(ground, masks, floor, floor_order);
    lay_out(ground, masks, ceiling, ceiling_order, true);
    lay_out(hills, near, middle_pieces(), "<hcphchpchphcphc");
    Scenery evening(kEvening, kFarEvening), morning(kMorning, kFarMorning);

    files.add(2, "near.bmp", bitmap_8(near.picture));
    files.add(2, "evening.bmp", bitmap_own(evening.sheet.picture));  // layers can fade from this one to the next
    files.add(2, "morning.bmp", bitmap_own(morning.sheet.picture));
    files.add(2, "masks.bmp", bitmap_4(masks.picture()));
    files.add(2, "stage0.txt", line_bytes(kDefinition));
    files.add(2, "space.map", map_file(0, 40, {}, {}, Cells{0, 0}));
    files.add(2, "ground.map", map_file(kPulsingStage, kWidth,
                                        {{{0, 0, 100, 100}, land},
                                         {{0, 0, 100, 55}, hills},
                                         {{1, 0, 100, 30}, evening.foothills},
                                         {{1, 0, 100, 18}, evening.peaks},
                                         {{1, 0, 100, 6}, evening.planet}},
                                        kFirstStage, ground));

    files.add(2, "stage1.txt", line_bytes(kPlantsDefinition));
    files.add(2, "plants.map", map_file(kGrowingStage, kWidth,
                                        {{{0, 0, 100, 100}, plants()},
                                         {{2, 0, 100, 30}, evening.foothills},
                                         {{1, 0, 100, 100}, land},
                                         {{1, 0, 100, 55}, hills}},
                                        {}, ground));
    files.add(2, "stage6.txt", line_bytes(kWallsDefinition));
    files.add(2, "walls.map", map_file(kBreakableStage, kWidth,
                                       {{{0, 0, 100, 100}, walls(land)},
                                        {{1, 0, 100, 100}, land},
                                        {{1, 0, 100, 55}, hills},
                                        {{2, 0, 100, 30}, morning.foothills},
                                        {{2, 0, 100, 18}, morning.peaks},
                                        {{2, 0, 100, 6}, morning.planet}},
                                       {}, ground));
}
