#include "sample/stages/stage.h"

// The last fortress. All that was met before comes back, and behind the rings waits the end.

namespace {

constexpr char kDefinition[] = R"(
before
stage5/before.map
map
stage5/way.map
colour
80, 30, 70
dots
1, 0
layers
ground, -, 4
walls, -, 0
towers, -, 0
end
x, 4480
speed
1
)";

// Rings stop the stage. Whoever is left of them flies off in the end. What sends out enemies without end must not be in
// view there.
constexpr char kScript[] = R"(
    // The player comes back where a ring has flown off.
    if_stage after_rings 0 > 3500
    if_stage after_ring 0 > 2800

    wait_scroll 2900
    create 11 3 -1 300
    wait 800
    scroll_speed 100 0
after_ring:
    wait_scroll 3640
    create 11 5 2 400
    wait 900
    scroll_speed 100 0
after_rings:

    // The fortress flies apart, and what lies under it appears. Its heart follows when the stage moves on.
    wait_scroll 4100
    scroll_speed 0 30
    wait 30
    create 4
    wait 100
    fade_layer 3 40 1
    wait 305
    create 12 0 60
    wait_large
    scroll_speed 100 60

    // The heart stops the stage, and lies open 280 frames later at the earliest. Who has won lets go of the keys, so
    // all that can hurt has to be gone by then: its guard fights before. Small ships come first, because in later loops
    // they leave bullets, which take longest. The launchers of create 8 drift through the field for 590 frames.
    wait_scroll 4290
    wide_text 5 3 "The heart has a last guard." 0.0
    move 5 9999 56 0
    loop 6
        create 7
        wait 20
    end_loop
    wait_scroll 4410
    create 8 240
    create 11 4 2 100
    loop 5
        create 7
        wait 30
    end_loop
    delete 5
    loop 2
        create 8 240
        wait 100
    end_loop
    wait 220
    scroll_speed 100 0
    wait_scroll 4440
    wide_text 5 3 "Its lights take your helpers." 0.0
    move 5 9999 56 0
    wait 170
    delete 5
    wide_text 5 3 "Then the heart lies open." 0.0
    move 5 9999 56 0
    wait 140
    delete 5

    // The fortress breaks up around it. That hurts nobody.
    loop 9
        sound 7
        model 6 6 30
        play 6 80 1
        thread 6 explosions
        wait 105
        model 7 6 30
        play 7 80 1
        thread 7 explosions
        wait 135
    end_loop
    end

explosions:
    thread_move 90 70 0
    thread_wait 29
    thread_move 410 410 0
    thread_wait 29
    thread_move 600 80 0
    thread_wait 29
    thread_move 60 380 0
    thread_wait 29
    thread_move 350 60 0
    thread_wait 29
    thread_move 620 400 0
    thread_wait 29
    thread_move 210 100 0
    thread_wait 29
    thread_move 240 420 0
    thread_wait 29
    thread_end
)";

const std::vector<Placement> kWay = {
    {kLine, -280, 180},
    {kLine, -240, 300},
    {kPhasedShooter, -100, 240, 0},
    {kRestartPoint, 360, 240, 0, 29},
    {kCannon, 420, kOnFloor},
    {kCannonAbove, 480, kOnCeiling},
    {kJumper, 620, kOnFloor},
    {kStrongTurret, 760, kOnFloor},
    {kStrongTurretAbove, 760, kOnCeiling},
    {kPartChain + 2, 900, 240},
    {kHorizon, 1000, 0, 0, 1300, 60},
    {kDebris, 1080, 240, 8, 300},
    {kHatch, 1200, kOnFloor, 4, 16},
    {kWaveShooter, 1300, 160},
    {kWaveShooter, 1300, 320, 90},
    {kRestartPoint, 1500, 240, 0, 29},
    {kSineHomer, 1500, 160},
    {kSineHomer, 1540, 320},
    {kBlocks, 1600, 160, 420},
    {kBlocks, 1600, 320, 420},
    {kCarrier + 2, 1740, 240},
    {kLidAbove, 1960, kOnCeiling, 4, 16},
    {kStrongArm, 2100, kOnFloor},
    {kRestartPoint, 2280, 240, 0, 29},
    {kSplitter, 2300, 130, 3},
    {kSplitter, 2340, 240, 3},
    {kSplitter, 2380, 330, 3},
    with_item({kHopper, 2400, kOnFloor}),
    {kArm, 2560, kOnFloor},
    {kGunship, 2700, 160, 0, 1111, 1111},
    {kExtraLife, 2600, 300, 1},
    {kChildBearer, 2860, 240},
    {kRestartPoint, 2910, 240, 0, 29},
    {kPartChain + 3, 3000, 240},
    {kRestartPoint, 3650, 240, 0, 29},
    {kRow, 3680, 160, 4, 40},
    {kSineHomer, 3800, 160},
    {kSineHomer, 3840, 320},
    {kDebris, 3900, 240, 12, 400},
    {kRow, 4400, 280, 4, 40},  // from here on for who comes back behind the second ring, too
    with_item({kSineHomer, 4500, 180}),
    with_item({kSineHomer, 4620, 300}),
    {kMusic, 4700, 240, 10},
    {kMusic, 4880, 240, 16},
    {kScriptTarget, 4900, 240},
};

constexpr Paint kArmour = {rgb(0x2C2054), rgb(0x5A4498), rgb(0xBCA8E8), 2};
constexpr Paint kShadow = {rgb(0x1C1434), rgb(0x382A64), rgb(0x6A50B6), 2};
constexpr Paint kFarShadow = {rgb(0x140C24), rgb(0x241A44), rgb(0x4A3880), 2};

Pieces floor_pieces() {
    Pieces pieces = {
        {'<', plated_floor({-9, 16, 24, 32, 40, 40, 40}, 91, kArmour)},
        {'h', plated_floor({40, 40, 24, 24, 40, 48, 40}, 92, kArmour)},
        {'p', plated_floor({40, 64, 72, 72, 64, 40, 40}, 93, kArmour)},
        {'c', plated_floor({40, 24, 24, 24, 24, 24, 40}, 94, kArmour)},
    };
    draw_crystals(pieces.at('c'), {60, 76}, 30, kPink);
    draw_crystals(pieces.at('c'), {100, 76}, 22, kFire);
    return pieces;
}

Pieces ceiling_pieces() {
    Pieces pieces = {
        {'<', plated_ceiling({-9, 16, 24, 24, 32, 32, 32}, 96, kArmour)},
        {'h', plated_ceiling({32, 24, 16, 16, 24, 32, 32}, 97, kArmour)},
        {'p', plated_ceiling({32, 48, 56, 56, 48, 32, 32}, 98, kArmour)},
        {'>', plated_ceiling({32, 32, 24, 16, 8, 0, -9}, 99, kArmour)},
    };
    draw_crystals(pieces.at('h'), {70, 14}, 24, kPink, true);
    return pieces;
}

Pieces wall_pieces(const Paint& paint, u32 seed) {
    Pieces pieces = {
        {'<', plated_floor({-9, 16, 40, 48, 56, 56, 56}, seed, paint)},
        {'h', plated_floor({56, 72, 72, 56, 48, 48, 56}, seed + 1, paint)},
        {'t', plated_floor({56, 56, 88, 88, 56, 56, 56}, seed + 2, paint)},
    };
    return pieces;
}

}  // namespace

Stage stage_5(MaskSheet& masks) {
    Stage stage{5, "THE LAST FORTRESS", kDefinition, kScript, kWay};
    TileSheet near, far;
    Cells land = stage.lay_ground(near, masks, {floor_pieces(), "<hcphcphhccchhcc"},
                                  {ceiling_pieces(), " <hhphhp> <h>   "});
    Cells walls, towers;
    lay_floor(walls, near, {wall_pieces(kShadow, 101), "<hthhtththhththh"});
    lay_floor(towers, far, {wall_pieces(kFarShadow, 111), "<thhththhtthhtht"});
    stage.layers = {{0, 100, land}, {0, 55, walls}, {1, 30, towers}};
    stage.pictures = {{"near", bitmap_8(near.picture)}, {"far", bitmap_8(far.picture)}};  // lamps pulse in both
    return stage;
}
