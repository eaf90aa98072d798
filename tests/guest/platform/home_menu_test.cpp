#include "guest/platform/home_menu.h"

#include "guest/kernel/heap.h"
#include "guest/platform/vi.h"
#include "runtime/shell/settings.h"
#include "tests/support/canvas.h"
#include "tests/support/host_keys.h"

namespace {

constexpr SDL_Scancode kHomeKey = SDL_SCANCODE_ESCAPE, kConfirmKey = SDL_SCANCODE_Z, kBackKey = SDL_SCANCODE_X;

class Menu : public Canvas {
protected:
    using Controllers = HBMKPadData[4];

    static void SetUpTestSuite() {
        Canvas::SetUpTestSuite();
        auto* data = static_cast<HomeMenuData*>(game_new(sizeof(HomeMenuData)));
        data->work = static_cast<u8*>(game_new(0x80000));
        HBMCreate(data);
    }
    void SetUp() override {
        Canvas::SetUp();
        controllers()[0].status = static_cast<KPADStatus*>(game_new(sizeof(KPADStatus)));
    }
    void TearDown() override {
        release_all_keys();
        g_cfg.controls = kRemote;
        play_is_unsaved = false;
    }

    Controllers& controllers() {
        static auto* made = static_cast<Controllers*>(game_new(sizeof(Controllers)));
        return *made;
    }
    s32 frame() {
        KPADStatus& status = *controllers()[0].status;
        KPADRead(0, &status, 1);
        if (g_cfg.controls == kNunchuk) status.nunchuk.stick_y = stick;
        if (g_cfg.controls == kClassic) status.classic.left_y = stick;
        return HBMCalc(controllers());
    }
    // -> whether the menu was open all the time
    bool stays_open(u32 frames) {
        while (frames && frame() < 0) --frames;
        return frames == 0;
    }
    bool tap(SDL_Scancode scancode) {
        key(scancode, true);
        bool open = stays_open(3);
        key(scancode, false);
        return open;
    }
    // With the HOME key down, as the game does.
    void open() {
        key(kHomeKey, true);
        HBMInit();
        EXPECT_TRUE(stays_open(60));
        key(kHomeKey, false);
        EXPECT_TRUE(stays_open(60));
    }

    f32 stick = 0;  // up is positive
};

}  // namespace

TEST_F(Menu, EveryGripReachesEveryItem) {
    constexpr HomeMenuResult kResults[] = {kBackToGame, kRestartGame, kToSystemMenu};
    for (Grip grip : {kRemote, kNunchuk, kClassic}) {
        for (u32 item = 0; item < 6; ++item) {  // from the last on to the first
            g_cfg.controls = grip;
            open();
            for (u32 i = 0; i < item; ++i) EXPECT_TRUE(tap(SDL_SCANCODE_DOWN) && stays_open(1));
            EXPECT_TRUE(tap(item < 3 ? kConfirmKey : SDL_SCANCODE_RETURN));
            EXPECT_FALSE(stays_open(60));
            EXPECT_EQ(hbm_get_result(), kResults[item % 3]) << grip << ' ' << item;
        }
    }
}

// Otherwise HOME would open the menu anew, and the other one would act in the game.
TEST_F(Menu, WhatClosesItIsReleasedFirst) {
    for (SDL_Scancode scancode : {kHomeKey, kBackKey}) {
        open();
        tap(SDL_SCANCODE_UP);
        key(scancode, true);
        EXPECT_TRUE(stays_open(60));
        key(scancode, false);
        EXPECT_GE(frame(), 0);
        EXPECT_EQ(hbm_get_result(), kBackToGame);
    }
}

// One that is let go seldom rests at exactly 0.
TEST_F(Menu, OnlyAPushedStickChooses) {
    for (Grip grip : {kNunchuk, kClassic}) {
        g_cfg.controls = grip;
        HomeMenuResult expected = kBackToGame;
        for (f32 pushed : {0.1f, -0.9f}) {
            open();
            stick = pushed;
            EXPECT_TRUE(stays_open(200));
            stick = -0.1f;
            EXPECT_TRUE(tap(kConfirmKey));
            EXPECT_FALSE(stays_open(60));
            EXPECT_EQ(hbm_get_result(), std::exchange(expected, kRestartGame)) << grip;
        }
    }
}

TEST_F(Menu, AsksBeforeAPlayIsLost) {
    play_is_unsaved = true;
    for (u32 item : {1, 2}) {
        open();
        for (u32 i = 0; i < item; ++i) tap(SDL_SCANCODE_DOWN), stays_open(1);
        for (SDL_Scancode no : {kConfirmKey, kBackKey, kHomeKey}) {
            EXPECT_TRUE(tap(kConfirmKey) && stays_open(60));
            EXPECT_TRUE(tap(no) && stays_open(60));
        }
        EXPECT_TRUE(tap(kConfirmKey) && stays_open(1) && tap(SDL_SCANCODE_UP) && stays_open(1) && tap(kConfirmKey));
        EXPECT_FALSE(stays_open(60));
        EXPECT_EQ(hbm_get_result(), item == 1 ? kRestartGame : kToSystemMenu);
    }
    open();
    tap(kConfirmKey);
    EXPECT_FALSE(stays_open(60));  // nothing is lost by going on
}

// The picture that was on the screen when the menu opened is there again in the frame that closes it.
TEST_F(Menu, LeavesThePictureAsItWas) {
    constexpr u32 kGreen = 0x20C040FF;
    void* frame_buffer = game_new(32);
    rectangle(0, 0, 640, 480, kGreen);
    GXSetDispCopySrc(0, 0, 640, 480);
    GXCopyDisp(frame_buffer, 1);
    VISetNextFrameBuffer(frame_buffer);

    open();
    HBMDraw();
    look();
    EXPECT_NE(pixel(10, 10), kGreen);
    EXPECT_NE(pixel(10, 10) >> 8, 0u);
    tap(kHomeKey);
    EXPECT_FALSE(stays_open(60));
    look();
    EXPECT_EQ(pixel(10, 10), kGreen);
    EXPECT_EQ(pixel(320, 240), kGreen);
}
