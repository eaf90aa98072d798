/*
 * Steps the ranking screen through its dealings with the online service; state_function holds the
 * step that runs next. A step that needs the service hands a worker job to start_job and names the
 * step that will read result. A new record passes state_check_record, state_record_answer,
 * commit_name and report_result. For the records of others, state_view_answer starts either an
 * upload followed by a download or the download alone, and success ends in online_page_input. The
 * steps share answer, result, rank, upload and backdrop, so each of these must be set before the
 * step that reads it.
 */
#include "guest/data/text_table.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/worker.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/text_block.h"
#include "guest/menus/text_element.h"
#include "guest/online/online_services.h"
#include "guest/platform/sc.h"
#include "guest/saves/save_manager.h"
#include "guest/saves/save_tasks.h"
#include "guest/scenes/ranking_items.h"
#include "guest/scenes/widget_screen.h"

// What the ranking screen does with the online service: it asks whether to send a record or to look at those of others,
// has a worker do it, and shows what came of it.

namespace {

// Its steps and jobs. Where several lead to one function, the name also says what came before. A new record:
constexpr Constant<Member> kRecordAnswer{0x8024585C}, kRecordAnswerAfterNotice{0x80245850};
constexpr Constant<Member> kRunRecordUpload{0x80245984}, kCommitName{0x80245990}, kReportResult{0x8024599C};
constexpr Constant<Member> kStartNameEntryB{0x802459B4};
constexpr Constant<Member> kFinishNameEntry{0x80245868}, kFinishNameEntryAfterNo{0x80245978};
constexpr Constant<Member> kFinishNameEntryAfterReport{0x802459A8}, kFinishNameEntryAfterError{0x802459C0};

// The records of others:
constexpr Constant<Member> kViewAnswer{0x80245894}, kViewAnswerAfterNotice{0x80245888};
constexpr Constant<Member> kViewAnswerAfterName{0x80245930}, kViewAnswerAfterNameAndNotice{0x80245924};
constexpr Constant<Member> kRunRecordUploadFirst{0x802458AC}, kCommitUploadResult{0x802458B8};
constexpr Constant<Member> kJobResult{0x802458DC}, kStartNameEntry{0x80245900};
constexpr Constant<Member> kRunRankingDownload{0x802458C4}, kRunRankingDownloadAfterUpload{0x802458E8};
constexpr Constant<Member> kSaveAndReport{0x802458D0}, kSaveAndReportAfterUpload{0x802458F4};
constexpr Constant<Member> kOpenOnlinePage{0x8024593C}, kOnlinePageInput{0x80245960}, kDismissOnPress{0x80245948};
constexpr Constant<Member> kInputAfterNo{0x802458A0}, kInputAfterError{0x8024590C};
constexpr Constant<Member> kInputAfterMessage{0x80245954}, kInputAfterPage{0x8024596C};

// Messages. Of each notice there are three, by language.
constexpr u32 kUploadQuestion = 26, kUploading = 27, kViewQuestion = 28, kConnecting = 29;
constexpr u32 kUploadDone = 30, kErrorNumber = 42;
constexpr u32 kOnlineNotice = 55, kNoSavesNotice = 58, kOfflineNotice = 61;
enum Language : u32 { kFrench = 3, kSpanish = 4 };

constexpr Text kErrorFormat{0x80399128};
constexpr Text kPageWayBack{0x803990B8}, kWayBack{0x803990C0};
constexpr Text kPageMarkers[] = {{0x803990CC}, {0x803990C8}};  // that there is a page before, and one behind
constexpr s32 kMarkerX[] = {32, 608}, kMarkerY = 300;
constexpr Constant<f32> kMarkerScale{0x8039CE28};

constexpr Constant<f32> kRowX{0x8039CE30}, kOwnRowY{0x8039CE48};
constexpr f32 kFirstRowY = 200, kRowHeight = 24;

constexpr s32 kBackdropKey = -149, kPageKey = -100;
constexpr s32 kReportFrames = 120;
// Set in a table entry's flags once the service has taken it. ask_about_view and
// state_store_and_prompt then no longer offer to send that entry.
constexpr u32 kUploadedFlag = 1;
constexpr u32 kNameLength = 8;

// The texts of one notice lie side by side, so 58 stays 58 by default, becomes 59 in Spanish and
// 60 in French. A new notice needs all three places.
u32 localised(u32 notice) {
    u32 language = SCGetLanguage();
    return language == kFrench ? notice + 2 : language == kSpanish ? notice + 1 : notice;
}

bool may_go_online() { return save_manager->is_enabled() && sc_get_config_word() == 0; }

GameString online_error_message_copy() { return g_online_message; }

// A positive code gives the numbered text followed by the service's message. With zero or a
// negative code there is no number to show, and the message stands alone.
GameString error_text() {
    GameString text;
    if (g_online_error_code > 0) {
        char number[64];
        game_sprintf(number, kErrorFormat, g_online_error_code);
        text = text_get(kErrorNumber) + number;
    }
    return text + online_error_message_copy();
}

}  // namespace

GUEST_FUNCTION(800A0620, online_error_message_copy)

GUEST_FUNCTION(800A3080, MemberCallJob::destroy)
GUEST_FUNCTION(800A30F0, ScreenJob::run)

void ScreenJob::construct(WidgetScreen* screen, const Member& function_, be_s32* result_) {
    MemberCallJob::construct(kOnlineWorker, screen, function_);
    // Set after the base's construct, so that the table of this type is the one that stays and the
    // worker reaches ScreenJob::run.
    vtable = kTable;
    result = result_;
}

// Asking the player, and the service.

bool WidgetScreen::append_question(LockedList* list) {
    // Without saves the player gets notice 58, with saves but no way online notice 61. Neither is
    // followed by a question, so nothing here changes answer then: the caller has to make sure
    // that it is 0, or the next step would start a job.
    bool asks = may_go_online();
    u32 notice = asks ? kOnlineNotice : save_manager->is_enabled() ? kOfflineNotice : kNoSavesNotice;
    list->append(create<LabelItem>(text_get(localised(notice)), controls, kMessageKey, 0u));
    if (!asks) return false;
    u32 question = asks_to_upload ? kUploadQuestion : kViewQuestion;
    list->append_all({wait(1), make_question(controls, text_get(question), &answer, 0)});
    return true;
}

void WidgetScreen::set_upload(const SaveData::RankingRecord& entry, std::string_view name) {
    // Clearing first leaves zeros behind a short name: one of five characters fills five places
    // and the other three stay 0. Longer names are cut to eight.
    upload = {};
    name.copy(upload.name, kNameLength);
    upload.difficulty = u32(difficulty);
    upload.kind = entry.kind;
    upload.score = s32(entry.score);
    upload.progress_a = entry.progress_a;
    upload.progress_b = entry.progress_b;
}

// The next step waits until the job is done.
void WidgetScreen::start_job(const Member& job, u32 message, const Member& next) {
    messages->append(create<MessagePanel>(text_get(message)));
    // Any value but 0 counts as a failure, so a job that never reports success isn't taken for
    // one. The job writes through a pointer into this screen, which must therefore exist until the
    // job is done.
    result = 1;
    actions.append(create<ScreenJob>(this, job, &result));
    state_function = next;
}

// Asking also clears the mark, so a second call returns false. Whoever gets true must see that the
// data is saved, since nothing will tell of the change again.
bool WidgetScreen::take_user_change() {
    if (!dwc_user_data_is_dirty(&save_data->online_user)) return false;
    DWC_ClearDirtyFlag(&save_data->online_user);
    return true;
}

void WidgetScreen::show_backdrop() {
    backdrop = make_backdrop(kBackdropKey);
    children.append(backdrop);
}

// Does nothing when no backdrop is up. That lets return_to_local_view be called from the online
// page, where open_online_page has already removed it.
void WidgetScreen::remove_backdrop() {
    if (backdrop) backdrop->finish();
    backdrop = nullptr;
}

void WidgetScreen::return_to_local_view() {
    remove_backdrop();
    view_selector->set_value(PresetSelectorWidget::kLocal);
}

// A new record: the player may send it, and then it is over.

// Only a new best record is worth the question.
GUEST_FUNCTION(8009DFD0, WidgetScreen::state_check_record)
void WidgetScreen::state_check_record() {
    store_name();  // the game may be closed before the question is answered
    u32 uploaded = u32(save_data->uploaded_records[difficulty].score);
    // Rank 0 is the top of the table. If the uploaded score is 40000, a top record of 40001 leads
    // to the question, while 40000 or any lower rank is saved at once.
    if (rank != 0 || record.score <= uploaded || !save_manager->is_enabled()) return save_named(kFinishNameEntry);
    set_upload(record, rows[rank]->name);
    asks_to_upload = 1;
    answer = 1;
    DrawObject* dimming = make_backdrop(kBackdropKey);
    auto* question = create<LockedList>(1);
    actions.append_all({wait(1), together({question, dimming})});
    bool asks = append_question(question);
    question->append(finish_later(dimming));
    // Only the notice was shown, so the 1 from above must not pass for a yes. With 0,
    // state_record_answer just saves and goes on.
    if (!asks) answer = 0;
    state_function = asks ? kRecordAnswer : kRecordAnswerAfterNotice;
}

GUEST_FUNCTION(800A1BC0, WidgetScreen::state_record_answer)
void WidgetScreen::state_record_answer() {
    if (answer == 0) return save_named(kFinishNameEntryAfterNo);
    show_backdrop();
    start_job(kRunRecordUpload, kUploading, kCommitName);
}

GUEST_FUNCTION(800A1FF0, WidgetScreen::commit_name)
void WidgetScreen::commit_name() {
    // The flag has to be in the entry before save_named below, or the save would still hold the
    // record as not uploaded.
    if (result == 0) named_entry().flags |= kUploadedFlag;
    messages->clear();
    // The return value isn't needed, as a save follows in either case; the call is here to clear
    // the mark.
    take_user_change();
    save_named(kReportResult);
}

GUEST_FUNCTION(800A2190, WidgetScreen::report_result)
void WidgetScreen::report_result() {
    if (result == 0) {
        messages->append(create<TextElement>(text_get(kUploadDone), kMessageKey, 0u));
        actions.append_all({wait(kReportFrames), clear_later(messages)});
        state_function = kFinishNameEntryAfterReport;
    } else {
        actions.append(create<NoticeBox>(controls, error_text()));
        // A negative code sends the player back to enter another name. With any other code the
        // notice is the end of it.
        state_function = g_online_error_code < 0 ? kStartNameEntryB : kFinishNameEntryAfterError;
    }
}

// The records of others: the player's best one is sent first, when it is news, under a name that the service takes.

void WidgetScreen::ask_about_view(bool second) {
    // Sending is offered only if the best entry has no uploaded flag, beats the uploaded score and
    // the second own record wasn't asked for. With 40000 uploaded, a best score of 40000 leads to
    // the plain question whether to look.
    const SaveData::RankingRecord& best = entries()[0];
    second_own_record = second;
    asks_to_upload =
        !(best.flags & kUploadedFlag) && !second && best.score > u32(save_data->uploaded_records[difficulty].score);
    answer = 0;
    show_backdrop();
    if (may_go_online()) actions.append(wait(1));
    state_function = append_question(&actions) ? kViewAnswer : kViewAnswerAfterNotice;
}

GUEST_FUNCTION(800A0790, WidgetScreen::state_store_and_prompt)
void WidgetScreen::state_store_and_prompt() {
    store_name();
    std::memset(upload.name, 0, sizeof upload.name);
    std::string_view(rows[rank]->name).copy(upload.name, kNameLength);
    // state_job_result leaves the backdrop up when it asks for another name, so one may still be
    // there. A second one would overwrite the pointer, and the first could no longer be finished
    // through it.
    if (!backdrop) show_backdrop();
    asks_to_upload = !(entries()[0].flags & kUploadedFlag);
    answer = 0;
    actions.append(wait(1));
    state_function = append_question(&actions) ? kViewAnswerAfterName : kViewAnswerAfterNameAndNotice;
}

GUEST_FUNCTION(8009FB50, WidgetScreen::state_view_answer)
void WidgetScreen::state_view_answer() {
    if (answer == 0) {
        return_to_local_view();
        state_function = kInputAfterNo;
    } else if (asks_to_upload) {
        // named_entry() goes by rank. Without this, commit_upload_result would set the uploaded
        // flag on whichever entry was named last instead of the best one, which is what is sent.
        rank = 0;
        set_upload(entries()[0], entries()[0].name);
        start_job(kRunRecordUploadFirst, kUploading, kCommitUploadResult);
    } else {
        start_job(kRunRankingDownload, kConnecting, kSaveAndReport);
    }
}

GUEST_FUNCTION(800A00F0, WidgetScreen::commit_upload_result)
void WidgetScreen::commit_upload_result() {
    if (result == 0) named_entry().flags |= kUploadedFlag;
    messages->clear();
    // take_user_change() must stand first: behind a true result == 0 it would be skipped and the
    // mark would stay set. After a failed upload the save is made only if the user data has
    // changed.
    if (take_user_change() || result == 0) save(0);
    state_function = kJobResult;
}

GUEST_FUNCTION(800A01E0, WidgetScreen::state_job_result)
void WidgetScreen::state_job_result() {
    // start_job sets result back to 1 for the download, so the upload's outcome has to be read
    // before.
    if (result == 0) return start_job(kRunRankingDownloadAfterUpload, kConnecting, kSaveAndReportAfterUpload);
    actions.append(create<NoticeBox>(controls, error_text()));
    if (g_online_error_code < 0) {
        state_function = kStartNameEntry;
        return;
    }
    // Queued behind the notice, so that the backdrop stays while the notice is read;
    // return_to_local_view would take it down at once. The pointer is cleared now so that
    // remove_backdrop doesn't finish it again.
    if (backdrop) actions.append(finish_later(backdrop));
    backdrop = nullptr;
    view_selector->set_value(PresetSelectorWidget::kLocal);
    state_function = kInputAfterError;
}

GUEST_FUNCTION(800A1090, WidgetScreen::save_and_report)
void WidgetScreen::save_and_report() {
    messages->clear();
    take_user_change();
    save(backdrop ? 0 : 1);
    if (result == 0) {
        state_function = kOpenOnlinePage;
        return;
    }
    // The box gets no controls, so it is dismiss_on_press that waits for the button and clears it
    // away. It appears only when the running actions have come to their end.
    messages->append(sequence({wait_until_empty(&actions), create<NoticeBox>(nullptr, error_text())}));
    state_function = kDismissOnPress;
}

GUEST_FUNCTION(800A1460, WidgetScreen::dismiss_on_press)
void WidgetScreen::dismiss_on_press() {
    if (!(controls->pressed() & (kConfirmButton | kCancelButton))) return;
    messages->clear();
    return_to_local_view();
    state_function = kInputAfterMessage;
}

// They are shown page by page.

GUEST_FUNCTION(800A14F0, WidgetScreen::open_online_page)
void WidgetScreen::open_online_page() {
    page = 0;
    page_list = make_parallel_list(0);
    children.append(page_list);
    way_back->label()->set_text(kPageWayBack);
    remove_backdrop();
    // Place 1 is the way back, the only place where the confirm button acts. It must be set before
    // the page is built, because build_online_page moves the cursor there.
    cursor_place = 1;
    build_online_page(page);
    // The local table only rests and isn't torn down; the confirm button in online_page_input
    // resumes it and empties page_list.
    table->pause();
    state_function = kOnlinePageInput;
}

GUEST_FUNCTION(800A1600, WidgetScreen::online_page_input)
void WidgetScreen::online_page_input() {
    cursor->set_position(screen_row_positions[cursor_place]);
    // The cases match a single button. Two of these pressed in the same frame give a combined
    // value that fits none, and nothing happens.
    switch (controls->pressed() & (kDirectionButtons | kConfirmButton)) {
    case kLeftButton:
        if (page != 0) turn_page(page - 1);
        return;
    case kRightButton:
        if (has_page(page + 1)) turn_page(page + 1);
        return;
    case kDownButton:
        if (cursor_place != 0) return;
        turn_page(page);
        cursor_place = 1;
        return;
    case kConfirmButton:
        if (cursor_place != 1) return;
        play_confirm_sound();
        way_back->label()->set_text(kWayBack);
        return_to_local_view();
        table->resume();
        page_list->clear();
        state_function = kInputAfterPage;
        return;
    }
}

// Pages count from 0. With 25 records pages 0 to 2 exist, as 20 is below 25, but page 3 would
// begin at 30.
bool WidgetScreen::has_page(u32 page_) { return page_ * kPageRows < u32(online_count); }

void WidgetScreen::turn_page(u32 page_) {
    page = page_;
    build_online_page(page);
    play_move_sound();
}

GUEST_FUNCTION(800A1790, WidgetScreen::build_online_page)
void WidgetScreen::build_online_page(u32 page_) {
    cursor->set_position(screen_row_positions[cursor_place]);
    page_list->clear();
    auto* own_records = second_own_record ? save_data->second_own_records : save_data->uploaded_records;
    // A score of 0 means that there is no own record to show, and its row is left out.
    if (own_records[difficulty].score != 0) add_online_row(own_rank, own_records[difficulty], kOwnRowY);
    for (u32 i : times(kPageRows)) {
        // On page 2 the row with i = 3 is index 23: it is numbered 24 and stands at 200 + 24 * 3 =
        // 272. Past the last record the rows stay empty.
        u32 index = page_ * kPageRows + i;
        if (index < u32(online_count))
            add_online_row(index + 1, online_records[index], kFirstRowY + kRowHeight * f32(i));
    }
    for (u32 i : times(2u)) {
        // The first marker is left out on page 0, the second when no page follows, so a single
        // page has neither.
        if (i == 0 ? page_ == 0 : !has_page(page_ + 1)) continue;
        TextObject* marker = make_label(kPageMarkers[i], {kMarkerX[i], kMarkerY}, kSmallFont);
        marker->set_scale(kMarkerScale);
        marker->set_key(kPageKey);
        page_list->append(marker);
    }
}

void WidgetScreen::add_online_row(u32 number, const SaveData::OnlineRecord& shown, f32 y) {
    auto* row =
        create<RankingRow>(number, shown.progress_a, shown.progress_b, u32(shown.score), shown.name, shown.kind);
    row->set_key(kPageKey);
    row->set_position(Vec2{kRowX, y});
    page_list->append(row);
}
