#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/menus/save_data.h"
#include "guest/platform/strings.h"

// Where the game's screens fetch and send online rankings. The service has ended, so they get their answer at once:
// error is set before the first request, and what there is to tell the player lies in g_online_message.
struct OnlineServices : FrameworkObject {
    static constexpr Address kTable = 0x8023CE18;

    u8 unused_a[28];
    u8 error;
    u8 busy;  // screens wait until it is 0
    u8 unused_b[78];

    void construct(u8 category_set, const char* player_name);
    void* destroy(s32 flag);

    // Each returns whether the request has started.
    u32 start_record_upload(const SaveData::OnlineRecord* record);
    u32 start_request_a(s32 category, s32 row_limit, SaveData::OnlineRecord* rows, be_s32* row_count);
    u32 start_request_b(s32 category, be_u32* own_rank);
};
static_assert(sizeof(OnlineServices) == 220 && offsetof(OnlineServices, error) == 140);

constexpr Global<GameString> g_online_message{0x802D6384};  // shown with the number
constexpr Global<be_s32> g_online_error_code{0x8039A608};

u32 online_recent_request_count();  // in the last five minutes: menus allow only so many
