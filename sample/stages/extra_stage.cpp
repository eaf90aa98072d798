#include "sample/stages/stage.h"

#include "guest/stage_maps/breakable_tile_handler.h"

// A quarry with walls to shoot a way through. It is reached through an exit in other stages.

namespace {

// The foothills are drawn off the screen first.
constexpr char kDefinition[] = R"(
before
extra1/before.map
map
extra1/way.map
colour
110, 70, 50
dots
1, 0
layers
walls, -, 0
ground, -, 4
hills, -, 0
foothills, -, 2, off-screen, 1
peaks, -, 0
planet, -, 0
end
x, 4480
speed
1
)";

constexpr char kScript[] = R"(
    wait_scroll 600
    create 9 1300 200
    wait_scroll 2600
    create 10 2900 240
    wait_scroll 4300
    alarm 4400 90
    fade_music 120
    end
)";

const std::vector<Placement> kWay = {
    {kDebris, -300, 240, 6, 300},
    {kBonus, 600, 240, 50, 400},
    {kHomer, 700, 240, 30, 300},
    {kChainItem, 1060, 240, 5},
    {kDebris, 1500, 240, 8, 300},
    {kBonus, 1800, 200, 100, 100},
    {kSolidPart, 2000, 240},
    {kDebris, 2060, 240, 8, 400},  // some get stuck on it
    {kRow, 2300, 240, 6, 40},
    {kChainItem, 2500, 300, 5},
    {kDebris, 2900, 240, 10, 300},
    {kBonus, 3100, 300, 200, 60},
    {kExtraLife, 3400, 200, 2},
    {kLine, 3800, 240},
    {kBonus, 4300, 240, 500, 60},
};

constexpr Paint kClay = {rgb(0x3C2030), rgb(0xA06848), rgb(0xF0C890), 3};
constexpr Paint kDuskyClay = {rgb(0x281830), rgb(0x644050), rgb(0xA87868), 3};

Pieces floor_pieces() {
    return {
        {'<', floor_piece({-9, 2, 10, 14, 26, 30, 34}, 121, kClay)},
        {'h', floor_piece({34, 40, 30, 24, 32, 42, 34}, 122, kClay)},
        {'c', floor_piece({34, 28, 18, 14, 18, 28, 34}, 123, kClay)},
    };
}

Pieces ceiling_pieces() {
    return {
        {'<', ceiling_piece({-9, 0, 12, 14, 20, 16, 22}, 126, kClay)},
        {'h', ceiling_piece({22, 18, 12, 14, 12, 18, 22}, 127, kClay)},
        {'>', ceiling_piece({22, 16, 18, 12, 6, 0, -9}, 128, kClay)},
    };
}

Pieces hill_pieces() {
    return {
        {'<', floor_piece({-9, 0, 4, 12, 16, 22, 26}, 131, kDuskyClay)},
        {'h', floor_piece({26, 34, 48, 40, 30, 32, 26}, 132, kDuskyClay)},
    };
}

// Blocks from the ground to the ceiling. Their ends lie behind the land's edge.
Cells walls(const Cells& land) {
    Cells cells;
    for (int x = 50; x < kMapWidth - 50; ++x) {
        for (int y = 0; y < kMapHeight && x % 30 < 4; ++y) {
            bool open = land.at(x, y) == 0 || (y > 0 && land.at(x, y - 1) == 0) ||
                        (y + 1 < kMapHeight && land.at(x, y + 1) == 0);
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

}  // namespace

Stage extra_stage(MaskSheet& masks) {
    constexpr Light kNear{rgb(0xD89870), rgb(0x704868), rgb(0xB86868)};
    constexpr Light kFar{rgb(0xF8D098), rgb(0xB87480), rgb(0xE08C78)};

    Stage stage{6, "THE QUARRY", kDefinition, kScript, kWay};
    TileSheet near;
    near.put(BreakableTileHandler::kBreakableTile, block());
    Cells land = stage.lay_ground(near, masks, {floor_pieces(), "<hchhchhchhchhcc"},
                                  {ceiling_pieces(), "  <hhhhhhhhh>   "});
    Cells hills;
    lay_floor(hills, near, {hill_pieces(), "<hhhhhhhhhhhhhhh"});
    Scenery scenery(kNear, kFar);
    stage.layers = {{0, 100, walls(land)}, {1, 100, land}, {1, 55, hills}, {2, 30, scenery.foothills},
                    {2, 18, scenery.peaks}, {2, 6, scenery.planet}};
    stage.pictures = {{"near", bitmap_8(near.picture)}, {"far", bitmap_own(scenery.sheet.picture)}};
    return stage;
}
