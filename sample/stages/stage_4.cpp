#include "sample/stages/stage.h"

// Old works whose lamps still pulse, full of arms and gates.

namespace {

constexpr char kDefinition[] = R"(
before
stage4/before.map
map
stage4/way.map
colour
90, 60, 50
dots
1, 0
layers
ground, -, 4
halls, -, 0
foothills, -, 0
peaks, -, 0
end
x, 4480
speed
1
)";

constexpr char kScript[] = R"(
    // The player comes back where some of it has gone by.
    if_stage after_blocks 0 > 3200
    if_stage after_launchers 0 > 1100
    if_stage after_barrier 0 > 800

    wait_scroll 600
    create_gate 700 240 180 barrier
after_barrier:
    wait_scroll 1000
    create 8 240
after_launchers:
    wait_scroll 2600
    create_gate 700 140 100 upper_press
    create_gate 700 340 100 lower_press
    wait_scroll 3200
    create 8 240
after_blocks:
    wait_scroll 3770
    create 3
    wait_scroll 3970
    sheet 4 "2#sprites11.bmp"
    end

// It comes in, closes for a while, and leaves over the player's head.
barrier:
    gate_move 460 240 60 -2.0
    gate_wait_move
    gate_sound 0
    gate_close 40
    gate_wait 110
    gate_open 30
    gate_length 60 40 -2.0
    gate_wait 40
    gate_fly -60 100 4.0
    gate_wait_move
    gate_end

// Two go across the field, and the way between them gets narrow.
upper_press:
    gate_close 60
    gate_move 360 150 110 -1.5
    gate_wait_move
    gate_move -60 140 110 1.5
    gate_wait_move
    gate_end
lower_press:
    gate_close 60
    gate_move 360 330 110 -1.5
    gate_wait_move
    gate_move -60 340 110 1.5
    gate_wait_move
    gate_end
)";

const std::vector<Placement> kWay = {
    {kGunship, -300, 120, 0, 1001, 0},
    {kTwoWaves, -80, 240, 80},
    {kRestartPoint, 200, 240, 0, 29},
    {kStrongTurret, 440, kOnFloor},
    {kStrongTurretAbove, 560, kOnCeiling},
    {kArm, 720, kOnFloor},
    {kArmAbove, 900, kOnCeiling},
    {kRestartPoint, 940, 240, 0, 29},
    {kLid, 1060, kOnFloor, 3, 16},
    {kLidAbove, 1180, kOnCeiling, 3, 16},
    {kLauncher, 1260, kOnFloor},
    with_item({kLauncherAbove, 1300, kOnCeiling}),
    {kGate, 1360, 160, 120},
    {kCarrier + 2, 1500, 240},
    with_item({kStrongTurret, 1600, kOnFloor}),
    {kRestartPoint, 1700, 240, 0, 29},
    {kHatch, 1780, kOnFloor, 5, 12},
    {kChildLauncher, 1860, 160},
    {kChildLauncher, 1860, 320},
    {kGunship, 2000, 140, 0, 1111, 2002},
    {kStrongArm, 2200, kOnFloor},
    {kCarrier + 2, 2400, 240},
    {kRestartPoint, 2500, 240, 0, 29},
    {kChainItem, 2560, 300, 4},
    {kGate, 2600, 120, 200},
    {kLid, 2720, kOnFloor, 4, 16},
    {kExtraLife, 2840, 240, 1},
    {kStrongArmAbove, 2960, kOnCeiling},
    mirrored({kArm, 3120, kOnFloor}),
    {kRestartPoint, 3400, 240, 0, 29},
    {kCarrier + 2, 3520, 240},
    with_item({kStrongTurretAbove, 3640, kOnCeiling}),
    {kGunship, 3800, 200, 0, 1001, 1001},
    {kCarrier + 2, 4000, 240},
    with_item({kSineHomer, 4200, 160}),
    with_item({kSineHomer, 4260, 320}),
    {kTwoWaves, 4460, 240, 80},
    {kMusic, 4730, 240, 10},
    {kAssembly, 4750, 240},
};

constexpr Paint kPlate = {rgb(0x302838), rgb(0x8C7060), rgb(0xF0D8B0), 2};
constexpr Paint kOldPlate = {rgb(0x181828), rgb(0x4C4460), rgb(0x9088A0), 2};

Pieces floor_pieces() {
    Pieces pieces = {
        {'<', plated_floor({-9, 8, 16, 24, 32, 32, 32}, 71, kPlate)},
        {'h', plated_floor({32, 32, 48, 48, 32, 24, 32}, 72, kPlate)},
        {'p', plated_floor({32, 32, 64, 72, 64, 32, 32}, 73, kPlate)},
        {'d', plated_floor({32, 24, 24, 24, 24, 24, 32}, 74, kPlate)},
    };
    draw_tower(pieces.at('h'), {120, 72}, 34);
    draw_dome(pieces.at('d'), {56, 76}, 18);
    draw_dome(pieces.at('d'), {104, 76}, 12);
    return pieces;
}

Pieces ceiling_pieces() {
    return {
        {'<', plated_ceiling({-9, 8, 16, 16, 24, 24, 24}, 76, kPlate)},
        {'h', plated_ceiling({24, 16, 16, 32, 32, 16, 24}, 77, kPlate)},
        {'p', plated_ceiling({24, 24, 48, 56, 32, 24, 24}, 78, kPlate)},
        {'>', plated_ceiling({24, 24, 16, 16, 8, 0, -9}, 79, kPlate)},
    };
}

Pieces hall_pieces() {
    Pieces pieces = {
        {'<', plated_floor({-9, 8, 24, 40, 40, 48, 48}, 81, kOldPlate)},
        {'h', plated_floor({48, 56, 72, 56, 48, 40, 48}, 82, kOldPlate)},
        {'t', plated_floor({48, 40, 32, 32, 40, 48, 48}, 83, kOldPlate)},
    };
    draw_tower(pieces.at('t'), {70, 66}, 46);
    return pieces;
}

}  // namespace

Stage stage_4(MaskSheet& masks) {
    constexpr Light kNear{rgb(0xA07058), rgb(0x583848), rgb(0x885848)};
    constexpr Light kFar{rgb(0xD0A070), rgb(0x886060), rgb(0xB08068)};

    Stage stage{4, "THE OLD WORKS", kDefinition, kScript, kWay};
    TileSheet near;
    Cells land = stage.lay_ground(near, masks, {floor_pieces(), "<hdphdhdpdhdhddd"},
                                  {ceiling_pieces(), " <hhhhhhhhphh>  "});
    Cells halls;
    lay_floor(halls, near, {hall_pieces(), "<hthhthtthhthhth"});
    Scenery scenery(kNear, kFar);
    stage.layers = {{0, 100, land}, {0, 55, halls}, {1, 30, scenery.foothills}, {1, 18, scenery.peaks}};
    stage.pictures = {{"near", bitmap_8(near.picture)}, {"far", bitmap_own(scenery.sheet.picture)}};
    return stage;
}
