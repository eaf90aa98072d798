#include "sample/stages/stage.h"

#include "guest/stage_maps/growing_tile_field.h"

// A gorge that is overgrown as one flies through it, with lightning behind the hills.

namespace {

constexpr char kDefinition[] = R"(
before
stage2/before.map
map
stage2/way.map
colour
36, 76, 60
dots
1, 0
layers
plants, -, 4
foothills, -, 0
ground, -, 4
hills, -, 0
end
x, 4480
speed
1
)";

constexpr char kScript[] = R"(
    if_stage thunder 0 > 500  // the player comes back later on the way
    wait_scroll -300
    wide_text 5 3 "Whatever is cut grows again." 0.0
    move 5 9999 40 0
    wait_text 5
    wait 100
    colour 5 255 255 255 0 20
    wait 20
    delete 5

thunder:
    wait 300
    sound 6
    if_stage thunder 0 < 4100
    wait_scroll 4340
    wide_text 5 3 "Its arms draw back\nto strike." 0.0
    move 5 64 84 0
    wait 240
    delete 5

    // The large enemy stops the stage. When it moves on, that one has gone.
    wait_scroll 4405
    music 5
    end
)";

const std::vector<Placement> kWay = {
    {kHomer, -280, 180, 20, 400},
    {kHomer, -240, 300, 20, 400},
    {kLoops, -80, 60},
    {kHopper, 420, kOnFloor},
    {kHopper, 560, kOnFloor},
    {kSineHomer, 640, 240},
    {kRestartPoint, 700, 240, 0, 29},
    {kSplitter, 800, 200, 2},
    with_item({kHopper, 900, kOnFloor}),
    {kJumper, 1040, kOnFloor},
    {kWaveEnemy, 1120, 240},
    {kWaveEnemy, 1240, 472},  // out of the ground
    {kHatch, 1280, kOnFloor, 3, 20},
    {kChainItem, 1360, 200, 3},
    {kPartChain, 1500, 240},
    {kRestartPoint, 1700, 240, 0, 29},
    {kHopperAbove, 1800, kOnCeiling},
    {kJumperAbove, 1900, kOnCeiling},
    {kSeeker, 1980, 160},
    {kSeeker, 1980, 320},
    {kChildBearer, 2100, 240},
    with_item({kJumper, 2240, kOnFloor}),
    {kHatch, 2400, kOnFloor, 4, 20},
    {kRestartPoint, 2500, 240, 0, 29},
    {kSplitter, 2500, 280, 3},
    {kWaveEnemy, 2620, 200},
    {kWaveEnemy, 2660, 280},
    {kExtraLife, 2800, 240, 1},
    {kPartChain + 1, 2900, 240},
    {kHopper, 3060, kOnFloor},
    from_level(10, {kHopper, 3120, kOnFloor}),
    {kRestartPoint, 3300, 240, 0, 29},
    {kTwoWaves, 3560, 240, 80},
    {kExit, 3700, 120},
    {kHomer, 3700, 160, 10, 500},
    {kHomer, 3700, 320, 10, 500},
    with_item({kLoops, 3900, 60}),
    {kSplitter, 4100, 240, 3},
    {kWaveEnemy, 4260, 180},
    {kWaveEnemy, 4300, 300},
    {kRow, 4480, 200, 5, 40},
    from_level(10, {kRow, 4480, 280, 5, 40}),
    {kMusic, 4780, 240, 10},
    {kSegmentEnemy, 4800, 240},
};

constexpr Paint kMoss = {rgb(0x183028), rgb(0x4C7850), rgb(0xC0E098), 3};
constexpr Paint kDuskyMoss = {rgb(0x102030), rgb(0x28504C), rgb(0x68A080), 3};

Pieces floor_pieces() {
    Pieces pieces = {
        {'<', floor_piece({-9, 4, 16, 20, 18, 26, 30}, 31, kMoss)},
        {'h', floor_piece({30, 38, 46, 36, 24, 26, 30}, 32, kMoss)},
        {'v', floor_piece({30, 20, 12, 10, 14, 22, 30}, 33, kMoss)},
        {'p', floor_piece({30, 34, 60, 66, 48, 34, 30}, 34, kMoss)},
        {'>', floor_piece({30, 26, 24, 14, 16, 4, -9}, 35, kMoss)},
    };
    draw_crystals(pieces.at('v'), {60, 88}, 26, kPink);
    draw_crystals(pieces.at('v'), {104, 86}, 16, kFire);
    return pieces;
}

Pieces ceiling_pieces() {
    return {
        {'<', ceiling_piece({-9, 4, 10, 16, 22, 20, 20}, 36, kMoss)},
        {'h', ceiling_piece({20, 28, 22, 14, 16, 24, 20}, 37, kMoss)},
        {'p', ceiling_piece({20, 16, 30, 50, 38, 22, 20}, 38, kMoss)},
        {'>', ceiling_piece({20, 22, 16, 12, 4, 0, -9}, 39, kMoss)},
    };
}

Pieces hill_pieces() {
    return {
        {'<', floor_piece({-9, 6, 14, 20, 28, 30, 32}, 41, kDuskyMoss)},
        {'h', floor_piece({32, 44, 56, 44, 36, 30, 32}, 42, kDuskyMoss)},
        {'p', floor_piece({32, 30, 50, 76, 70, 44, 32}, 43, kDuskyMoss)},
    };
}

// Places for plants: thick stems with branches, which begin to grow at both ends. The first are low, for a leaf kills
// as soon as it sprouts.
Cells plants() {
    Cells cells;
    for (int foot = 40; foot < kMapWidth - 80; foot += 20) {
        int x = foot, lowest = kMapHeight - 5, highest = lowest - 4 - int(6 * noise(1, u32(foot)) * foot / kMapWidth);
        for (int y = lowest; y >= highest; --y) {
            int way = noise(2, u32(x * kMapHeight + y)) < 0.5f ? -1 : 1, length = y % 5 == 0 ? 4 : 1;
            for (int i = 0; i <= length; ++i) cells.at(x + way * i, y) = GrowingTileField::kSiteTile;
            if (y % 3 == 0) x += way;
        }
        cells.at(foot, lowest) = cells.at(x, highest) = GrowingTileField::kStartTile;
    }
    return cells;
}

}  // namespace

Stage stage_2(MaskSheet& masks) {
    constexpr Light kStorm{rgb(0x588078), rgb(0x284850), rgb(0x386868)};
    constexpr Light kFarStorm{rgb(0x78A090), rgb(0x386068), rgb(0x508078)};
    constexpr Light kFlash{rgb(0xF0FFE8), rgb(0x70A898), rgb(0xA0D8C0)};

    Stage stage{2, "THE GREEN GORGE", kDefinition, kScript, kWay};
    TileSheet near;
    Cells land = stage.lay_ground(near, masks, {floor_pieces(), "<hvphvvphhvp>   "},
                                  {ceiling_pieces(), "    <hphhp>     "});
    Cells hills;
    lay_floor(hills, near, {hill_pieces(), "<hphhpphhphpphhp"});
    Scenery storm(kStorm, kFarStorm), flash(kFlash, kFlash);
    stage.layers = {{0, 100, plants()}, {2, 30, storm.foothills}, {1, 100, land}, {1, 55, hills}};
    stage.pictures = {{"near", bitmap_8(near.picture)},
                      {"far", bitmap_own(storm.sheet.picture)},
                      {"flash", bitmap_own(flash.sheet.picture)}};
    return stage;
}
