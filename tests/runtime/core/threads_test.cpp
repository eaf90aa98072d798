#include "guest/platform/os.h"

#include <gtest/gtest.h>

#include <array>
#include <random>
#include <string>
#include <thread>
#include <vector>

// Tests run on the first guest thread, with priority 16.

namespace {

constexpr Address kMain = 0x80003000, kEvent = 0x80003004;

void start(s32 priority, std::function<void()> body) {
    static Address stack = 0x92000000;
    thread_create(std::move(body), priority, stack += 0x4000);
}

// Until all other threads sleep.
void run_others() {
    bool alone = false;
    start(31, [&] {
        alone = true;
        thread_wake(kMain);
    });
    while (!alone) thread_sleep(kMain);
}

}  // namespace

TEST(Threads, PriorityDecidesWhoRuns) {
    std::string order;
    auto sleeper = [&](char name) {
        return [&order, name] {
            thread_sleep(kEvent);
            order += name;
        };
    };
    start(18, sleeper('c'));
    start(10, sleeper('a'));
    start(18, sleeper('d'));
    start(17, sleeper('b'));
    run_others();
    thread_wake(kEvent);
    EXPECT_EQ(order, "a") << "a better thread runs before the wake returns, worse ones don't";
    run_others();
    EXPECT_EQ(order, "abcd") << "equals run in the order in which they came";

    start(10, sleeper('e'));
    interrupt_post([&] {
        thread_wake(kEvent);
        EXPECT_EQ(order, "abcd") << "an interrupt is finished first";
    });
    irq_check();
    EXPECT_EQ(order, "abcde");
}

TEST(Threads, AThreadThatNeverWaitsGivesWayToAnInterrupt) {
    bool stop = false;
    start(20, [&] {
        while (!stop) irq_check();
    });
    for (int frame = 0; frame < 200; ++frame) {
        bool retrace = false;
        std::thread host([&] {
            interrupt_post([&] {
                interrupt_post([&] {  // one that comes while others are served
                    retrace = true;
                    thread_wake(kMain);
                });
            });
        });
        while (!retrace) thread_sleep(kMain);
        host.join();
    }
    stop = true;
    run_others();
}

TEST(Threads, OthersRunDuringHostWork) {
    std::atomic<bool> seen = false;
    start(20, [&] { seen = true; });
    host_work([&] {
        while (!seen) std::this_thread::yield();
    });
}

// Two host threads deal out signals, each of which wakes one guest thread; every signal must arrive. Between signals
// the threads fight over mutexes. At no poll may a thread go on while a better one is ready.
TEST(Threads, Stress) {
    constexpr int kSignals = 2000;
    struct Player {
        s32 priority;
        int signals = 0, taken = 0;
        bool asleep = false;
        Address key() const { return kEvent + 4 * Address(priority); }
    };
    std::array<Player, 8> players{{{9}, {12}, {14}, {17}, {18}, {19}, {21}, {24}}};
    struct Counter {
        OSMutex* mutex;
        Player* owner = nullptr;
        int value = 0;
    };
    std::array<Counter, 3> counters;
    for (std::size_t i = 0; i < counters.size(); ++i)
        OSInitMutex(counters[i].mutex = at<OSMutex>(0x80003200 + 24 * Address(i)));
    int finished = 0, overtaken = 0, intruders = 0;

    auto poll = [&](const Player& self) {
        irq_check();
        for (Player& p : players) overtaken += p.priority < self.priority && p.asleep && p.signals > p.taken;
    };
    auto play = [&](Player& self) {
        std::minstd_rand random(unsigned(self.priority));
        while (self.taken < kSignals) {
            self.asleep = true;
            while (self.signals == self.taken) thread_sleep(self.key());
            self.asleep = false;
            ++self.taken;

            Counter& counter = counters[random() % counters.size()];
            OSLockMutex(counter.mutex);
            intruders += counter.owner != nullptr;
            counter.owner = &self;
            for (int i = random() % 20; i > 0; --i) poll(self);
            OSLockMutex(counter.mutex);
            int value = counter.value;
            poll(self);
            counter.value = value + 1;
            OSUnlockMutex(counter.mutex);
            poll(self);
            intruders += counter.owner != &self;
            counter.owner = nullptr;
            OSUnlockMutex(counter.mutex);
        }
        ++finished;
        thread_wake(kMain);
    };
    for (Player& p : players) start(p.priority, [&] { play(p); });

    auto deal = [&](unsigned seed) {
        std::vector<Player*> cards;
        for (Player& p : players) cards.insert(cards.end(), kSignals / 2, &p);
        std::minstd_rand random(seed);
        std::shuffle(cards.begin(), cards.end(), random);
        for (Player* p : cards) {
            interrupt_post([p] {
                ++p->signals;
                thread_wake(p->key());
            });
            if (random() % 2) std::this_thread::sleep_for(std::chrono::microseconds(random() % 30));
        }
    };
    std::thread first(deal, 1), second(deal, 2);
    while (finished < int(players.size())) thread_sleep(kMain);
    first.join();
    second.join();

    EXPECT_EQ(overtaken, 0);
    EXPECT_EQ(intruders, 0);
    int total = 0;
    for (const Counter& c : counters) total += c.value;
    EXPECT_EQ(total, kSignals * int(players.size()));
}
