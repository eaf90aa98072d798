/*
 * Records are written straight into the KpadManager, and the channels that a RemoteReader makes of
 * them are checked. read() stores one record, runs the retrace hooks, on which the reader
 * refreshes its channels, and returns the channel. The manager is told that its read is done, or
 * it would replace the records with its own. Edges come from comparing two refreshes, so the order
 * of the read() calls matters in each test.
 */
#include "guest/input/remote_reader.h"
#include "guest/input/kpad_manager.h"
#include "guest/kernel/heap.h"
#include "tests/support/fresh_input.h"

#include <gtest/gtest.h>

#include <cstring>
#include <vector>

namespace {

class Readers : public testing::Test {
protected:
    void SetUp() override {
        start_input_anew();
        reader = create<RemoteReader>(4);
        kpad_manager->read_done = 1;  // the records are the tests' own
    }
    void TearDown() override { reader->destroy(1); }

    RemoteChannel* read(u32 channel, const KPADStatus& status) {
        kpad_manager->records[channel] = status;
        run_hooks(scheduler->retrace_hooks);
        return reader->call<KpadUser::vt::channel>(s32(channel));
    }

    RemoteReader* reader;
};

}  // namespace

TEST_F(Readers, OneButtonWordForAllGrips) {
    KPADStatus status{};
    status.held = kRemoteUp | kRemoteA | kRemoteHome;
    EXPECT_EQ(read(2, status)->held, kReaderUp | kReaderA | kReaderHome);
    EXPECT_EQ(reader->channel(2)->pressed(), 0u);  // held from the start
    reader->set_sideways(1);
    // Held sideways, the same buttons mean something else: up becomes left and A becomes X, while
    // HOME stays. HOME was held before as well, so it is missing from the edges below.
    EXPECT_EQ(read(2, status)->held, kReaderLeft | kReaderX | kReaderHome);
    EXPECT_EQ(reader->channel(2)->pressed(), kReaderLeft | kReaderX);

    status.type = kWithClassic;
    status.held = kRemote1;
    status.classic.held = kClassicX | kClassicRight;
    // The stick's vertical axis is turned round in the channel, from 0.25 to -0.25. The copy of
    // the status keeps the sign it came with.
    status.classic.left_x = 0.5f, status.classic.left_y = 0.25f;
    RemoteChannel* channel = read(2, status);
    EXPECT_EQ(channel->held, kReaderA | kReaderX | kReaderRight);
    EXPECT_EQ(channel->left_x, 0.5f);
    EXPECT_EQ(channel->left_y, -0.25f);
    EXPECT_EQ(std::memcmp(&channel->status, &status, sizeof status), 0);

    status.error = -1;  // of the extension: the remote itself still counts
    channel = read(2, status);
    EXPECT_EQ(channel->held, kReaderA);
    EXPECT_EQ(channel->left_x, 0);
    EXPECT_EQ(reader->channel(1)->held, 0u);
}

TEST_F(Readers, ThePointerIsAPlaceOnTheScreen) {
    KPADStatus status{};
    status.pointer_valid = 1;
    status.pointer_x = -1, status.pointer_y = 0.5f;
    RemoteChannel* channel = read(0, status);
    EXPECT_EQ(channel->held, kPointerButton);
    EXPECT_EQ(channel->pointer_x, 0);
    // The range from -1 to 1 is spread over the screen: (0.5 + 1) / 2 * 480 = 360, and -1 lands on
    // 0.
    EXPECT_EQ(channel->pointer_y, 360);
}

TEST_F(Readers, AHeldButtonRepeats) {
    RemoteChannel* channel = reader->channel(0);
    KPADStatus status{};
    // A first read with nothing held. Without it the buttons would count as held from the start
    // and frame 0 would have no edge.
    read(0, status);
    channel->repeat_mask = kReaderUp | kReaderDown;
    channel->repeat_delay = 20;
    channel->repeat_interval = 6;
    read(0, status);
    status.held = kRemoteDown | kRemoteA;
    std::vector<int> pressed;
    for (int i = 0; i < 35; ++i) {
        u32 edges = read(0, status)->pressed();
        if (edges & kReaderDown) pressed.push_back(i);
        EXPECT_EQ(edges & kReaderA, i == 0 ? kReaderA : 0u);
    }
    // After the first press come 20 frames of delay, then a repeat every 6: 20, 26, 32. The next
    // would be 38, after the loop's end. A isn't in the mask and is pressed once.
    EXPECT_EQ(pressed, (std::vector{0, 20, 26, 32}));
}

// The HOME menu reads the status of a new reader before its first refresh.
TEST_F(Readers, ANewChannelHoldsNothing) {
    auto* channel = static_cast<RemoteChannel*>(game_new(sizeof(RemoteChannel)));
    // Filled with ones beforehand, so that the zeros found later can only come from construct().
    std::memset(static_cast<void*>(channel), 0xFF, sizeof *channel);
    channel->construct();
    KPADStatus none{};
    EXPECT_EQ(std::memcmp(&channel->status, &none, sizeof none), 0);
    EXPECT_EQ(channel->held | channel->previous, 0u);
    channel->destroy(1);
}
