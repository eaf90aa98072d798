#include "sample/stages/stage.h"

// Halls of ice, with blocks and arches in the way. In its middle the stage leads down, where the view is free to
// follow.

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
ridges, -, 0
foothills, -, 0
peaks, -, 0
end
x, 4480
speed
1
)";

constexpr char kScript[] = R"(
    if_stage last_part 0 > 2300  // the player comes back later on the way
    wait_scroll 1500
    create 1 2240 600 200
    wait_scroll 2300
    create 2 3040 300 200
last_part:
    wait_scroll 4100  // the large enemy has its pictures where the blocks have theirs
    sheet 4 "2#sprites9.bmp"
    sheet 5 "2#sprites10.bmp"
    wait_scroll 4300
fight:
    yield
    if_event 0 fight  // it lives
    fade_music 120
    wait_scroll 4335  // it has gone, and the stage moves on
    music 5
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
    {kRestartPoint, 700, 240, 0, 29},
    with_item({kVent, 800, kOnFloor}),
    {kArm, 860, kOnFloor},
    {kArch, 960, kOnFloor},
    {kArchAbove, 1120, kOnCeiling},
    {kSineHomer, 1160, 160},
    {kSineHomer, 1200, 320},
    {kBlocks, 1300, 200, 420},

    // Down
    {kView, 1000, 240, 0, 45, 60},
    with_item({kMarcherAbove, 1560, kOnCeiling}),
    {kRestartPoint, 1580, 460, 0, 44},
    {kLidAbove, 1840, kOnCeiling, 3, 16},
    {kLauncherAbove, 1900, kOnCeiling},
    {kSolidPart, 2120, 480},
    {kPhasedShooter, 2280, 440, 1},
    {kStrongArmAbove, 2360, kOnCeiling},
    {kVentAbove, 2440, kOnCeiling},
    {kChainItem, 2480, 440, 4},
    {kRestartPoint, 2500, 460, 0, 44},
    with_item({kMarcher, 2520, kOnFloor}),
    {kArch, 2600, kOnFloor},
    mirrored({kArch, 2700, kOnFloor}),
    {kBlocks, 2800, 460, 360},
    {kExtraLife, 2860, 540, 1},

    // And up again
    {kView, 3040, 240, 0, 30, 180},
    {kLauncher, 3060, kOnFloor},
    {kSplitter, 3140, 160, 2},
    {kSplitter, 3180, 300, 2},
    {kRestartPoint, 3240, 240, 0, 29},  // no block enters after it: at the large enemy their pictures are gone
    {kCarrier + 3, 3400, 240},
    {kPhasedShooter, 3500, 160, 0},
    {kPhasedShooter, 3540, 320, 1},
    {kExit, 3700, 100},
    {kBlocks, 3800, 180, 400},
    {kBlocks, 3860, 300, 440},
    {kVent, 4000, kOnFloor},
    {kLoops, 4100, 80},
    with_item({kPhasedShooter, 4240, 160, 0}),
    with_item({kPhasedShooter, 4280, 320, 1}),
    {kMusic, 4880, 240, 10},
    {kSummoner, 4900, 240},
};

constexpr Paint kIce = {rgb(0x284080), rgb(0x70A8D8), rgb(0xF0FFFF), 4};
constexpr Paint kDeepIce = {rgb(0x182858), rgb(0x3C64A8), rgb(0x90C0E8), 4};

constexpr int kHeight = 45;  // of the map

// Capitals: as high as the first screen's ground.
Pieces floor_pieces() {
    Pieces pieces = {
        {'<', floor_piece({111, 122, 128, 138, 144, 148, 148}, 51, kIce)},
        {'H', floor_piece({148, 152, 146, 140, 148, 154, 148}, 52, kIce)},
        {'F', floor_piece({148, 148, 148, 148, 148, 148, 148}, 53, kIce)},
        {'d', floor_piece({148, 146, 130, 96, 58, 36, 28}, 54, kIce)},
        {'h', floor_piece({28, 32, 26, 20, 28, 34, 28}, 55, kIce)},
        {'p', floor_piece({28, 30, 52, 60, 40, 30, 28}, 56, kIce)},
        {'c', floor_piece({28, 18, 12, 12, 16, 24, 28}, 57, kIce)},
        {'u', floor_piece({28, 36, 58, 96, 130, 146, 148}, 58, kIce)},
    };
    pieces.at('F').fill(box({-4, 10}, 168, 6), kIce);  // frozen over: who has won may rest low there
    draw_crystals(pieces.at('H'), {90, 26}, 26, kGlass);
    draw_crystals(pieces.at('h'), {40, 72}, 22, kGlass);
    draw_crystals(pieces.at('c'), {56, 86}, 40, kGlass);
    draw_crystals(pieces.at('c'), {110, 80}, 28, kViolet);
    return pieces;
}

Pieces ceiling_pieces() {
    Pieces pieces = {
        {'<', ceiling_piece({-9, 4, 10, 18, 24, 24, 24}, 61, kIce)},
        {'h', ceiling_piece({24, 20, 14, 14, 18, 22, 24}, 62, kIce)},
        {'c', ceiling_piece({24, 16, 10, 10, 12, 18, 24}, 63, kIce)},
        {'d', ceiling_piece({24, 30, 52, 84, 110, 124, 128}, 64, kIce)},
        {'K', ceiling_piece({128, 120, 112, 116, 122, 130, 128}, 65, kIce)},
        {'u', ceiling_piece({128, 122, 104, 74, 46, 30, 24}, 66, kIce)},
        {'>', ceiling_piece({24, 20, 14, 10, 4, 0, -9}, 67, kIce)},
    };
    draw_crystals(pieces.at('h'), {60, 10}, 24, kGlass, true);
    draw_crystals(pieces.at('c'), {50, 6}, 38, kGlass, true);
    draw_crystals(pieces.at('c'), {100, 6}, 26, kGlass, true);
    draw_crystals(pieces.at('K'), {60, 108}, 24, kGlass, true);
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

// The large enemy's columns are made of them.
Picture ice_block() {
    Picture picture(40, 64);
    picture.origin = {20, 32};
    draw_ice_block(picture);
    return picture;
}

}  // namespace

Stage stage_3(MaskSheet& masks) {
    constexpr Light kNear{rgb(0x7898D0), rgb(0x405890), rgb(0x6080B0)};
    constexpr Light kFar{rgb(0xA8C8F0), rgb(0x6080B8), rgb(0x88A8D0)};
    constexpr Light kNearDusk{rgb(0xC07888), rgb(0x583868), rgb(0x985070)};
    constexpr Light kFarDusk{rgb(0xF0A880), rgb(0x985878), rgb(0xD07878)};
    constexpr Light kNearDawn{rgb(0x98A0A8), rgb(0x505868), rgb(0x788090)};
    constexpr Light kFarDawn{rgb(0xD8D8D0), rgb(0x8890A0), rgb(0xB0B8C0)};

    Stage stage{3, "THE HALLS OF ICE", kDefinition, kScript, kWay};
    stage.ground = {kMapWidth, kHeight};
    TileSheet near;
    near.place(ice_block(), 13, 0);
    Cells land = stage.lay_ground(near, masks, {floor_pieces(), "<HHHdhcphcuHHFFF"},
                                  {ceiling_pieces(), " <hcdKKKKuhhc>  "});
    Cells hills{kMapWidth, kHeight}, ridges{kMapWidth, kHeight};
    constexpr int kSinking = 8;  // half of what the view does: they rise only half as fast
    lay_floor(hills, near, {hill_pieces(), "<hchhchchhchhchc"}, kMapHeight + kSinking);
    lay_floor(ridges, near, {hill_pieces(), "<chchhchchhchhch"}, kMapHeight + 6);
    Scenery noon(kNear, kFar, kHeight), dusk(kNearDusk, kFarDusk, kHeight), dawn(kNearDawn, kFarDawn, kHeight);
    stage.layers = {{0, 100, land}, {0, 55, hills}, {0, 40, ridges}, {1, 30, noon.foothills}, {1, 18, noon.peaks}};
    stage.pictures = {{"near", bitmap_8(near.picture)},
                      {"far", bitmap_own(noon.sheet.picture)},
                      {"dusk", bitmap_own(dusk.sheet.picture)},   // after a red vent
                      {"dawn", bitmap_own(dawn.sheet.picture)}};  // after a grey one
    return stage;
}
