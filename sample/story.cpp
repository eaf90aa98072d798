#include "sample/files.h"
#include "sample/script_assembler.h"

// What is shown before the title, and before a journey, each for a few seconds; and how to fly, which the title's menu
// shows too.

namespace {

// The story is told under this sky, which has slot 3 in its scripts.
constexpr char kSky[] = R"(
    picture 15 "2#sky.bmp"
    sprite 3 15 50
    window 3 0 0 320 240
    scale 3 200 200 0
)";

constexpr char kOpening[] = R"(
    music 6
    model 1 0 40
    play 1 203 1
    scale 1 200 200 0
    move 1 -60 260 0
    move 1 700 130 220
    wide_text 2 30 "Once a light left its home." 0.0
    move 2 9999 400 0
    wait 220
    end
)";

constexpr char kStory[] = R"(
    music 12
    wide_text 0 30 "It wanted to see the planets." 0.0
    move 0 9999 220 0
    wait_text 0
    wait 175
    end
)";

// What the buttons do in play. A script begins with this, so the first slot is taken.
constexpr char kControls[] =
    "wide_text 0 2 \""
    "             Keys    Pad\\n"
    "Fly          arrows  stick\\n"
    "Pause, go on Enter   Start\\n"
    "Shoot        X       B\\n"
    "Take a power Z/space A\\n"
    "A nunchuk swaps the last two.\" 30.0\n"
    "move 0 80 84 0\n";

constexpr char kDeparture[] = R"(
    music 13
    model 1 0 40
    play 1 203 1
    scale 1 200 200 0
    move 1 320 400 0
    wide_text 2 30 "So it set out." 0.0
    move 2 9999 304 0
    text 4 30 "Rapid fire: see HOW TO FLY." 0
    scale 4 200 200 0
    move 4 80 432 0
    wait 420
    move 1 740 280 60 3.0
    wait 60
    end
)";

// It listens when the press that has opened it is over.
constexpr char kManual[] = R"(
    text 1 2 "HOW TO FLY" 1
    scale 1 200 200 0
    move 1 160 40 0
    wide_text 2 2 "A red enemy leaves an item, a\nwave when all of it is shot.\nEach lights the next power." 0.0
    move 2 80 284 0
    text 3 2 "Rapid fire: OPTIONS, CONTROLLERS," 0
    text 4 2 "the bright name. On its RAPID FIRE" 0
    text 5 2 "row, press what you shoot with." 0
    scale 3 200 200 0
    scale 4 200 200 0
    scale 5 200 200 0
    move 3 80 392 0
    move 4 80 412 0
    move 5 80 432 0
    wait 20
listen:
    yield
    if_button leave 0
    if_button leave 1
    if_button leave 2
    goto listen
leave:
    end
)";

}  // namespace

void make_story(GameFiles& files) {
    files.add(2, "opening.script", assemble_script(std::string(kSky).append(kOpening)));
    files.add(2, "story.script", assemble_script(std::string(kSky).append(kStory)));
    files.add(2, "departure.script", assemble_script(std::string(kSky).append(kControls).append(kDeparture)));
    files.add(2, "manual.script", assemble_script(std::string(kControls).append(kManual)));
}
