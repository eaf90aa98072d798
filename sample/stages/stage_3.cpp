#include "sample/stages/stage.h"

// Halls of ice, with blocks and pillars in the way.

namespace {

constexpr char kDefinition[] = R"(
before
stage3/before.map
map
stage3/way.map
colour
60, 90, 130
dots
1, 0
layers
ground, -, 4
hills, -, 0
foothills, -, 0
peaks, -, 0
end
x, 4480
speed
1
)";

constexpr char kScript[] = R"(
    wait_scroll 1400
    create 1 2180 400 200
    wait_scroll 3000
    create 2 3760 30 200
    end
)";

const std::vector<Placement> kWay = {
    {kPhasedShooter, -280, 160, 0},
    {kPhasedShooter, -240, 320, 1},
    {kRow, -100, 240, 6, 40},
    {kMarcher, 440, kOnFloor},
    {kMarcher, 520, kOnFloor},
    {kHatch, 620, kOnFloor, 3, 16},
    {kLauncher, 700, kOnFloor},
    {kCloud, 800, 200},
    {kArm, 840, kOnFloor},
    {kPillar, 960, kOnFloor},
    {kPillarAbove, 1120, kOnCeiling},
    {kSineHomer, 1160, 160},
    {kSineHomer, 1200, 320},
    {kBlocks, 1300, 160, 420},
    {kBlocks, 1300, 320, 420},
    {kSolidPart, 1460, 280},
    with_item({kMarcherAbove, 1560, kOnCeiling}),
    {kLid, 1640, kOnFloor, 3, 16},
    {kRestartPoint, 1700, 240, 0, 29},
    {kStrip, 1800, 240, 0, 1900, 60},
    {kLauncher + 1, 1900, kOnCeiling},
    {kPhasedShooter, 2000, 240, 1},
    {kStrongArm, 2080, kOnFloor},
    {kBlocks, 2140, 240, 360},
    {kCloudAbove, 2300, 280},
    {kChainItem, 2400, 240, 4},
    with_item({kMarcher, 2480, kOnFloor}),
    {kPillar, 2600, kOnFloor},
    mirrored({kPillar, 2700, kOnFloor}),
    {kSolidPart, 2800, 200},
    {kExtraLife, 2860, 300, 1},
    {kSplitter, 2900, 240, 2},
    {kLauncher, 3000, kOnFloor},
    {kLauncher + 1, 3060, kOnCeiling},
    {kPhasedShooter, 3160, 160, 0},
    {kPhasedShooter, 3200, 320, 1},
    {kCarrier + 3, 3300, 240},
    {kRestartPoint, 3400, 240, 0, 29},
    {kExit, 3560, 340},
    {kBlocks, 3600, 180, 400},
    {kBlocks, 3700, 300, 440},
    {kCloud, 3900, 240},
    {kLoops, 4060, 240},
    {kMusic, 4880, 240, 10},
    {kSummoner, 4900, 240},
};

constexpr Paint kIce = {rgb(0x284080), rgb(0x70A8D8), rgb(0xF0FFFF), 4};
constexpr Paint kDeepIce = {rgb(0x182858), rgb(0x3C64A8), rgb(0x90C0E8), 4};

Pieces floor_pieces() {
    Pieces pieces = {
        {'<', floor_piece({-9, 2, 8, 18, 24, 28, 28}, 51, kIce)},
        {'h', floor_piece({28, 32, 26, 20, 28, 34, 28}, 52, kIce)},
        {'p', floor_piece({28, 30, 52, 60, 40, 30, 28}, 53, kIce)},
        {'c', floor_piece({28, 18, 12, 12, 16, 24, 28}, 54, kIce)},
    };
    draw_crystals(pieces.at('h'), {40, 72}, 22, kGlass);
    draw_crystals(pieces.at('c'), {56, 86}, 40, kGlass);
    draw_crystals(pieces.at('c'), {110, 80}, 28, kViolet);
    return pieces;
}

Pieces ceiling_pieces() {
    Pieces pieces = {
        {'<', ceiling_piece({-9, 4, 10, 18, 24, 24, 24}, 56, kIce)},
        {'h', ceiling_piece({24, 20, 14, 14, 18, 22, 24}, 57, kIce)},
        {'c', ceiling_piece({24, 16, 10, 10, 12, 18, 24}, 58, kIce)},
        {'>', ceiling_piece({24, 20, 14, 10, 4, 0, -9}, 59, kIce)},
    };
    draw_crystals(pieces.at('h'), {60, 10}, 24, kGlass, true);
    draw_crystals(pieces.at('c'), {50, 6}, 38, kGlass, true);
    draw_crystals(pieces.at('c'), {100, 6}, 26, kGlass, true);
    return pieces;
}

Pieces hill_pieces() {
    Pieces pieces = {
        {'<', floor_piece({-9, 4, 12, 20, 26, 30, 30}, 61, kDeepIce)},
        {'h', floor_piece({30, 42, 50, 40, 34, 30, 30}, 62, kDeepIce)},
        {'c', floor_piece({30, 24, 20, 24, 36, 38, 30}, 63, kDeepIce)},
    };
    draw_crystals(pieces.at('c'), {70, 74}, 46, kDeepIce);
    return pieces;
}

}  // namespace

Stage stage_3(MaskSheet& masks) {
    constexpr Light kNear{rgb(0x7898D0), rgb(0x405890), rgb(0x6080B0)}, kFar{rgb(0xA8C8F0), rgb(0x6080B8), rgb(0x88A8D0)};

    Stage stage{3, "THE HALLS OF ICE", kDefinition, kScript, kWay};
    TileSheet near;
    Cells land = stage.lay_ground(near, masks, {floor_pieces(), "<hcphchhcpchhchc"}, {ceiling_pieces(), " <hchhcchhchc>  "});
    Cells hills;
    lay_floor(hills, near, {hill_pieces(), "<hchhchchhchhchc"});
    Scenery scenery(kNear, kFar);
    stage.layers = {{0, 100, land}, {0, 55, hills}, {1, 30, scenery.foothills}, {1, 18, scenery.peaks}};
    stage.pictures = {{"near", bitmap_8(near.picture)}, {"far", bitmap_own(scenery.sheet.picture)}};
    return stage;
}
