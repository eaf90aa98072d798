#include "sample/picture.h"
#include "sample/script_assembler.h"

#include <sstream>

// What the title announces, and its credits.

namespace {

// Announce what the player has unlocked.
constexpr char kNews[] = R"(
start:
    wide_text 0 30 "A new ship is waiting for you." 0.0
    move 0 9999 220 0
    wait_text 0
    wait 90
    end
)";
constexpr char kMoreNews[] = R"(
start:
    wide_text 0 30 "All ships are yours now." 0.0
    move 0 9999 220 0
    wait_text 0
    wait 90
    end
)";

// A line with a star is a heading.
constexpr char kCredits[] = R"(*LITTLE COMET

A GAME OF SHAPES AND TONES


*SHIPS

COMET
LAMP
THORN
CONVOY
NEEDLE


*PLACES

THE RINGED PLANET
THE GREEN GORGE
THE HALLS OF ICE
THE OLD WORKS
THE LAST FORTRESS
THE QUARRY


*PICTURES

CIRCLES
BOXES
POLYGONS
AND A LITTLE NOISE


*SOUNDS

WAVES OF ALL KINDS




*THANK YOU FOR PLAYING)";

// The credits go on over three pictures.
std::vector<Picture> credits() {
    constexpr int kWidth = 512, kHeight = 1024, kLineHeight = 64;
    std::vector<Picture> pictures(3, Picture(kWidth, kHeight));
    std::istringstream lines(kCredits);
    std::string line;
    for (int y = 0; std::getline(lines, line); y += kLineHeight) {
        bool heading = line.starts_with("*");
        if (heading) line.erase(0, 1);
        f32 step = heading ? 3.4f : 2.6f;
        Point corner{(kWidth - text_width(line.size(), step)) / 2, f32(y % kHeight) + 16};
        pictures[std::size_t(y / kHeight)].fill(text_shape(line, corner, step, step), rgb(0xFFFFFF));
    }
    return pictures;
}

}  // namespace

void make_menus(GameFiles& files) {
    files.add(2, "news3.script", assemble_script(kNews));
    for (int news : {4, 5}) files.add(2, "news" + std::to_string(news) + ".script", assemble_script(kMoreNews));
    int number = 0;
    for (const Picture& picture : credits())
        files.add(2, "credits" + std::to_string(number++) + ".bmp", bitmap_4(picture));
}
