#pragma once

#include "runtime/core/memory.h"

// The console's connection library. The service behind it has ended: there is no network to start, and every exchange
// ends at once as a failure.

// What the service keeps of the player among the game's saved data.
struct DWCUserData {
    u8 unused_a[32];
    be_u32 flags;  // bit 0: changed since it was saved
    u8 unused_b[28];
};
static_assert(sizeof(DWCUserData) == 64);

inline bool dwc_user_data_is_dirty(const DWCUserData* user) { return user->flags & 1; }
inline void DWC_ClearDirtyFlag(DWCUserData* user) { user->flags &= ~1u; }
u32 dwc_user_data_load(const DWCUserData* user);  // -> whether it can be used
void DWC_CreateUserData(DWCUserData* user);

// What the libraries allocate, they take from the game. The kind means nothing to it.
struct OnlineAllocator {
    void* (*allocate)(u32 kind, u32 size);
    void (*release)(u32 kind, void* block);
};

// -> 0, as the other functions with a result when they succeed
s32 so_lib_init(const OnlineAllocator& allocator);
s32 SOStartup();
s32 net_startup_error_code(s32 result);
void SOCleanup();
void SOFinish();

void dwc_lib_init(const char* title, u32 code, const OnlineAllocator& allocator);
void dwc_lib_shutdown();
void dwc_service_start(DWCUserData* user);

// The login.
void dwc_match_init(DWCUserData* user, u32 product, const char* title, const char* set_up);
void dwc_login_begin(const be_u16* name, void (*callback)(s32 result));
void dwc_match_process();  // once a frame; calls the callback when the login has ended
void dwc_match_shutdown();

// Whether a name may be shown to others.
enum : s32 { kDWCNameCheckRuns = 1, kDWCNameChecked = 2 };
u32 dwc_name_check_start(const Ptr<be_u16>* names, u32 count, be_u32* result, be_u32* rejected);  // -> whether it has
s32 dwc_name_check_process();

// Records, each a block of the game's own with the number by which the service ranks it.
enum DWCQuery : u32 { kDWCOwnRank, kDWCRanking };
enum : s32 { kDWCExchangeRuns = 0, kDWCExchangeOver = 14 };  // other results are errors
constexpr u32 kDWCNameRefused = 2, kDWCExchangeDone = 4;
u32 dwc_records_get_status();  // what the service says of the player who has logged in
s32 dwc_records_init(const char* service, DWCUserData* user);
void dwc_records_shutdown();
s32 dwc_records_start_submit(u32 category, s32 value, const void* record, u32 size);
s32 dwc_records_start_query_b(DWCQuery query, u32 category, s32 row_limit);
s32 dwc_records_process();
u32 dwc_records_get_state();  // of an exchange that is over
s32 dwc_records_result_get_value_b(be_u32* own_rank);
s32 dwc_records_result_get_value_a(s32* row_count);
s32 dwc_records_result_get_list(const void** record, u32 row);

// The last error stays until it is cleared. Its code is negative.
constexpr u32 kDWCSetUpError = 9;
u32 dwc_read_last_error(s32* code);                // -> its class
u32 dwc_read_last_error_ex(s32* code, s32* type);  // -> 0 when there was none
void dwc_clear_error();
