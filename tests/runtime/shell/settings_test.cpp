#include "runtime/shell/settings.h"
#include "tests/support/child.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <sys/resource.h>

namespace {

class SettingsFile : public testing::Test {
protected:
    void TearDown() override { g_cfg = {}; }
    // -> what was logged
    std::string load(const std::string& text) {
        here.write("kestrix.ini", text);
        testing::internal::CaptureStderr();
        settings_load(here.path, beside.path);
        return testing::internal::GetCapturedStderr();
    }

    TemporaryFolder here, beside;
};

}  // namespace

TEST_F(SettingsFile, GoodLines) {
    EXPECT_EQ(load("\xEF\xBB\xBF# a comment\r\n\r\n  widescreen=yes \r\n"
                   "controls = classic ; another\nspeed = 1.5\nwindow_scale=3"),
              "");
    EXPECT_TRUE(g_cfg.widescreen);
    EXPECT_EQ(g_cfg.controls, kClassic);
    EXPECT_EQ(g_cfg.speed, 1.5);
    EXPECT_EQ(g_cfg.window_scale, 3);
    EXPECT_EQ(load(""), "");
    EXPECT_FALSE(g_cfg.widescreen);
}

TEST_F(SettingsFile, BadLinesAreNamedAndChangeNothing) {
    for (const char* line :
         {"widescreen = maybe", "widescreen = 2", "widescreen =", "speed = 0", "speed = nan", "speed = 1x",
          "speed = 1e999", "window_scale = 1.5", "window_scale = -1", "controls = 1", "colour = 3", "vsync"}) {
        std::string log = load(std::string("\n") + line + "\nswap_ab_xy = 1\n");
        EXPECT_NE(log.find(here.path + "/kestrix.ini:2: "), std::string::npos) << log;
        EXPECT_TRUE(!g_cfg.widescreen && g_cfg.vsync && g_cfg.speed == 1) << line;
        EXPECT_TRUE(g_cfg.window_scale == 2 && g_cfg.controls == kRemote) << line;
        EXPECT_TRUE(g_cfg.swap_ab_xy) << line;
    }
}

TEST_F(SettingsFile, TheEnvironmentGoesFirst) {
    setenv("SPEED", "2", 1);
    setenv("VSYNC", "perhaps", 1);
    std::string log = load("speed = 4\nvsync = 0\n");
    unsetenv("SPEED");
    unsetenv("VSYNC");
    EXPECT_EQ(g_cfg.speed, 2);
    EXPECT_FALSE(g_cfg.vsync);
    EXPECT_NE(log.find("VSYNC"), std::string::npos) << log;
}

TEST_F(SettingsFile, AMissingFileIsWrittenBesideTheProgramAndReadsBack) {
    settings_load(here.path, beside.path);
    std::string written = beside.read("kestrix.ini");
    EXPECT_NE(written.find("\nwindow_scale = 2\n"), std::string::npos);
    EXPECT_FALSE(here.exists("kestrix.ini"));
    EXPECT_EQ(load(written), "");

    here.remove("kestrix.ini");
    beside.write("kestrix.ini", "speed = 3\n");
    settings_load(here.path, beside.path);
    EXPECT_EQ(g_cfg.speed, 3);
    EXPECT_EQ(beside.read("kestrix.ini"), "speed = 3\n");
}

TEST_F(SettingsFile, AFullDiskLeavesNoPartOfOne) {
    int code = exit_code_of([&] {
        rlimit room{100, 100};
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &room);
        settings_load(here.path, beside.path);
    });
    EXPECT_EQ(code, 0);
    EXPECT_TRUE(std::filesystem::is_empty(beside.path));
}

TEST_F(SettingsFile, AnUnreadableFileEndsTheStart) {
    here.make_folder("kestrix.ini");
    EXPECT_EXIT(settings_load(here.path, beside.path), testing::ExitedWithCode(1), "kestrix.ini can't be read");
    EXPECT_FALSE(beside.exists("kestrix.ini"));
}
