/*
 * Loads small maps from bytes and checks what a StageMap makes of them. A test builds a MapFile
 * with small_map, changes it if need be and hands its bytes to load, which stores them under one
 * path, lets the map read them and notes whether stderr named that path. Tests then look at that
 * note, the returned records and the map's fields. A load replaces the layers of the one before
 * it, so one map can serve a whole test, and the note speaks only of the last load.
 */
#include "guest/stage_maps/resource_file.h"

#include "guest/data/palette_manager.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_maps/model_tile_map.h"
#include "tests/support/animations.h"
#include "tests/support/cached_files.h"
#include "tests/support/damaged.h"
#include "tests/support/map_files.h"

#include <gtest/gtest.h>

namespace {

constexpr char kPath[] = "2#test.map";

class MapFiles : public testing::Test {
protected:
    CachedFiles files;
    // Made along with the fixture, before SetUp fills the globals, and new for each test.
    StageMap* map = make_stage_map();

    void SetUp() override {
        animation_set = AnimationFileMaker::load({});
        random_generator = create<MtRandom>();
    }

    // Of 3 x 2 cells.
    static MapFile small_map(u32 stage, u32 layers) {
        MapFile file{.stage = stage, .width = 3, .height = 2};
        // The number i in the header and in the last cell tells the layers apart: on stage 0,
        // layer 1 gets texture 8 and ends in cell 1.
        for (u32 i = 0; i < layers; ++i) file.layers.push_back({{u8(i), 0, 50, 40}, {1, 0x21, 65, 0x4002, 5, u16(i)}});
        // As signed numbers 0xFFFF is -1 and 0xFFFFFFF0 is -16. The map has to keep the sign when
        // it widens and doubles them, so the second x becomes -32.
        file.placed = {{7, 40, 24, {2, 0xFFFF, 3, 4, 5, 6, 7, 8}}, {9, 0xFFFFFFF0, 1, {}}};
        file.ground = {0, 1, 0, 2, 0, 0x1234};
        return file;
    }
    GuestVector<PlacementRecord> load(const std::string& bytes) {
        files.put(kPath, bytes);
        testing::internal::CaptureStderr();
        auto records = map->resource_load_binary(kPath, 1);
        // An empty result alone wouldn't say that the file was refused; the message with its path
        // does.
        reported = testing::internal::GetCapturedStderr().find(kPath) != std::string::npos;
        return records;
    }

    bool reported = false;
};

std::vector<u16> values(const be_u16* cells, u32 count) { return std::vector<u16>(cells, cells + count); }

}  // namespace

TEST_F(MapFiles, AMapIsWhatItsFileSays) {
    auto records = load(small_map(0, 2).bytes());
    EXPECT_FALSE(reported);
    EXPECT_EQ(map->width, 3);
    EXPECT_EQ(map->height, 2);
    EXPECT_EQ(values(map->cells, 6), (std::vector<u16>{0, 1, 0, 2, 0, 0x1234}));

    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].type, 7u);
    // Places are stored halved: 2 * 40 = 80 and 2 * 24 = 48.
    EXPECT_EQ(records[0].x, 80);
    EXPECT_EQ(records[0].y, 48);
    EXPECT_EQ(records[0].flags, 2);
    EXPECT_EQ(records[0].param_a, -1);
    EXPECT_EQ(records[0].min_level, 8);
    EXPECT_EQ(records[1].x, -32);

    ASSERT_EQ(map->layers.size(), 2u);
    TileLayer* layer = map->layers[1];
    EXPECT_EQ(values(layer->cells, 6), (std::vector<u16>{1, 0, 65, 0x4002, 5, 1}));  // without the tiles never shown
    EXPECT_EQ(layer->texture, 8u);
    // The file has percentages: 50 of 255 is 127.5, cut to 127, and 40 becomes a parallax of 0.4.
    EXPECT_EQ(layer->opacity, 127);
    EXPECT_FLOAT_EQ(layer->parallax.x, 0.4f);
    EXPECT_FLOAT_EQ(layer->parallax.y, 0.4f);
    EXPECT_EQ(layer->get_key(), 11);
    EXPECT_EQ(map->cell_object, nullptr);

    load(small_map(0, 1).bytes());  // the layers of the first load are gone
    EXPECT_EQ(map->layers.size(), 1u);
    u32 objects = 0;
    // Empty nodes don't count. One object left means that the first load's layers went from the
    // task list too, not just from the layers.
    for (TaskNode* node : nodes(*map->objects)) objects += node != nullptr;
    EXPECT_EQ(objects, 1u);
}

TEST_F(MapFiles, SomeStagesHaveLayersOfTheirOwnKind) {
    load(small_map(1, 3).bytes());
    EXPECT_EQ(map->layers[0]->vtable, ModelTileMap::kTable);
    EXPECT_EQ(map->layers[0]->texture, 7u);
    EXPECT_EQ(map->layers[1]->texture, 10u);
    EXPECT_TRUE(map->cell_object);

    load(small_map(2, 4).bytes());
    EXPECT_FLOAT_EQ(map->layers[2]->parallax.y, 0.4f);
    EXPECT_FLOAT_EQ(map->layers[3]->parallax.y, 0);
    EXPECT_FLOAT_EQ(map->layers[3]->parallax.x, 0.4f);

    const struct {
        u32 stage;
        // On stage 0 the layers stay at -1, on stage 3 the first two get a palette base, and on
        // stage 4 all three do.
        s32 palettes[3];
    } glowing[] = {{0, {-1, -1, -1}}, {3, {328, 328, -1}}, {4, {360, 360, 360}}};
    for (auto& expected : glowing) {
        load(small_map(expected.stage, 3).bytes());
        for (u32 i = 0; i < 3; ++i) EXPECT_EQ(map->layers[i]->palette_base, expected.palettes[i]);
    }

    for (u32 stage : {5, 6}) {
        load(small_map(stage, 1).bytes());
        // Cell 2 is free in the file, but the loaded map has a 1 there. Hitting it once at column
        // 2, row 0 frees it again.
        EXPECT_EQ(values(map->cells, 6), (std::vector<u16>{0, 1, 1, 2, 0, 0x1234}));
        OnGuestStack<Vec2i> cell(2, 0);
        EXPECT_EQ(map->cell_object->call<CellObject::vt::hit_cell>(*cell.get()), 1u);
        EXPECT_EQ(map->cells[2], 0);
    }
}

TEST_F(MapFiles, AMapWithoutCellsHasItsRecords) {
    MapFile file = small_map(0, 0);
    file.width = 10, file.height = 0;
    file.ground.clear();
    EXPECT_EQ(load(file.bytes()).size(), 2u);
    EXPECT_FALSE(reported);

    Vec2i size{0, 0};
    auto records = map->resource_load_records(kPath, &size);
    ASSERT_EQ(records.size(), 2u);
    // resource_load_binary gave 80 for this x in the first test. Here 160 comes off, which leaves
    // -80, while y is 48 both times.
    EXPECT_EQ(records[0].x, 2 * 40 - 160);
    EXPECT_EQ(records[0].y, 48);
    EXPECT_EQ(size.x, 10);
}

TEST_F(MapFiles, ReloadKeepsKeysAndWhatIsDrawnOffscreen) {
    load(small_map(0, 2).bytes());
    // reload() takes no path, so the map has to know its file by now.
    map->resource = kPath;
    map->layers[0]->set_key(5);
    map->layers[1]->set_offscreen(1);
    map->layers[1]->cells[0] = 99;
    files.put(kPath, small_map(0, 3).bytes());
    map->reload();
    ASSERT_EQ(map->layers.size(), 3u);
    EXPECT_EQ(map->layers[0]->get_key(), 5);
    EXPECT_EQ(map->layers[1]->get_key(), 11);
    EXPECT_EQ(map->layers[1]->offscreen, 1);
    // The cells come from the file again, so the 99 is gone, while the key and the offscreen flag
    // outlive the layer they were set on. The third layer is new and has the defaults.
    EXPECT_EQ(map->layers[1]->cells[0], 1);
    EXPECT_EQ(map->layers[2]->get_key(), 11);
    EXPECT_EQ(map->layers[2]->offscreen, 0);
}

// Each number leads out of the file, some of them only because products wrap around.
TEST_F(MapFiles, AbsurdCountsAreRefused) {
    enum { kLayers, kWidth, kHeight, kStage = 6, kBody, kRecords = 9 + 4 + 3 };  // words of a file with one layer
    // clang-format off
    const std::vector<std::vector<std::pair<u32, u32>>> cases = {
        {{kLayers, 2}}, {{kLayers, 0xFFFFFFFF}}, {{kWidth, 4}}, {{kWidth, 0xFFFFFFFF}}, {{kHeight, 0x80000000}},
        {{kWidth, 0x10000}, {kHeight, 0x10000}}, {{kLayers, 0x10000}, {kWidth, 0x100}, {kHeight, 0x100}},
        {{kWidth, 0}, {kHeight, 0x7FFFFFFF}}, {{kBody, 0}}, {{kBody, 31}}, {{kBody, 0xFFFFFFFF}}, {{kRecords, 3}},
        {{kRecords, 0x92492493}}, {{kRecords, 0xFFFFFFFF}}, {{kLayers, 0}, {kStage, 1}},
    };
    // clang-format on
    std::string good = small_map(0, 1).bytes();
    // The unchanged file must load, or the refusals below would prove nothing. It also leaves a
    // layer behind that the first refused load has to remove.
    ASSERT_EQ(load(good).size(), 2u);
    for (std::size_t i = 0; i < cases.size(); ++i) {
        std::string bytes = good;
        // Some products are harmless in 32 bits: 0x10000 * 0x10000 wraps to 0, 3 * 0x80000000
        // cells of 2 bytes also come to 0, and 0x92492493 records of 28 bytes come to 20. A check
        // that multiplies first would let them pass.
        for (auto [word, value] : cases[i]) std::memcpy(&bytes[4 * word], &value, 4);
        EXPECT_EQ(load(bytes).size(), 0u) << i;
        EXPECT_TRUE(reported) << i;
        EXPECT_EQ(map->layers.size(), 0u) << i;
    }
    // Stage 3 gives palettes to its first two layers, so a file with only one is refused although
    // its sizes are right.
    MapFile needs_two = small_map(3, 1);
    load(needs_two.bytes());
    EXPECT_TRUE(reported);
}

TEST_F(MapFiles, NoDamageLeadsOutOfTheFile) {
    // The layers draw when the objects tick, so there must be a buffer and a palette manager.
    current_draw_buffer_large = create<DrawCommandBuffer>(0x10000);
    palette_manager = create<PaletteManager>(1);
    u32 accepted = 0, refused = 0;
    for (u32 stage = 0; stage < 7; ++stage) {
        each_damaged(small_map(stage, 3).bytes(), [&](const std::string& bytes) {
            load(bytes);
            (reported ? refused : accepted) += 1;
            // A file is taken whole or not at all: a refused one leaves no layers, and an accepted
            // one has none only if it says so.
            EXPECT_EQ(map->layers.empty(), reported || map->file_layers == 0);
            if (map->stage != 1) map->objects->tick();  // that stage's ground looks for the player
            Vec2i size;
            map->resource_load_records(kPath, &size);
        });
    }
    // Both outcomes must be frequent, or the loop would have tested only one path.
    EXPECT_GT(accepted, 100u);
    EXPECT_GT(refused, 100u);
}
