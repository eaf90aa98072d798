/*
 * Plays lists of delegates tick by tick and checks what they do to the state of another list. An
 * entry that finishes lets the next one run in the same tick; a waiting entry holds back those
 * behind it.
 */
#include "guest/kernel/delegate.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

// A sequence as scenes build it: let the pause, wait, then end the owner.
TEST(Delegates, ASequenceOfWaitsAndCalls) {
    auto* script = create<LockedList>(0);
    auto* busy = create<LockedList>(0);
    auto* owner = create<LockedList>(0);
    auto* tween = wait(100);
    busy->append(tween);
    script->append_all({pause_later(owner), wait_until_empty(busy), resume_later(owner), wait(2), finish_later(owner)});

    script->tick();
    EXPECT_EQ(owner->state, kPaused);
    script->tick();
    EXPECT_EQ(owner->state, kPaused) << "the list isn't empty yet";
    tween->finish();
    busy->tick();
    // wait(2) still holds the list in the tick that resumes the owner and in the one after it, so
    // the owner finishes in the third.
    s32 states[4];
    for (s32& state : states) {
        script->tick();
        state = owner->state;
    }
    EXPECT_EQ(std::vector<s32>(states, states + 4), (std::vector<s32>{kRunning, kRunning, kFinished, kFinished}));
    EXPECT_TRUE(script->empty());
}

TEST(Delegates, ClearsAList) {
    auto* script = create<LockedList>(0);
    auto* list = create<LockedList>(0);
    list->append(wait(100));
    script->append(clear_later(list));
    script->tick();
    EXPECT_TRUE(list->empty());
    EXPECT_EQ(list->state, kRunning);
}
