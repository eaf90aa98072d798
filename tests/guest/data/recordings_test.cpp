#include "guest/data/input_recording.h"
#include "guest/data/record_table.h"
#include "guest/kernel/heap.h"
#include "tests/support/damaged.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

std::string held_buttons(InputRecording* recording) {
    std::string buttons;
    while (!recording->at_end()) buttons += char(recording->read_buttons());
    return buttons;
}

std::string some_play(u32 frames) {
    std::string buttons;
    for (u32 i = 0; i < frames; ++i) buttons += char((i / 37 * 13) & 0x7F);
    return buttons;
}

}  // namespace

TEST(InputRecording, ShowsWhatWasRecordedAndPacked) {
    auto* recording = create<InputRecording>(1, 4000);
    std::string play = some_play(4000);
    for (char buttons : play) recording->write_buttons(u8(buttons) | 0x80);
    EXPECT_FALSE(recording->is_full());
    EXPECT_EQ(recording->saved_blocks(0), 16u);  // with 96 bytes for the header
    EXPECT_EQ(recording->saved_blocks(1), 17u);
    recording->write_buttons(1);
    EXPECT_TRUE(recording->is_full());
    recording->pack();
    EXPECT_TRUE(recording->is_packed());
    EXPECT_LT(recording->position(), 1000u);

    std::string saved(reinterpret_cast<char*>(at<u8>(recording->data.address)), recording->position());
    recording->rewind(0);
    recording->load(saved.data(), u32(saved.size()));
    recording->expand(1);
    EXPECT_EQ(held_buttons(recording), play);

    // Three frames don't get any smaller.
    recording->rewind(1);
    for (u32 buttons : {1, 2, 4}) recording->write_buttons(buttons);
    recording->pack();
    EXPECT_FALSE(recording->is_packed());
    EXPECT_EQ(recording->position(), 3u);
    recording->destroy(1);
}

// Saved plays hold these bytes.
TEST(InputRecording, EachButtonHasItsBit) {
    auto* recording = create<InputRecording>(1, 8);
    for (u32 button = 0x01; button <= 0x80; button *= 2) recording->write_buttons(button);
    EXPECT_EQ(std::memcmp(recording->data, "\x08\x10\x20\x40\x01\x04\x02\0", 8), 0);
    recording->destroy(1);
}

TEST(InputRecording, DamagedPlaysEndWithinTheirBlock) {
    constexpr u32 kCapacity = 1024;
    auto* recording = create<InputRecording>(1, kCapacity);
    auto* behind = static_cast<u8*>(heap_b_alloc(4096));
    std::memset(behind, 0x5A, 4096);
    for (char buttons : some_play(kCapacity)) recording->write_buttons(u8(buttons));
    recording->pack();
    std::string good(reinterpret_cast<char*>(at<u8>(recording->data.address)), recording->position());

    u32 shown = 0;
    each_damaged(good, [&](const std::string& bytes) {
        recording->rewind(0);
        recording->load(bytes.data(), u32(bytes.size()));
        recording->expand(1);
        ASSERT_LE(recording->length, kCapacity);
        shown += !held_buttons(recording).empty();
    });
    EXPECT_GT(shown, 0u);
    recording->load(some_play(kCapacity + 1).data(), kCapacity + 1);
    EXPECT_TRUE(recording->at_end());
    for (u32 i = 0; i < 4096; ++i) ASSERT_EQ(behind[i], 0x5A);
    heap_b_free(behind);
    recording->destroy(1);
}

class Records : public testing::Test {
protected:
    RecordTable* table = create<RecordTable>();
    RecordImage* image = static_cast<RecordImage*>(game_new(sizeof(RecordImage)));

    ~Records() override {
        table->destroy(1);
        game_delete(image);
    }
};

TEST_F(Records, ComeBackInWholeBlocks) {
    std::string long_play = some_play(300);
    EXPECT_EQ(table->free_blocks(), 4096);
    EXPECT_EQ(table->read_from(nullptr), 0u);
    EXPECT_EQ(table->read_from(image), 0u);
    table->store(0, "overwritten", 11);
    table->store(0, long_play.data(), 300);
    table->store(2, "short", 5);
    table->store(3, "gone", 4);
    EXPECT_EQ(table->clear_slot(3), 1u);
    EXPECT_EQ(table->clear_slot(3), 0u);
    EXPECT_EQ(table->free_blocks(), 4093);
    std::memset(image, 0xEE, sizeof *image);
    table->write_to(image);
    EXPECT_EQ(image->format, 1u);
    EXPECT_EQ(image->block_counts[0], 2u);
    EXPECT_EQ(image->block_counts[2], 1u);
    EXPECT_EQ(image->data[300], 0);
    EXPECT_EQ(image->data[512], 's');

    auto* read = create<RecordTable>();
    EXPECT_EQ(read->read_from(image), 1u);
    EXPECT_EQ(read->slots[0].size, 512u);
    EXPECT_EQ(std::memcmp(read->slot_data(0), long_play.data(), 300), 0);
    EXPECT_EQ(read->slots[2].size, 256u);
    EXPECT_STREQ(reinterpret_cast<char*>(read->slot_data(2)), "short");
    EXPECT_EQ(read->slot_data(3), nullptr);
    read->destroy(1);
}

TEST_F(Records, WrongCountsLeaveTheRestAsItWas) {
    table->store(4, "kept", 5);
    image->format = 1;
    u32 counts[] = {1, 4000, 95, 0, 0xFFFFFFFF, 1};
    std::copy(std::begin(counts), std::end(counts), image->block_counts);
    image->data[4095 * 256] = 9;
    EXPECT_EQ(table->read_from(image), 1u);
    EXPECT_EQ(table->slot_data(2)[94 * 256], 9);
    EXPECT_STREQ(reinterpret_cast<char*>(table->slot_data(4)), "kept");
    EXPECT_EQ(table->slot_data(5), nullptr);

    std::string good(reinterpret_cast<char*>(image), 44);
    each_damaged(good, [&](const std::string& bytes) {
        std::memcpy(image, bytes.data(), bytes.size());
        table->read_from(image);
        ASSERT_LE(table->free_blocks(), 4096);
    });
}
