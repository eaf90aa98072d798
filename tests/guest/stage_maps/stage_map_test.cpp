/*
 * Checks a StageMap for its collision masks, hit tests, speed, background and layer fades, on the
 * map that the stage fixture has made. Masks are cut from a bitmap in tiles of 8 x 8 bits, and a
 * cell of the map names a mask and stretches it over 16 x 16 pixels. Hit tests therefore depend on
 * load_masks, store_cell and update_positions having run before them. The other tests change the
 * map's fields or call its methods, run some frames and read the result from the map, its layers
 * or the draw buffer.
 */
#include "guest/stage_maps/stage_map.h"

#include "guest/stage_maps/breakable_tile_handler.h"
#include "guest/stage_maps/dot_field.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

namespace {

// On the stage's own map: 40 x 30 free cells.
class StageMaps : public StageTest {
protected:
    void SetUp() override {
        // The stage has to be there before its map can be taken.
        StageTest::SetUp();
        map = stage->map;
    }

    // A sheet with one texel set, counted from the left top.
    static std::string sheet(u32 width, u32 height, u32 bits, u32 x, u32 y) {
        std::string file(54 + 4 + width * height * bits / 8, 0);
        // A bitmap's width, height, bits per texel and number of colours. One colour takes 4 bytes
        // after the 54 of the header, so texels begin at 58. Each size has to fit into one byte
        // here.
        file[18] = char(width), file[22] = char(height), file[28] = char(bits), file[46] = 1;
        // Bitmaps store their lowest row first. Rows are padded to 4 bytes, which the widths used
        // here already fill.
        u32 texel = (height - 1 - y) * width + x;
        if (bits == 8) file[58 + texel] = 7;
        else file[58 + texel / 2] = char(x % 2 ? 0x02 : 0x20);
        return file;
    }

    // Where the masks have bits, as tile, row and column.
    std::string bits_set() {
        std::string places;
        for (u32 i = 0; i < map->mask_count * 64; ++i) {
            // A byte is a row of a tile, and its lowest bit is the leftmost column.
            if (!(map->tile_masks[i / 8] >> i % 8 & 1)) continue;
            places += std::to_string(i / 64) + "/" + std::to_string(i / 8 % 8) + "/" + std::to_string(i % 8) + " ";
        }
        return places;
    }

    TileLayer* add_layer(Rgba colour) {
        auto* layer = create<TileLayer>(map, 7u, 0u, u8(255), Vec2{1, 1}, u8(0));
        layer->colour = colour;
        map->layers.push_back(layer);
        return layer;
    }

    StageMap* map;
};

}  // namespace

TEST_F(StageMaps, CutTheirMasksFromAPicture) {
    const struct {
        u32 width, height, bits, x, y, count;
        const char* bits_set;
    } cases[] = {
        {16, 8, 4, 0, 7, 2, "0/7/0 "},
        {16, 8, 4, 9, 0, 2, "1/0/1 "},
        {16, 16, 8, 3, 10, 4, "2/2/3 "},
        {20, 8, 8, 17, 0, 2, ""},  // behind the last whole tile
    };
    for (auto& c : cases) {
        files.put("sheet", sheet(c.width, c.height, c.bits, c.x, c.y));
        map->load_masks("sheet");
        EXPECT_EQ(map->mask_count, c.count);
        EXPECT_EQ(bits_set(), c.bits_set);
    }
    files.put("sheet", sheet(16, 16, 8, 0, 0));
    map->load_masks("sheet");
    files.put("sheet", "not a picture");
    map->load_masks("sheet");
    EXPECT_EQ(bits_set(), "0/0/0 ") << "the masks before it stay";
}

TEST_F(StageMaps, KnowWhereTheGroundIs) {
    // Sets row 3, column 2 of mask 1. Doubled, that is 4 to 5 across and 6 to 7 down in a cell, so
    // in cell 2, 1 the pixels 36 to 37 and 22 to 23.
    files.put("sheet", sheet(16, 8, 8, 8 + 2, 3));
    map->load_masks("sheet");
    map->store_cell({2, 1}, 1);
    map->store_cell({3, 1}, 2);  // there is no such mask
    map->store_cell({0, 29}, 1);
    // These have to be ignored. In a plain array of rows, -1, 1 would be the last cell of row 0
    // and 40, 1 the first of row 2.
    for (Vec2i outside : {Vec2i{-1, 1}, {40, 1}, {0, -1}, {0, 30}}) map->store_cell(outside, 1);
    ground_list->clear();
    ground_list->add({-100, -100, 800, 600}, 20, nullptr);
    // The scroll counts as 15, hence the "- 15" in the cases. The 99 downwards has no effect on
    // them.
    map->update_positions({15.7f, 99});
    const struct {
        s32 x, y, with_objects;
        u32 result;
    } cases[] = {
        {37 - 15, 22, 0, 1}, {36 - 15, 23, 0, 1},   {38 - 15, 22, 0, 0},    {37 - 15, 24, 1, 20}, {52 - 15, 22, 0, 0},
        {-16, 22, 0, 20},    {640 - 15, 22, 0, 20}, {639 - 15, 22, 0, 0},  // beside the map objects always count
        {37 - 15, -1, 1, 0}, {37 - 15, 480, 1, 0},  {0x7FFFFFFF, 22, 0, 0},
    };
    for (auto& c : cases) EXPECT_EQ(map->hit_test({c.x, c.y}, c.with_objects), c.result) << c.x << ", " << c.y;

    map->set_wrap_flag(1);
    for (s32 y : {22, 22 + 480, 22 - 480, 22 - 960}) EXPECT_EQ(map->hit_test({37 - 15, y}, 0), 1) << y;
    // The map is 480 high, so -10 is 470. That is 6 pixels into row 29, mask row 3, and 4 pixels
    // across is mask column 2.
    for (s32 y : {-10, 470, -490}) EXPECT_EQ(map->hit_test({4 - 15, y}, 0), 1) << y;
    map->allocate_grid({40, 0});
    // With no rows there is no height to wrap by; the answer is 0 although an object covers the
    // point.
    EXPECT_EQ(map->hit_test({30, 30}, 1), 0);
}

TEST_F(StageMaps, PassShotsOnToWhatChangesTheGround) {
    auto* layer = add_layer(0xFFFFFFFF);
    layer->width = 40, layer->height = 30;
    layer->cells = static_cast<be_u16*>(game_new_array(40 * 30 * 2));
    map->cell_object = create<BreakableTileHandler>(map);
    auto hits = [&](Vec2 scroll, Vec2 point) {
        // Both tiles are put back each time, so the result tells which one this shot broke: 2 for
        // the first, 1 for the second.
        layer->cells[0] = layer->cells[1] = BreakableTileHandler::kBreakableTile;
        map->update_positions(scroll);
        map->strike_ground(point);
        return 2 * (layer->cells[0] == 0) + (layer->cells[1] == 0);
    };
    EXPECT_EQ(hits({0, 0}, {15.9f, 15}), 2);
    EXPECT_EQ(hits({0, 0}, {16, 0}), 1);
    // 16 - 0.5 = 15.5 is still in the first cell. The scroll is added before the fraction is cut
    // off.
    EXPECT_EQ(hits({-0.5f, 0}, {16, 0}), 2);
    EXPECT_EQ(hits({0, 0}, {-15, -15}), 2);  // as near as that counts as inside
    EXPECT_EQ(hits({0, 0}, {-16, 0}), 0);
    EXPECT_EQ(hits({0, 0}, {640, 0}), 0);
    EXPECT_EQ(hits({0, 0}, {0, 480}), 0);
}

TEST_F(StageMaps, ChangeTheirSpeedEvenly) {
    map->speed = 2;
    // Frames come first, then the speed: from 2 to 4 in four frames is 0.5 a frame, after which it
    // stays.
    map->set_speed(4, 4);
    for (f32 speed : {2.5f, 3.0f, 3.5f, 4.0f, 4.0f}) {
        map->update();
        EXPECT_EQ(map->speed, speed);
    }
    map->set_speed(10, 0);
    map->update();
    // Replaces the change under way. Zero frames mean that the next update is at 1 already.
    map->set_speed(0, 1);
    map->update();
    EXPECT_EQ(map->speed, 1);
}

TEST_F(StageMaps, RepeatTheirBackground) {
    map->dot_field = create<DotField>(18, map);
    map->dot_field->active[0] = map->dot_field->active[1] = map->dot_field->active[2] = map->dot_field->active[3] = 0;
    map->dot_field->set_colour(0xFFFFFF80);
    auto places = [&](f32 scroll) {
        current_draw_buffer_large->reset();
        map->background_scroll = {scroll, 0};
        map->update();
        std::string text;
        for (u32 i = 0; i < current_draw_buffer_large->count; ++i) {
            be_u32* record = current_draw_buffer_large->index[i].record;
            // Other records in the buffer have no DrawCommand behind their first word.
            if (record[0] != DrawCommandBuffer::kCommand) continue;
            auto& command = *reinterpret_cast<DrawCommand*>(record + 1);
            // The colour's alpha of 0x80 ends up in the red, green and blue of an opaque command.
            EXPECT_EQ(u32(command.colour), 0x808080FFu);
            text += std::to_string(s32(command.position.x)) + " ";
        }
        return text;
    };
    EXPECT_EQ(places(0), "0 ");
    // A picture is 640 wide: moved left by 1 it leaves a gap at the right, which a second copy at
    // 639 fills.
    EXPECT_EQ(places(1), "-1 639 ");
    EXPECT_EQ(places(1280), "0 ");
    // The scroll itself isn't wrapped, only the place drawn from it.
    EXPECT_GT(map->background_scroll.x, 1280);
}

TEST_F(StageMaps, FadeTheLayersThatCanBeSeen) {
    TileLayer* seen = add_layer(0xFFFFFFFF);
    TileLayer* hidden = add_layer(0xFFFFFF00);
    auto fade = [&](Rgba from, Rgba to) {
        LockedList* fades = map->make_layer_fade(from, to, 3, 1);
        for (u32 frame = 0; frame < 10; ++frame) fades->tick();
        EXPECT_EQ(fades->state, kFinished);
    };
    fade(0xFFFFFFFF, 0x000000FF);
    EXPECT_EQ(u32(seen->colour), 0x000000FFu);
    EXPECT_EQ(u32(hidden->colour), 0xFFFFFF00u);
    fade(0x000000FF, 0xFFFFFFFF);
    // The fade to opaque white takes in the hidden layer, which the fade to black left alone.
    EXPECT_EQ(u32(hidden->colour), 0xFFFFFFFFu);
    map->layers.clear();
    fade(0xFFFFFFFF, 0xFFFFFF00);  // or the stage would never change
}
