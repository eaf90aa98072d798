/*
 * Ticks lists of probes and reads the order of events from a string: a small letter is a run, its
 * capital a deletion. SetUp writes a vtable into guest memory with the addresses registered by
 * GUEST_FUNCTION, and the lists reach the probe's methods through it. This has to happen before a
 * probe is ticked or deleted.
 */
#include "guest/kernel/framework_object.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

#include <string>

namespace {

std::string events;  // what the nodes did, in order

// Writes its letter when it runs and finishes after its last run; a capital when it is deleted.
struct Probe : TaskNode {
    static constexpr Address kTable = 0x80003000;

    u8 letter;
    be_s32 runs_left;
    Ptr<LockedList> grows;  // gets one more probe when this one finishes

    void construct(char letter_, s32 runs) {
        TaskNode::construct(kTable);
        letter = u8(letter_);
        runs_left = runs;
    }
    void* destroy(s32 flag) {
        events += char(letter - 'a' + 'A');
        return TaskNode::destroy(flag);
    }
    void update() {
        events += char(letter);
        // With 1 run left the first update already finishes the probe; with 2 it returns once and
        // finishes on the second.
        if (--runs_left > 0) return;
        finish();
        if (grows) grows->append(create<Probe>('z', 1));
    }
};

class Lists : public testing::Test {
protected:
    void SetUp() override {
        auto* table = at<be_u32>(Probe::kTable);
        table[2] = 0xF1000000;
        table[3] = 0xF1000004;
        table[4] = function_named("TaskNode::nothing")->address;
        events.clear();
    }
    std::string frame(LockedList* list) {
        events.clear();
        list->tick();
        return events;
    }
};

}  // namespace

GUEST_FUNCTION(F1000000, Probe::destroy)
GUEST_FUNCTION(F1000004, Probe::update)

TEST_F(Lists, SequenceRunsOneNodeAtATimeAndStartsTheNextInTheSameFrame) {
    // The 1 makes the list finish when it runs empty; with 0, as in the next test, it stays
    // running.
    auto* list = create<LockedList>(1);
    list->append(create<Probe>('a', 2));
    list->append(create<Probe>('b', 1));
    list->append(create<Probe>('c', 1));
    EXPECT_EQ(frame(list), "a");
    EXPECT_EQ(frame(list), "aAbBcC");
    EXPECT_EQ(list->state, kFinished);
}

TEST_F(Lists, SequenceDropsAPausedNodeWithoutDeletingIt) {
    auto* list = create<LockedList>(0);
    auto* paused = create<Probe>('a', 1);
    paused->state = kPaused;
    list->append(paused);
    list->append(create<Probe>('b', 1));
    EXPECT_EQ(frame(list), "bB");
    EXPECT_EQ(list->state, kRunning);
}

// A node appended during the tick runs in that tick, after those already there. A paused node is
// passed over but, unlike in a sequence, stays on the list, so clear still deletes it.
TEST_F(Lists, ParallelRunsAllAndWhatTheyAppend) {
    auto* list = at<LockedList>(address_of(game_new(sizeof(LockedList))));
    list->construct_parallel(0);
    auto* first = create<Probe>('a', 1);
    first->grows = list;
    list->append(first);
    auto* second = create<Probe>('b', 3);
    list->append(second);
    EXPECT_EQ(frame(list), "aAbzZ");
    second->state = kPaused;
    EXPECT_EQ(frame(list), "");
    second->state = kRunning;
    list->append(create<Probe>('c', 1));  // the end was found again after the removals
    EXPECT_EQ(frame(list), "bcC");
    events.clear();
    list->clear();
    EXPECT_EQ(events, "B");
}

TEST_F(Lists, ActionsHoldTheStepBack) {
    auto* object = create<FrameworkObject>();
    auto* table = at<be_u32>(Probe::kTable + 64);
    // Copies the object's own table and swaps only slot 5, so the step is recorded and the rest
    // works as before. The copy starts 64 bytes on, behind the probe's slots.
    for (u32 slot = 0; slot < 6; ++slot) table[slot] = at<be_u32>(FrameworkObject::kTable)[slot];
    table[5] = 0xF1000008;
    object->vtable = Probe::kTable + 64;
    object->actions.append(create<Probe>('a', 2));
    object->children.append(create<Probe>('b', 9));
    std::string frames;
    for (int i = 0; i < 3; ++i) {
        object->run_frame();
        frames += events + " ";
        events.clear();
    }
    // The action's last run still holds the step back in the second frame; the child runs in all
    // three.
    EXPECT_EQ(frames, "ab aAb sb ");
}

static void step(FrameworkObject*) { events += 's'; }
GUEST_FUNCTION(F1000008, step)
