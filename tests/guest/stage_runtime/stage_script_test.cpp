/*
 * Small stage scripts, written as text, run frame by frame, and the tests compare the frames they
 * take and what they leave in variables, slots and the map. What a script sees of its
 * surroundings, such as the scroll position, is set on the shared stage before or between frames,
 * and the same StageScript is looked at afterwards. The last two tests feed it damaged and random
 * files and ask for little more than that the program survives them.
 */
#include "guest/app/video_system.h"
#include "guest/display/text_object.h"
#include "guest/platform/gx.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/script_nodes.h"
#include "sample/output.h"
#include "tests/support/damaged.h"
#include "tests/support/offscreen.h"
#include "tests/support/scripts.h"

namespace {

using StageScripts = ScriptTest;

u32 count(const std::string& text, const std::string& part) {
    u32 found = 0;
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) ++found;
    return found;
}

// The layer gets the map's own width and height, so one index means the same place in both. Its
// place in map->layers is the number that paste_tiles takes.
TileLayer* add_layer(StageMap* map) {
    auto* layer = create<TileLayer>(map, 7, 0, 255, Vec2{1, 1}, 0);
    layer->width = map->width, layer->height = map->height;
    layer->cells = static_cast<be_u16*>(game_new_array(u32(map->cell_count() * sizeof(be_u16))));
    map->layers.push_back(layer);
    return layer;
}

}  // namespace

// Frames count up to and including the one in which the script ends: two yields and an end make 3.
// In the nested loops the inner count replaces the outer one, which gives three yields and 4
// frames instead of six yields and 7. A loop of 0 still runs its body once. A comparison that
// fails, or has no known relation, goes on with the next command.
TEST_F(StageScripts, FindTheirWay) {
    const struct {
        const char* script;
        u32 frames;
        s32 result;
    } cases[] = {
        {"end", 1, 0},
        {"set 0 5 \n yield \n yield \n end", 3, 5},
        {"wait 30 \n end", 32, 0},
        {"loop 3 \n yield \n end_loop \n end", 4, 0},
        {"loop 0 \n yield \n end_loop \n end", 2, 0},
        {"loop 2 \n loop 3 \n yield \n end_loop \n end_loop \n end", 4, 0},  // loops don't nest
        {"call part \n call part \n end \n part: \n yield \n return", 3, 0},
        {"goto there \n set 0 1 \n there: \n end", 1, 0},
        {"set 7 -3 \n if_stage there 14 < -2 \n end \n there: \n set 0 1 \n end", 1, 1},
        {"if there 2 >= 2 \n end \n there: \n if no 2 > 2 \n set 0 1 \n no: \n end", 1, 1},
        {"if no -1 > 0 \n if no 3 <= 2 \n if no 3 = 2 \n if there 3 <> 2 \n no: \n end \n there: \n set 0 1 \n end", 1,
         1},
        {"if no 1 0 1 \n if no 1 7 1 \n set 0 1 \n no: \n end", 1, 1},  // there are no such relations
    };
    for (auto& c : cases) {
        StageScript* script = start_text(c.script);
        EXPECT_EQ(frames_to_end(script), c.frames) << c.script;
        EXPECT_EQ(script->vars[0], c.result) << c.script;
        script->destroy(1);
    }
}

TEST_F(StageScripts, WaitForTheStage) {
    StageScript* script = start_text("wait_scroll 100 \n wait_large \n end");
    stage->large_objects = 1;
    // 99.9 is just short of the 100 asked for, and 100 itself is enough: the wait ends when the
    // place is reached, not passed.
    stage->map->scroll = {99.9f, 0};
    EXPECT_FALSE(frames_to_end(script, 3));
    EXPECT_EQ(script->current, script->record_at(0));
    stage->map->scroll = {100, 0};
    EXPECT_FALSE(frames_to_end(script, 3));
    EXPECT_EQ(script->current, script->record_at(1));
    stage->large_objects = 0;
    EXPECT_TRUE(frames_to_end(script, 1));
}

// Whatever leads a script astray, it has to end by itself and say so once. That includes those
// that would run on inside one frame: a loop of 2000000000 rounds without a yield must be cut
// short, or the frame would last far too long.
TEST_F(StageScripts, ThatLoseTheirWayEndWithOneReport) {
    const char* scripts[] = {
        "yield",  // and then nothing more
        "goto 7 \n end",
        "goto -1 \n end",
        "here: \n goto here",
        "here: \n call here",
        "loop 2000000000 \n end_loop \n end",
        "return",
        "thread_end",  // only threads know it
        "message 0 0 99 \n end",
        "rect 0 0 0 0 8 8 \n thread 0 99 \n end",
        "rect 0 0 0 0 8 8 \n thread 0 flight \n wait 2 \n end \n flight: \n yield",  // only scripts know it
    };
    for (const char* text : scripts) {
        StageScript* script = start_text(text);
        testing::internal::CaptureStderr();
        EXPECT_TRUE(frames_to_end(script)) << text;
        script->run_frame();
        EXPECT_EQ(count(testing::internal::GetCapturedStderr(), "the script script ends early"), 1) << text;
        script->destroy(1);
    }
}

TEST_F(StageScripts, MoveScaleAndColourWhatTheyShow) {
    StageScript* script = start_text(R"(
        rect 3 20 10 20 100 50
        move 3 10 20 0
        move 3 110 220 10
        scale 3 300 50 0
        colour 3 0x10 0x20 0x30 0xFF 0
        wait 3
        move_by 3 -5 5 0
        text 4 21 "HELLO" 1
        delete 3
        end)");
    script->run_frame();
    DrawObject* rect = script->slots[3];
    EXPECT_EQ(rect->get_key(), 20);
    // The command names the three parts in the opposite order to the packed colour: its first
    // number, 0x10, ends up in the third byte.
    EXPECT_EQ(u32(rect->get_colour()), 0x302010FF);
    EXPECT_EQ(rect->get_scale().x, 3);
    EXPECT_EQ(rect->get_scale().y, 0.5f);
    for (int i = 0; i < 3; ++i) script->run_frame();
    // A move over no time has set 10, 20 at once. Four of the ten steps to 110, 220 then add 4 *
    // 10 and 4 * 20.
    EXPECT_EQ(rect->get_position().x, 50);
    EXPECT_EQ(rect->get_position().y, 100);
    // The delete in the rest of the script ends the object, so rect must not be used from here on.
    frames_to_end(script);
    EXPECT_FALSE(script->slots[3]);
    EXPECT_TRUE(static_cast<TextObject*>(static_cast<DrawObject*>(script->slots[4]))->text == "HELLO");
}

// An object's memory may belong to another one the moment it is deleted: what moved it has to end with it.
TEST_F(StageScripts, NothingMovesDeletedObjects) {
    // The object goes in three ways: by a delete, by another object in its slot, or, where the
    // script only yields, by loading the file again. The moves last 90 frames, so none can have
    // run out by itself.
    for (std::string way : {"delete 0", "text 0 0 \"X\" 0", "yield"}) {
        StageScript* script = start_text(R"(
            rect 0 0 0 0 8 8
            move 0 100 100 90
            scale 0 900 900 90
            colour 0 9 9 9 9 90
            thread 0 flight
            thread 0 flight             // beside the first one
            yield
            )" + way + R"(
            wait 100
            flight:
            thread_move 50 50 90
            thread_wait 10)");
        script->run_frame();
        EXPECT_EQ(nodes_of<SlotThread>(script->object_list).size(), 2);
        if (way == "yield") script->load("script");
        script->run_frame();
        if (way == "yield") continue;  // it has begun anew
        EXPECT_FALSE(script->action_list->head) << way;
        EXPECT_TRUE(nodes_of<SlotThread>(script->object_list).empty()) << way;
        script->destroy(1);
    }
}

TEST_F(StageScripts, ThreadsMoveSlotsWhileTheScriptGoesOn) {
    StageScript* script = start_text(R"(
        model 0 0 5
        rect 1 0 0 0 8 8
        rect 2 0 0 0 8 8
        thread 0 blink
        thread 1 flight
        thread 2 rest
        yield
        set 0 1
        end
        blink:
        thread_play 5 0
        thread_wait_model
        thread_end
        flight:
        thread_move 40 20 4
        thread_wait 3
        thread_move 7 7 0
        thread_wait_model           // it is no model
        thread_scale 50 50 0
        thread_wait 0
        thread_end
        rest:
        thread_wait -1              // for ever
        thread_end
        )");
    std::string flight, blinking;
    for (int frame = 0; frame < 13; ++frame) {
        script->run_frame();
        flight +=
            std::to_string(int(script->slots[1]->get_position().x)) + (script->slots[1]->is_hidden() ? "h " : " ");
        blinking += script->slots[0]->is_hidden() ? 'h' : 's';
    }
    // Four steps of 10 would end at 40, but the fifth frame already shows 7: the wait of 3 is over
    // and the move without time replaces the slow one. thread_end hides the slot a frame later.
    EXPECT_EQ(flight, "0 10 20 30 7 7h 7h 7h 7h 7h 7h 7h 7h ");
    EXPECT_EQ(blinking, "sssssssssshhh");
    EXPECT_EQ(script->vars[0], 1);
    EXPECT_EQ(script->slots[1]->get_scale().x, 0.5f);
    EXPECT_FALSE(script->slots[2]->is_hidden());
}

TEST_F(StageScripts, ChangeTheMap) {
    StageMap* map = stage->map;
    TileLayer* layer = add_layer(map);
    for (u32 i = 0; i < map->cell_count(); ++i) map->cells[i] = 1;
    frames_to_end(start_text(R"(
        tiles 10 2 13 4             // two rows of three tiles
        tiles_to 38 29              // of which the map's corner has room for two
        paste_tiles 0
        paste_tiles 1               // there is no such layer
        clear_ground 38 28 50 50
        end)"));
    const u32 width = map->width, corner = 29 * width + 38;
    std::vector<u16> tiles(layer->tiles(), layer->tiles() + map->cell_count());
    // A tile's number is its row * 64 + its column, so column 10 of row 2 is 138. The right and
    // lower bounds are left out: 10 to 13 is three columns.
    EXPECT_EQ(tiles[corner], 2 * 64 + 10);
    EXPECT_EQ(tiles[corner + 1], 2 * 64 + 11);
    EXPECT_EQ(std::count(tiles.begin(), tiles.end(), 0), map->cell_count() - 2);
    EXPECT_EQ(std::count(map->cells + 0, map->cells + map->cell_count(), 0), 4);
    EXPECT_EQ(map->cells[corner - width], 0);
}

TEST_F(StageScripts, SoundAnAlarmFromAPlaceOn) {
    constexpr u32 kAlarm = 107;
    u8& started = at<u8>(0x802D62F8)[kAlarm];  // this frame
    StageScript* script = start_text("alarm 102 3 \n wait 8 \n alarm 0 0 \n end");
    std::string heard;
    for (int frame = 0; frame < 14; ++frame) {
        stage->map->scroll.x = f32(100 + frame);
        started = 0;
        script->run_frame();
        heard += started ? '!' : '.';
    }
    // The scroll position is 102 in the third frame, and the first alarm sounds in the next.
    // Another follows three frames later. A third would fall in the tenth frame, where the wait of
    // 8 is over and the alarm is switched off.
    EXPECT_EQ(heard, "...!..!.......");
}

// Only track 0 gives way to a ship's own music: ship 3 turns it into 17 but leaves track 1 as it
// is.
TEST_F(StageScripts, SomeShipsHaveTheirOwnMusic) {
    for (auto [ship, track, played] : {std::array{2, 0, 0}, {3, 0, 17}, {4, 0, 17}, {3, 1, 1}}) {
        player->ship_kind = ship;
        StageScript* script = start_text("music " + std::to_string(track) + "\n end");
        frames_to_end(script);
        EXPECT_EQ(script->music_track, played) << "ship " << ship;
    }
}

TEST_F(StageScripts, BeginAtTheirEntries) {
    StageScript* script = start_text("set 0 1 \n end \n restart: \n set 0 2 \n end \n lost: \n set 0 3 \n end");
    frames_to_end(script);
    EXPECT_EQ(script->vars[0], 1);
    // Entry 0 is the label restart and entry 1 is lost, which set 2 and 3.
    for (s32 entry : {0, 1}) {
        EXPECT_TRUE(script->rewind(entry));
        frames_to_end(script);
        EXPECT_EQ(script->vars[0], 2 + entry);
    }

    files.put("script", assembled("restart: \n wait 1000 \n end"));
    script->load("script");
    script->run_frame();
    // This file has no lost, so the call fails and leaves the running wait alone; a rewind that
    // works drops it.
    EXPECT_FALSE(script->rewind(1));
    EXPECT_FALSE(script->actions.empty());
    EXPECT_TRUE(script->rewind(0));
    EXPECT_TRUE(script->actions.empty());

    script->load("no such file");
    EXPECT_TRUE(script->done);
    EXPECT_FALSE(script->rewind(0));
    EXPECT_TRUE(script->done);
}

// Objects of the stage may still follow them.
TEST_F(StageScripts, KeepTheRecordsOfTheFileBefore) {
    StageScript* script = start_text("set 1 2 \n end");
    const StageRecord* old = script->record_at(0);
    script->load("script");
    // If load gave back the old records, one of these blocks of the same size could take their
    // memory, and old->param2 could change.
    for (int i = 0; i < 8; ++i) game_new(2 * sizeof(StageRecord));
    EXPECT_EQ(old->param2, 2);
}

TEST_F(StageScripts, SurviveDamagedFiles) {
    std::string good = assembled(R"(
        start:
        model 0 1 5
        play 0 5 1
        text 1 5 "ONE" 1
        wide_text 2 5 "TWO" 3.0
        message 3 5 words 0.5
        fit_text 3 100
        move 3 9999 100 0
        sprite 4 2 9
        window 4 0 0 16 16
        pivot 4 8 8
        thread 0 flight
        loop 3
            move_by 0 10 10 5 2.0
            wait 2
        end_loop
        bars 20 400 10
        clear_ground 0 0 10 10
        call part
        restart:
        lost:
        yield
        goto start
        part:
        if_stage start 0 > 100000
        return
        flight:
        thread_move 10 10 5 2.0
        thread_wait 3
        thread_end
        words:
        nothing "THREE" "FOUR"
        )");
    open_offscreen_display();
    GXInit(nullptr, 0);
    create<VideoSystem>();
    // Counts the damaged files that still start, so that the test can't pass just because every
    // one is refused.
    u32 readable = 0;
    each_damaged(good, [&](const std::string& file) {
        StageScript* script = start(file, stage);
        readable += !script->done;
        frames_to_end(script, 30);
        for (s32 entry : {0, 1}) {
            script->rewind(entry);
            script->run_frame();
        }
        script->destroy(1);
    });
    EXPECT_GT(readable, 50);
}

// Every command, with every kind of number that a file can hold.
TEST_F(StageScripts, SurviveAnyNumbers) {
    // Zeros and small numbers stand here more than once, so they are drawn more often. The last
    // four are also the bits of floats: not a number, infinity, 1 and -2.
    constexpr s32 kNumbers[] = {0,          0,          0,          1,
                                1,          2,          2,          3,
                                5,          7,          8,          9,
                                14,         31,         32,         100,
                                640,        9999,       70000,      -1,
                                -2,         -100000,    0x7FFFFFFF, s32(0x80000000),
                                0x7FC00000, 0x7F800000, 0x3F800000, s32(0xC0000000)};
    constexpr u32 kRecords = 40;
    open_offscreen_display();
    GXInit(nullptr, 0);
    create<VideoSystem>();
    stage->enemy_spawner = create<EnemySpawner>(stage);
    for (int i = 0; i < 2; ++i) add_layer(stage->map);

    std::minstd_rand random(1);
    auto any = [&] { return kNumbers[random() % std::size(kNumbers)]; };
    u32 most_frames = 0;
    for (int i = 0; i < 2000; ++i) {
        Bytes file;
        put(file, s32(0), any(), u32(kRecords * sizeof(StageRecord)));
        for (u32 record = 0; record < kRecords; ++record) {
            put(file, s32(random() % 78), s32(random() % 34), any(), any(), any(), any(), any());
        }
        // The table of texts: two of them, at 0 and at 4, since ONE takes four bytes with its
        // closing zero.
        put(file, u32(2), u32(0), u32(4));
        put(file, "ONE", "TWO");
        StageScript* script = start({file.begin(), file.end()}, i % 8 ? stage : nullptr);
        for (u32 frame = 0; frame < 20 && !script->done; ++frame) {
            most_frames = std::max(most_frames, frame);
            script->run_frame();
            run_frames(1);
        }
        script->destroy(1);
        stage->objects->clear();
        stage->early_objects->clear();
    }
    // Shows that at least one script was still running in its 20th frame, so not all of them end
    // early.
    EXPECT_EQ(most_frames, 19);
}
