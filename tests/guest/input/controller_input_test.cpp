/*
 * Host keys, GameCube pads and the console's keyboard are fed in, and the button word of the first
 * player's channel is checked. A ControllerInput hangs on the scheduler's hooks: after a game
 * update and at a retrace, run in that order, they read the devices and refresh the channels.
 * frame() runs both by hand; one test goes through the real main loop instead. The settings and
 * the keyboard's variables are global and are reset after each test.
 */
#include "guest/input/controller_input.h"
#include "guest/input/keyboard.h"
#include "guest/input/kpad_manager.h"
#include "guest/input/pad_manager.h"
#include "guest/kernel/heap.h"
#include "guest/platform/vi.h"
#include "runtime/shell/settings.h"
#include "tests/support/fresh_input.h"
#include "tests/support/host_keys.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <functional>
#include <vector>

namespace {

constexpr Address kGameTable = 0x80003200;
// The scheduler calls a plain function through a table of addresses, which can't hold a lambda
// with captures. run_game_update therefore passes the call on to whatever the test has stored
// here.
std::function<void()> game_update;
void run_game_update(TaskNode*) { game_update(); }

class Controllers : public testing::Test {
protected:
    void SetUp() override {
        start_input_anew();
        input = create<ControllerInput>();
        // Fetched through the virtual table, as the game does it. The channel stays the same
        // object, so the tests read it again after each frame.
        player = input->call<ControllerInput::vt::channel>(0);
    }
    void TearDown() override {
        release_all_keys();
        g_cfg = {};
        keyboard_ready = keyboard_throttle = 0;
        input->destroy(1);
    }
    // From one game update to the next.
    u32 frame() {
        run_hooks(scheduler->post_update_hooks);
        run_hooks(scheduler->retrace_hooks);
        return player->held;
    }

    ControllerInput* input;
    RemoteChannel* player;
};

}  // namespace

GUEST_FUNCTION(F1010000, run_game_update)

// The main loop itself, with retraces. Each key changes right after the controllers were read: nothing comes later.
TEST_F(Controllers, TheNextGameUpdateKnowsOfAKey) {
    auto* table = at<be_u32>(kGameTable);
    // A task with a virtual table made by hand: its update slot leads to run_game_update, its
    // destructor and the slot after the update to TaskNode's own functions.
    table[2] = function_named("TaskNode::destroy")->address;
    table[3] = function_named("run_game_update")->address;
    table[4] = function_named("TaskNode::nothing")->address;
    auto* game = static_cast<TaskNode*>(game_new(sizeof(TaskNode)));
    game->construct(kGameTable);

    std::vector<std::pair<u32, u32>> seen;
    game_update = [&] {
        seen.push_back({player->held, player->pressed()});
        // Z goes down at the end of update 2, so update 3 sees it held and pressed and update 4
        // only held. It is let go in update 4 and gone in 5. The tap at the end of update 5 is
        // over before the next read, yet update 6 sees it as a press of one frame.
        if (seen.size() == 2) key(SDL_SCANCODE_Z, true);
        if (seen.size() == 4) key(SDL_SCANCODE_Z, false);
        if (seen.size() == 5) key(SDL_SCANCODE_Z, true), key(SDL_SCANCODE_Z, false);
        if (seen.size() == 7) game->finish();
    };
    setenv("VI_HZ", "500", 1);
    VIInit();
    main_loop(scheduler, game);
    constexpr u32 kPress = k2Button | kConfirmButton;
    EXPECT_EQ(seen, (std::vector<std::pair<u32, u32>>{
                        {0, 0}, {0, 0}, {kPress, kPress}, {kPress, 0}, {0, 0}, {kPress, kPress}, {0, 0}}));
}

TEST_F(Controllers, WhatIsHeldFromTheStartIsNotPressed) {
    key(SDL_SCANCODE_ESCAPE, true);
    EXPECT_EQ(frame(), kHomeButton);
    // The first refresh has nothing earlier to compare with, so a key that is already down makes
    // no edge.
    EXPECT_EQ(player->pressed(), 0u);
}

TEST_F(Controllers, EachGripHasItsButtons) {
    struct Case {
        SDL_Scancode key;
        u32 remote, nunchuk, classic;
    };
    // Z and X carry 0x40000000 and 0x20000000 in all grips, next to a bit that depends on the
    // grip. Q and E have no button on the bare remote and give 0 there.
    for (auto& c : std::vector<Case>{
             {SDL_SCANCODE_UP, kUpButton, kUpButton, kUpButton},
             {SDL_SCANCODE_DOWN, kDownButton, kDownButton, kDownButton},
             {SDL_SCANCODE_LEFT, kLeftButton, kLeftButton, kLeftButton},
             {SDL_SCANCODE_RIGHT, kRightButton, kRightButton, kRightButton},
             {SDL_SCANCODE_Z, 0x40000200, 0x40000400, 0x40004000},
             {SDL_SCANCODE_X, 0x20000100, 0x20000800, 0x20008000},
             {SDL_SCANCODE_C, 0x400, 0x100, 0x10000},
             {SDL_SCANCODE_V, 0x800, 0x200, 0x20000},
             {SDL_SCANCODE_Q, 0, 0x200000, 0x40000},
             {SDL_SCANCODE_E, 0, 0x100000, 0x80000},
             {SDL_SCANCODE_RETURN, 0x80, 0x80, 0x80},
             {SDL_SCANCODE_ESCAPE, 0x80000000, 0x80000000, 0x80000000},
         }) {
        key(c.key, true);
        // The key stays down while the setting changes, and the very next frame must report the
        // new kind of device along with its buttons.
        g_cfg.controls = kRemote;
        EXPECT_EQ(frame(), c.remote) << SDL_GetScancodeName(c.key);
        EXPECT_EQ(input->device_kinds[0], kRemoteOnly);
        g_cfg.controls = kNunchuk;
        EXPECT_EQ(frame(), c.nunchuk) << SDL_GetScancodeName(c.key);
        EXPECT_EQ(input->device_kinds[0], kRemoteAndNunchuk);
        g_cfg.controls = kClassic;
        EXPECT_EQ(frame(), c.classic) << SDL_GetScancodeName(c.key);
        EXPECT_EQ(input->device_kinds[0], kRemoteAndClassic);
        key(c.key, false);
    }
}

TEST_F(Controllers, SticksPointInEightDirectionsBeyondTheDeadZone) {
    struct Case {
        f32 x, y;
        u32 buttons;
    };  // up is positive
    constexpr u32 kUpRight = kUpButton | kRightButton, kDownLeft = kDownButton | kLeftButton;
    // The directions meet halfway, at 22.5 degrees from an axis: (0.93, 0.37) lies at 21.7 degrees
    // and is still right, (0.92, 0.40) at 23.5 and is up and right. The dead zone goes by the
    // length of the deflection, not by axis: (-0.35, 0.35) is 0.495 long and gives nothing, like
    // 0.5 itself. A value that is no number gives nothing either.
    for (auto& c : std::vector<Case>{
             {1, 0, kRightButton},
             {0.7f, 0.7f, kUpRight},
             {0, 1, kUpButton},
             {-0.7f, 0.7f, kUpButton | kLeftButton},
             {-1, 0, kLeftButton},
             {-0.7f, -0.7f, kDownLeft},
             {0, -1, kDownButton},
             {0.7f, -0.7f, kDownButton | kRightButton},
             {0.93f, 0.37f, kRightButton},
             {0.92f, 0.40f, kUpRight},
             {-0.37f, -0.93f, kDownButton},
             {-0.4f, -0.92f, kDownLeft},
             {0.5f, 0, 0},
             {0.51f, 0, kRightButton},
             {-0.35f, 0.35f, 0},
             {NAN, 1, 0},
         }) {
        KPADStatus remote{};
        remote.type = kWithNunchuk;
        remote.nunchuk.stick_x = c.x, remote.nunchuk.stick_y = c.y;
        EXPECT_EQ(remote_buttons(remote), c.buttons) << c.x << " " << c.y;
        remote = {};
        remote.type = kWithClassic;
        remote.classic.left_x = c.x, remote.classic.left_y = c.y;
        EXPECT_EQ(remote_buttons(remote), c.buttons) << c.x << " " << c.y;
        // With an error the stick is still deflected in the record, but it must not count.
        remote.error = -1;
        EXPECT_EQ(remote_buttons(remote), 0u);
    }
}

TEST_F(Controllers, APadCountsOnlyWhileItIsThere) {
    key(SDL_SCANCODE_X, true);
    EXPECT_EQ(frame(), k1Button | kCancelButton);
    for (u8 present : input->pads_present) EXPECT_EQ(present, 0);

    run_hooks(scheduler->post_update_hooks);
    // Reads the pads ahead of the retrace hooks. These don't read again in the same frame, so the
    // values written into the ports below survive until the channels are refreshed.
    pad_manager->read_once();
    for (u32 port : {0, 1}) {
        PADStatus& pad = pad_manager->ports[port];
        EXPECT_EQ(pad.error, -1);
        pad = {};
        pad.buttons = kPadA | kPadStart;
        pad.stick_x = -60, pad.stick_y = 60;
    }
    run_hooks(scheduler->retrace_hooks);
    constexpr u32 kPadWord = kPadAButton | kConfirmButton | kStartButton | kUpButton | kLeftButton;
    // The first player's word joins the pad with the keys of the host. The second channel has the
    // pad alone.
    EXPECT_EQ(player->held, kPadWord | k1Button | kCancelButton);
    EXPECT_EQ(input->call<ControllerInput::vt::channel>(1)->held, kPadWord);
    EXPECT_EQ(input->pads_present[1], 1);
    EXPECT_EQ(input->pads_present[2], 0);
    // The new frame reads the ports afresh, finds no pads, and their buttons are gone.
    EXPECT_EQ(frame(), k1Button | kCancelButton);
}

// The constructor has come back, so the keyboard's start ended by itself, and without a keyboard.
TEST_F(Controllers, TheConsolesKeyboard) {
    constexpr u8 kZ = 0x1D, kX = 0x1B, kCapsLock = 0x39;
    // Hands a key event to the guest's handler by its address. The event lies on the guest's stack
    // for the length of the call.
    auto send = [](u8 key, bool down) {
        OnGuestStack<KeyEvent> event;
        event->key = key;
        event->state = down;
        call_address<void, KeyEvent*>(0x800AD580, event);
    };
    send(kZ, true);
    EXPECT_EQ(frame(), 0u);
    // Z was sent while the keyboard wasn't ready. The key was remembered all the same and counts
    // from here on without a second event.
    keyboard_ready = 1;
    EXPECT_EQ(frame(), kConfirmButton | kFireButton);
    send(kX, true);
    send(kCapsLock, true);
    send(kZ, false);
    EXPECT_EQ(frame(), kCancelButton | kMissileButton);

    // The missile button now comes through in one frame of six, though X is held throughout:
    // frames 1, 7 and 13.
    keyboard_throttle = 1;
    std::vector<int> fired;
    for (int i = 1; i <= 13; ++i)
        if (frame() & kMissileButton) fired.push_back(i);
    EXPECT_EQ(fired, (std::vector{1, 7, 13}));

    OnGuestStack<be_u32> pulled_out{0u};
    call_address<void, be_u32*>(0x800AD560, pulled_out);
    EXPECT_EQ(frame(), 0u);
    EXPECT_EQ(keyboard_throttle, 0);
}

TEST_F(Controllers, ManyReadersShareOneReadAFrame) {
    KpadManager* manager = kpad_manager;
    PadManager* pads = pad_manager;
    auto* second = create<ControllerInput>();
    EXPECT_EQ(kpad_manager, manager);
    EXPECT_EQ(pad_manager, pads);
    frame();
    key(SDL_SCANCODE_UP, true);
    key(SDL_SCANCODE_UP, false);  // a second read would miss it
    EXPECT_EQ(frame(), kUpButton);
    EXPECT_EQ(second->channel(0)->held, kUpButton);
    // The managers must outlive the second reader, since the first still depends on them.
    second->destroy(1);
    key(SDL_SCANCODE_DOWN, true);
    EXPECT_EQ(frame(), kDownButton);
}
