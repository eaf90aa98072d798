#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/saves/save_data.h"

// Where the game's screens fetch and send online rankings. The object logs in by itself and then takes one request at a
// time: screens wait until busy is 0 and then look at error. What there is to tell the player of it lies in
// g_online_message. The HOME menu stays closed as long as the object lives.
struct OnlineServices : FrameworkObject {
    static constexpr Address kTable = 0x8023CE18;

    Member state;
    Ptr<SaveData::OnlineRecord> rows;  // where the answers go
    Ptr<be_u32> own_rank;
    Ptr<be_s32> row_count;
    be_s32 row_limit;
    u8 error;
    u8 busy;
    u8 records_started;
    u8 generic_message;  // one message for all errors without their own
    WideString player_name;
    Ptr<be_u16> names;  // the list of one name that is checked
    be_u32 name_check_result, rejected_names;
    SaveData::OnlineRecord record;  // on its way to the service
    u8 category_set;

    void construct(u8 category_set, const char* player_name);  // eight letters; null: the default name
    void* destroy(s32 flag);

    // Each returns whether the request has started.
    u32 start_record_upload(const SaveData::OnlineRecord* record);
    u32 start_rows_download(s32 difficulty, s32 row_limit, SaveData::OnlineRecord* rows, be_s32* row_count);
    u32 start_own_rank_download(s32 difficulty, be_u32* own_rank);

    void update();

    // What it does in each state.
    void step_idle() {}
    void step_wait_login();
    void step_set_online_byte();
    void step_start_records();
    void step_wait_name_check();
    void step_wait_submit();
    void step_wait_rows();
    void step_read_rows();
    void step_wait_own_rank();

private:
    void set_player_name(const char* name);
    u32 service_category(u32 difficulty) const;
    u32 start_exchange(s32 refused, const Member& next);
    bool exchange_is_done();
    void succeed(const Member& next);
    void fail();  // with the last error
    void fail(s32 number, const GameString& message);
};
static_assert(sizeof(OnlineServices) == 220 && offsetof(OnlineServices, error) == 140 &&
              offsetof(OnlineServices, names) == 156 && offsetof(OnlineServices, category_set) == 216);

constexpr Global<GameString> g_online_message{0x802D6384};  // shown with the number
constexpr Global<be_s32> g_online_error_code{0x8039A608};

WideString make_wide_name(const OnlineServices* services, const char* name);
GameString online_check_error(const OnlineServices* services, be_s32* number);  // what the last error means
u32 online_recent_request_count();  // in the last five minutes: menus allow only so many
