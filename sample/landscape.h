#pragma once

#include "sample/sprites.h"

#include <set>

// What the maps of the sample's stages are made of: pictures of land and sky, cut into tiles.

constexpr int kTile = 8;                         // texels; the game shows them twice as large
constexpr int kMapWidth = 320, kMapHeight = 30;  // in tiles: eight screens, one screen

// A picture as the numbers of its tiles; 0 is empty.
struct Cells {
    int width = kMapWidth, height = kMapHeight;
    std::vector<u16> numbers = std::vector<u16>(std::size_t(width * height));

    u16& at(int x, int y) { return numbers[std::size_t(y * width + x)]; }
    u16 at(int x, int y) const { return numbers[std::size_t(y * width + x)]; }
    void place(const Cells& part, int left, int top);
};

// The tiles that a texture holds. The game counts 64 in a row, but shows only the first 32.
class TileSheet {
public:
    Picture picture{kColumns * kTile, kRows * kTile};

    Cells add(const Picture& source);
    void place(const Picture& sprite, int column, int row);  // before all tiles: the game's code knows where it is
    void put(u16 number, const Picture& tile) { picture.paste(tile, number % 64 * kTile, number / 64 * kTile); }

private:
    static u16 number(int place) { return u16(place / kColumns * 64 + place % kColumns); }
    std::map<std::vector<u32>, u16> known;  // tiles that look the same are one
    std::set<u16> taken;

    static constexpr int kColumns = 32, kRows = 64;
    int count = 1;
};

// Where tiles are solid. All stages share one sheet. Tile 1 is solid everywhere.
class MaskSheet {
public:
    MaskSheet();

    Cells add(const Picture& source);
    bool is_solid(u16 number, int x, int y) const;
    Picture picture() const;

private:
    std::map<u64, u16> numbers;
    std::vector<u64> masks{0};
};

// How far land reaches into its picture, at equal distances.
using Heights = std::vector<f32>;

// The ground and what is behind it are made of pieces that fit together in any order: those between two edges of the
// same height. Each has a letter.
using Pieces = std::map<char, Picture>;
constexpr int kPieceTiles = 20;

Picture floor_piece(const Heights& heights, u32 seed, const Paint& paint);    // heaped stones
Picture ceiling_piece(const Heights& heights, u32 seed, const Paint& paint);
Picture plated_floor(const Heights& heights, u32 seed, const Paint& paint);   // steps of metal plates, with lamps
Picture plated_ceiling(const Heights& heights, u32 seed, const Paint& paint);

void draw_crystals(Picture& picture, Point foot, f32 size, const Paint& paint, bool hanging = false);
void draw_dome(Picture& picture, Point foot, f32 size);
void draw_tower(Picture& picture, Point foot, f32 height);

// Pieces side by side, in the order of the letters; a space stays empty.
struct Land {
    Pieces pieces;
    std::string order;
};

template<class Sheet, class Place> void lay_out(Sheet& sheet, const Land& land, Place place) {
    for (auto& [name, picture] : land.pieces) {
        Cells piece = sheet.add(picture);
        for (std::size_t i = 0; i < land.order.size(); ++i)
            if (land.order[i] == name) place(piece, int(i) * kPieceTiles);
    }
}

template<class Sheet> void lay_ceiling(Cells& cells, Sheet& sheet, const Land& land) {
    lay_out(sheet, land, [&](const Cells& piece, int left) { cells.place(piece, left, 0); });
}

// So high that the displays don't hide it: its last row stands there three times.
template<class Sheet> void lay_floor(Cells& cells, Sheet& sheet, const Land& land, int bottom = kMapHeight) {
    lay_out(sheet, land, [&](const Cells& piece, int left) {
        for (int end : {bottom, bottom - 1, bottom - 2}) cells.place(piece, left, end - piece.height);
    });
}

// Mountains with the light on their left and haze at their feet.
struct Light {
    Colour bright, shade, haze;
};

// The far layers, which have a sheet of their own. Two of them in different light can fade into each other.
struct Scenery {
    Cells foothills, peaks, planet;
    TileSheet sheet;

    Scenery(const Light& near, const Light& far, int height = kMapHeight);  // of the map
};
