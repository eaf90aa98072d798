/*
 * Shows the ranking of a difficulty, filtered by kind of ship, and takes the name for a new
 * record. It opens either for browsing, where state_input passes buttons to the selected widget,
 * or for a record, which is inserted first and then named in its own row. The rows are built from
 * the saved entries and rebuilt after a change of difficulty or kind. A typed name lives in the
 * row until store_name copies it into the entry, so no rebuild may come between.
 */
#include "guest/scenes/widget_screen.h"

#include "guest/display/screen_fader.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/runtime_library.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"
#include "guest/menus/string_label.h"
#include "guest/menus/text_box.h"
#include "guest/saves/save_manager.h"
#include "guest/saves/save_tasks.h"
#include "guest/scenes/ranking_items.h"
#include "guest/sound/sound_actions.h"
#include "guest/sound/sound_interface.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kInput{0x80245838}, kCheckRecord{0x80245844};
constexpr Constant<Member> kStoreAndPrompt{0x80245918}, kCheckRecordAgain{0x802459CC};

constexpr Text kTitle{0x80399090}, kProgressLabel{0x80399098}, kScoreLabel{0x803990A0}, kNameLabel{0x803990A8};
constexpr Text kKindLabel{0x803990B0};
constexpr Table<Ptr<const char>> kViews{0x8024582C};
constexpr Table<SelectorWidget::Layout> kViewLayout{0x80231264}, kDifficultyLayout{0x8023124C}, kKindLayout{0x80231258};

constexpr Constant<f32> kCursorScale{0x8039CE2C}, kCursorSpeed{0x8039CE2C}, kRowX{0x8039CE30};
constexpr f32 kFirstRowY = 200, kRowHeight = 24;

constexpr s32 kNamingMusic = 8;
constexpr s32 kEndFrames = 120, kFadeFrames = 30;
constexpr u32 kAllAllowed = 0xFFFFFFFF;

}  // namespace

GUEST_FUNCTION(8009DA20, WidgetScreen::construct)
void WidgetScreen::construct(RemoteChannel* controls_) {
    construct_common(controls_, save_data->difficulty);
    build_widgets(0);
    actions.append(wait(1));
    state_function = kInput;
}

// The record goes into the table before the rows are built, so that it has a row to be named in.
// One that ranks below all entries ends the screen before any widget is made.
GUEST_FUNCTION(8009DBE0, WidgetScreen::construct_for_record)
void WidgetScreen::construct_for_record(RemoteChannel* controls_, u32 difficulty_,
                                        const SaveData::RankingRecord* record_) {
    construct_common(controls_, s32(difficulty_));
    record = *record_;
    rank = insert_record();
    if (rank == SaveData::kRanks) return finish();
    sound_interface->play_music(kNamingMusic);
    build_widgets(1);
    enter_name(kCheckRecord);
}

void WidgetScreen::construct_common(RemoteChannel* controls_, s32 difficulty_) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    difficulty = difficulty_;
    // With all kinds shown, build_rows leaves no gaps in rows, which enter_name relies on for a
    // new record.
    kind = kAllKinds;
    view = PresetSelectorWidget::kLocal;
    messages = make_parallel_list(0);
    children.append(messages);
}

GUEST_FUNCTION(800A31A0, WidgetScreen::destroy)
void* WidgetScreen::destroy(s32 flag) {
    __destroy_arr(names, 10);
    widgets.destroy(-1);
    return FrameworkObject::destroy(flag);
}

// Below those with the same score.
s32 WidgetScreen::insert_record() {
    SaveData::RankingRecord *first = entries(), *past_last = first + SaveData::kRanks;
    // For a new 700 among 900, 700, 700, 500 the first lower score is the 500, so the place is 3.
    // With no lower score the result is kRanks and the table stays unchanged.
    auto* place = std::find_if(first, past_last, [&](auto& entry) { return entry.score < record.score; });
    if (place != past_last) {
        // Moves from the back because the ranges overlap; the last entry drops out.
        std::move_backward(place, past_last - 1, past_last);
        *place = record;
    }
    return s32(place - first);
}

// The order of the add_widget calls is the order in which the cursor moves, and selection is
// compared with kDifficulty and kKind by that index. For a record the kind selector, the way back
// and the cursor are left out, which is why place_cursor tests for a cursor.
GUEST_FUNCTION(8009E770, WidgetScreen::build_widgets)
void WidgetScreen::build_widgets(s32 for_record) {
    for (Ptr<LockedList>* list : {&unused_list, &table, &row_list}) *list = make_parallel_list(0);
    children.append_all({unused_list, table});
    table->append(row_list);
    children.append_all({make_label(kTitle, {200, 40}, kLargeFont), make_label(kProgressLabel, {120, 168}, kSmallFont),
                         make_label(kScoreLabel, {256, 168}, kSmallFont),
                         make_label(kNameLabel, {408, 168}, kSmallFont),
                         make_label(kKindLabel, {536, 168}, kSmallFont)});
    build_rows();

    view_selector = create<PresetSelectorWidget>(kTitle, kViews.begin(), kViewLayout.begin(), Vec2i{80, 88}, &view);
    add_widget(&children, view_selector);
    add_widget(&children,
               create<SelectorWidget>(difficulty_label.get(), kDifficultyNames.begin(), kDifficultyLayout.begin(),
                                      Vec2i{72, 112}, &difficulty, 0, s32(kDifficulties) - 1, kAllAllowed));
    if (for_record) return;

    kind_selector = create<KindSelector>(this, kKindLabel, kKindNames.begin(), kKindLayout.begin(), Vec2i{112, 136},
                                         &kind, 0, kAllKinds, present_kinds());
    add_widget(table, kind_selector);
    way_back = create<ScreenLabelWidget>(screen_anchor.get());
    add_widget(&children, way_back);
    cursor = make_menu_cursor();
    cursor->set_scale(kCursorScale);
    cursor->set_speed(kCursorSpeed);
    children.append(cursor);
    place_cursor();
}

// The list runs the widget; widgets only gives it its number for the selection.
void WidgetScreen::add_widget(LockedList* list, Widget* widget) {
    list->append(widget);
    widgets.push_back(widget);
}

// A mask with one bit for each kind: entries of kinds 0 and 2 give 5, plus the bit of kAllKinds,
// which is set even when nothing else is.
u32 WidgetScreen::present_kinds() {
    u32 kinds = 1 << kAllKinds;
    for (const SaveData::RankingRecord& entry : each(entries(), SaveData::kRanks)) kinds |= 1 << entry.kind;
    return kinds;
}

// rows is indexed by rank, not by line on the screen. If only ranks 1 and 3 match the kind, they
// lie at y 200 and 224 and rows[1] is null. The pointers are set anew because clearing row_list
// takes the old rows away.
GUEST_FUNCTION(8009EDA0, WidgetScreen::build_rows)
void WidgetScreen::build_rows() {
    unused_list->clear();
    row_list->clear();
    f32 y = kFirstRowY;
    for (u32 i : times(SaveData::kRanks)) {
        const SaveData::RankingRecord& entry = entries()[i];
        rows[i] = nullptr;
        if (kind != kAllKinds && kind != s32(entry.kind)) continue;
        rows[i] = create<RankingRow>(i + 1, entry.progress_a, entry.progress_b, entry.score, entry.name, entry.kind);
        rows[i]->set_position(kRowX, y);
        row_list->append(rows[i]);
        y += kRowHeight;
    }
}

GUEST_FUNCTION(800A2860, WidgetScreen::place_cursor)
void WidgetScreen::place_cursor() {
    if (cursor) place_beside(cursor, widgets[selection]->position());
}

GUEST_FUNCTION(8009F250, WidgetScreen::update)

GUEST_FUNCTION(8009F280, WidgetScreen::state_input)
void WidgetScreen::state_input() {
    // Up and down count only when pressed alone; together with another button they go to the
    // widget like the rest. Results not named below need nothing done here.
    u32 pressed = controls->pressed();
    if (pressed == kUpButton) {
        select(-1);
    } else if (pressed == kDownButton) {
        select(1);
    } else if (pressed) {
        switch (widgets[selection]->call<Widget::vt::input>(pressed)) {
        case ScreenLabelWidget::kLeave: play_confirm_sound(); return finish();
        case SelectorWidget::kChanged: take_change(); break;
        case PresetSelectorWidget::kToSecond: ask_about_view(true); break;
        case PresetSelectorWidget::kToOnline: ask_about_view(false); break;
        }
    }
    place_cursor();
}

void WidgetScreen::select(s32 by) {
    s32 count = s32(widgets.size());
    play_move_sound();
    // count is added because the remainder of a negative number would be negative: with four
    // widgets, up from 0 gives (0 - 1 + 4) % 4 = 3, and down from 3 gives 0.
    selection = (selection + by + count) % count;
    widgets[selection]->call<Widget::vt::select>();
}

// Another difficulty means other entries, so the kinds on offer are worked out again, before
// build_rows reads the chosen one. A change of kind needs only the rows, and other widgets need
// neither.
void WidgetScreen::take_change() {
    if (selection == kDifficulty) kind_selector->set_enabled_mask(present_kinds());
    else if (selection != kKind) return;
    build_rows();
}

// The name of a new record, or that of the best one when the online service has refused it.

GUEST_FUNCTION(800A06D0, WidgetScreen::start_name_entry)
void WidgetScreen::start_name_entry() {
    remove_backdrop();
    if (kind != kAllKinds) {  // its row may not be shown
        kind_selector->set_value(kAllKinds);
        build_rows();
    }
    enter_name(kStoreAndPrompt);
}

// Leaves the kind as it is: the row of the record must still be there from the first entry.
GUEST_FUNCTION(800A2590, WidgetScreen::start_name_entry_again)
void WidgetScreen::start_name_entry_again() {
    remove_backdrop();
    enter_name(kCheckRecordAgain);
}

// rows[rank] must not be null. The text box comes from the label that shows the row's name, and
// the next state expects the entry to be over.
void WidgetScreen::enter_name(const Member& next) {
    actions.append(rows[rank]->name_label()->create_text_box(controls));
    state_function = next;
}

static void store_record_name(char* destination, const GameString& name) {
    constexpr u32 kRoom = sizeof(SaveData::RankingRecord::name);
    // The whole field is cleared first, so no remains of a longer name are left behind. A name of
    // kRoom characters or more has no space for its closing zero and is stored as empty.
    std::memset(destination, 0, kRoom);
    if (name.size() < kRoom) std::strcpy(destination, name.c_str());
}
GUEST_FUNCTION(8009E6E0, store_record_name)

void WidgetScreen::save_named(const Member& next) {
    // Copied into the entry before the save task is made, so that the new name is what gets
    // written.
    store_name();
    save(1);
    state_function = next;
}

void WidgetScreen::store_name() { store_record_name(named_entry().name, rows[rank]->name); }

void WidgetScreen::save(u8 backdrop_) { actions.append(save_manager->create_job_task(SaveManager::kData, backdrop_)); }

// Keeps the name in the entry but starts no save. After 120 frames music and picture fade together
// for 30, and then the screen ends.
GUEST_FUNCTION(800A2650, WidgetScreen::finish_name_entry)
void WidgetScreen::finish_name_entry() {
    store_name();
    remove_backdrop();
    actions.append_all({wait(kEndFrames),
                        together({sound_interface->make_fade_music_action(kFadeFrames),
                                  screen_fader->make_fade_from_clear(kFadeFrames)}),
                        finish_later(this)});
}

// Has to run before build_widgets, which places the way back at screen_anchor.
static void screen_file_static_init() {
    pair_static_init<0x8039A910, 0x8039CE5C, 0x8039CE30>();
    screen_anchor = {56, 448};
    screen_row_positions[0] = {40, 284};
    screen_row_positions[1] = {40, 456};
}
GUEST_FUNCTION(800A35A0, screen_file_static_init)

// What the screen's tables hold besides.
GUEST_FUNCTION(800A2D60, TaskNode::nothing)
GUEST_FUNCTION(800A2DA0, TaskNode::nothing)
GUEST_FUNCTION(800A3360, TaskNode::destroy)
GUEST_FUNCTION(800A3130, TextObject::destroy)
GUEST_FUNCTION(800A3260, FrameworkObject::destroy)
GUEST_FUNCTION(800A32E0, FrameworkObject::destroy)
GUEST_FUNCTION(800A33A0, FrameworkObject::destroy)
GUEST_FUNCTION(800A3420, FrameworkObject::destroy)
GUEST_FUNCTION(800A34A0, FrameworkObject::destroy)
GUEST_FUNCTION(800A3520, FrameworkObject::destroy)
