/*
 * Runs DotField and LayerTextureSchedule frame by frame and compares them with values worked out
 * beside them. A dot field writes one rectangle per dot into the global draw buffer and then moves
 * the dots, so both the generator and the buffer must be set before its first tick. The schedule
 * draws nothing; it changes the texture of a map's layers at frames given by a table in guest
 * memory.
 */
#include "guest/stage_maps/dot_field.h"
#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_maps/layer_texture_schedule.h"
#include "guest/stage_maps/stage_map.h"
#include "guest/stage_maps/tile_layer.h"

#include <gtest/gtest.h>

TEST(DotFields, DriftToTheLeftAndComeBack) {
    random_generator = create<MtRandom>();
    auto* buffer = create<DrawCommandBuffer>(0x4000);
    current_draw_buffer_large = buffer;
    auto* field = create<DotField>(30, nullptr);
    u32 came_back = 0;
    // The slowest dot moves 0.5 a frame, so even from 640 it passes -2 after about 1284 frames;
    // 1500 are enough for dot 5 to return.
    for (u32 frame = 0; frame < 1500; ++frame) {
        f32 before = field->dots[5].position.x;
        buffer->reset();
        field->tick();
        ASSERT_EQ(buffer->count, 128);
        // The rectangle follows its record header and holds the place from before the tick, as
        // drawing comes before moving.
        ASSERT_EQ(reinterpret_cast<FillRect*>(buffer->index[5].record + 1)->position.x, before);
        for (DotField::Dot& dot : field->dots) {
            ASSERT_GE(dot.position.x, -2);
            ASSERT_LT(dot.velocity.x, 0);
        }
        came_back += field->dots[5].position.x > before;
    }
    EXPECT_GT(came_back, 0);

    u32 alpha = field->dots[0].colour.alpha;
    // The field's alpha of 128 scales that of the dot: 200 would become 200 * 128 / 255 = 100.
    field->set_colour(0xFFFFFF80);
    buffer->reset();
    field->tick();
    EXPECT_EQ(reinterpret_cast<FillRect*>(buffer->index[0].record + 1)->colour.alpha, alpha * 128 / 255);

    f32 place = field->dots[0].position.x;
    // At alpha 0 the tick neither draws nor moves the dots.
    field->set_colour(0xFFFFFF00);
    buffer->reset();
    field->tick();
    EXPECT_EQ(buffer->count, 0);
    EXPECT_EQ(field->dots[0].position.x, place);
}

// Recorded plays depend on the order and number of draws.
TEST(DotFields, DrawTheirChances) {
    random_generator = create<MtRandom>();
    random_generator->seed(7);
    auto* expected = create<MtRandom>();
    expected->seed(7);
    // Each dot takes four draws in this order: y, x, speed, colour. Changing the order would give
    // other values from the same seed.
    auto expect_dot = [&](const DotField::Dot& dot, f32 top, f32 left, f32 right) {
        EXPECT_EQ(dot.position.y, expected->next_float(top, 464));
        EXPECT_EQ(dot.position.x, expected->next_float(left, right));
        EXPECT_EQ(dot.velocity.x, expected->next_float(-6, -0.5f));
        EXPECT_EQ(u32(dot.colour), expected->next_u32());
    };
    current_draw_buffer_large = create<DrawCommandBuffer>(0x4000);
    auto* field = create<DotField>(30, nullptr);
    for (DotField::Dot& dot : field->dots) expect_dot(dot, 0, 0, 640);
    // From 300 no dot can leave in one tick, so only the two put at -2 are replaced, the lower
    // index first. They start right of the screen and no higher than 16.
    for (DotField::Dot& dot : field->dots) dot.position.x = 300;
    for (u32 i : {7, 90}) field->dots[i].position.x = -2;
    field->tick();
    for (u32 i : {7, 90}) expect_dot(field->dots[i], 16, 640, 660);
    // Equal next draws show that the tick used no others.
    EXPECT_EQ(random_generator->next_u32(), expected->next_u32());
}

TEST(LayerTextureSchedules, ChangeTheFirstTwoLayersAgainAndAgain) {
    auto* map = static_cast<StageMap*>(game_new(sizeof(StageMap)));
    auto* schedule = create<LayerTextureSchedule>(map);
    schedule->tick();  // a map without layers
    schedule->destroy(1);
    for (u32 i = 0; i < 3; ++i) map->layers.push_back(create<TileLayer>(map, 7u, 0u, u8(255), Vec2{1, 1}, u8(0)));
    schedule = create<LayerTextureSchedule>(map);
    Table<be_u32> changes{0x80230D38};  // sheet and frames before it
    u32 texture = 7, next_frame = changes[1];
    // Nine changes go twice through the four table entries and once into a third round. Returning
    // to entry 0 costs one frame more than the table says, hence the added comparison.
    for (u32 frame = 0, change = 0; change < 9; ++frame) {
        schedule->tick();
        if (frame == next_frame) {
            texture = changes[change % 4 * 2] + 7;
            ++change;
            next_frame += changes[change % 4 * 2 + 1] + (change % 4 == 0);
        }
        ASSERT_EQ(map->layers[0]->texture, texture) << frame;
        ASSERT_EQ(map->layers[1]->texture, texture) << frame;
    }
    EXPECT_EQ(map->layers[2]->texture, 7);
}
