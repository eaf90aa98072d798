#include "guest/online/online_services.h"

#include "guest/data/text_table.h"
#include "guest/home_menu/home_menu.h"
#include "guest/platform/runtime_library.h"

#include <algorithm>

namespace {

constexpr u32 kNotAvailable = 49;  // the message

void online_static_init() {
    g_online_message->construct();
    __register_global_object(&g_online_message);
}

}  // namespace

GUEST_FUNCTION(80012920, online_static_init)

GUEST_FUNCTION(800104E0, OnlineServices::construct)
void OnlineServices::construct(u8, const char*) {
    FrameworkObject::construct();
    vtable = kTable;
    home_menu->set_enabled(0);
    busy = 0;
    error = 1;
    g_online_error_code = 0;
    g_online_message = text_get(kNotAvailable);
}

GUEST_FUNCTION(800108A0, OnlineServices::destroy)
void* OnlineServices::destroy(s32 flag) {
    home_menu->set_enabled(1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80010B20, TaskNode::nothing)

GUEST_FUNCTION(80010F80, OnlineServices::start_record_upload)
u32 OnlineServices::start_record_upload(const SaveData::OnlineRecord*) { return 0; }

GUEST_FUNCTION(800118F0, OnlineServices::start_request_a)
u32 OnlineServices::start_request_a(s32, s32, SaveData::OnlineRecord*, be_s32*) { return 0; }

GUEST_FUNCTION(800120A0, OnlineServices::start_request_b)
u32 OnlineServices::start_request_b(s32, be_u32*) { return 0; }

// A time that lies ahead is none: the console's clock has been set back since.
GUEST_FUNCTION(800124B0, online_recent_request_count)
u32 online_recent_request_count() {
    constexpr u32 kRecent = 300;
    u32 now = u32(OSGetTime() / kTicksPerSecond);
    return u32(std::ranges::count_if(save_data->request_times, [&](u32 time) { return time && now - time < kRecent; }));
}
