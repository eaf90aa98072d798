/*
 * Logs the console in to an online score service and exchanges records with it, one step per
 * update. state holds the current step: construct begins the login, and the steps after it wait
 * for the result, mark the save data and start the records service. Then one request at a time may
 * run, an upload or a download, guarded by busy. The waiting steps poll the library and return
 * while it works; a request ends through succeed or fail, which clear busy, set error and choose
 * the next state. Accepted exchanges are also noted by time in the save data.
 */
#include "guest/online/online_services.h"

#include "guest/data/text_table.h"
#include "guest/home_menu/home_menu.h"
#include "guest/kernel/runtime_library.h"

#include <algorithm>
#include <cstring>

constexpr Text kTitle{0x8023CCC8}, kSetUp{0x80398640}, kDefaultName{0x80398648}, kRecordsService{0x8023CD14};
constexpr u32 kTitleCode = 0x5A564B51, kProduct = 42735;

constexpr Constant<Member> kIdle{0x8023CCB0};
constexpr Constant<Member> kWaitLogin{0x8023CCBC}, kSetOnlineByte{0x8023CCE4}, kStartRecords{0x8023CCFC},
    kIdleWithRecords{0x8023CD08};
constexpr Constant<Member> kWaitNameCheck{0x8023CD58}, kWaitSubmit{0x8023CD7C};
constexpr Constant<Member> kWaitRows{0x8023CDAC}, kReadRows{0x8023CDC4}, kWaitOwnRank{0x8023CDE8};

constexpr Global<OSMutex> online_mutex{0x802D63B8};
// The login callback gets no object, so its result waits here for step_wait_login to poll.
constexpr Global<be_u32> online_login_state{0x8039A618};
enum LoginState : u32 { kLoginRuns, kLoginDone, kLoginFailed };

constexpr u32 kCategory = 20, kSecondCategorySet = 100;
constexpr u32 kNameLetters = 8;
constexpr u32 kRecent = 300;  // seconds

namespace {

enum Message : u32 {
    kBadName = 43,
    kNotAvailable = 49,
    kUnknownError = 51,
    kRequestError,
    kNetworkError,
    kSetUpError,
};

struct ErrorMessage {
    s32 first, last;  // error numbers
    u32 message;
};
// clang-format off
constexpr ErrorMessage kErrorMessages[] = {
    {20100, 20100, kNotAvailable}, {20101, 20101, 45}, {20102, 20109, 44}, {20110, 20110, 46}, {20111, 20999, 44},
    {23000, 23999, 45}, {29000, 29000, 47}, {29001, 29001, 48}, {50000, 59999, kNotAvailable}, {80430, 80430, 50},
};
// clang-format on

void online_static_init() {
    g_online_message->construct();
    __register_global_object(&g_online_message);
}

// The libraries allocate on threads of their own.
void* online_alloc(u32, u32 size) {
    // online_free takes the same mutex, so the two never work on the heap at once.
    OSLockMutex(&online_mutex);
    void* block = heap_b_alloc(size);
    OSUnlockMutex(&online_mutex);
    return block;
}

void online_free(u32, void* block) {
    OSLockMutex(&online_mutex);
    heap_b_free(block);
    OSUnlockMutex(&online_mutex);
}

void online_login_callback(s32 result) { online_login_state = result == 0 ? kLoginDone : kLoginFailed; }

u32 now_in_seconds() { return u32(OSGetTime() / kTicksPerSecond); }

// A time that lies ahead is none: the console's clock has been set back since.
bool is_recent(u32 time, u32 now) { return time && now - time < kRecent; }

void note_request_time() {
    u32 now = now_in_seconds();
    // A slot is free when it is empty or 300 seconds old: at 1000, 800 is in use and 700 is free,
    // and so is 1005, as the unsigned difference wraps round to a huge number. With no free slot
    // the request isn't noted.
    auto free = std::ranges::find_if(save_data->request_times, [&](u32 time) { return !is_recent(time, now); });
    if (free != std::end(save_data->request_times)) *free = now;
}

}  // namespace

GUEST_FUNCTION(80012920, online_static_init)
GUEST_FUNCTION(80010340, online_alloc)
GUEST_FUNCTION(80010400, online_alloc)
GUEST_FUNCTION(800103A0, online_free)
GUEST_FUNCTION(80010480, online_free)
GUEST_FUNCTION(80010B00, online_login_callback)

GUEST_FUNCTION(800124B0, online_recent_request_count)
u32 online_recent_request_count() {
    u32 now = now_in_seconds();
    return u32(std::ranges::count_if(save_data->request_times, [&](u32 time) { return is_recent(time, now); }));
}

// The service takes letters and digits only.
GUEST_FUNCTION(80011290, make_wide_name)
WideString make_wide_name(const OnlineServices*, const char* name) {
    be_u16 letters[kNameLetters];
    for (u32 i : times(kNameLetters)) {
        char c = name[i];
        bool allowed = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
        // One letter for one: a rejected character leaves a space, so the others keep their
        // places.
        letters[i] = allowed ? c : ' ';
    }
    return {letters, kNameLetters};
}

GUEST_FUNCTION(80010970, online_check_error)
GameString online_check_error(const OnlineServices* services, be_s32* number) {
    s32 code;
    u32 error_class = dwc_read_last_error(&code);
    // The sign is turned, so that -20101 becomes 20101 and finds its entry in the table.
    s32 error = *number = -code;
    for (const ErrorMessage& entry : kErrorMessages)
        if (error >= entry.first && error <= entry.last) return text_get(entry.message);
    // Only numbers that the table lacks get here. After this, generic_message hides the difference
    // between network and request errors.
    if (error_class == kDWCSetUpError) return text_get(kSetUpError);
    if (services->generic_message) return text_get(kUnknownError);
    return text_get(error >= 31000 && error <= 31999 ? kNetworkError : kRequestError);
}

GUEST_FUNCTION(800104E0, OnlineServices::construct)
void OnlineServices::construct(u8 category_set_, const char* name) {
    FrameworkObject::construct();
    vtable = kTable;
    // Keeps requests away until the login is over and the records service runs, as the start
    // methods return 0 while busy is set.
    busy = 1;
    generic_message = 1;
    category_set = category_set_;
    home_menu->set_enabled(0);

    OSInitMutex(&online_mutex);
    constexpr OnlineAllocator kAllocator{online_alloc, online_free};
    // A failure in these two steps returns before the login begins and leaves the object idle with
    // its error set.
    if (so_lib_init(kAllocator) != 0) return fail(0, text_get(kNotAvailable));
    if (s32 result = SOStartup()) return fail(-net_startup_error_code(result), text_get(kNotAvailable));

    DWCUserData* user = &save_data->online_user;
    dwc_lib_init(kTitle, kTitleCode, kAllocator);
    if (!dwc_user_data_load(user)) DWC_CreateUserData(user);
    dwc_service_start(user);
    dwc_match_init(user, kProduct, kTitle, kSetUp);
    // Set before the login begins; afterwards it could overwrite a result that the callback has
    // already stored.
    online_login_state = kLoginRuns;
    set_player_name(name ? name : kDefaultName);
    dwc_login_begin(player_name.c_str(), online_login_callback);
    state = kWaitLogin;
}

GUEST_FUNCTION(800108A0, OnlineServices::destroy)
void* OnlineServices::destroy(s32 flag) {
    // Taken down in the reverse order of the start: records, library, then sockets.
    dwc_records_shutdown();
    s32 code, type;
    if (dwc_read_last_error_ex(&code, &type)) dwc_clear_error();
    dwc_lib_shutdown();
    SOCleanup();
    SOFinish();
    home_menu->set_enabled(1);
    player_name.destroy(-1);
    return FrameworkObject::destroy(flag);
}

void OnlineServices::set_player_name(const char* name) {
    player_name = make_wide_name(this, name);
    // names points into player_name and has to be renewed with each new string; the name check
    // gets its address.
    names = player_name.data();
}

u32 OnlineServices::service_category(u32 difficulty) const {
    // Difficulty 2 is category 22 in the first set and 122 in the second.
    return difficulty + kCategory + (category_set ? kSecondCategorySet : 0);
}

GUEST_FUNCTION(80010B20, OnlineServices::update)
void OnlineServices::update() { state.call(this); }

GUEST_FUNCTION(80010DD0, OnlineServices::step_idle)

void OnlineServices::succeed(const Member& next) {
    error = busy = 0;
    state = next;
}

void OnlineServices::fail(s32 number, const GameString& message) {
    g_online_error_code = number;
    g_online_message = message;
    error = 1;
    // Cleared as in succeed, so a failed request doesn't block the next one.
    busy = 0;
    state = kIdle;
}

void OnlineServices::fail() {
    be_s32 number;
    GameString message = online_check_error(this, &number);
    fail(number, message);
}

GUEST_FUNCTION(80010B50, OnlineServices::step_wait_login)
void OnlineServices::step_wait_login() {
    dwc_match_process();
    if (online_login_state == kLoginRuns) return;
    // fail() reads the library's last error, so it runs before the shutdown below, which follows
    // success and failure alike.
    if (online_login_state == kLoginFailed) fail();
    else if (dwc_records_get_status() == kDWCNameRefused) fail(-1, text_get(kBadName));
    else state = kSetOnlineByte;
    dwc_match_shutdown();
}

GUEST_FUNCTION(80010DE0, OnlineServices::step_set_online_byte)
void OnlineServices::step_set_online_byte() {
    save_data->online_used = 1;
    // busy stays set, because the records service has yet to start.
    error = 0;
    state = kStartRecords;
}

GUEST_FUNCTION(80010E20, OnlineServices::step_start_records)
void OnlineServices::step_start_records() {
    DWCUserData* user = &save_data->online_user;
    DWC_ClearDirtyFlag(user);
    records_started = 1;
    if (dwc_records_init(kRecordsService, user) == 0) succeed(kIdleWithRecords);
    else fail();
}

// The start of an exchange with the service, unless it has been refused.
u32 OnlineServices::start_exchange(s32 refused, const Member& next) {
    // The caller has already made the library call: refused is its result, and anything but 0
    // counts as a refusal. Only accepted exchanges are noted.
    if (refused) {
        fail();
        return 0;
    }
    note_request_time();
    busy = 1;
    error = 0;
    state = next;
    return 1;
}

// One that ends without success is the end of the request, too.
bool OnlineServices::exchange_is_done() {
    // False means either still running or failed. In the second case fail() has already chosen the
    // state, so callers just return and must not set one themselves.
    s32 result = dwc_records_process();
    if (result == kDWCExchangeRuns) return false;
    if (result == kDWCExchangeOver && dwc_records_get_state() == kDWCExchangeDone) return true;
    fail();
    return false;
}

GUEST_FUNCTION(80010F80, OnlineServices::start_record_upload)
u32 OnlineServices::start_record_upload(const SaveData::OnlineRecord* record_) {
    // A busy service returns 0 too, but leaves error as it was; after a refusal error is set.
    if (busy) return 0;
    // Copied, because the submit starts only after the name check, some updates later.
    record = *record_;
    set_player_name(record.name);
    if (!dwc_name_check_start(&names, 1, &name_check_result, &rejected_names)) {
        fail();
        return 0;
    }
    busy = 1;
    state = kWaitNameCheck;
    return 1;
}

GUEST_FUNCTION(80011400, OnlineServices::step_wait_name_check)
void OnlineServices::step_wait_name_check() {
    s32 result = dwc_name_check_process();
    if (result == kDWCNameCheckRuns) return;
    if (result != kDWCNameChecked) return fail();
    if (rejected_names) return fail(-1, text_get(kBadName));
    // The return value isn't needed: on a refusal start_exchange has already ended the request
    // through fail().
    start_exchange(dwc_records_start_submit(service_category(record.difficulty), record.score, &record, sizeof record),
                   kWaitSubmit);
}

GUEST_FUNCTION(800117B0, OnlineServices::step_wait_submit)
void OnlineServices::step_wait_submit() {
    if (exchange_is_done()) succeed(kIdle);
}

GUEST_FUNCTION(800118F0, OnlineServices::start_rows_download)
u32 OnlineServices::start_rows_download(s32 difficulty, s32 row_limit_, SaveData::OnlineRecord* rows_,
                                        be_s32* row_count_) {
    if (busy) return 0;
    // Only pointers are kept: the caller's rows, at least row_limit of them, and the count must
    // last until busy is cleared.
    rows = rows_;
    row_count = row_count_;
    row_limit = row_limit_;
    return start_exchange(dwc_records_start_query_b(kDWCRanking, service_category(difficulty), row_limit), kWaitRows);
}

GUEST_FUNCTION(80011B90, OnlineServices::step_wait_rows)
void OnlineServices::step_wait_rows() {
    if (exchange_is_done()) state = kReadRows;
}

// The service may send more rows than were asked for, and names without an end.
GUEST_FUNCTION(80011CF0, OnlineServices::step_read_rows)
void OnlineServices::step_read_rows() {
    *row_count = 0;
    s32 count;
    if (dwc_records_result_get_value_a(&count) != 0) return fail();
    for (u32 i : times(std::min(count, s32(row_limit)))) {
        const void* data;
        if (dwc_records_result_get_list(&data, i) != 0 || !data) return fail();
        SaveData::OnlineRecord& row = rows[i];
        std::memcpy(&row, data, sizeof row);
        row.name[sizeof row.name - 1] = 0;
        // Counted only once the row is complete: if the fourth can't be read, the count stays at
        // 3.
        ++*row_count;
    }
    succeed(kIdle);
}

GUEST_FUNCTION(800120A0, OnlineServices::start_own_rank_download)
u32 OnlineServices::start_own_rank_download(s32 difficulty, be_u32* own_rank_) {
    if (busy) return 0;
    // The rank is written through this pointer in a later update, so its target must last until
    // then.
    own_rank = own_rank_;
    return start_exchange(dwc_records_start_query_b(kDWCOwnRank, service_category(difficulty), 0), kWaitOwnRank);
}

GUEST_FUNCTION(80012340, OnlineServices::step_wait_own_rank)
void OnlineServices::step_wait_own_rank() {
    if (!exchange_is_done()) return;
    if (dwc_records_result_get_value_b(own_rank) == 0) succeed(kIdle);
    else fail();
}
