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
    }

    Controllers& controllers() {
        static auto* made = static_cast<Controllers*>(game_new(sizeof(Controllers)));
        return *made;
    }
    s32 frame() {
        KPADRead(0, controllers()[0].status, 1);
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
};

}  // namespace

TEST_F(Menu, EveryGripReachesEveryItem) {
    constexpr HomeMenuResult kResults[] = {kBackToGame, kRestartGame, kToSystemMenu};
    for (Grip grip : {kRemote, kNunchuk, kClassic}) {
        for (u32 item = 0; item < 6; ++item) {  // from the last on to the first
            g_cfg.controls = grip;
            open();
            for (u32 i = 0; i < item; ++i) EXPECT_TRUE(tap(SDL_SCANCODE_DOWN) && stays_open(1));
            EXPECT_TRUE(tap(kConfirmKey));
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

TEST_F(Menu, APointerChoosesWhatItIsOn) {
    open();
    for (f32 y = 0; y < 0.3f; y += 0.01f) {
        controllers()[0].pointer = {0.1f, y};
        frame();
    }
    tap(kConfirmKey);
    EXPECT_FALSE(stays_open(60));
    EXPECT_EQ(hbm_get_result(), kToSystemMenu);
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
