#include "guest/platform/kpad.h"
#include "runtime/core/threads.h"
#include "runtime/shell/settings.h"
#include "tests/support/host_keys.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

class Remote : public testing::Test {
protected:
    void SetUp() override { KPADRead(0, record, 1); }  // takes in what the last test's end released
    void TearDown() override {
        release_all_keys();
        KPADRead(0, record, 1);
        g_cfg = {};
    }
    // The next frame's words held, pressed and released.
    std::vector<u32> frame() {
        EXPECT_EQ(KPADRead(0, record, 1), 1u);
        return {record->held, record->pressed, record->released};
    }
    using Words = std::vector<u32>;

    OnGuestStack<KPADStatus> record;
};

}  // namespace

TEST_F(Remote, APressAndAReleaseReachTheNextFrame) {
    key(SDL_SCANCODE_Z, true);
    EXPECT_EQ(frame(), (Words{kRemote2, kRemote2, 0}));
    EXPECT_EQ(frame(), (Words{kRemote2, 0, 0}));
    key(SDL_SCANCODE_Z, false);
    EXPECT_EQ(frame(), (Words{0, 0, kRemote2}));
    EXPECT_EQ(frame(), (Words{0, 0, 0}));
}

TEST_F(Remote, NothingShorterThanAFrameIsLost) {
    key(SDL_SCANCODE_Z, true);
    key(SDL_SCANCODE_Z, false);
    KPADRead(0, record, 16);  // the HOME menu's look in between
    EXPECT_EQ(frame(), (Words{kRemote2, kRemote2, 0}));
    EXPECT_EQ(frame(), (Words{0, 0, kRemote2}));

    key(SDL_SCANCODE_X, true);
    frame();
    key(SDL_SCANCODE_X, false);
    key(SDL_SCANCODE_X, true);
    EXPECT_EQ(frame(), (Words{0, 0, kRemote1}));
    EXPECT_EQ(frame(), (Words{kRemote1, kRemote1, 0}));
}

TEST_F(Remote, EachGripHasItsOwnButtons) {
    struct Case {
        SDL_Scancode key;
        u32 remote, nunchuk, classic;
    };
    for (auto& c : std::vector<Case>{
             {SDL_SCANCODE_UP, kRemoteRight, kRemoteUp, kClassicUp},
             {SDL_SCANCODE_S, kRemoteLeft, kRemoteDown, kClassicDown},
             {SDL_SCANCODE_LEFT, kRemoteUp, kRemoteLeft, kClassicLeft},
             {SDL_SCANCODE_D, kRemoteDown, kRemoteRight, kClassicRight},
             {SDL_SCANCODE_SPACE, kRemote2, kRemoteA, kClassicA},
             {SDL_SCANCODE_X, kRemote1, kRemoteB, kClassicB},
             {SDL_SCANCODE_C, kRemoteA, kRemote1, kClassicX},
             {SDL_SCANCODE_V, kRemoteB, kRemote2, kClassicY},
             {SDL_SCANCODE_Q, 0, kRemoteZ, kClassicL},
             {SDL_SCANCODE_E, 0, kRemoteC, kClassicR},
             {SDL_SCANCODE_RETURN, kRemotePlus, kRemotePlus, kClassicPlus},
             {SDL_SCANCODE_ESCAPE, kRemoteHome, kRemoteHome, kClassicHome},
         }) {
        key(c.key, true);
        g_cfg.controls = kRemote;
        EXPECT_EQ(frame()[0], c.remote) << SDL_GetScancodeName(c.key);
        g_cfg.controls = kNunchuk;
        EXPECT_EQ(frame()[0], c.nunchuk) << SDL_GetScancodeName(c.key);
        g_cfg.controls = kClassic;
        frame();
        EXPECT_EQ(record->classic.held, c.classic) << SDL_GetScancodeName(c.key);
        key(c.key, false);
    }
}

TEST_F(Remote, OppositeDirectionsCancelOut) {
    for (SDL_Scancode k : {SDL_SCANCODE_LEFT, SDL_SCANCODE_D, SDL_SCANCODE_UP}) key(k, true);
    EXPECT_EQ(frame()[0], kRemoteRight);
    key(SDL_SCANCODE_D, false);
    EXPECT_EQ(frame()[0], kRemoteRight | kRemoteUp);
}

TEST_F(Remote, TheRecordIsThatOfARemoteLyingStill) {
    std::memset(record.get(), 0xAA, sizeof(KPADStatus));
    g_cfg.controls = kClassic;
    key(SDL_SCANCODE_Q, true);
    frame();
    auto f32_at = [&](u32 offset) { return f32(*at<be_f32>(record.address + offset)); };
    EXPECT_EQ(f32_at(16), -1);
    EXPECT_EQ(f32_at(24), 1);
    EXPECT_EQ(f32_at(52), 1);
    EXPECT_EQ(f32_at(88), -1);
    EXPECT_EQ(f32_at(124), 1);  // the left trigger
    EXPECT_EQ(*at<be_u32>(record.address + 92), 0x02000007u);
    EXPECT_EQ(*at<be_u32>(record.address + 132), 0xAAAAAAAAu);

    EXPECT_EQ(KPADRead(1, record, 1), 0u);
    EXPECT_EQ(KPADRead(0, nullptr, 1), 0u);
    EXPECT_EQ(KPADRead(0, record, 0), 0u);
}

TEST_F(Remote, KeysWithAltAreTheWindows) {
    key(SDL_SCANCODE_RETURN, true, KMOD_LALT);
    EXPECT_TRUE(g_cfg.fullscreen);
    key(SDL_SCANCODE_TAB, true, KMOD_LALT);
    EXPECT_EQ(play_speed(), 1);
    EXPECT_EQ(frame()[0], 0u);
    key(SDL_SCANCODE_F11, true);
    EXPECT_FALSE(g_cfg.fullscreen);
}

TEST_F(Remote, FastForwardWhileHeld) {
    key(SDL_SCANCODE_TAB, true);
    for (auto [speed, fast] : {std::pair{1.0, 4.0}, {3.0, 6.0}, {8.0, 8.0}}) {
        g_cfg.speed = speed;
        EXPECT_EQ(play_speed(), fast);
    }
    key(SDL_SCANCODE_TAB, false);
    EXPECT_EQ(play_speed(), 8);
}

// A game controller made by SDL itself, so that plugging in, mapping and pulling out are the real ones.
class GameController : public Remote {
protected:
    void SetUp() override {
        Remote::SetUp();
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        input_open();
        index = attach();
        input_read();
        joystick = SDL_JoystickOpen(index);
    }
    void TearDown() override {
        SDL_JoystickClose(joystick);
        if (index >= 0) SDL_JoystickDetachVirtual(index);
        input_read();
        Remote::TearDown();
        SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    }
    static int attach() {
        int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                              SDL_CONTROLLER_BUTTON_MAX, 0);
        EXPECT_GE(index, 0) << SDL_GetError();
        return index;
    }
    void stick(f32 x, f32 y) {
        SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX, s16(x * 32767));
        SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY, s16(-y * 32767));
    }
    void button(SDL_GameControllerButton button, bool down) { SDL_JoystickSetVirtualButton(joystick, button, down); }

    int index = -1;
    SDL_Joystick* joystick = nullptr;
};

TEST_F(GameController, ButtonsSwapAndEndWithTheController) {
    button(SDL_CONTROLLER_BUTTON_A, true);
    EXPECT_EQ(frame()[0], kRemote2);
    button(SDL_CONTROLLER_BUTTON_A, false);
    frame();
    EXPECT_EQ(frame(), (Words{0, 0, 0}));
    g_cfg.swap_ab_xy = true;
    button(SDL_CONTROLLER_BUTTON_A, true);
    EXPECT_EQ(frame()[0], kRemote1);
    SDL_JoystickDetachVirtual(index);
    index = -1;
    EXPECT_EQ(frame(), (Words{0, 0, kRemote1}));
}

TEST_F(GameController, TheStickIsAPadForTheRemoteAloneAndAStickElsewhere) {
    struct Case {
        f32 x, y;
        u32 held;
    };
    for (auto& c : std::vector<Case>{{0.3f, 0, 0},
                                     {1, 0.1f, kRemoteDown},
                                     {0.7f, 0.7f, kRemoteDown | kRemoteRight},
                                     {0.1f, -0.9f, kRemoteLeft},
                                     {-0.6f, 0.6f, kRemoteUp | kRemoteRight}}) {
        stick(c.x, c.y);
        EXPECT_EQ(frame()[0], c.held) << c.x << " " << c.y;
    }
    stick(1, -1);
    g_cfg.controls = kNunchuk;
    EXPECT_EQ(frame()[0], 0u);
    EXPECT_NEAR(record->nunchuk.stick_x, 0.7071f, 1e-3f);  // no farther than the round gate lets it
    EXPECT_NEAR(record->nunchuk.stick_y, -0.7071f, 1e-3f);
}

// The event says where in the list of controllers the new one is, but by then that has changed.
TEST_F(GameController, OneMayComeWhileAnotherGoes) {
    attach();
    SDL_JoystickDetachVirtual(index);
    input_read();
    index = 0;
    SDL_JoystickClose(std::exchange(joystick, SDL_JoystickOpen(index)));
    button(SDL_CONTROLLER_BUTTON_A, true);
    EXPECT_EQ(frame()[0], kRemote2);
}
