#include "runtime/audio/device.h"

#include "tests/support/child.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <cstdlib>
#include <string_view>

// The game goes on in silence. Restarted, it gets the same environment and looks for a device anew.
TEST(AudioDevice, AMissingOneLeavesTheEnvironmentAlone) {
    EXPECT_EQ(exit_code_of([] {
                  setenv("SDL_AUDIODRIVER", "missing", 1);
                  audio_start();
                  if (std::string_view(SDL_GetCurrentAudioDriver()) != "dummy") _exit(1);
                  if (std::string_view(std::getenv("SDL_AUDIODRIVER")) != "missing") _exit(2);
              }),
              0);
}
