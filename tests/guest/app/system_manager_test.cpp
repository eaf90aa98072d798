#include "guest/app/system_manager.h"
#include "guest/app/game_app.h"
#include "guest/home_menu/home_menu.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/heap.h"
#include "guest/play_scene/play_scene.h"

#include <gtest/gtest.h>

#include <string>

namespace {

constexpr Address kTable = 0x80003100;
std::string events;

void run_play_scene(PlayScene*) { events += 'p'; }

// A menu that closes when it has run twice.
void run_home_menu(HomeMenu* menu) {
    events += 'h';
    if (events.ends_with("hh")) menu->closed = 1;
}

template<class T> T* zeros() { return static_cast<T*>(game_new(sizeof(T))); }

}  // namespace

GUEST_FUNCTION(F1007010, run_play_scene)
GUEST_FUNCTION(F1007014, run_home_menu)

TEST(SystemManager, RunsThePlaySceneOrTheHomeMenu) {
    at<be_u32>(kTable + TaskNode::vt::update::offset)[0] = 0xF1007010;
    at<be_u32>(kTable + 32 + TaskNode::vt::update::offset)[0] = 0xF1007014;
    app_object = zeros<GameApp>();
    app_object->hold_draw_buffers();
    home_channel = zeros<RemoteChannel>();
    home_channel->held = 0x80000000;
    home_menu = zeros<HomeMenu>();
    home_menu->vtable = kTable + 32;
    home_menu->enabled = 1;

    auto* manager = zeros<SystemManager>();
    manager->play_scene = zeros<PlayScene>();
    manager->play_scene->vtable = kTable;
    manager->mode = SystemManager::kPlaying;
    manager->run();
    EXPECT_EQ(events, "p") << "no screen allows the menu";

    manager->mode = SystemManager::kHomeMenuOpen;
    manager->run();
    EXPECT_TRUE(app_object->draw_buffers_held);
    manager->run();
    EXPECT_FALSE(app_object->draw_buffers_held);
    manager->run();
    EXPECT_EQ(events, "phhp");
}
