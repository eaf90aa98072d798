#include "sample/sprites.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

constexpr Colour kNight = rgb(0x0C0A20), kDusk = rgb(0x3A2C6C), kRose = rgb(0xC8607C), kWhite = rgb(0xFFFFFF);
constexpr Paint kGold = {rgb(0x8A3430), rgb(0xF4AC3C), rgb(0xFFF8D0), 4};
constexpr Paint kSilver = {rgb(0x98A0C0), rgb(0xF4F6FF), rgb(0xFFFFFF), 1.5f};

// The rows of the text fonts. The first is short: the play display has its signs behind it.
const std::vector<std::string> kSmallRows = {
    ".0123456789:-+!?,'\"()/%&*=<>#",
    "ABCDEFGHIJKLMNOPQRSTUVWXYZ;@[]^_",
    "abcdefghijklmnopqrstuvwxyz$\\{}|~",
};
constexpr std::size_t kLargeLettersARow = 16, kWideLettersARow = 42;

std::vector<std::string> rows_of(const std::string& letters, std::size_t length) {
    std::vector<std::string> rows;
    for (std::size_t start = 0; start < letters.size(); start += length) rows.push_back(letters.substr(start, length));
    return rows;
}

std::vector<std::string> large_rows() {
    return rows_of(kSmallRows[0] + kSmallRows[1] + kSmallRows[2], kLargeLettersARow);
}

// Unknown letters show cell 29 or, in a font of wide letters, 41: both have question marks.
std::vector<std::string> wide_rows() {
    std::string letters;
    for (char c = ' '; c <= '~'; ++c) letters += c;
    letters.insert(29, "?").insert(41, "?");
    return rows_of(letters, kWideLettersARow);
}

Bytes texts(const std::vector<std::string>& rows) {
    Bytes bytes;
    for (const std::string& row : rows) bytes.insert(bytes.end(), row.c_str(), row.c_str() + row.size() + 1);
    return bytes;
}

Bytes lines(const std::vector<std::string>& rows, std::size_t size) {
    std::string text;
    for (const std::string& row : rows) text += row + "\r\n";
    text.resize(size);
    return text_bytes(text);
}

// Calls draw(letter, corner of its cell) for every letter.
template<class Draw> void each_cell(const std::vector<std::string>& rows, int width, int height, Draw draw) {
    for (std::size_t row = 0; row < rows.size(); ++row) {
        for (std::size_t column = 0; column < rows[row].size(); ++column) {
            draw(rows[row][column], int(column) * width, int(row) * height);
        }
    }
}

void draw_life_sign(Picture& picture, int x, Paint paint) {
    Picture sign(8, 8);
    sign.fill(polygon({{0.5f, 1}, {7.5f, 4.2f}, {0.5f, 7}, {2.2f, 4}}), rounded(paint, 2));
    picture.paste(sign, x, 0);
}

Picture text_font() {
    Picture picture(256, 128);
    each_cell(kSmallRows, 8, 8, [&](char c, int x, int y) { draw_small_letter(picture, c, x, y); });
    each_cell(large_rows(), 16, 16, [&](char c, int x, int y) {
        Picture cell(16, 16);
        Shape shape = letter(c, {2.5f, 0.5f}, 2, 3);
        cell.fill(moved(shape, {1, 1}), rgb(0x181428));
        cell.fill(shape, rounded(kSilver, 1));
        picture.paste(cell, x, y + 24);
    });
    draw_life_sign(picture, 232, kSilver);
    draw_life_sign(picture, 248, kGold);
    return picture;
}

// The same letters twice: 24 pixels wide, and below them 16 pixels wide.
Picture wide_font() {
    constexpr int kNarrowTop = 96;
    Picture picture(1024, 2 * kNarrowTop);
    each_cell(wide_rows(), 24, 32, [&](char c, int x, int y) {
        picture.fill(letter(c, {f32(x) + 3, f32(y) + 1.5f}, 3.6f, 3.8f), kWhite);
    });
    each_cell(wide_rows(), 16, 32, [&](char c, int x, int y) {
        picture.fill(letter(c, {f32(x) + 0.7f, f32(y + kNarrowTop) + 4}, 2.9f, 3), kWhite);
    });
    return picture;
}

// Left and right edge fit together.
Picture night_sky(int width, int height, u32 seed) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        f32 part = f32(y) / f32(height);
        Colour colour = part < 0.7f ? mix(kNight, kDusk, part * part * 2) : mix(kDusk, kRose, (part - 0.7f) * 2);
        for (int x = 0; x < width; ++x) picture.at(x, y) = colour;
    }
    u32 count = 0;
    auto random = [&] { return noise(seed, count++); };
    auto place = [&] {
        f32 x = random() * f32(width);
        return Point{x, random() * f32(height)};
    };
    auto glow = [&](Point at, f32 radius, Colour colour) {
        for (int turn = -1; turn <= 1; ++turn) picture.glow(at + Point{f32(turn * width), 0}, radius, colour);
    };
    for (int i = 0; i < 14; ++i) {
        Colour cloud = mix(rgb(0x6838A0), rgb(0x2060A8), random());
        Point at = place();
        glow(at, f32(height) * (0.15f + 0.25f * random()), faded(cloud, 0.22f));
    }
    for (int i = 0; i < width * height / 900; ++i) {
        Point at = place();
        f32 light = random() * (1 - at.y / f32(height));
        Colour tint = mix(rgb(0xA8C8FF), rgb(0xFFE8C0), random());
        glow(at, 1 + light * light * 3, faded(tint, 0.3f + light));
    }
    return picture;
}

void draw_title(Picture& picture, const std::string& text, Point middle, f32 step, const Paint& paint) {
    Shape letters = text_shape(text, middle - Point{text_width(text.size(), step) / 2, 4 * step}, step, step * 0.93f);
    picture.fill(grown(moved(letters, {step / 4, step / 2}), step * 0.4f), faded(kNight, 0.6f));
    picture.fill(grown(letters, step / 3), rgb(0x3C1C48));
    picture.fill(letters, rounded(paint, step / 2));
}

void draw_comet(Picture& picture, Point head, Point tail) {
    constexpr int kSteps = 60;
    for (int i = kSteps; i >= 0; --i) {
        f32 part = f32(i) / kSteps;
        Point bend{0, 26 * part * part};
        Colour colour = faded(mix(rgb(0xB8F0FF), rgb(0x6A50D0), part), 0.16f * (1 - part) * (1 - part));
        picture.glow(head + (tail - head) * part + bend, 13 + 20 * part, colour);
    }
    picture.glow(head, 46, faded(rgb(0x80D8FF), 0.5f));
    picture.fill(circle(head, 9), rounded(kComet, 9));
}

// The game's name across the whole screen, in wide letters.
std::vector<Shape> name_letters(f32 top) {
    constexpr f32 kStep = 3.6f, kStretch = 1.7f, kAdvance = 47;
    const std::string name = "LITTLE COMET";
    f32 width = (f32(name.size()) - 1) * kAdvance + 5 * kStep * kStretch, left = 320 - width / 2;
    std::vector<Shape> letters;
    for (std::size_t i = 0; i < name.size(); ++i) {
        if (name[i] == ' ') continue;
        Shape narrow = letter(name[i], {(left + kAdvance * f32(i)) / kStretch, top}, kStep, 5);
        letters.push_back({[narrow](Point at) { return narrow({at.x / kStretch, at.y}); },
                           {narrow.low.x * kStretch, narrow.low.y}, {narrow.high.x * kStretch, narrow.high.y}});
    }
    return letters;
}

Picture title_screen() {
    Picture picture = night_sky(640, 480, 7);
    picture.glow({500, 330}, 210, faded(rgb(0xF0A070), 0.35f));
    draw_ringed_planet(picture, {500, 330}, 118);
    draw_comet(picture, {150, 330}, {340, 215});
    for (const Shape& letter : name_letters(110)) {
        picture.fill(grown(moved(letter, {2, 4}), 3), faded(kNight, 0.6f));
        picture.fill(grown(letter, 2.5f), rgb(0x3C1C48));
        picture.fill(letter, rounded(kSilver, 3));
    }
    return picture;
}

Picture press_screen() {
    Picture picture(640, 480);
    draw_title(picture, "PRESS A BUTTON", {320, 412}, 3, kSilver);
    return picture;
}

// Shown after the title: who made this.
Picture maker_screen() {
    Picture picture(640, 256, kNight);
    draw_comet(picture, {190, 96}, {420, 40});
    draw_title(picture, "MADE OF SHAPES AND TONES", {320, 190}, 3, kSilver);
    return picture;
}

// Its first rows are never shown.
Picture splash_screen() {
    Picture picture(640, 608, kNight);
    picture.paste(night_sky(640, 480, 21), 0, 128);
    draw_title(picture, "A SAMPLE GAME", {320, 368}, 4.5f, kSilver);
    return picture;
}

// It stays on all pages of the title's menu, dimmed or bright, and leaves room for their headings: the comet's head to
// the left of them, its tail below.
Picture title_comet() {
    Picture picture(440, 52);
    picture.origin = {256, 0};
    constexpr int kSteps = 240;
    for (int i = kSteps; i >= 0; --i) {
        f32 part = f32(i) / kSteps, bend = std::exp(-9 * part);
        Point at{17 + 166 * part, 25 - 6 * bend};
        picture.fill(circle(at, 0.4f + 1.4f * (1 - part) + 5 * bend), mix(rgb(0xA8ECFF), kDusk, part));
    }
    picture.fill(circle({17, 19}, 6), rounded(kComet, 5));
    return picture;
}

// Lit from above. It goes when the menu comes.
Picture title_name() {
    constexpr int kTop = 64, kHeight = 32;
    Picture picture(640, kTop + kHeight);
    for (const Shape& letter : name_letters(kTop + 1.5f)) picture.fill(letter, kWhite);
    for (int y = kTop; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) picture.at(x, y).alpha *= 1 - 0.35f * f32(y - kTop) / kHeight;
    return picture;
}

Picture title_background() {
    Picture picture = night_sky(320, 240, 9);
    draw_ringed_planet(picture, {262, 112}, 38);
    return picture;
}

// The mode-select screen's choices: a ship each.
Picture choice_rows() {
    const std::string ships[] = {"COMET", "LAMP", "THORN", "CONVOY", "NEEDLE"};
    constexpr int kHeight = 32;
    Picture picture(232, kHeight * int(std::size(ships)));
    for (std::size_t ship = 0; ship < std::size(ships); ++ship) {
        f32 top = kHeight * f32(ship);
        picture.fill(box({2, top + 2}, 228, kHeight - 4, 6), rounded(kDark, 3));
        picture.fill(text_shape(ships[ship], {72, top + 8}, 2.2f, 2), rounded(kHulls[ship], 1));
        picture.origin = {36, top + 16};
        draw_player(picture, 0, kHulls[ship]);
        picture.origin = {0, 0};
    }
    return picture;
}

// Two tiles of its backdrop, and its arrow with the glow around it.
Picture backdrop_sheet() {
    Picture picture(128, 32);
    picture.paste(Picture(32, 32, rgb(0x181030)), 32, 0);
    picture.fill(ring({48, 16}, 9, 2), rgb(0x302060));
    picture.fill(circle({16, 16}, 2), rgb(0x483878));
    Shape arrow = polygon({{66, 4}, {78, 4}, {72, 13}});
    picture.fill(moved(grown(arrow, 2), {20, 0}), rgb(0xFF68B0));
    picture.fill(arrow, rounded(kFire, 2));
    return picture;
}

// Runs of colour tables, each from its first table on. Most are cycles of 32: enemies glow through one of them.
struct Tint {
    int first;
    Colour colour;
    f32 strength;
    u32 glowing_rows = 0xFFFF;  // of the palette
};
constexpr u32 kLamps = 1 << 2 | 1 << 3 | 1 << 7 | 1 << 8 | 1 << 15;
constexpr Tint kTints[] = {
    {0, kWhite, 0},             // the pictures' own colours
    {32, rgb(0xFF5038), 0.6f},  // who carries an item
    {64, kWhite, 0},            // vents
    {96, rgb(0x60B0FF), 0.45f},
    {128, rgb(0xFF7048), 0.7f},  // damaged
    {160, rgb(0xE070FF), 0.45f},
    {192, rgb(0xFF60A0), 0.6f},
    {224, rgb(0x50E8D8), 0.45f},
    {256, rgb(0xFF5038), 0.6f},
    {288, rgb(0xFFC048), 0.45f},
    {320, rgb(0x68D8FF), 0.7f},  // impacts of the player's shots
    {321, rgb(0x88FF90), 0.7f},  // explosions in another colour
    {322, kWhite, 0},
    {323, kWhite, 0},            // the player, whose glow is written into it
    {324, rgb(0xFF4030), 0.8f},  // damaged shields
    {325, rgb(0xFF3020), 0.8f},  // a core that has been hurt
    {326, rgb(0xC8D0E0), 0.8f},
    {328, kWhite, 0, kLamps},  // two stages' tiles
    {360, rgb(0xD07050), 0.4f, kLamps},
    {392, rgb(0x8C70F0), 0.7f},  // a backdrop's planes, and the pillars between them
    {424, rgb(0x50C8E8), 0.5f},
    {456, kWhite, 0},  // turned into a negative by the game
};
constexpr int kTableCount = 457;

Bytes colour_tables() {
    Bytes bytes;
    const Tint* tint = kTints;
    for (int table = 0; table < kTableCount; ++table) {
        if (tint + 1 != std::end(kTints) && tint[1].first == table) ++tint;
        f32 phase = f32(table - tint->first) / 31;
        for (int entry = 0; entry < 256; ++entry) {
            SourceColour source = sprite_palette()[entry];
            Colour colour{f32(source.red) / 255, f32(source.green) / 255, f32(source.blue) / 255};
            f32 light = std::max({colour.red, colour.green, colour.blue});
            Colour tinted{light * tint->colour.red, light * tint->colour.green, light * tint->colour.blue};
            bool glows = tint->glowing_rows >> entry / 16 & 1;
            f32 glow = glows ? phase * std::max(0.0f, f32(entry % 16 - 8) / 14) : 0;  // only what is light already
            put(bytes, source_colour(mix(mix(colour, tinted, tint->strength), kWhite, glow)));
        }
    }
    return bytes;
}

}  // namespace

void make_pictures(GameFiles& files) {
    files.data("small_letters", texts(kSmallRows));
    files.data("large_letters", texts(large_rows()));
    files.data("wide_letters", lines(wide_rows(), 107));
    files.data("wide_font", bitmap_4(wide_font()));
    files.add(2, "colours.bin", colour_tables());
    files.add(2, "font.bmp", bitmap_8(text_font()));
    files.add(2, "title.tpl", texture_file({title_screen(), press_screen()}));
    files.add(2, "background.bmp", bitmap_24(title_background()));
    files.add(2, "name.bmp", bitmap_8(title_comet()));
    files.add(2, "strip.bmp", bitmap_4(title_name()));
    files.add(2, "choices.bmp", bitmap_8(choice_rows()));
    files.add(2, "backdrop.bmp", bitmap_8(backdrop_sheet()));
    files.add(2, "maker.bmp", bitmap_24(maker_screen()));
    files.add(2, "splash.bmp", bitmap_24(splash_screen()));
    files.add(2, "sky.bmp", bitmap_24(night_sky(320, 240, 5)));
}
