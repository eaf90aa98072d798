#include "runtime/shell/display.h"

#include "runtime/core/log.h"
#include "tests/support/child.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

TEST(Display, WithoutOpenGlTheStartFails) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) GTEST_SKIP() << "a test before this one has opened the display";
    for (auto [driver, version] : {std::pair{"dummy", "3.3"}, {"offscreen", "3.2"}}) {
        int code = exit_code_of([&] {
            setenv("SDL_VIDEODRIVER", driver, 1);
            setenv("MESA_GL_VERSION_OVERRIDE", version, 1);
            display_open();
        });
        EXPECT_EQ(code, kStartFailure) << driver;
    }
}
