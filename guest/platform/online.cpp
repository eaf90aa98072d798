#include "guest/platform/online.h"

// Weak, because tests play a service that answers (tests/support/ranking_service.h).

[[gnu::weak]] s32 so_lib_init(const OnlineAllocator&) { return 1; }
[[gnu::weak]] s32 SOStartup() { return 1; }
[[gnu::weak]] s32 net_startup_error_code(s32) { return 0; }
[[gnu::weak]] void SOCleanup() {}
[[gnu::weak]] void SOFinish() {}

[[gnu::weak]] void dwc_lib_init(const char*, u32, const OnlineAllocator&) {}
[[gnu::weak]] void dwc_lib_shutdown() {}
[[gnu::weak]] u32 dwc_user_data_load(const DWCUserData*) { return 0; }
[[gnu::weak]] void DWC_CreateUserData(DWCUserData*) {}
[[gnu::weak]] void dwc_service_start(DWCUserData*) {}

[[gnu::weak]] void dwc_match_init(DWCUserData*, u32, const char*, const char*) {}
[[gnu::weak]] void dwc_login_begin(const be_u16*, void (*callback)(s32)) { callback(1); }
[[gnu::weak]] void dwc_match_process() {}
[[gnu::weak]] void dwc_match_shutdown() {}

[[gnu::weak]] u32 dwc_name_check_start(const Ptr<be_u16>*, u32, be_u32*, be_u32*) { return 0; }
[[gnu::weak]] s32 dwc_name_check_process() { return 0; }

[[gnu::weak]] u32 dwc_records_get_status() { return 0; }
[[gnu::weak]] s32 dwc_records_init(const char*, DWCUserData*) { return 1; }
[[gnu::weak]] void dwc_records_shutdown() {}
[[gnu::weak]] s32 dwc_records_start_submit(u32, s32, const void*, u32) { return 1; }
[[gnu::weak]] s32 dwc_records_start_query_b(DWCQuery, u32, s32) { return 1; }
[[gnu::weak]] s32 dwc_records_process() { return 1; }
[[gnu::weak]] u32 dwc_records_get_state() { return 0; }
[[gnu::weak]] s32 dwc_records_result_get_value_b(be_u32*) { return 1; }
[[gnu::weak]] s32 dwc_records_result_get_value_a(s32*) { return 1; }
[[gnu::weak]] s32 dwc_records_result_get_list(const void**, u32) { return 1; }

[[gnu::weak]] u32 dwc_read_last_error(s32* code) { return *code = 0; }
[[gnu::weak]] u32 dwc_read_last_error_ex(s32* code, s32* type) { return *code = *type = 0; }
[[gnu::weak]] void dwc_clear_error() {}
