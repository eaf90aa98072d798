/*
 * Runs a GrowingTileField over a small map and checks the three places where its state shows: the
 * solid cells of the map, the tile numbers in the layer and the field's own cells. The field takes
 * its growing places from marks in the layer, so the layer must be filled before the field is
 * created. Frames then let growth spread from cell to cell, and hits cut it back for a while.
 * ModelTileMap draws the tiles from two animations, and a last test covers BreakableTileHandler,
 * which works on ordinary layers.
 */
#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_maps/breakable_tile_handler.h"
#include "guest/stage_maps/growing_tile_field.h"
#include "guest/stage_maps/model_tile_map.h"
#include "guest/stage_play/play_stage.h"
#include "tests/support/animations.h"
#include "tests/support/sound.h"

#include <gtest/gtest.h>

namespace {

constexpr s32 kWidth = 60, kHeight = 6;

// A field with a row of places to grow at; growth starts at one end.
class GrowingTiles : public testing::Test {
protected:
    void SetUp() override {
        random_generator = create<MtRandom>();
        create_sound();
        current_draw_buffer_large = buffer = create<DrawCommandBuffer>(0x80000);
        stage = static_cast<PlayStage*>(game_new(sizeof(PlayStage)));
        auto* player = static_cast<PlayerObject*>(game_new(sizeof(PlayerObject)));
        // No constructor runs on this memory, so the table of virtual functions is set by hand.
        player->vtable = SimpleObject::kTable;
        player->position = {600, 40};
        stage->current_player = player;
        map = static_cast<StageMap*>(game_new(sizeof(StageMap)));
        map->width = kWidth, map->height = kHeight;
        map->cells = static_cast<be_u16*>(game_new_array(kWidth * kHeight * 2));
    }

    // Frames by their durations; those below zero have two parts.
    static void load_images(const std::vector<s32>& growing, const std::vector<s32>& grown) {
        // Animations are addressed by number, so the list has to reach past both constants used
        // below.
        std::vector<AnimationFileMaker::Animation> animations(201);
        auto add = [&](u32 number, const std::vector<s32>& durations) {
            for (s32 duration : durations) {
                AnimationFileMaker::Frame frame{std::abs(duration)};
                if (duration < 0) frame.parts.push_back({});
                animations[number].frames.push_back(frame);
            }
        };
        add(ModelTileMap::kGrowAnimation, growing);
        add(ModelTileMap::kGrownAnimation, grown);
        animation_set = AnimationFileMaker::load(animations);
    }

    void make_field(const std::vector<s32>& growing = {2, 2, 2}, const std::vector<s32>& grown = {3, 3}) {
        load_images(growing, grown);
        layer = create<ModelTileMap>(map, 7u, 0u, u8(255), Vec2{1, 1});
        layer->width = kWidth, layer->height = kHeight;
        layer->cells = static_cast<be_u16*>(game_new_array(kWidth * kHeight * 2));
        // Row 2 is marked with 128 as places to grow at, and its first cell with 320 as the start.
        // The 5 in the corner is no such mark, but is cleared from the layer as well.
        for (s32 x = 0; x < kWidth; ++x) layer->cells[2 * kWidth + x] = 128;
        layer->cells[2 * kWidth] = 320;
        layer->cells[0] = 5;
        field = create<GrowingTileField>(map, stage, layer, Vec2i{kWidth, kHeight});
    }
    void run(u32 frames) {
        for (u32 i = 0; i < frames; ++i) field->run_frame();
    }

    u32 solid(s32 x, s32 y) const { return map->cells[y * kWidth + x]; }
    // The upper two bits of a cell mirror the tile; the rest is its number, counted from 1, with 0
    // for none.
    u32 shown(s32 x, s32 y) const { return layer->cells[y * kWidth + x] & 0x3FFF; }
    u32 solid_cells() const { return u32(std::count(&map->cells[0], &map->cells[kWidth * kHeight], 1)); }

    DrawCommandBuffer* buffer;
    PlayStage* stage;
    StageMap* map;
    ModelTileMap* layer;
    GrowingTileField* field;
};

}  // namespace

TEST_F(GrowingTiles, GrowSpreadAndStayWithinTheWindow) {
    make_field();
    for (s32 i = 0; i < kWidth * kHeight; ++i) ASSERT_EQ(layer->cells[i], 0);
    run(1);
    EXPECT_TRUE(solid(0, 2));
    EXPECT_EQ(solid_cells(), 1);
    run(1);
    EXPECT_EQ(shown(0, 2), 2);
    // The starting cell spreads after 10 frames, so its neighbour is solid by frame 11.
    run(9);
    EXPECT_TRUE(solid(1, 2));
    // Spreading takes at most 48 frames a cell, so 48 * 60 would do for the whole row. What stops
    // it is the window, 36 columns wide: columns 0 to 35 grow, and column 36 is solid but waits
    // until the map scrolls by a tile.
    run(48 * 60);
    EXPECT_EQ(solid_cells(), 37);  // the last one was touched from the inside, and waits
    map->scroll.x = 16;
    run(2);
    EXPECT_EQ(shown(36, 2), 2);
    for (s32 x = 0; x < 36; ++x) {
        // Three growing frames take numbers 1 to 3, so the two grown ones are 4 and 5.
        EXPECT_GE(shown(x, 2), 4);  // of the second animation
        EXPECT_LE(shown(x, 2), 5);
    }
}

TEST_F(GrowingTiles, CutOnesGrowBackAndFurther) {
    make_field();
    EXPECT_EQ(field->hit_cell({0, 2}), 0);  // not yet there
    run(400);
    u32 before = solid_cells();
    // Only the first hit on a grown cell counts. It clears the solid cell at once, while the tile
    // goes with the next frame.
    EXPECT_EQ(field->hit_cell({3, 2}), 1);
    EXPECT_EQ(field->hit_cell({3, 2}), 0);
    EXPECT_EQ(field->hit_cell({3, 3}), 0);  // nothing ever grows here
    EXPECT_FALSE(solid(3, 2));
    run(1);
    EXPECT_EQ(shown(3, 2), 0);
    // A cut cell stays away for 180 to 199 frames: after 179 it can't be back yet, after 200 it
    // must be.
    run(178);
    EXPECT_FALSE(solid(3, 2));
    run(21);
    EXPECT_TRUE(solid(3, 2));
    run(500);
    // Growing back also seeds the places around the cell, so growth leaves the marked row; (4, 1)
    // is a diagonal neighbour.
    EXPECT_GT(solid_cells(), before + 8);
    EXPECT_TRUE(solid(4, 1));
}

// Recorded plays depend on the order and number of draws.
TEST_F(GrowingTiles, DrawTheirChances) {
    auto* expected = create<MtRandom>();
    expected->seed(7);
    // Both generators start from the same seed before the field exists, because creating it
    // already draws for the starting cell.
    random_generator->seed(7);
    auto next = [&] { return expected->next_u32(); };
    make_field();
    GrowingTileCell& first = field->cells[2 * kWidth];
    GrowingTileCell& second = field->cells[2 * kWidth + 1];
    EXPECT_EQ(first.speed, 32 + (next() & 63));
    // The starting cell's spread is fixed and takes no draw; a cell triggered later draws one from
    // 1 to 48, between speed and mirror.
    EXPECT_EQ(first.spread, 10);
    EXPECT_EQ(first.mirror, next() & 3);

    field->trigger_cell({1, 2}, 0, 1, 1);
    field->trigger_cell({1, 2}, 0, 1, 1);  // once only
    EXPECT_EQ(second.speed, 32 + (next() & 63));
    EXPECT_EQ(second.spread, 1 + next() % 48);
    EXPECT_EQ(second.mirror, next() & 3);

    // With spread at 0 neither cell has spreading left to do, so this frame draws only a new speed
    // for each, in cell order.
    first.spread = second.spread = 0;
    run(1);
    EXPECT_EQ(first.speed, 32 + (next() & 63));
    EXPECT_EQ(second.speed, 32 + (next() & 63));
    field->hit_cell({0, 2});
    EXPECT_EQ(first.countdown, next() % 20 + 180);

    // Cuts the wait of at least 180 frames down to a single one.
    first.countdown = 1;
    run(1);  // it grows back, and seeds eight places
    EXPECT_EQ(first.speed, 32 + (next() & 63));
    for (u32 i = 0; i < 8; ++i) next();
    EXPECT_EQ(first.spread, (next() & 15));  // one more, of which this frame has taken one
    EXPECT_EQ(random_generator->next_u32(), next());
}

// What the files say can't keep the game busy for ever, or make it draw what isn't there.
TEST_F(GrowingTiles, BearAnyAnimation) {
    // These pairs include frames of no duration, frames of two parts, and animations without
    // frames, alone or together.
    const std::vector<s32> cases[][2] = {{{0, 0}, {0, 0}},
                                         {{32, 64}, {32}},
                                         {{-1, -1}, {-1}},
                                         {{}, {}},
                                         {{1}, {}},
                                         {{-5, 2}, {1, -1, 2}},
                                         {{}, std::vector<s32>(60, 1)}};
    for (auto& [growing, grown] : cases) {
        make_field(growing, grown);
        run(100);
        buffer->reset();
        layer->draw();
        // One row in a window of 36 columns gives at most 36 tiles, however odd the animations.
        EXPECT_LE(buffer->count, 36);
        // The field was created with this layer, so it goes first.
        field->destroy(1);
        layer->destroy(1);
    }
}

TEST_F(GrowingTiles, TilesAreTheFramesOfTwoAnimations) {
    // The frame with two parts gets no tile. That leaves durations 5 and 6 for growing and 7, 8
    // and 9 for grown tiles, five in all.
    make_field({-4, 5, 6}, {7, 8, 9});
    ASSERT_EQ(layer->tile_records.size(), 5);
    EXPECT_EQ(layer->growing_tiles, 2);
    EXPECT_EQ(layer->tile_records[0].duration, 5);
    EXPECT_EQ(layer->tile_records[2].duration, 7);

    layer->set_key(20);
    layer->scroll = {21, -20};
    // Bit 15 mirrors in y and bit 14 in x. Numbers 6 and 0x3FFF lie beyond the five tiles and draw
    // nothing.
    const u16 cells[] = {0x8001, 0x4002, 3, 4, 0xC005, 6, 0x3FFF};
    std::copy(std::begin(cells), std::end(cells), &layer->cells[1]);
    layer->draw();
    ASSERT_EQ(buffer->count, 5);
    const struct {
        u32 mirrored;
        // The two growing tiles get a key one above the layer's.
        s32 key;
    } expected[] = {{kMirrorY, 21}, {kMirrorX, 21}, {0, 20}, {0, 20}, {kMirrorX | kMirrorY, 20}};
    for (u32 i = 0; i < 5; ++i) {
        auto& command = *reinterpret_cast<DrawCommand*>(buffer->index[i].record + 1);
        EXPECT_EQ(command.flags, expected[i].mirrored);
        EXPECT_EQ(buffer->index[i].key, expected[i].key);
        // Positions are tile centres: column 1 gives 16 - 21 + 8 = 3, and row 0 gives 0 + 20 + 8 =
        // 28.
        EXPECT_EQ(command.position.x, 3 + 16 * f32(i));
        EXPECT_EQ(command.position.y, 28);
        EXPECT_EQ(command.size.x * command.scale.x, 16);
    }
}

TEST_F(GrowingTiles, BreakableTilesGoWithTheFirstHit) {
    auto* handler = create<BreakableTileHandler>(map);
    EXPECT_EQ(handler->hit_cell({2, 1}), 0);  // a map without layers
    auto* ground = create<TileLayer>(map, 7u, 0u, u8(255), Vec2{1, 1}, u8(0));
    ground->cells = static_cast<be_u16*>(game_new_array(kWidth * kHeight * 2));
    map->layers.push_back(ground);
    ground->cells[kWidth + 2] = BreakableTileHandler::kBreakableTile;
    ground->cells[kWidth + 3] = 64;
    map->cells[kWidth + 2] = map->cells[kWidth + 3] = 1;
    CellObject* object = handler;
    OnGuestStack<Vec2i> cell(Vec2i{2, 1});
    // This goes through the table of virtual functions, which takes the cell by its place in guest
    // memory.
    EXPECT_EQ(object->call<CellObject::vt::hit_cell>(*cell.get()), 1);
    EXPECT_EQ(object->call<CellObject::vt::hit_cell>(*cell.get()), 0);
    // Tile 64 isn't the breakable one, so it stays solid, while the broken tile is gone from both
    // the layer and the map's cells.
    EXPECT_EQ(handler->hit_cell({3, 1}), 0);
    EXPECT_EQ(ground->cells[kWidth + 2], 0);
    EXPECT_FALSE(solid(2, 1));
    EXPECT_TRUE(solid(3, 1));
}
