#include "sample/script_assembler.h"

#include "sample/files.h"

namespace {

// Along the first map, see maps.cpp.
constexpr char kFirstStage[] = R"(
start:
    music 3
    sheet 17 "2#font.bmp"
    text 0 3 "STAGE 1" 1
    move 0 208 -40 0
    move 0 208 90 50 -3.0
    text 1 3 "THE RINGED PLANET" 0
    move 1 184 134 0
    colour 1 255 255 255 0 0
    wait 50
    colour 1 255 255 255 255 30
    wait 150
    move 0 -240 90 40 3.0
    colour 1 255 255 255 0 40
    wait 40
    delete 0
    delete 1

restart:
    // A convoy goes by between the mountains and the hills.
    model 2 4 20
    colour 2 180 130 150 255 0
    thread 2 first_ship
    wait 70
    model 3 4 20
    colour 3 180 130 150 255 0
    thread 3 second_ship
    wait 70
    model 4 5 20
    colour 4 180 130 150 255 0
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
    wait_scroll 1100
    delete 2
    delete 3
    delete 4
    change_layer 2 9 240 0
    change_layer 3 9 240 80
    change_layer 4 9 240 160
    create 2 1700 30 160

    wait_scroll 2700
    alarm 2750 50
    scroll_speed 60 60
    text 6 3 "WARNING" 1
    move 6 208 200 0
    loop 6
        colour 6 40 40 255 255 25
        wait 25
        colour 6 40 40 255 40 25
        wait 25
    end_loop
    delete 6
    alarm 0 0
    scroll_speed 150 60
    create 1 3400 420 240
    create 2 3500 20 240

    wait_scroll 4400
    fade_music 120
    end

first_ship:
    thread_play 112 1
    thread_scale 140 140 0
    thread_move 740 300 0
    thread_move -120 230 500
    thread_wait 500
    thread_end
second_ship:
    thread_play 113 1
    thread_scale 100 100 0
    thread_move 740 270 0
    thread_move -120 210 520
    thread_wait 520
    thread_end
third_ship:
    thread_play 174 1
    thread_scale 120 120 0
    thread_move 740 280 0
    thread_move -120 250 540
    thread_wait 540
    thread_end
)";

// Between two loops, and when the journey is over.
constexpr char kNextLoop[] = R"(
    text 0 3 "ONCE MORE" 1
    move 0 176 220 0
    colour 0 255 255 255 0 0
    colour 0 255 255 255 255 30
    wait 90
    colour 0 255 255 255 0 30
    wait 30
    end
)";
constexpr char kHome[] = R"(
    text 0 3 "HOME AGAIN" 1
    move 0 160 220 0
    colour 0 255 255 255 0 0
    colour 0 255 255 255 255 60
    wait 240
    end
)";

}  // namespace

void make_scripts(GameFiles& files) {
    files.data("script_commands", script_commands());
    files.add(2, "loop.script", assemble_script(kNextLoop));
    files.add(2, "home.script", assemble_script(kHome));
    files.add(2, "stage4.script", assemble_script(kFirstStage));  // the map says that its stage is the fourth
}
