/*
 * Runs the ranking's online requests step by step, blocking the thread that calls it until they
 * are done. A request object starts one step in update, go_on appends a node that waits while the
 * service is busy, and the next update checks for an error before it starts another. The outcome
 * is written through result, which has to outlive the request.
 */
#include "guest/scenes/ranking_requests.h"

#include "guest/online/online_services.h"
#include "guest/platform/os.h"
#include "guest/platform/vi.h"
#include "guest/scenes/widget_screen.h"

namespace {

constexpr Text kUploadedReport{0x802459D8};
constexpr u32 kPatience = 60 * 60;  // frames

// On a worker's thread: a service that never answers must not keep it from saving.
void run_to_end(RankingRequest* request, be_s32* result) {
    LockedList* list = make_parallel_list(0);
    list->append(request);
    for (u32 frame = 0; frame < kPatience && !list->empty(); ++frame) {
        list->tick();
        VIWaitForRetrace();
    }
    if (!list->empty()) *result = 1;
    delete_node(list);
}

}  // namespace

GUEST_FUNCTION(800A0F00, WidgetScreen::run_ranking_download)
void WidgetScreen::run_ranking_download(be_s32* result_) {
    run_to_end(create<RankingDownloadTask>(this, result_), result_);
}

GUEST_FUNCTION(800A1E80, WidgetScreen::run_record_upload)
void WidgetScreen::run_record_upload(be_s32* result_) {
    run_to_end(create<RecordUploadTask>(&upload, result_), result_);
}

void RequestWaitNode::construct(OnlineServices* services_) {
    TaskNode::construct(kTable);
    services = services_;
}

GUEST_FUNCTION(800A3060, RequestWaitNode::update)
void RequestWaitNode::update() {
    if (!services->busy) finish();
}

void RankingRequest::construct(Address table, be_s32* result_) {
    FrameworkObject::construct();
    vtable = table;
    result = result_;
}

// Making the service object counts as a started request, hence go_on(1): the next step waits until
// it is no longer busy.
void RankingRequest::connect(u8 category_set, const char* player_name) {
    services = create<OnlineServices>(category_set, player_name);
    children.append(services);
    go_on(1);
}

// step advances while the request is still running, so update must not run again before the wait
// node has finished.
void RankingRequest::go_on(u32 started) {
    if (!started) return end(1);
    actions.append(create<RequestWaitNode>(services));
    ++step;
}

// Ends the request itself when there was an error; the caller only has to return.
bool RankingRequest::has_failed() {
    if (services->error) end(1);
    return services->error;
}

void RankingRequest::end(s32 result_) {
    *result = result_;
    finish();
}

void RankingDownloadTask::construct(WidgetScreen* screen, be_s32* result_) {
    RankingRequest::construct(kTable, result_);
    own_rank = &screen->own_rank;
    difficulty = screen->difficulty;
    room = WidgetScreen::kOnlineRecords;
    records = screen->online_records;
    count = &screen->online_count;
    category_set = screen->second_own_record == 0;
}

// The steps run 0 connect, 1 rank, 2 records; at 3, with no error left by the last download, the
// result is 0.
GUEST_FUNCTION(800A28E0, RankingDownloadTask::update)
void RankingDownloadTask::update() {
    if (step == kConnect) return connect(category_set, nullptr);
    if (has_failed()) return;
    if (step == kFetchRank) return go_on(services->start_own_rank_download(difficulty, own_rank));
    if (step == kFetchRecords)
        return go_on(services->start_rows_download(difficulty, WidgetScreen::kRequestedRecords, records, count));
    end(0);
}

void RecordUploadTask::construct(SaveData::OnlineRecord* record_, be_s32* result_) {
    RankingRequest::construct(kTable, result_);
    record = record_;
}

GUEST_FUNCTION(800A2B40, RecordUploadTask::update)
void RecordUploadTask::update() {
    if (step == kConnect) return connect(1, record->name);
    if (has_failed()) return;
    if (step == kSend) return go_on(services->start_record_upload(record));
    if (step == kKeep) {
        // Reached only when the sending has brought no error. Nothing is requested here, so step
        // is advanced by hand instead of through go_on, and the next update reports success.
        save_data->uploaded_records[record->difficulty] = *record;
        ++step;
        return;
    }
    OSReport(kUploadedReport);
    end(0);
}
