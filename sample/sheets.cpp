#include "sample/sprites.h"

#include <cmath>

namespace {

constexpr Colour kOutline = rgb(0x181028);

// A texture full of sprites. Some have fixed places, which the game's code knows; the others go wherever there is room.
class Sheet {
public:
    static constexpr int kSize = 512, kBlock = 8;

    Picture picture{kSize, kSize};

    void place(int x, int y, const Picture& sprite) {
        picture.paste(sprite, x, y);
        for (int row = y / kBlock; row * kBlock < y + sprite.height; ++row) {
            for (int column = x / kBlock; column * kBlock < x + sprite.width; ++column) taken[row][column] = true;
        }
    }

    struct Place {
        int x, y;
    };
    Place add(const Picture& sprite) {
        int columns = (sprite.width + kBlock - 1) / kBlock, rows = (sprite.height + kBlock - 1) / kBlock;
        for (int row = 0; row + rows <= kSize / kBlock; ++row) {
            for (int column = 0; column + columns <= kSize / kBlock; ++column) {
                if (!is_free(column, row, columns, rows)) continue;
                place(column * kBlock, row * kBlock, sprite);
                return {column * kBlock, row * kBlock};
            }
        }
        fail("a sheet of sprites is full");
    }

private:
    bool is_free(int left, int top, int columns, int rows) const {
        for (int row = top; row < top + rows; ++row) {
            for (int column = left; column < left + columns; ++column) {
                if (taken[row][column]) return false;
            }
        }
        return true;
    }

    bool taken[kSize / kBlock][kSize / kBlock] = {};
};

// The sheets are named for the texture slots that they are loaded into. Single stages have their own there.
enum SheetNumber {
    kPlayer, kEnemies, kMoreEnemies, kStrips, kGiants, kMoreGiants, kExplosions, kGorgeStrips, kGorgeGiant,
    kIceGiant, kBrokenIceGiant, kWorksGiant, kSheetCount
};

template<class Paint> Picture sprite(int width, int height, bool outlined, Paint paint) {
    Picture picture(width, height);
    picture.origin = {f32(width) / 2, f32(height) / 2};
    paint(picture);
    if (outlined) picture.outline(kOutline);
    return picture;
}

// What plays under an animation's number. Solid things have an outline, lights haven't.
struct Animation {
    int number, sheet, width, height, frames;
    int duration;  // of a frame
    bool solid;
    Draw draw;
    Point offset{0, 0};
};

constexpr Point kOnItsFeet{0, -10};  // stands on its place

const std::vector<Animation>& animations() {
    static const std::vector<Animation> list = {
        // The player and what belongs to it
        {26, kPlayer, 32, 32, 12, 4, false, circling_comet(32)},
        {28, kPlayer, 16, 16, 4, 5, true, orb(13, kFire)},
        {29, kPlayer, 16, 32, 6, 2, false, wave(32, kGlass)},
        {30, kPlayer, 16, 32, 6, 2, false, wave(32, kFire)},
        {31, kPlayer, 16, 16, 6, 6, false, item('1', kGreen)},
        {32, kPlayer, 16, 16, 6, 6, false, item('$', kBrass)},
        {33, kPlayer, 16, 16, 6, 6, false, item('+', kViolet)},
        {34, kPlayer, 64, 64, 9, 3, false, explosion(62, 3)},
        {35, kPlayer, 16, 16, 6, 6, false, item('P', kRed)},
        {37, kPlayer, 16, 16, 6, 3, false, explosion(13, 5)},
        {39, kPlayer, 40, 40, 8, 3, false, explosion(38, 8)},
        {40, kPlayer, 40, 40, 6, 4, false, bubble(38, kGlass)},
        {41, kPlayer, 16, 16, 6, 5, true, pointer(15, kFire)},
        {42, kPlayer, 16, 16, 6, 5, true, plate(15, kGlass)},
        {43, kPlayer, 24, 16, 4, 4, false, flash(16, kGlass)},
        {44, kPlayer, 16, 16, 3, 2, false, flash(15, kGlass)},
        {45, kPlayer, 16, 16, 3, 2, false, flash(14, kFire)},
        {46, kPlayer, 40, 40, 6, 3, false, shock(38, kGlass)},
        {47, kPlayer, 16, 16, 3, 2, false, orb(10, kGlass)},
        {48, kPlayer, 16, 8, 2, 3, false, bolt(15, 4, kGlass)},
        {49, kPlayer, 16, 8, 4, 2, false, flame(14)},
        {51, kPlayer, 16, 16, 4, 3, false, orb(10, kGreen)},
        {52, kPlayer, 16, 16, 4, 3, false, orb(10, kFire)},
        {53, kPlayer, 64, 64, 12, 4, false, explosion(60, 11)},
        {54, kPlayer, 16, 16, 4, 3, false, flash(12, kFire)},
        {55, kPlayer, 32, 16, 6, 6, false, points("100")},
        {56, kPlayer, 32, 16, 6, 6, false, points("200")},
        {57, kPlayer, 32, 16, 6, 6, false, points("400")},
        {58, kPlayer, 32, 16, 6, 6, false, points("800")},
        {59, kPlayer, 32, 16, 6, 6, false, points("1600")},
        {60, kPlayer, 32, 16, 6, 6, false, points("3200")},
        {61, kPlayer, 32, 16, 6, 8, false, points("5000")},
        {62, kPlayer, 32, 16, 6, 6, false, points("1UP")},
        {74, kPlayer, 8, 8, 4, 4, true, bullet(6, kPink)},
        {75, kPlayer, 8, 8, 4, 4, true, bullet(6, kFire)},
        {76, kPlayer, 16, 16, 4, 4, true, mine(14, kRed)},

        // Explosions and sparks
        {80, kExplosions, 48, 48, 10, 3, false, explosion(46, 1)},
        {81, kExplosions, 40, 40, 9, 3, false, explosion(38, 2)},
        {82, kExplosions, 32, 32, 8, 3, false, explosion(30, 4)},
        {83, kExplosions, 32, 32, 6, 3, false, shock(30, kPink)},
        {84, kExplosions, 16, 16, 4, 2, false, flash(14, kGlass)},
        {86, kExplosions, 24, 16, 6, 4, true, saucer(17, kPink)},
        {87, kExplosions, 16, 16, 6, 4, true, saucer(13, kPink)},

        // Enemies that appear everywhere
        {1, kEnemies, 24, 24, 6, 5, true, walker(kGreen, 0), kOnItsFeet},
        {2, kEnemies, 24, 24, 6, 5, true, walker(kGreen, 1), kOnItsFeet},
        {8, kEnemies, 24, 24, 6, 4, true, seeker(21, kRed)},
        {9, kEnemies, 24, 24, 6, 5, true, saucer(21, kBrass)},
        {10, kEnemies, 16, 16, 6, 4, true, spinner(15, kGreen)},
        {11, kEnemies, 24, 24, 6, 4, true, spinner(21, kRed)},
        {12, kEnemies, 24, 16, 4, 4, true, dart(18, kRed)},
        {13, kEnemies, 24, 24, 8, 4, true, spinner(22, kBrass)},
        {14, kEnemies, 24, 16, 4, 4, true, dart(18, kViolet)},
        {15, kEnemies, 16, 16, 6, 5, true, saucer(15, kGreen)},
        {16, kEnemies, 24, 24, 6, 5, true, walker(kBrass, 0), kOnItsFeet},
        {17, kEnemies, 24, 24, 4, 6, true, walker(kBrass, 1), kOnItsFeet},
        {18, kEnemies, 24, 24, 6, 5, true, walker(kRed, 0), kOnItsFeet},
        {19, kEnemies, 24, 24, 4, 6, true, walker(kRed, 1), kOnItsFeet},
        {20, kEnemies, 40, 32, 6, 5, true, hatch(36, kBrass, 0, 1), {0, -8}},
        {21, kEnemies, 40, 32, 6, 5, true, hatch(36, kBrass, 1, 0), {0, -8}},
        {22, kEnemies, 24, 24, 4, 5, true, tracks(), kOnItsFeet},
        {23, kEnemies, 24, 24, 1, 5, true, mortar(kGreen, 0, 0), kOnItsFeet},
        {24, kEnemies, 24, 24, 6, 5, true, mortar(kGreen, 0, 1.2f), kOnItsFeet},
        {25, kEnemies, 16, 16, 6, 4, true, seeker(15, kGreen)},

        // Enemies of single stages
        {4, kMoreEnemies, 24, 24, 6, 4, false, shock(22, kViolet)},
        {5, kMoreEnemies, 16, 16, 6, 4, true, spinner(15, kViolet)},
        {6, kMoreEnemies, 24, 24, 6, 5, true, walker(kViolet, 0), kOnItsFeet},
        {7, kMoreEnemies, 24, 24, 6, 5, true, walker(kViolet, 1), kOnItsFeet},
        {89, kMoreEnemies, 16, 16, 8, 5, true, rock(14, kRock, 1)},
        {90, kMoreEnemies, 24, 24, 8, 5, true, rock(22, kRock, 2)},
        {91, kMoreEnemies, 32, 32, 8, 6, true, rock(30, kRock, 3)},
        {92, kMoreEnemies, 32, 32, 6, 3, false, explosion(30, 21)},
        {93, kMoreEnemies, 32, 32, 6, 6, true, mine(30, kViolet)},
        {94, kMoreEnemies, 32, 32, 6, 6, true, mine(30, kGreen)},
        {95, kMoreEnemies, 40, 32, 1, 6, true, hatch(36, kGreen, 0, 0), {0, -8}},
        {96, kMoreEnemies, 40, 32, 1, 6, true, hatch(36, kDark, 1, 1), {0, -8}},
        {97, kMoreEnemies, 40, 32, 5, 5, true, hatch(36, kGreen, 0, 1), {0, -8}},
        {98, kMoreEnemies, 40, 32, 1, 5, true, hatch(36, kGreen, 1, 1), {0, -8}},
        {99, kMoreEnemies, 40, 32, 5, 5, true, hatch(36, kGreen, 1, 0), {0, -8}},
        {100, kMoreEnemies, 24, 24, 6, 5, true, mine(22, kPink)},
        {101, kMoreEnemies, 16, 16, 4, 4, true, dart(15, kGreen)},
        {102, kMoreEnemies, 24, 24, 6, 6, true, orb(21, kGreen)},
        {103, kMoreEnemies, 40, 32, 6, 5, true, splitting_orb(21, kGreen, {8, -4})},
        {107, kMoreEnemies, 16, 16, 6, 5, true, rock(14, kSteel, 4)},
        {115, kMoreEnemies, 16, 16, 4, 4, true, mine(15, kPink)},
        {116, kMoreEnemies, 16, 16, 4, 3, false, flash(14, kPink)},
        {117, kMoreEnemies, 48, 32, 6, 4, true, turret(44, kSteel, {-10, 0}, 0, 1), {0, -8}},
        {118, kMoreEnemies, 48, 32, 6, 4, true, turret(44, kViolet, {-11, -4}, 0, 1), {0, -8}},
        {119, kMoreEnemies, 32, 40, 6, 4, true, mounted(turret(30, kRed, {-9, -4}, 0, 1)), {0, -20}},
        {120, kMoreEnemies, 48, 32, 6, 5, true, turning_turret(44, kSteel, {-10, 0}), {0, -8}},
        {121, kMoreEnemies, 32, 32, 6, 4, true, turret(30, kRed, {0, -8}, 0, 1)},
        {122, kMoreEnemies, 48, 32, 2, 5, true, turret(44, kDark, {-10, 0}, 0, 0), {0, -8}},
        {123, kMoreEnemies, 48, 32, 2, 5, true, turret(44, kDark, {-11, -4}, 0, 0), {0, -8}},
        {124, kMoreEnemies, 32, 40, 2, 5, true, mounted(turret(30, kDark, {-9, -4}, 0, 0)), {0, -20}},
        {125, kMoreEnemies, 32, 32, 6, 5, true, mine(30, kPink)},
        {126, kMoreEnemies, 16, 16, 4, 6, true, plate(15, kViolet)},
        {127, kMoreEnemies, 16, 16, 6, 4, true, spinner(15, kPink)},
        {131, kMoreEnemies, 8, 8, 6, 4, true, rock(7, kRock, 6)},
        {132, kMoreEnemies, 8, 8, 6, 4, true, rock(7, kSteel, 7)},
        {133, kMoreEnemies, 16, 16, 6, 4, true, rock(13, kRock, 8)},
        {146, kMoreEnemies, 24, 24, 6, 5, true, worm(22, kRed, true)},
        {147, kMoreEnemies, 24, 24, 1, 6, true, worm(20, kRed, false)},
        {148, kMoreEnemies, 16, 16, 1, 6, true, worm(14, kRed, false)},
        {149, kMoreEnemies, 16, 16, 6, 4, true, worm(15, kGreen, true)},
        {150, kMoreEnemies, 24, 16, 4, 4, true, dart(18, kGreen)},
        {151, kMoreEnemies, 16, 16, 6, 4, true, worm(15, kGreen, true)},
        {152, kMoreEnemies, 32, 32, 6, 5, true, hatch(28, kViolet, 0, 1)},
        {153, kMoreEnemies, 16, 16, 4, 4, true, seeker(15, kViolet)},
        {154, kMoreEnemies, 40, 32, 6, 5, true, hatch(36, kViolet, 0, 1), {0, -8}},
        {155, kMoreEnemies, 40, 32, 6, 5, true, hatch(36, kViolet, 1, 0), {0, -8}},
        {156, kMoreEnemies, 16, 16, 6, 4, true, seeker(15, kBrass)},
        {157, kMoreEnemies, 16, 16, 6, 4, true, saucer(15, kViolet)},
        {160, kMoreEnemies, 16, 16, 4, 5, true, orb(13, kGlass)},
        {161, kMoreEnemies, 16, 16, 5, 4, false, shock(15, kGlass)},
        {163, kMoreEnemies, 24, 24, 4, 6, true, crawler(kViolet, 0), {0, -9}},
        {164, kMoreEnemies, 24, 24, 6, 5, true, crawler(kViolet, 1), {0, -9}},
        {199, kMoreEnemies, 8, 8, 6, 5, false, leaf(3, 11)},
        {200, kMoreEnemies, 8, 8, 8, 8, false, leaf(11, 11)},

        // Strips and giants
        {197, kStrips, 24, 32, 8, 3, false, spark_column(20, 32, kGlass)},
        {112, kGorgeGiant, 48, 48, 6, 5, true, eye(42, 0, 1)},
        {114, kGorgeGiant, 48, 48, 6, 6, true, thorns(46)},
        {128, kIceGiant, 48, 48, 6, 5, false, bubble(46, kPink)},
        {129, kIceGiant, 24, 24, 5, 3, false, flash(22, kPink)},
        {130, kIceGiant, 32, 240, 6, 3, false, spark_column(28, 236, kFire)},
        {182, kGiants, 32, 24, 6, 5, true, door(0, 1), {-30, 0}},
        {191, kWorksGiant, 32, 24, 6, 5, true, door(0, 1), {-8, 0}},
        {169, kMoreGiants, 32, 32, 6, 4, false, shock(30, kPink), {152, 0}},
        {170, kMoreGiants, 320, 8, 4, 3, false, beam(320, 3, kPink)},
        {171, kMoreGiants, 320, 8, 4, 3, false, beam(320, 8, kPink)},
        {172, kMoreGiants, 16, 40, 4, 3, false, exhaust(14, kGlass), {58, 0}},
        {173, kMoreGiants, 32, 40, 4, 3, false, exhaust(28, kGlass), {66, 0}},
        {174, kMoreGiants, 48, 40, 4, 3, false, exhaust(46, kFire), {74, 0}},
        {183, kMoreGiants, 48, 48, 6, 4, false, bubble(46, kGlass)},
        {184, kMoreGiants, 16, 16, 5, 4, false, flash(15, kGlass)},
        {198, kMoreGiants, 72, 136, 4, 8, true, heart()},

        // Only the stages' scripts show these
        {201, kGiants, 96, 32, 2, 5, true, freighter(4)},
        {202, kGiants, 96, 32, 2, 5, true, freighter(0)},
        {203, kPlayer, 48, 16, 4, 4, false, flying_comet(48)},
    };
    return list;
}
constexpr int kAnimationCount = 204;

// One of the pictures that make up a frame. The game finds parts by their tags.
struct Part {
    Sheet::Place place;
    int width, height;
    Point offset{0, 0};
    int tag = 0;
};
using Frames = std::vector<std::vector<Part>>;

// For numbers that nothing plays: one frame that shows nothing.
Bytes empty_record() {
    Bytes record;
    put(record, u32(0), u32(1), u32(0), u32(0));
    put(record, u16(0), u16(0), s32(1), u64(0));
    return record;
}

Bytes animation_record(const Frames& frames, int duration) {
    constexpr s32 kFullScale = 100;
    constexpr s16 kNoLag = 100;
    Bytes times, parts, ranges, tags;
    u16 count = 0;
    bool tagged = false;
    for (const std::vector<Part>& frame : frames) {
        put(times, count, u16(frame.size()), s32(duration), u64(0));
        put(ranges, count, u16(frame.size()));
        count += u16(frame.size());
        for (const Part& part : frame) {
            put(parts, u32(0), u32(0), u16(part.place.x), u16(part.place.y), u16(part.width), u16(part.height),
                part.offset, s16(0), u16(0), kFullScale, kFullScale, u32(0xFFFFFFFF));
            put(tags, u16(0), s16(part.tag), kNoLag, u16(0), u64(0));
            tagged |= part.tag != 0;
        }
    }
    Bytes record;
    put(record, u32(0), u32(frames.size()), u32(count), u32(tagged));
    for (const Bytes& bytes : {times, parts}) record.insert(record.end(), bytes.begin(), bytes.end());
    if (!tagged) return record;
    put(record, u32(0));
    for (const Bytes& bytes : {ranges, tags}) record.insert(record.end(), bytes.begin(), bytes.end());
    return record;
}

// The body of the large enemy made of parts: its hull, whose place the game knows, the core, plates in front of it, and
// wings that come out.
void add_body(std::vector<Bytes>& records, Sheet& sheet) {
    constexpr int kCore = 24, kFirstPlate = 10, kWingFrames = 6;
    auto draw = [&](int width, int height, const std::function<void(Picture&)>& paint) {
        return sheet.add(sprite(width, height, true, paint));
    };
    Part hull{{0, 0}, kHullWidth, kHullHeight};
    std::vector<Part> plates;
    Sheet::Place plate = draw(8, 24, [](Picture& picture) { picture.fill(box({-2, -10}, 4, 20, 1), kGlass); });
    for (int i = 0; i < 4; ++i) plates.push_back({plate, 8, 24, {-21.5f - 5 * f32(i), 0}, kFirstPlate + i});

    Frames still;
    for (int frame = 0; frame < 4; ++frame) {
        Picture both(2 * kCore, kCore);
        for (bool damaged : {false, true}) {
            both.paste(sprite(kCore, kCore, true, [&](Picture& picture) {
                draw_hull_core(picture, f32(frame) / 4, damaged);
            }), damaged ? kCore : 0, 0);
        }
        still.push_back(plates);
        still.back().push_back(hull);
        still.back().push_back({sheet.add(both), kCore, kCore, {-4, 0}, 20});
    }
    Frames unfolding, flying;
    for (int frame = 0; frame < kWingFrames; ++frame) {
        unfolding.push_back(still[frame % 4]);
        for (f32 side : {-1.0f, 1.0f}) {
            Sheet::Place place = draw(32, 40, [&](Picture& picture) {
                wing(0, 1, side)(picture, f32(frame) / (kWingFrames - 1));
            });
            unfolding.back().push_back({place, 32, 40, {16, side * 48}});
        }
    }
    for (int frame = 0; frame < 16; ++frame) flying.push_back(still[frame % 4]);
    for (int number : {177, 178, 180}) records[number] = animation_record(still, 6);
    records[179] = animation_record(flying, 6);
    records[181] = animation_record(unfolding, 5);
}

// A body between two columns, which go on without it.
void add_columns(std::vector<Bytes>& records, Sheet& sheet) {
    constexpr int kWidth = 24, kHeight = 240, kFrames = 6;
    Sheet::Place column_place = sheet.add(
        sprite(kWidth, kHeight, true, [](Picture& picture) { column(20, 238, kRock)(picture, 0); }));
    Part upper{column_place, kWidth, kHeight, {0, -130}}, lower{column_place, kWidth, kHeight, {0, 130}};
    Frames body;
    for (int frame = 0; frame < kFrames; ++frame) {
        Sheet::Place core_place = sheet.add(
            sprite(32, 32, true, [&](Picture& picture) { core(30, kBrass)(picture, f32(frame) / kFrames); }));
        body.push_back({{core_place, 32, 32}, upper, lower});
    }
    records[108] = animation_record(body, 5);
    records[109] = animation_record({{upper}}, 6);
    records[110] = animation_record({{lower}}, 6);
}

// The large enemy of the gorge: the game knows where the pictures of its arms and of its debris are, and turns the
// struts.
void add_gorge_giant(std::vector<Bytes>& records, Sheet& sheet) {
    constexpr int kUpperStrut = 10, kLowerStrut = 11;
    auto draw = [&](int width, int height, const std::function<void(Picture&)>& paint) {
        return sheet.add(sprite(width, height, true, paint));
    };
    Sheet::Place strut = draw(88, 24, draw_strut);
    records[113] = animation_record({{{draw(72, 104, draw_shell), 72, 104, {2, 0}},
                                      {strut, 88, 24, {-72, -48}, kUpperStrut},
                                      {strut, 88, 24, {-72, 48}, kLowerStrut}}}, 6);
}

void place_gorge_parts(Sheet& sheet) {
    auto place = [&](int x, int y, int width, int height, const Draw& draw) {
        sheet.place(x, y, sprite(width, height, true, [&](Picture& picture) { draw(picture, 0); }));
    };
    sheet.place(0, 64, sprite(48, 24, true, draw_claw));
    place(48, 64, 16, 16, worm(15, kGreen, false));
    place(0, 0, 32, 32, rock(30, kRock, 11));
    place(96, 64, 32, 40, rock(34, kGreen, 12));
    place(64, 64, 32, 16, rock(15, kBrass, 17));
    place(96, 48, 16, 16, rock(14, kRock, 13));
    place(112, 32, 24, 24, rock(22, kGreen, 14));
    place(96, 16, 16, 16, rock(14, kPink, 15));
    place(116, 16, 20, 16, rock(15, kBrass, 18));
    place(96, 32, 16, 16, rock(14, kGreen, 16));
    Picture spark = sprite(16, 16, false, [](Picture& picture) { flash(15, kPink)(picture, 0.3f); });
    for (int x : {96, 112}) sheet.place(x, 0, spark);
}

// The ground that fights with it, and for each of the columns that the game cuts it into how high it is on the screen.
Bytes place_gorge_strips(Sheet& sheet) {
    constexpr int kFrames = 3, kRowsApart = 136, kColumns = 88, kColumnTexels = 4, kDeepest = 24;
    for (int frame = 0; frame < kFrames; ++frame) {
        Picture strip(kStripWidth, kStripHeight);
        draw_strip(strip, f32(frame) / kFrames);
        sheet.place(0, frame * kRowsApart, strip);
    }
    Bytes heights;
    for (int column = 1; column <= kColumns; ++column)
        put(heights, be_f32(2 * (kDeepest - strip_surface((f32(column) + 0.5f) * kColumnTexels))));
    return heights;
}

// A hull or a segment with a core in its mouth, and the armour in front of that: one plate for each layer.
struct Armoured {
    Draw hull;
    f32 core_x;
    int layers;
    f32 first_plate_x;
};

Frames armoured_frames(Sheet& sheet, const Armoured& body, int frames) {
    constexpr int kCore = 24, kPlateWidth = 8, kFirstPlate = 10, kCoreTag = 20;
    Sheet::Place plate = sheet.add(sprite(kPlateWidth, kCore, true, [](Picture& picture) {
        picture.fill(box({-2.5f, -10}, 5, 20, 1), kGlass);
    }));
    Frames made;
    for (int frame = 0; frame < frames; ++frame) {
        f32 phase = frames == 1 ? 1 : f32(frame) / f32(frames - 1);
        Picture cores(2 * kCore, kCore);
        for (bool damaged : {false, true}) {
            cores.paste(sprite(kCore, kCore, true, [=](Picture& picture) {
                draw_hull_core(picture, phase, damaged);
            }), damaged ? kCore : 0, 0);
        }
        Sheet::Place hull = sheet.add(sprite(72, 72, true, [&](Picture& picture) { body.hull(picture, phase); }));
        std::vector<Part> parts;
        for (int i = 0; i < body.layers; ++i)
            parts.push_back({plate, kPlateWidth, kCore, {body.first_plate_x - 6 * f32(i), 0}, kFirstPlate + i});
        parts.push_back({hull, 72, 72});
        parts.push_back({sheet.add(cores), kCore, kCore, {body.core_x, 0}, kCoreTag});
        made.push_back(parts);
    }
    return made;
}

// The large enemy of the old works: the hull and the segments of its column, of which the middle one opens and is lost.
void add_assembly(std::vector<Bytes>& records, Sheet& sheet) {
    records[186] = animation_record(armoured_frames(sheet, {column_segment(0, 0), 28, 6, -3}, 1), 6);
    records[187] = animation_record(armoured_frames(sheet, {column_segment(0, 1), 28, 6, -3}, 6), 4);
    records[188] = animation_record(armoured_frames(sheet, {column_segment(1, 1), 28, 0, 0}, 1), 6);
    records[189] = animation_record(armoured_frames(sheet, {column_segment(1, 1), 7, 6, -3}, 1), 6);
    records[190] = animation_record(armoured_frames(sheet, {column_hull(), 0, 2, -16}, 4), 6);
}

Bytes animation_file(std::vector<Sheet>& sheets) {
    std::vector<Bytes> records(kAnimationCount, empty_record());
    add_columns(records, sheets[kMoreEnemies]);
    for (const Animation& animation : animations()) {
        Frames frames;
        for (int frame = 0; frame < animation.frames; ++frame) {
            Sheet::Place place = sheets[animation.sheet].add(
                sprite(animation.width, animation.height, animation.solid,
                       [&](Picture& picture) { animation.draw(picture, f32(frame) / f32(animation.frames)); }));
            frames.push_back({{place, animation.width, animation.height, animation.offset}});
        }
        records[animation.number] = animation_record(frames, animation.duration);
    }
    add_body(records, sheets[kGiants]);
    add_gorge_giant(records, sheets[kGorgeGiant]);
    add_assembly(records, sheets[kWorksGiant]);
    Bytes file, body;
    put(file, u64(0), u32(kAnimationCount), u32(0));
    for (const Bytes& record : records) {
        put(file, u32(16 + 4 * kAnimationCount + body.size()));
        body.insert(body.end(), record.begin(), record.end());
    }
    file.insert(file.end(), body.begin(), body.end());
    return file;
}

// Thirteen cells: level, six sinking, six rising. They run on in a second row after the tenth.
void place_player(Sheet& sheet, int left, int top, int in_first_row, const Paint& hull) {
    for (int cell = 0; cell < 13; ++cell) {
        f32 bank = cell <= 6 ? f32(cell) / 6 : f32(6 - cell) / 6;
        Picture ship = sprite(24, 24, true, [&](Picture& picture) { draw_player(picture, bank, hull); });
        sheet.place(left + cell % in_first_row * 24, top + cell / in_first_row * 24, ship);
    }
}

void place_missiles(Sheet& sheet, int top, const Paint& paint) {
    for (int frame = 0; frame < 16; ++frame) {
        sheet.place(frame * 16, top,
                    sprite(16, 16, true, [&](Picture& picture) { draw_missile(picture, f32(frame) * 22.5f, paint); }));
    }
}

// Guns turn from the left over the top to the right, nine cells and, in the next row, eight.
void place_guns(Sheet& sheet, int top, int in_first_row, const Paint& paint) {
    for (int cell = 0; cell < 17; ++cell) {
        sheet.place(
            cell % in_first_row * 16, top + cell / in_first_row * 16,
            sprite(16, 16, false, [&](Picture& picture) { draw_gun(picture, 180 + f32(cell) * 11.25f, paint); }));
    }
}

Picture label(int width, int height, const std::string& text, const Paint& paint) {
    return sprite(width, height, false, [&](Picture& picture) {
        picture.fill(box({f32(-width) / 2, f32(-height) / 2}, f32(width), f32(height), 1), rounded(paint, 1));
        draw_tiny_text(picture, text, (width + 1 - int(text.size()) * kTinyAdvance) / 2, height / 2 - 2);
    });
}

// Slots are 20 pixels apart. A selected one shows a taller picture from the row below.
void place_gauge(Sheet& sheet) {
    auto slot = [](int height, const std::string& text, const Paint& paint) {
        Picture picture(24, height);
        picture.paste(label(19, height, text, paint), 2, 0);
        return picture;
    };
    const char* items[] = {"SPD", "MIS", "SPR", "BEM", "HLP", "SHD"};
    for (int item = 0; item < 6; ++item) {
        sheet.place(item * 24, 232, slot(8, items[item], kDark));
        sheet.place(item * 24, 240, slot(16, items[item], kRed));
    }
    sheet.place(144, 232, slot(8, "", kDark));  // over all slots but the selected one
    sheet.place(192, 232, slot(8, "---", kDark));
    sheet.place(192, 240, slot(16, "---", kDark));
    sheet.place(144, 240, slot(16, "", kFire));
    sheet.place(168, 240, slot(16, "", kSteel));
    Picture frame(136, 16);  // the name of the selected item stands in its lower half
    frame.paste(label(136, 7, "CHOOSE YOUR POWERS", kDark), 0, 0);
    sheet.place(280, 288, frame);
}

// Where the score and the gauge will stand: the settings show these in their place.
void place_previews(Sheet& sheet) {
    Picture score(320, 16), gauge(320, 16);
    std::string text = "1P 00012300";
    for (std::size_t i = 0; i < text.size(); ++i) draw_small_letter(score, text[i], 8 + 8 * int(i), 0);
    for (int item = 0; item < 6; ++item) gauge.paste(sheet.picture.part(item * 24, 232, 24, 8), 24 + item * 20, 7);
    sheet.place(0, 480, score);
    sheet.place(0, 496, gauge);
}

Picture wall(int height, const Paint& paint) {
    return sprite(16, height, false, [&](Picture& picture) {
        picture.fill(box({-4, f32(-height) / 2}, 8, f32(height), 4), rounded(paint, 4));
    });
}

void place_shots(Sheet& sheet) {
    sheet.place(104, 152, sprite(16, 8, false, [](Picture& picture) { beam(32, 4, kGlass)(picture, 0.5f); }));
    sheet.place(136, 152, sprite(16, 8, false, [](Picture& picture) { beam(32, 7, kGlass)(picture, 0.5f); }));
    sheet.place(464, 0, wall(32, kGlass));
    sheet.place(24, 304, wall(40, kFire));
    sheet.place(224, 64, sprite(16, 8, true, [](Picture& picture) { orb(6.5f, kFire)(picture, 0); }));
    sheet.place(352, 264, sprite(16, 16, true, [](Picture& picture) { draw_missile(picture, 0, kBrass); }));
}

// Two rows: missiles flicker. Their ways go round from straight down.
void place_launched_parts(Sheet& sheet) {
    for (int cell = 0; cell < 32; ++cell) {
        f32 way = 90 + f32(cell % 16) * 22.5f;
        sheet.place(cell % 16 * 16, 104 + cell / 16 * 16, sprite(16, 16, true, [&](Picture& picture) {
            draw_missile(picture, way, cell < 16 ? kBrass : kFire);
        }));
    }
}

// Light that is added to what lies under it.
Picture light(int size) {
    return sprite(size, size, false, [=](Picture& picture) {
        for (f32 part = 1; part > 0; part -= 0.06f) {
            picture.fill(circle({0, 0}, part * f32(size) / 2), mix(kPink.light, rgb(0x180810), part));
        }
    });
}

// The ice giant's mosaic: panes that fit together, in cells that repeat themselves.
void place_panes(Sheet& sheet) {
    constexpr f32 kCell = 48;
    struct Pane {
        int x, y, width, height;  // in the sheet
        Point corner;             // in a cell
    };
    constexpr Pane kPanes[] = {
        {0, 48, 32, 24, {-8, 24}}, {64, 32, 24, 32, {24, 8}},  {40, 32, 24, 24, {8, 16}},  {88, 40, 16, 24, {-8, 16}},
        {0, 24, 24, 24, {-8, 8}},  {0, 0, 24, 24, {0, 0}},     {24, 16, 24, 16, {0, -8}},  {48, 8, 24, 24, {8, -8}},
        {64, 64, 16, 24, {24, -16}}, {72, 8, 24, 24, {16, 0}}, {104, 24, 23, 23, {32, 0}}, {96, 8, 24, 16, {24, 0}},
        {24, 32, 16, 16, {16, 8}}, {32, 56, 16, 16, {16, 32}}, {80, 64, 24, 32, {-16, -16}}};
    auto middle = [](const Pane& pane) { return pane.corner + Point{f32(pane.width) / 2, f32(pane.height) / 2}; };
    auto distance = [=](const Pane& pane, Point place) {  // 0 in its middle, 1 at its edges
        Point way = place - middle(pane);
        return 2 * std::max(std::abs(std::remainder(way.x, kCell)) / f32(pane.width),
                            std::abs(std::remainder(way.y, kCell)) / f32(pane.height));
    };
    u32 number = 0;
    for (const Pane& pane : kPanes) {
        Point half{f32(pane.width) / 2, f32(pane.height) / 2};
        auto edge = [&](Point p) {
            f32 nearest = 1;
            for (const Pane& other : kPanes)
                if (&other != &pane) nearest = std::min(nearest, distance(other, middle(pane) + p));
            return (distance(pane, middle(pane) + p) - nearest) * std::min(half.x, half.y);
        };
        Paint ice = mixed(mixed(kDark, kGlass, 0.1f + 0.15f * noise(41, number)), kViolet, 0.2f * noise(42, number));
        ++number;
        sheet.place(pane.x, pane.y, sprite(pane.width, pane.height, false, [&](Picture& picture) {
            picture.fill(Shape{edge, half * -1, half}, ice);
        }));
    }
}

void place_ice_giant(Sheet& sheet, Sheet& broken) {
    auto mask = [](int damage) { return sprite(96, 152, true, [=](Picture& picture) { draw_mask(picture, damage); }); };
    sheet.place(0, 104, mask(0));
    broken.place(0, 0, mask(1));
    broken.place(96, 0, mask(2));
    sheet.place(104, 48, sprite(32, 32, true, draw_mask_core));
    sheet.place(0, 72, sprite(32, 32, true, draw_mask_socket));
    place_panes(sheet);
}

// The turrets between the segments, by their angle, and the blocks that close the way.
void place_works_parts(Sheet& sheet) {
    constexpr int kTurrets[] = {160, 144, 96, 112, 128};
    for (int i = 0; i < 5; ++i) {
        sheet.place(kTurrets[i], 16, sprite(16, 16, true, [&](Picture& picture) {
            picture.fill(circle({3, 0}, 5), rounded(kBrass, 4));
            draw_gun(picture, 135 + 22.5f * f32(i), kRed);
        }));
    }
    auto block = [](int width, int height) {
        return sprite(width, height, true, [=](Picture& picture) {
            for (f32 x = -f32(width) / 2 + 1; x < f32(width) / 2; x += 17)
                for (f32 y = -f32(height) / 2 + 1; y < f32(height) / 2; y += 15)
                    picture.fill(box({x, y}, 16, 14, 2), rounded(kRock, 3));
        });
    };
    sheet.place(96, 208, block(104, 32));
    sheet.place(96, 240, block(40, 80));
    sheet.place(136, 240, block(40, 80));
}

// What spouts dust, grey or red, and the light that one leaves behind.
void place_vents(Sheet& sheet) {
    auto vent = [](const Paint& dust) {
        return sprite(24, 24, true, [=](Picture& picture) {
            picture.fill(polygon({{-11, 12}, {-6, -7}, {6, -7}, {11, 12}}, 1), rounded(kRock, 5));
            picture.fill(ellipse({0, -7}, 12, 5), rounded(dust, 2));
        });
    };
    sheet.place(0, 48, vent(kSteel));
    sheet.place(24, 48, vent(kRed));
    sheet.place(0, 128, light(128));
}

// An arch in twelve pieces. The game knows where their corners belong; each shows the arch up to the next one's cut.
void place_arch(Sheet& sheet) {
    struct Piece {
        int x, y, cut;
    };
    constexpr Piece kPieces[] = {{0, 8, 0},   {0, 0, 8},   {8, 0, 15},   {24, 0, 26},  {32, 0, 37},
                                 {40, 0, 45}, {48, 8, 54}, {56, 8, 63},  {72, 8, 73},  {80, 16, 82},
                                 {88, 24, 90}, {96, 24, 97}, {0, 0, 112}};
    constexpr int kTop = 464, kCell = 24, kHeight = 48;
    constexpr Point kSpine[] = {{3, 14}, {12, 11}, {22, 11}, {32, 15}, {41, 19}, {50, 22},
                                {60, 22}, {69, 22}, {78, 23}, {87, 27}, {95, 32}, {103, 36}};
    constexpr f32 kWidths[] = {9, 15, 18, 24, 26, 24, 20, 17, 15, 13, 11, 9};

    Picture arch(112, kHeight);
    for (std::size_t i = 0; i < std::size(kSpine); ++i) {
        arch.fill(circle(kSpine[i], kWidths[i] / 2 + 1), rounded(kRock, kWidths[i] / 3));
        arch.fill(circle(kSpine[i], 2), kFire.middle);
    }
    arch.outline(kOutline);
    for (int i = 0; i < 12; ++i) {
        const Piece& piece = kPieces[i];
        int width = kPieces[i + 1].cut - piece.cut;
        Picture cell(kCell, kHeight);
        cell.paste(arch.part(piece.cut, piece.y, width, kHeight - piece.y), piece.cut - piece.x, 0);
        sheet.place(i * kCell, kTop, cell);
    }
}

struct Silhouettes {
    int x, y, width, height, kinds;
    bool hanging;
};

// Black shapes: only their outlines matter. The game sets them up in rows.
Bytes place_silhouettes(Sheet& sheet, const Silhouettes& row, u32 count) {
    Bytes pieces;
    for (int kind = 0; kind < row.kinds; ++kind) {
        f32 width = f32(row.width), height = f32(row.height);
        sheet.place(row.x + kind * row.width, row.y, sprite(row.width, row.height, false, [&](Picture& picture) {
            f32 base = row.hanging ? -height / 2 : height / 2, tip = -base * (0.4f + 0.6f * noise(7, u32(kind)));
            Point peak{width * (noise(8, u32(kind)) - 0.5f) / 2, tip};
            Point left{-width / 3, tip / 2}, right{width / 3, tip / 3};
            picture.fill(polygon({{-width / 2, base}, left, peak, right, {width / 2, base}}), kRock);
        }));
    }
    for (u32 i = 0; i < count; ++i) {
        s32 x = row.x + s32(i) % row.kinds * row.width;
        put(pieces, be_s32(x), be_s32(row.y), be_s32(row.width), be_s32(row.height), u64(0));
    }
    put(pieces, u64(0), u64(0), u64(0));
    return pieces;
}

// A ceiling and a floor that run to the horizon, for a backdrop whose rows the game widens towards the viewer.
Picture planes() {
    constexpr int kRows = 53, kTile = 32;
    Picture picture(512, 208);
    for (int row = 0; row < kRows; ++row) {
        f32 near = 1 - f32(row) / kRows;
        int depth = int(6 / (0.25f + near));
        for (int x = 0; x < picture.width; ++x) {
            bool light = (x / kTile + depth) % 2 != 0;
            Colour colour = mix(kDark.dark, light ? kSteel.light : kSteel.middle, 0.15f + 0.7f * near);
            picture.at(x, 32 + row) = picture.at(x, 207 - row) = colour;
        }
    }
    return picture;
}

}  // namespace

void make_sprites(GameFiles& files) {
    std::vector<Sheet> sheets(kSheetCount);
    place_player(sheets[kPlayer], 0, 0, 10, kHulls[0]);
    place_player(sheets[kPlayer], 248, 32, 10, kHulls[3]);
    place_player(sheets[kPlayer], 40, 312, 13, kHulls[4]);
    place_missiles(sheets[kPlayer], 88, kSteel);
    place_missiles(sheets[kPlayer], 264, kBrass);
    place_gauge(sheets[kPlayer]);
    place_previews(sheets[kPlayer]);
    place_shots(sheets[kPlayer]);
    place_guns(sheets[kEnemies], 80, 9, kBrass);
    place_guns(sheets[kMoreEnemies], 0, 9, kGreen);
    place_guns(sheets[kMoreEnemies], 216, 16, kViolet);
    place_vents(sheets[kMoreEnemies]);
    place_arch(sheets[kMoreEnemies]);
    sheets[kStrips].place(0, 0, sprite(24, 24, true, [](Picture& picture) { gate_cap(22, kBrass)(picture, 0); }));
    sheets[kEnemies].place(64, 0, sprite(16, 16, true, [](Picture& picture) { seeker(15, kPink)(picture, 0); }));
    sheets[kGiants].place(0, 0, sprite(kHullWidth, kHullHeight, true, draw_hull));
    sheets[kMoreGiants].place(1, 1, light(126));
    sheets[kMoreGiants].place(129, 1, light(102));
    place_launched_parts(sheets[kExplosions]);
    place_gorge_parts(sheets[kGorgeGiant]);
    files.data("gorge_surface", place_gorge_strips(sheets[kGorgeStrips]));
    place_ice_giant(sheets[kIceGiant], sheets[kBrokenIceGiant]);
    place_works_parts(sheets[kWorksGiant]);
    files.data("upper_silhouettes", place_silhouettes(sheets[kStrips], {0, 400, 24, 32, 5, true}, 25));
    files.data("lower_silhouettes", place_silhouettes(sheets[kStrips], {0, 432, 24, 32, 5, false}, 26));
    files.data("middle_silhouettes", place_silhouettes(sheets[kStrips], {0, 464, 16, 16, 8, false}, 32));
    files.add(2, "planes.bmp", bitmap_8(planes()));
    files.add(2, "pillar.bmp", bitmap_8(sprite(32, 88, true, [](Picture& picture) {
        column(18, 84, kSteel)(picture, 0);
    })));
    sheets[kMoreEnemies].place(164, 76, sprite(40, 40, true, [](Picture& picture) {
        picture.fill(circle({0, 0}, 19), rounded(kBrass, 12));
        picture.fill(circle({0, 0}, 8), rounded(kDark, 6));
    }));
    sheets[kGiants].place(120, 32, sprite(8, 40, false, [](Picture& picture) { column(8, 40, kBrass)(picture, 0); }));
    files.add_disc("animation.bin", animation_file(sheets));
    for (int number = 0; number < kSheetCount; ++number) {
        files.add(2, "sprites" + std::to_string(number) + ".bmp", bitmap_8(sheets[number].picture));
    }
    // The old works have guns and gunships where others have vents.
    Sheet works = sheets[kMoreEnemies];
    place_guns(works, 216, 16, kViolet);
    works.place(0, 0, sprite(64, 16, true, draw_platform));
    files.add(2, "works.bmp", bitmap_8(works.picture));
    // Stages with blocks have one of them where others have the hull.
    Picture giants_and_blocks = sheets[kGiants].picture;
    giants_and_blocks.paste(sprite(8, 40, false, [](Picture& picture) { column(8, 40, kSteel)(picture, 0); }), 88, 32);
    files.add(2, "blocks.bmp", bitmap_8(giants_and_blocks));
}
