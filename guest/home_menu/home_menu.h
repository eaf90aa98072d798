#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/platform/contents.h"
#include "guest/platform/home_menu.h"
#include "guest/platform/tpl.h"

struct RemoteReader;

struct HomeMenuSubLayout {
    Ptr<u8> files[2];
};

// The game's side of the menu behind the HOME button: its files, the controllers that work it, and what the player
// chooses. While it is open, it runs in place of the game.
struct HomeMenu : FrameworkObject {
    static constexpr Address kTable = 0x8023CB50;

    Member state_function;  // open or idle
    HomeMenuData data;
    HomeMenuSubLayout second_layout;
    Ptr<const void> texture_image;
    be_u32 unused_a;
    be_u16 texture_width, texture_height;
    be_u32 texture_format;
    ContentArchive first_copy;  // of archive_3, as the second one
    ContentArchive archive_3, archive_5;
    ContentArchive second_copy;
    Ptr<u8> sound_data, sound_work;
    Ptr<TplFile> texture_file;
    Ptr<TplDescriptor> texture_descriptor;
    be_u32 unused_b[3];
    KPADStatus status_buffers[4][16];  // for each controller, the latest first
    be_s32 probe_results[4], read_counts[4];
    be_u32 device_types[4];
    HBMKPadData controllers[4];
    Ptr<RemoteReader> reader;
    u8 closed;
    u8 paused_music, disabled_pacing;  // by the opening, to be undone by the closing
    u8 enabled;                        // 0 while the online services run
    u8 allowed;                        // by the game's screens
    u8 unused_c[7];

    void construct(RemoteReader* reader);
    void* destroy(s32 flag);

    u8 is_enabled() { return enabled; }
    void set_enabled(u8 value) { enabled = value; }
    u8 is_allowed() { return allowed; }
    void set_allowed(u8 value) { allowed = value; }

    void open();
    void update();
    void idle() {}

    void load_texture();
    void load_sound();
    void release_files();
    void load_resources(HomeMenuData* data, HomeMenuSubLayout* second_layout);
    void read_controller(s32 channel);
    void close();
};
static_assert(sizeof(HomeMenu) == 11792 && offsetof(HomeMenu, archive_3) == 252 &&
              offsetof(HomeMenu, status_buffers) == 400 && offsetof(HomeMenu, closed) == 11780);

constexpr Global<Ptr<HomeMenu>> home_menu{0x8039A970};

void home_menu_run(HomeMenu* menu);                           // a frame of the open menu
s32 home_menu_move_cursor(u32 buttons, HBMPointer* pointer);  // -> whether a Classic Controller's pad moved it

// Allows the menu, or forbids it, when an action list gets there.
struct HomeMenuAction : TaskNode {
    static constexpr Address kTable = 0x8023CB08;

    Ptr<HomeMenu> target;
    Member function;
    u8 value;

    void construct(HomeMenu* target, u8 value);
    void run();
};
static_assert(sizeof(HomeMenuAction) == 36 && offsetof(HomeMenuAction, value) == 32);

HomeMenuAction* make_home_menu_action(HomeMenu* target, u8 value);
