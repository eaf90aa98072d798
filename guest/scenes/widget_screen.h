#pragma once

#include "guest/display/model_instance.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vec2.h"
#include "guest/kernel/vector.h"
#include "guest/kernel/worker.h"
#include "guest/menus/selector_widget.h"
#include "guest/saves/save_data.h"
#include "guest/scenes/ranking_row.h"

struct KindSelector;
struct RemoteChannel;
struct ScreenLabelWidget;

// The ranking screen: the ten best of one difficulty, for all kinds of ships or one, and what the online service has.
// A new record is taken in first, and then gets its name.
struct WidgetScreen : FrameworkObject {
    static constexpr Address kTable = 0x80245CC0;
    static constexpr s32 kAllKinds = 5;
    static constexpr u32 kOnlineRecords = 50, kRequestedRecords = 30, kPageRows = 10;

    Member state_function;
    be_s32 difficulty;
    be_s32 kind;  // of the shown records
    be_s32 view;  // the others ask the online service, and it turns back to the local one
    Ptr<RemoteChannel> controls;
    Ptr<LockedList> unused_list;
    Ptr<LockedList> table;  // what rests while an online page is shown
    Ptr<LockedList> row_list;
    GuestVector<Ptr<Widget>> widgets;  // that can be selected
    Ptr<KindSelector> kind_selector;
    Ptr<ScreenLabelWidget> way_back;
    Ptr<PresetSelectorWidget> view_selector;
    Ptr<ModelInstance> cursor;  // none while a new record gets its name
    be_s32 selection;
    be_s32 rank;  // of the record that gets its name
    SaveData::RankingRecord record;
    GameString names[10];
    Ptr<RankingRow> rows[SaveData::kRanks];  // null: not shown
    Ptr<LockedList> messages;
    u8 unused_a[48];
    be_s32 answer;
    u8 unused_b[8];
    Ptr<DrawObject> backdrop;
    be_s32 result;  // of the last online job; 0: it has succeeded
    SaveData::OnlineRecord upload;
    SaveData::OnlineRecord online_records[kOnlineRecords];
    be_u32 own_rank;
    be_s32 online_count;
    be_u32 page;
    be_u32 cursor_place;
    Ptr<LockedList> page_list;
    u8 asks_to_upload;  // or only whether to look
    u8 second_own_record;

    void construct(RemoteChannel* controls);

    // Takes a play's score into a table, and asks for a name when it ranks; otherwise the screen has ended already.
    void construct_for_record(RemoteChannel* controls, u32 difficulty, const SaveData::RankingRecord* record);
    void* destroy(s32 flag);
    void update() { state_function.call(this); }

    void build_widgets(s32 for_record);
    void build_rows();
    void place_cursor();

    // Its steps. widget_screen.cpp: the tables, and the name of a new record
    void state_input();
    void start_name_entry();
    void start_name_entry_again();
    void finish_name_entry();

    // widget_screen_online.cpp: a new record is sent
    void state_check_record();
    void state_record_answer();
    void commit_name();
    void report_result();

    // The records of others are fetched, after the own best one is sent
    void state_store_and_prompt();
    void state_view_answer();
    void commit_upload_result();
    void state_job_result();
    void save_and_report();
    void dismiss_on_press();

    // And shown
    void open_online_page();
    void online_page_input();
    void build_online_page(u32 page);

    // ranking_requests.cpp: its jobs, which take as long as the service does
    void run_ranking_download(be_s32* result);
    void run_record_upload(be_s32* result);

private:
    enum Selection : s32 { kDifficulty = 1, kKind = 2 };

    void construct_common(RemoteChannel* controls, s32 difficulty);
    s32 insert_record();  // -> its rank, or kRanks
    SaveData::RankingRecord* entries() { return save_data->rankings[difficulty]; }
    SaveData::RankingRecord& named_entry() { return entries()[rank]; }
    void add_widget(LockedList* list, Widget* widget);
    u32 present_kinds();

    void select(s32 by);
    void take_change();
    void enter_name(const Member& next);
    void store_name();
    void save(u8 backdrop);
    void save_named(const Member& next);

    bool append_question(LockedList* list);  // -> whether there is one, or only a notice
    void set_upload(const SaveData::RankingRecord& entry, std::string_view name);
    void start_job(const Member& job, u32 message, const Member& next);
    bool take_user_change();
    void show_backdrop();
    void remove_backdrop();
    void return_to_local_view();
    void ask_about_view(bool second);

    bool has_page(u32 page);
    void turn_page(u32 page);
    void add_online_row(u32 number, const SaveData::OnlineRecord& record, f32 y);
};
static_assert(sizeof(WidgetScreen) == 2924 && offsetof(WidgetScreen, widgets) == 152 &&
              offsetof(WidgetScreen, record) == 188 && offsetof(WidgetScreen, names) == 220 &&
              offsetof(WidgetScreen, rows) == 340 && offsetof(WidgetScreen, answer) == 432 &&
              offsetof(WidgetScreen, upload) == 452 && offsetof(WidgetScreen, own_rank) == 2900);

// One of the screen's functions, run by a worker because it may take long.
struct ScreenJob : MemberCallJob {
    static constexpr Address kTable = 0x802459F0;
    static constexpr s32 kOnlineWorker = 1;

    Ptr<be_s32> result;  // the function's argument

    void construct(WidgetScreen* screen, const Member& function, be_s32* result);
    void run() { function.call(target, result.address); }
};
static_assert(sizeof(ScreenJob) == 68);

// Places on the screen.
constexpr Global<Vec2i> screen_anchor{0x8039A918};
constexpr Global<Vec2i[2]> screen_row_positions{0x802D7F88};
