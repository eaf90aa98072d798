#include "sample/files.h"
#include "sample/script_assembler.h"

// What is shown before the title, and before a journey. Each lasts a few seconds.

namespace {

constexpr char kOpening[] = R"(
start:
    picture 15 "2#sky.bmp"
    sprite 0 15 50
    window 0 0 0 320 240
    scale 0 200 200 0
    model 1 0 40
    play 1 26 1
    scale 1 300 300 0
    move 1 -60 260 0
    move 1 700 130 220
    wide_text 2 30 "Once a light left its home." 0.0
    move 2 9999 400 0
    wait 220
    end
)";

constexpr char kStory[] = R"(
start:
    wide_text 0 30 "It wanted to see the planets." 0.0
    move 0 9999 220 0
    wait_text 0
    wait 60
    end
)";

constexpr char kDeparture[] = R"(
start:
    model 0 0 40
    play 0 26 1
    scale 0 200 200 0
    move 0 320 300 0
    wide_text 1 30 "So it set out." 0.0
    move 1 9999 220 0
    wait 60
    move 0 740 180 60 3.0
    wait 60
    end
)";

}  // namespace

void make_story(GameFiles& files) {
    files.add(2, "opening.script", assemble_script(kOpening));
    files.add(2, "story.script", assemble_script(kStory));
    files.add(2, "departure.script", assemble_script(kDeparture));
}
