#include "guest/app/draw_commands.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

#include <string>

namespace {

struct DrawCommands : testing::Test {
    DrawCommandBuffer* buffer = create<DrawCommandBuffer>(0x1000);
    DrawCommandBuffer* other = create<DrawCommandBuffer>(0x1000);

    ~DrawCommands() override {
        buffer->call<DrawCommandBuffer::vt::destroy>(1);
        other->call<DrawCommandBuffer::vt::destroy>(1);
    }

    static void push(DrawCommandBuffer* target, char letter, s32 key) {
        target->push_command({.texture = u32(letter), .position = {100, 200}}, key);
    }
    // The letters in the order in which they are drawn; rectangles show as a dash.
    static std::string drawn(DrawCommandBuffer* target) {
        target->sort();
        std::string letters;
        for (u32 i = 0; i < target->count; ++i) {
            be_u32* record = target->index[i].record;
            letters += record[0] == DrawCommandBuffer::kCommand ? char(record[2]) : '-';
        }
        return letters;
    }
};

}  // namespace

TEST_F(DrawCommands, LargerKeysLieBehindAndTheFirstOfEqualKeysLiesOnTop) {
    for (auto [letter, key] : {std::pair{'a', 5}, {'b', 9}, {'c', -1}, {'d', 0}, {'e', 5}, {'f', 5}, {'g', 9}}) {
        push(buffer, letter, key);
    }
    EXPECT_EQ(drawn(buffer), "gbfeadc");
    push(buffer, 'z', 100);
    EXPECT_EQ(drawn(buffer), "gbfeadcz");  // sorted once
    buffer->reset();
    EXPECT_EQ(drawn(buffer), "");
}

TEST_F(DrawCommands, ACopyOfASortedBufferIsDrawnLikeItAndShifted) {
    push(buffer, 'a', 3);
    buffer->push_rect({.position = {1, 2}, .size = {3, 4}, .colour = 0x11223344}, 3);
    push(buffer, 'b', 3);
    push(buffer, 'c', 7);
    buffer->set_offset(4, 5);
    other->sort();  // the copy makes it sort again
    buffer->copy_into(other, {10, 20});
    EXPECT_EQ(drawn(other), "ca-b");  // of a buffer that wasn't sorted, equal keys change places
    other->reset();
    EXPECT_EQ(drawn(buffer), "cb-a");
    buffer->copy_into(other, {10, 20});
    EXPECT_EQ(drawn(other), "cb-a");
    auto* command = reinterpret_cast<DrawCommand*>(other->index[0].record + 1);
    EXPECT_EQ(f32(command->position.x), 106);
    EXPECT_EQ(f32(command->position.y), 215);
    auto* rect = reinterpret_cast<FillRect*>(other->index[2].record + 1);
    EXPECT_EQ(f32(rect->position.x), 7);
    EXPECT_EQ(f32(rect->size.x), 3);
    EXPECT_EQ(u32(rect->colour), 0x11223344);
}

TEST_F(DrawCommands, WhatDoesNotFitIsDroppedAndHarmsNothing) {
    auto* neighbour = static_cast<u8*>(game_new_array(0x1000));  // likely right behind the last buffer's storage
    for (int i = 0; i < 56; ++i) push(other, 'a', i);            // 56 x 72 bytes of 4096
    for (int i = 0; i < 2; ++i) other->push_rect({}, -1);
    std::string full = drawn(other);
    EXPECT_EQ(full, std::string(56, 'a') + "--");
    for (int i = 0; i < 100; ++i) {
        other->push_command({.texture = 'x'}, i)->colour = 0xFFFFFFFF;
        other->push_rect({.colour = 0xFFFFFFFF}, i)->colour = 0xFFFFFFFF;
    }
    buffer->copy_into(other, {});
    push(buffer, 'b', 1);
    buffer->copy_into(other, {});
    EXPECT_EQ(drawn(other), full);
    for (u32 i = 0; i < 0x1000; ++i) ASSERT_EQ(neighbour[i], 0);
    game_delete_array(neighbour);
}
