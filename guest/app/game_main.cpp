#include "guest/app/game_main.h"

#include "guest/app/game_app.h"
#include "guest/app/system_manager.h"
#include "guest/app/video_system.h"
#include "guest/kernel/heap.h"
#include "guest/kernel/runtime_library.h"
#include "guest/kernel/scheduler.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"
#include "guest/kernel/worker.h"
#include "guest/platform/dvd.h"
#include "guest/platform/kpad.h"
#include "guest/platform/os.h"

namespace {

constexpr Text kRemoteAllocates{0x8023C1EC}, kRemoteFrees{0x8023C1A8};

void main_unit_static_init() {
    chosen_definition->construct();
    __register_global_object(&chosen_definition);
}

void* wpad_alloc_callback(u32 size) {
    OSReport(kRemoteAllocates);
    return heap_b_alloc(size);
}

u32 wpad_free_callback(void* block) {
    OSReport(kRemoteFrees);
    heap_b_free(block);
    return 0;
}

void on_reset_pressed() { reset_requested = 1; }
void on_power_pressed() { power_requested = 1; }

}  // namespace

GUEST_FUNCTION(800080E0, main_unit_static_init)
GUEST_FUNCTION(80006F20, wpad_alloc_callback)
GUEST_FUNCTION(80006F60, wpad_free_callback)
GUEST_FUNCTION(80007B70, on_reset_pressed)
GUEST_FUNCTION(80007B80, on_power_pressed)

// What some of the executable's tables hold in place of a class's own functions.
GUEST_FUNCTION(80007540, TaskNode::destroy)
GUEST_FUNCTION(800080A0, TaskNode::destroy)
GUEST_FUNCTION(8000C5A0, TaskNode::nothing)
GUEST_FUNCTION(80007580, GuestVector<GameString>::destroy)

GUEST_FUNCTION(80070160, plays_chosen_definition)
u32 plays_chosen_definition() { return !chosen_definition->empty(); }

GUEST_FUNCTION(80006FF0, game::main)
s32 game::main() {
    OSInit();
    scheduler_create();
    DVDInit();
    WPADRegisterAllocator(0x80006F20, 0x80006F60);
    auto* video = create<VideoSystem>();
    KPADInit();
    workers_start();
    app_object = create<GameApp>(create<SystemManager>());
    reset_requested = 0;
    power_requested = 0;
    OSSetResetCallback(on_reset_pressed);
    OSSetPowerCallback(on_power_pressed);
    main_loop(scheduler, app_object);
    game_delete(video);
    return 0;
}
