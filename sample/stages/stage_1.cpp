#include "sample/stages/stage.h"

// Open space, then the ground of a rocky moon. Day breaks on the way.

namespace {

constexpr char kDefinition[] = R"(
before
stage1/before.map
map
stage1/way.map
colour
58, 44, 108
dots
1, 0
// The layers from the nearest on: name, remark, number of the key that they are drawn with
layers
ground, -, 4
hills, -, 0
foothills, -, 0
peaks, -, 0
planet, -, 0
end
x, 4480
speed
1
)";

constexpr char kScript[] = R"(
    // The player comes back later on the way.
    if_stage day 0 > 1000
    if_stage dusk 0 > 500

    // A convoy goes by between the hills and the player.
    model 2 4 30
    colour 2 130 96 140 255 0
    thread 2 first_ship
    wait 130
    model 3 4 30
    colour 3 130 96 140 255 0
    thread 3 second_ship
    wait 130
    model 4 4 30
    colour 4 130 96 140 255 0
    thread 4 third_ship

    wait_scroll 300
    wide_text 5 3 "The ground is moving." 0.0
    move 5 9999 40 0
    create 1 900 400 200
    wait_text 5
    wait 100
    colour 5 255 255 255 0 20
    wait 20
    delete 5

    // Day breaks, layer by layer.
dusk:
    wait_scroll 1100
    delete 2
    delete 3
    delete 4
    create 2 1700 30 160
day:
    change_layer 2 9 240 0
    change_layer 3 9 240 80
    change_layer 4 9 240 160

    if_stage last_part 0 > 3000  // the player comes back where it has erupted
    wait_scroll 2700
    create 1 3400 420 240
    create 2 3500 20 240
last_part:

    // The large enemy
    wait_scroll 4300
    scroll_speed 0 60
    if_stage harder 1 > 1  // in later loops it comes back once
    create 5
    goto fight
harder:
    create 6
fight:
    wait 60
    wait_large
    music 5
    scroll_speed 100 60
    end

first_ship:
    thread_play 201 1
    thread_move 740 350 0
    thread_move -120 325 500
    thread_wait 500
    thread_end
second_ship:
    thread_play 202 1
    thread_move 740 335 0
    thread_move -120 310 520
    thread_wait 520
    thread_end
third_ship:
    thread_play 201 1
    thread_move 740 345 0
    thread_move -120 320 540
    thread_wait 540
    thread_end
)";

const std::vector<Placement> kWay = {
    {kLine, -240, 200},
    {kLine, -60, 300},
    {kSeeker, 200, 170},
    from_level(10, {kSeeker, 240, 220}),
    {kSeeker, 280, 270},
    {kRow, 500, 210, 3, 40},
    {kChainItem, 600, 250, 3},
    {kCannon, 700, kOnFloor},
    {kRestartPoint, 700, 240, 0, 29},
    {kTwoWaves, 780, 230, 60},
    with_item({kWalker, 960, kOnFloor}),
    {kSineHomer, 1100, 200},
    {kSineHomer, 1140, 260},
    {kWaveShooter, 1300, 200},
    from_level(10, {kWaveShooter, 1300, 280}),
    {kTurret, 1420, kOnFloor},
    mirrored({kWalker, 1440, kOnFloor}),
    {kLoops, 1500, 60},
    {kRestartPoint, 1700, 240, 0, 29},
    {kCannonAbove, 1760, kOnCeiling},
    {kLoops, 1880, 340},
    {kHomer, 2100, 200, 30, 300},
    {kHomer, 2140, 260, 60, 300},
    {kRow, 2300, 190, 4, 40},
    from_level(10, {kRow, 2300, 300, 6, 36}),
    {kWalkerAbove, 2420, kOnCeiling},
    with_item({kCannon, 2500, kOnFloor}),
    {kRestartPoint, 2550, 240, 0, 29},
    {kTwoWaves, 2640, 240, 80},
    {kSpareItem, 2700, 200, 3},
    {kExtraLife, 2800, 240, 1},
    {kSeeker, 2960, 170},
    from_level(10, {kSeeker, 3000, 310}),
    {kLine, 3120, 200},
    from_level(10, {kLine, 3120, 280}),
    {kTurret, 3240, kOnFloor},
    {kTurretAbove, 3260, kOnCeiling},
    {kRestartPoint, 3400, 240, 0, 29},
    {kWaveShooter, 3500, 180},
    {kWaveShooter, 3540, 300},
    {kLine, 3700, 240},
    {kTwoWaves, 4000, 230, 90},
    {kBonus, 4200, 240, 100, 200},
    {kRow, 4340, 200, 5, 40},
    from_level(10, {kRow, 4340, 280, 5, 40}),
    {kMusic, 4900, 240, 10},
};

Pieces floor_pieces() {
    const Paint paint = rounded(kRock, 3);
    Pieces pieces = {
        {'<', floor_piece({-9, 2, 10, 14, 26, 30, 34}, 3, paint)},
        {'h', floor_piece({34, 40, 30, 24, 32, 42, 34}, 4, paint)},
        {'p', floor_piece({34, 40, 56, 72, 60, 44, 34}, 5, paint)},
        {'c', floor_piece({34, 28, 18, 14, 18, 28, 34}, 6, paint)},
        {'d', floor_piece({34, 26, 22, 22, 22, 26, 34}, 7, paint)},
        {'t', floor_piece({34, 44, 46, 30, 20, 26, 34}, 8, paint)},
    };
    draw_crystals(pieces.at('c'), {68, 86}, 30, kGlass);
    draw_crystals(pieces.at('c'), {96, 84}, 18, kGlass);
    draw_dome(pieces.at('d'), {66, 76}, 18);
    draw_dome(pieces.at('d'), {100, 77}, 9);
    draw_tower(pieces.at('t'), {112, 76}, 38);
    return pieces;
}

Pieces ceiling_pieces() {
    const Paint paint = rounded(kRock, 3);
    Pieces pieces = {
        {'<', ceiling_piece({-9, 0, 12, 14, 20, 16, 22}, 12, paint)},
        {'h', ceiling_piece({22, 18, 12, 14, 12, 18, 22}, 13, paint)},
        {'p', ceiling_piece({22, 28, 44, 62, 40, 24, 22}, 14, paint)},
        {'c', ceiling_piece({22, 14, 10, 12, 10, 16, 22}, 15, paint)},
        {'>', ceiling_piece({22, 16, 18, 12, 6, 0, -9}, 16, paint)},
    };
    draw_crystals(pieces.at('c'), {74, 6}, 26, kGlass, true);
    return pieces;
}

Pieces hill_pieces() {
    constexpr Paint kDusky = {rgb(0x181030), rgb(0x3C3070), rgb(0x7868B8), 3};
    Pieces pieces = {
        {'<', floor_piece({-9, 0, 4, 12, 16, 22, 26}, 21, kDusky)},
        {'h', floor_piece({26, 34, 48, 40, 30, 32, 26}, 22, kDusky)},
        {'p', floor_piece({26, 36, 40, 66, 84, 46, 26}, 23, kDusky)},
        {'c', floor_piece({26, 20, 24, 30, 40, 30, 26}, 24, kDusky)},
    };
    draw_crystals(pieces.at('c'), {50, 76}, 16, kGlass);
    return pieces;
}

}  // namespace

Stage stage_1(MaskSheet& masks) {
    constexpr Light kEvening{rgb(0x9068A8), rgb(0x4C3C78), rgb(0x7C5088)};
    constexpr Light kFarEvening{rgb(0xC88098), rgb(0x7C5490), rgb(0xB86080)};
    constexpr Light kMorning{rgb(0xD89870), rgb(0x704868), rgb(0xB86868)};
    constexpr Light kFarMorning{rgb(0xF8D098), rgb(0xB87480), rgb(0xE08C78)};

    Stage stage{1, "THE RINGED PLANET", kDefinition, kScript, kWay};
    TileSheet near;
    Cells land = stage.lay_ground(near, masks, {floor_pieces(), "<hcphdtchpdhcpdh"},
                                  {ceiling_pieces(), "   <hpcphcph>   "});
    Cells hills;
    lay_floor(hills, near, {hill_pieces(), "<hcphchpchphcphc"});
    Scenery evening(kEvening, kFarEvening), morning(kMorning, kFarMorning);
    stage.layers = {{0, 100, land}, {0, 55, hills}, {1, 30, evening.foothills}, {1, 18, evening.peaks},
                    {1, 6, evening.planet}};
    stage.pictures = {{"near", bitmap_8(near.picture)},
                      {"dusk", bitmap_own(evening.sheet.picture)},  // layers can fade from this one to the next
                      {"dawn", bitmap_own(morning.sheet.picture)}};
    return stage;
}
