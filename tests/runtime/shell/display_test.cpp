#include "runtime/shell/display.h"

#include "runtime/core/log.h"
#include "runtime/shell/settings.h"
#include "tests/support/child.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <unistd.h>

TEST(Display, WithoutOpenGlTheStartFails) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) GTEST_SKIP() << "a test before this one has opened the display";
    for (auto [driver, version] : {std::pair{"dummy", "3.3"}, {"offscreen", "3.2"}}) {
        int code = exit_code_of([&] {
            setenv("SDL_VIDEODRIVER", driver, 1);
            setenv("MESA_GL_VERSION_OVERRIDE", version, 1);
            setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);  // or the program would begin again with it
            display_open();
        });
        EXPECT_EQ(code, kStartFailure) << driver;
    }
}

TEST(Display, WithoutAScreenTheStartFailsUnlessThatIsAskedFor) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) GTEST_SKIP() << "a test before this one has opened the display";
    for (bool asked : {false, true}) {
        int code = exit_code_of([&] {
            setenv("DISPLAY", "none", 1);
            setenv("WAYLAND_DISPLAY", "none", 1);
            asked ? setenv("SDL_VIDEODRIVER", "offscreen", 1) : unsetenv("SDL_VIDEODRIVER");
            display_open();
        });
        EXPECT_EQ(code, asked ? 0 : kStartFailure);
    }
}

TEST(Display, TheGameDrawsAtAWholeMultipleThatFillsTheWindow) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) GTEST_SKIP() << "a test before this one has opened the display";
    struct Case {
        bool widescreen;
        s32 window_scale, times;
    };
    for (Case c : {Case{false, 1, 1}, {true, 1, 1}, {false, 2, 2}}) {
        int times = exit_code_of([&] {
            setenv("SDL_VIDEODRIVER", "offscreen", 1);
            g_cfg.widescreen = c.widescreen, g_cfg.window_scale = c.window_scale;
            display_open();
            PictureSize size = display_drawing_size();
            _exit(size.width * 480 == size.height * 640 ? size.width / 640 : 0);
        });
        EXPECT_EQ(times, c.times) << c.widescreen << ' ' << c.window_scale;
    }
}

TEST(Display, ClosingTheWindowEndsTheProgram) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) GTEST_SKIP() << "a test before this one has opened the display";
    int code = exit_code_of([] {
        alarm(20);
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        display_open();
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = SDL_WINDOWEVENT_CLOSE;
        SDL_PushEvent(&event);
        display_run();
    });
    EXPECT_EQ(code, kQuit);
}
