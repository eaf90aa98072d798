/*
 * Feeds definition texts to a StageMap and checks what its records, layers and dot field hold
 * afterwards. The fixture puts three small maps and the text itself into a file cache, where
 * definition_read finds them by their 2# names. The tests call definition_read directly, except
 * for one that goes through a DefinitionJob, which reads only when its list ticks. Successive
 * reads go into the same map, so the tests also show what a later read replaces and what it keeps.
 */
#include "guest/stage_maps/definition_job.h"

#include "guest/app/game_main.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_maps/dot_field.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/play_stage.h"
#include "tests/support/cached_files.h"
#include "tests/support/damaged.h"
#include "tests/support/map_files.h"

#include <gtest/gtest.h>

namespace {

constexpr char kPath[] = "2#test.txt";
constexpr Table<be_s32> kKeys{0x80230D58};

// Words above the lines, as the sample has them: before, map, colour, dots, layers, end, unused, speed.
class Definitions : public testing::Test {
protected:
    CachedFiles files;
    StageMap* map = make_stage_map();

    // All three maps are two tiles wide. Their placed types tell them apart: 1 in a.map, 2 and 3
    // in b.map. c.map repeats b.map with one layer fewer, so the layer count identifies it.
    void SetUp() override {
        constexpr u32 kNoSheets = 9;
        MapFile file{.stage = kNoSheets, .width = 2, .height = 1};
        file.layers = {{{}, {1, 2}}, {{}, {3, 4}}};
        file.placed = {{1, 5, 0, {}}};
        file.ground = {0, 0};
        files.put("2#a.map", file.bytes());
        file.placed = {{2, 6, 0, {}}, {3, 7, 0, {}}};
        files.put("2#b.map", file.bytes());
        file.layers.pop_back();
        files.put("2#c.map", file.bytes());
        // A dot field draws from this global generator when it is created, so it must exist before
        // a text with dots is read.
        random_generator = create<MtRandom>();
    }
    void read(const std::string& lines) {
        std::string text;
        for (char c : lines) text += c == '\n' ? "\r\n" : std::string(1, c);
        files.put(kPath, text);
        map->definition_read(kPath);
    }
    std::vector<u32> placed() {
        std::vector<u32> types;
        for (s32 i = 0; i < map->record_count; ++i) types.push_back(map->records[i].type);
        return types;
    }
};

}  // namespace

TEST_F(Definitions, EachWordSaysWhatItsLinesSet) {
    // The numbers above the first word and those below unused set nothing. The layer count runs on
    // across both layers words: the first line goes to layer 0, the one with 99 to layer 1, and
    // the last finds no layer left.
    read(
        "1, 2, 3\n"
        "colour\n"
        "10, 20, 30  ; before the map\n"
        "// a remark\n"
        "before\n"
        "b.map\n"
        "map\n"
        "a.map\n"
        "layers\n"
        "x, x, 1, x, 1\n"
        "end\n"
        "x, 4000\n"
        "unused\n"
        "9, 9\n"
        "layers\n"
        "x, x, 99\n"
        "one line too many, x, 1, x, 1\n"
        "speed\n"
        "1.5\n");
    EXPECT_EQ(map->colour, Rgba(10, 20, 30, 255));
    EXPECT_EQ(placed(), (std::vector<u32>{2, 3, 1}));  // what comes before the map is first
    // b.map lies in front, so its 2 tiles of 16 shift things left by 32. Its first record, placed
    // at 6, lands at 12 - 32 = -20, and the start moves from -720 to -752.
    EXPECT_EQ(map->records[0].x, 2 * 6 - 2 * 16);
    EXPECT_EQ(map->start_x, -720 - 2 * 16);
    EXPECT_EQ(map->scroll.x, map->start_x);
    EXPECT_EQ(map->resource, "2#a.map");
    ASSERT_EQ(map->layers.size(), 2u);
    EXPECT_EQ(map->layers[0]->get_key(), kKeys[1]);
    EXPECT_EQ(map->layers[0]->offscreen, 1);
    EXPECT_EQ(map->layers[1]->get_key(), kKeys[5]);
    EXPECT_EQ(map->layers[1]->offscreen, 0);
    EXPECT_EQ(map->layers[1]->scroll.x, map->start_x);
    EXPECT_EQ(map->end_x, 4000);
    EXPECT_EQ(map->speed, 1.5f);
    EXPECT_EQ(map->default_speed, 1.5f);
}

TEST_F(Definitions, TheLastFileCounts) {
    read("map\na.map\nb.map\nbefore\nb.map\na.map\n");
    EXPECT_EQ(placed(), (std::vector<u32>{1, 2, 3}));
    read("colour\n1\nend\n");  // missing values are 0
    EXPECT_EQ(placed(), std::vector<u32>{});
    EXPECT_EQ(map->colour, Rgba(1, 0, 0, 255));
    EXPECT_EQ(map->start_x, -720);

    read("map\na.map\n");
    map->scroll.y = 7;
    // A missing file still empties the records, but scroll.y and the two layers stay.
    map->definition_read("2#missing.txt");
    EXPECT_EQ(placed(), std::vector<u32>{});
    EXPECT_EQ(map->scroll.x, -720);
    EXPECT_EQ(map->scroll.y, 7);
    EXPECT_EQ(map->layers.size(), 2u);
}

TEST_F(Definitions, DotsComeAndGo) {
    // The first line that isn't 0 makes the field and sets its key; the 1, 3 after it changes
    // nothing.
    read("dots\n0\n1, 2\n1, 3\n");
    DotField* dots = map->dot_field;
    ASSERT_TRUE(dots);
    EXPECT_EQ(dots->get_key(), kKeys[2]);
    read("dots\n0\n");
    EXPECT_FALSE(map->dot_field);
    EXPECT_EQ(dots->state, kFinished);
    // A key number below the table's start ends at entry 0.
    read("dots\n1, -8\n");
    EXPECT_EQ(map->dot_field->get_key(), kKeys[0]);
}

TEST_F(Definitions, AStageChoosesAmongItsMaps) {
    const char* lines = "map\na.map, b.map, c.map\n";
    read(lines);
    EXPECT_EQ(map->resource, "2#a.map");

    auto* stage = static_cast<PlayStage*>(game_new(sizeof(PlayStage)));
    stage->map = map;
    // Without a stage the first name was taken. Variant 4 among three names gives choice 1, as 4 %
    // 3 does, hence b.map.
    stage->map_variant = 4;
    map->owner = stage;
    constexpr Address kResetRestartPoint = 0x8007AE10;
    if (!function_at(kResetRestartPoint))
        register_function(
            kResetRestartPoint, [](Ctx*) {}, "none yet");
    read(lines);
    EXPECT_EQ(map->resource, "2#b.map");
    EXPECT_EQ(stage->map_choice, 1);

    // While a definition is chosen by name, the first map is taken and map_choice keeps its 7. The
    // global is cleared right after the read so that it can't affect later ones.
    chosen_definition = "2#named.txt";
    stage->map_choice = 7;
    read("map\n2#c.map, b.map\n");
    chosen_definition = "";
    EXPECT_EQ(map->resource, "2#c.map");
    EXPECT_EQ(map->layers.size(), 1u);
    EXPECT_EQ(stage->map_choice, 7);
}

TEST_F(Definitions, AJobReadsLaterAndLeavesTheLayersBlack) {
    files.put(kPath, "map\r\na.map\r\n");
    LockedList* jobs = make_stage_map()->objects;
    // The job waits in the list of a second map, apart from the map it fills; one tick both reads
    // the file and removes the job.
    jobs->append(create<DefinitionJob>(map, "2#test.txt"));
    EXPECT_EQ(map->layers.size(), 0u);
    jobs->tick();
    EXPECT_TRUE(jobs->empty());
    ASSERT_EQ(map->layers.size(), 2u);
    for (TileLayer* layer : map->layers) EXPECT_EQ(layer->get_colour(), Rgba(0x000000FF));
}

TEST_F(Definitions, DamageDoesNoHarm) {
    testing::internal::CaptureStderr();
    each_damaged("map\r\na.map,b.map\r\nlayers\r\nx,x,1,x,1\r\ny,y,2\r\nbefore\r\nb.map\r\ndots\r\n1,2\r\n",
                 [&](const std::string& text) {
                     files.put(kPath, text);
                     map->definition_read(kPath);
                     // Both maps the text can name are 2 wide, so a layer of another width would
                     // come from misread data.
                     for (TileLayer* layer : map->layers) EXPECT_EQ(layer->width, 2);
                 });
    testing::internal::GetCapturedStderr();
}
