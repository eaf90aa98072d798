/*
 * Runs the title as a chain of steps held in state_function, which update calls: unlocks are
 * checked, the title is built, a press is awaited and the menu runs. Entries open pages through
 * the actions queue. The stage and saved play pages write into stage_answer and record_answer, and
 * a follow-up step then leaves the title or returns to the menu. What to play goes into the
 * caller's answer before finish_later is queued. Too long without a press ends the screen with
 * kOpening instead.
 */
#include "guest/menus/title_screen.h"

#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance_b.h"
#include "guest/display/screen_fader.h"
#include "guest/input/controller_input.h"
#include "guest/input/kpad_manager.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/blink_text.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"
#include "guest/menus/picture_scroller.h"
#include "guest/menus/settings_page.h"
#include "guest/platform/gx.h"
#include "guest/platform/sc.h"
#include "guest/saves/record_list_panel.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_manager.h"
#include "guest/saves/save_tasks.h"
#include "guest/scenes/widget_screen.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_setup.h"
#include "guest/stage_runtime/script_layer.h"
#include "guest/stage_runtime/stage_script.h"

namespace {

constexpr Constant<Member> kCheckUnlocks{0x802446E0}, kBuildTitle{0x802446EC}, kWaitForPress{0x8024471C};
constexpr Constant<Member> kRunMenu{0x80244768}, kAfterStageSelect{0x80244774}, kAfterRecordList{0x80244780};
constexpr Constant<Member> kAfterRecordListAtFirst{0x80244710};
constexpr Constant<Member> kTweenPictureGreyAfterRankings{0x8024478C}, kTweenPictureGreyAfterManual{0x80244798};
constexpr Constant<Member> kTweenPictureGreyAfterSettings{0x802447A4}, kTweenPictureGreyAfterCredits{0x802447B0};
constexpr Constant<Member> kTweenPictureGreyAfterStageSelect{0x802447D4}, kRunMenuAfterStageSelect{0x802447E0};
constexpr Constant<Member> kTweenPictureGreyAfterRecordList{0x802447EC}, kRunMenuAfterRecordList{0x802447F8};

constexpr Text kUnlockScript{0x802446F8}, kManualScript{0x802447BC};
constexpr Text kCursorFile{0x802444B8}, kBackgroundFile{0x80244728}, kTitleFile{0x8024473C}, kStripFile{0x80244750};
constexpr Text kPrompt{0x802457A4};
constexpr Table<Ptr<const char>> kEntries{0x80244498};  // null ends them

constexpr ImageRect kBackground{1, 0, 0, 320, 240, 0, 0, 0}, kStrip{3, 0, 64, 640, 32, 0, 0, 0};
constexpr ImageRect kTitle{2, 256, 0, 184, 52, 92, 26, 0};
constexpr Constant<f32> kOrigin{0x8039CD9C}, kScale{0x8039CD98}, kUnit{0x8039CDA0}, kWideScreenScale{0x8039CDFC};
constexpr Constant<f32> kStripY{0x8039CE04}, kPromptX{0x8039CDAC}, kPromptY{0x8039CE00};
constexpr Rgba kBlack = 0x000000FF, kClear = 0x00000000, kDimmed = 0x404040FF, kClearWhite = 0xFFFFFF00;
constexpr u32 kDimmedLevel = 0x40, kFullLevel = 0xFF;

constexpr s32 kLineHeight = 24;
constexpr s32 kDimmingFrames = 16;
constexpr u32 kPatience = 900, kIdleFadeFrames = 30;
constexpr u32 kCreditsSlot = 5;  // the first texture slot of three

}  // namespace

GUEST_FUNCTION(80092B10, TitleScreen::construct)
void TitleScreen::construct(PlaySetup* answer_, s32 record_slot_) {
    FrameworkObject::construct();
    vtable = kTable;
    answer = answer_;
    record_slot = record_slot_;
    draw_buffer_single->set_offset(kOrigin, kOrigin);
    current_draw_buffer_large->set_offset(kOrigin, kOrigin);
    screen_fader->fade_to(kBlack, kClear, game_params->fade_frames);
    controls = add_controls(&children);
    // Has to be set before the first update, which calls whatever it holds.
    state_function = kCheckUnlocks;
    actions.append(wait(1));
}

GUEST_FUNCTION(80092C70, TitleScreen::update)

// What the player has unlocked by playing is announced once.
GUEST_FUNCTION(80092CA0, TitleScreen::check_unlocks)
void TitleScreen::check_unlocks() {
    sound_interface->stop_music();
    // Kept to tell new bits from old: with 0 before and both conditions met, added is 3 and the
    // script's number 5; a single new bit gives 3 or 4.
    u32 before = save_data->unlocked;
    if (save_data->reached_loop != 0) save_data->unlocked |= 1;
    // Sets both bits, so enough play time also grants what a reached loop other than 0 does.
    if (save_data->play_frames >= u32(game_params->unlock_frames)) save_data->unlocked |= 3;
    if (u32 added = save_data->unlocked & ~before) {
        char path[136];
        game_sprintf(path, kUnlockScript, added + 2);
        actions.append_all({create<ScriptLayer>(path), save_manager->create_job_task(SaveManager::kData, 1),
                            screen_fader->make_fade_from_clear(0)});
    } else {
        screen_fader->fade_out(0);
    }
    state_function = kBuildTitle;
}

GUEST_FUNCTION(80092E00, TitleScreen::build_title)
void TitleScreen::build_title() {
    screen_fader->fade_in(game_params->fade_frames);
    video_system->load_texture_file(0, kCursorFile, kGXTlutRGB5A3);
    video_system->load_texture_file(kBackground.texture, kBackgroundFile, kGXTlutRGB5A3);
    video_system->load_texture_file(kTitle.texture, kTitleFile, kGXTlutRGB5A3);
    video_system->load_texture_file(kStrip.texture, kStripFile, kGXTlutIA8);
    // add_picture and build_menu append to these lists, so they must exist before either is
    // called.
    for (Ptr<LockedList>* list : {&dimming, &pictures, &menu}) children.append(*list = make_parallel_list(0));

    background = add_picture(kBackground, 8, kScale);
    background->set_position(kOrigin, kOrigin);
    title = add_picture(kTitle, 7, kScale);
    title->set_position(Vec2i{208, 84});
    // A widescreen setting gives the title its own horizontal scale, and the linear filter goes
    // with it.
    if (SCGetAspectRatio()) {
        title->command.flags |= kLinearFilter;
        title->set_scale(kWideScreenScale, kScale);
    }
    add_prompt();
    strip = add_picture(kStrip, 7, kUnit);
    strip->set_position(kOrigin, kStripY);

    idle_frames = 0;
    state_function = kWaitForPress;
    // Without a record slot the player has to press first. Otherwise the menu is built at once,
    // the prompt is made transparent and show_records replaces the step set just above.
    if (record_slot == kNoRecord) return;

    // Set before build_menu, which places the cursor by it.
    choice = kSavedPlays;
    build_menu();
    prompt->set_colour(kClearWhite);
    tween_picture_grey(kDimmedLevel);
    show_records(record_slot, kAfterRecordListAtFirst);
}

ModelInstanceB* TitleScreen::add_picture(const ImageRect& image, s32 key, f32 scale) {
    auto* picture = create<ModelInstanceB>(image, &current_draw_buffer_large);
    picture->set_key(key);
    picture->set_scale(scale);
    pictures->append(picture);
    return picture;
}

void TitleScreen::add_prompt() {
    prompt = create<BlinkText>(kPrompt, kSmallFont, &current_draw_buffer_small);
    prompt->set_scale(kScale);
    prompt->set_key(4);
    prompt->set_position(Vec2{kPromptX, kPromptY} - prompt->layout());
    pictures->append(prompt);
}

GUEST_FUNCTION(800934D0, TitleScreen::wait_for_press)
void TitleScreen::wait_for_press() {
    if (!(controls->pressed() & (kConfirmButton | kStartButton))) return count_idle_frame();
    wpad_disconnect_others();
    sound_interface->play_sound(kSoundTitle);
    prompt->hide();
    build_menu();
    // The count starts afresh, so the menu gets its full 900 frames too.
    idle_frames = 0;
    state_function = kRunMenu;
}

GUEST_FUNCTION(800935D0, TitleScreen::build_menu)
void TitleScreen::build_menu() {
    Vec2i place = menu_origin;
    // The texts must follow the order of Entry, since place_cursor and open_entry go by choice
    // alone: choice 2 puts the cursor 48 below menu_origin.
    for (const Ptr<const char>* text = kEntries.begin(); *text; ++text, place.y += kLineHeight)
        menu->append(make_label(*text, place, kSmallFont));
    cursor = make_menu_cursor();
    menu->append(cursor);
    // Drops tweens still held there, so that two do not work on the background's colour. The
    // strip's tween goes to children instead, out of reach of a later clear.
    dimming->clear();
    dimming->append(make_colour_tween(background, background->get_colour(), kDimmed, kDimmingFrames, kUnit));
    children.append(make_colour_tween(strip, strip->get_colour(), kClearWhite, kDimmingFrames, kUnit));
    place_cursor();
}

void TitleScreen::place_cursor() { place_beside(cursor, menu_origin.get() + Vec2i{0, kLineHeight * choice}); }

GUEST_FUNCTION(80093830, TitleScreen::run_menu)
void TitleScreen::run_menu() {
    u32 pressed = controls->pressed();
    // Any button reported here restarts the idle count, even one that the switch ignores.
    if (!pressed) return count_idle_frame();
    idle_frames = 0;
    // The masked bits must match a case exactly, so two of these buttons pressed together do
    // nothing.
    switch (pressed & (kUpButton | kDownButton | kStartButton | kConfirmButton)) {
    case kUpButton: return move(-1);
    case kDownButton: return move(1);
    case kStartButton:
    case kConfirmButton: return open_entry();
    }
}

void TitleScreen::move(s32 step) {
    // kEntryCount is added first because the remainder of a negative number would be negative: up
    // from 0 gives 6 % 7 = 6, down from 6 gives 14 % 7 = 0.
    choice = (choice + step + kEntryCount) % kEntryCount;
    play_move_sound();
    place_cursor();
}

void TitleScreen::open_entry() {
    wpad_disconnect_others();
    sound_interface->play_sound(choice <= kPlayRanked ? kSoundStart : kSoundConfirm);
    // Ranked play needs no page, so it leaves before the title is darkened.
    if (choice == kPlayRanked) return leave({kRankedPlay, 0, 1, 0});
    tween_picture_grey(kDimmedLevel);
    switch (choice) {
    case kPlayOn:
        // The page gets the address of stage_answer and after_stage_select reads it, which relies
        // on the queued page ending before the next step runs.
        actions.append_all({pause_later(menu), create<StageSelectPage>(controls, &stage_answer)});
        state_function = kAfterStageSelect;
        return;
    case kSavedPlays: return show_records(0, kAfterRecordList);
    case kRankings: return show_page(create<WidgetScreen>(controls), kTweenPictureGreyAfterRankings);
    case kManual:
        return show_page(create<StageScript>(kManualScript, 1, controls, nullptr), kTweenPictureGreyAfterManual);
    case kSettings: return show_page(create<SettingsPage>(controls, this), kTweenPictureGreyAfterSettings);
    case kCredits: return show_page(create<PictureScroller>(controls, kCreditsSlot), kTweenPictureGreyAfterCredits);
    }
}

// state_function is left alone, so the menu goes on after the page without a step in between; the
// brightening is queued behind the page.
void TitleScreen::show_page(FrameworkObject* page, const Member& brighten) {
    open_page(actions, menu, page);
    actions.append(call_later(this, brighten, kFullLevel));
}

void TitleScreen::show_records(s32 slot, const Member& next) {
    auto* panel = create<RecordListPanel>(RecordListPanel::kPicks, controls, &record_answer, slot, nullptr, 0u);
    actions.append_all({pause_later(menu), panel});
    state_function = next;
}

GUEST_FUNCTION(800941E0, TitleScreen::after_stage_select)
void TitleScreen::after_stage_select() {
    if (stage_answer.went_back) return return_to_menu(kTweenPictureGreyAfterStageSelect, kRunMenuAfterStageSelect);
    leave({kJourney, stage_answer.loop, stage_answer.stage, stage_answer.checkpoint});
}

GUEST_FUNCTION(80094360, TitleScreen::after_record_list)
void TitleScreen::after_record_list() {
    // kNoRecord is -1, so slot 0 still counts as a pick.
    if (record_answer == kNoRecord) return return_to_menu(kTweenPictureGreyAfterRecordList, kRunMenuAfterRecordList);
    leave({kReplay, 0, 1, 0, record_answer});
}

// Only the start of the tween is queued, so the menu resumes without waiting for the title to be
// bright again.
void TitleScreen::return_to_menu(const Member& brighten, const Member& next) {
    actions.append_all({call_later(this, brighten, kFullLevel), resume_later(menu)});
    state_function = next;
}

GUEST_FUNCTION(800944E0, TitleScreen::tween_picture_grey)
void TitleScreen::tween_picture_grey(u32 level) {
    // Level 0x40 gives 64 in red, green and blue with full alpha. The tween joins children, not
    // dimming, so clearing dimming leaves it running.
    Rgba grey{u8(level), u8(level), u8(level), 255};
    children.append(make_colour_tween(title, title->get_colour(), grey, game_params->fade_frames, kUnit));
}

void TitleScreen::tween_pictures(const Rgba& colour, s32 frames) {
    // Each new tween starts from the picture's present colour, so a call in the middle of another
    // fade takes over without a jump.
    dimming->clear();
    for (ModelInstanceB* picture : {background, title})
        dimming->append(make_colour_tween(picture, picture->get_colour(), colour, frames, kUnit));
}

// The answer is filled before the end is queued, so it is complete once the screen finishes.
// finish_later stands behind the wait for the fade, which keeps the title from vanishing early.
void TitleScreen::leave(const PlaySetup& setup) {
    *answer = setup;
    screen_fader->fade_out(game_params->fade_frames);
    actions.append_all({screen_fader->make_wait_node(), finish_later(this)});
}

void TitleScreen::count_idle_frame() {
    // Counts 1 to 899 return here and the 900th ends the title. Only kind is written; the other
    // fields of answer keep what they held.
    if (++idle_frames < kPatience) return;
    answer->kind = kOpening;
    actions.append_all({screen_fader->make_fade_from_clear(kIdleFadeFrames), finish_later(this)});
}
