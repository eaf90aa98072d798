/*
 * Answers the online library's calls from the fields of ranking_service and notes there what the
 * game sends. A function fails when its own name stands in failing. Login, name check and
 * exchanges are begun by one call and moved on by their process calls. These share one countdown,
 * so only one of them can be under way at a time.
 */
#include "tests/support/ranking_service.h"

#include <cstring>

RankingService ranking_service;

namespace {

constexpr int kFrames = 3;  // that logging in and an exchange take

RankingService& service = ranking_service;
OnlineAllocator allocator;
void* block;
void (*on_login)(s32 result);
int frames_left;

// -> the result of a function that gives 0 when it succeeds
s32 result_of(const char* function) { return service.failing == function; }

// Keeps the low byte of each letter up to the closing zero, so only names of single-byte letters
// come out whole.
std::string plain(const be_u16* name) {
    std::string letters;
    while (*name) letters += char(*name++);
    return letters;
}

s32 start_exchange(const char* function, u32 category) {
    service.category = category;
    frames_left = kFrames;
    return result_of(function);
}

}  // namespace

s32 so_lib_init(const OnlineAllocator& allocator_) {
    if (!service.there) return 1;
    allocator = allocator_;
    block = allocator.allocate(0, 1000);
    ++service.blocks;
    return 0;
}
s32 SOStartup() { return result_of(__func__); }
s32 net_startup_error_code(s32) { return service.error_code; }
void SOFinish() {
    // The block is forgotten as it is released, so a second call does nothing and blocks isn't
    // lowered twice.
    if (!block) return;
    allocator.release(0, std::exchange(block, nullptr));
    --service.blocks;
}

void dwc_login_begin(const be_u16* name, void (*callback)(s32)) {
    service.player = plain(name);
    on_login = callback;
    frames_left = kFrames;
}
void dwc_match_process() {
    // The third call reports the login. After that the count is below zero, so the callback isn't
    // called again until something sets the countdown anew.
    if (--frames_left == 0) on_login(result_of(__func__));
}
u32 dwc_records_get_status() { return result_of(__func__) ? kDWCNameRefused : 0; }
s32 dwc_records_init(const char*, DWCUserData*) { return result_of(__func__); }

u32 dwc_name_check_start(const Ptr<be_u16>* names, u32, be_u32*, be_u32* rejected) {
    *rejected = plain(names[0]) == service.bad_name;
    frames_left = kFrames;
    // Gives 1 when it succeeds, the reverse of result_of.
    return !result_of(__func__);
}
s32 dwc_name_check_process() {
    if (--frames_left > 0) return kDWCNameCheckRuns;
    return result_of(__func__) ? 3 : kDWCNameChecked;
}

s32 dwc_records_start_submit(u32 category, s32, const void* record, u32) {
    // A failed start still notes the category, but adds nothing to submitted.
    if (start_exchange(__func__, category)) return 1;
    service.submitted.push_back(*static_cast<const RankingService::Record*>(record));
    return 0;
}
s32 dwc_records_start_query_b(DWCQuery, u32 category, s32 row_limit) {
    service.row_limit = row_limit;
    return start_exchange(__func__, category);
}
s32 dwc_records_process() {
    if (--frames_left > 0) return kDWCExchangeRuns;
    return result_of(__func__) ? 5 : kDWCExchangeOver;
}
u32 dwc_records_get_state() { return result_of(__func__) ? 3 : kDWCExchangeDone; }
s32 dwc_records_result_get_value_b(be_u32* own_rank) {
    *own_rank = service.own_rank;
    return result_of(__func__);
}
s32 dwc_records_result_get_value_a(s32* row_count) {
    *row_count = s32(service.rows.size());
    return result_of(__func__);
}
// A row with a score of 0 is handed out as a null record; a row past the end throws.
s32 dwc_records_result_get_list(const void** record, u32 row) {
    *record = service.rows.at(row).score ? &service.rows[row] : nullptr;
    return result_of(__func__);
}

u32 dwc_read_last_error(s32* code) {
    *code = service.error_code;
    return service.error_class;
}
