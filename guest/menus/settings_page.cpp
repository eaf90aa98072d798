/*
 * Builds the rows of the settings and passes buttons to the one under the cursor, whose return
 * code tells whether to leave, open another page or restore the defaults. The rows for volumes,
 * difficulty and lives hold pointers into save_data and change it at once, while the name row
 * works on a string of the page. A copy of the data made at the start is compared on leaving, and
 * a difference queues a save.
 */
#include "guest/menus/settings_page.h"

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/runtime_library.h"
#include "guest/menus/action_button_widget.h"
#include "guest/menus/adjustment_page.h"
#include "guest/menus/choice_widget.h"
#include "guest/menus/input_repeater.h"
#include "guest/menus/input_state_panel.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"
#include "guest/menus/name_widget.h"
#include "guest/menus/number_choice_widget.h"
#include "guest/menus/sound_test_widget.h"
#include "guest/menus/title_screen.h"
#include "guest/menus/two_line_choice_widget.h"
#include "guest/menus/volume_widget.h"
#include "guest/saves/save_manager.h"
#include "guest/saves/save_tasks.h"

#include <cstring>

namespace {

constexpr Text kTitle{0x80398EA8};
constexpr Text kMusicVolume{0x80244870}, kEffectsVolume{0x8024487C}, kMusicTest{0x80244888}, kEffectsTest{0x80398EB0};
constexpr Text kLives{0x80244894}, kExtraLives{0x80398EB8}, kName{0x802448A4};
constexpr Text kAdjust{0x802448B4}, kControllers{0x802448C4}, kDefaults{0x80244514}, kBack{0x80398EC0};

constexpr Constant<f32> kHelpX{0x8039CDD4}, kHelpY{0x8039CE08}, kHelpScale{0x8039CD98};
constexpr s32 kHelpKey = 4;
constexpr s32 kLeft = 96;

constexpr Rgba kWhite = 0xFFFFFFFF;
constexpr s32 kBrighteningFrames = 30;

}  // namespace

GUEST_FUNCTION(80094790, SettingsPage::construct)
void SettingsPage::construct(RemoteChannel* controls_, TitleScreen* owner_) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    owner = owner_;
    name = save_data->player_name;
    // Has to be copied before the rows can change the data, or leave would not notice the change.
    before = save_data;
    elements = make_parallel_list(0);
    children.append(elements);
    elements->append(make_label(kTitle, {224, 40}, kLargeFont));
    // Must exist before add_rows, because add_row hands it to each row.
    help = create<HelpTextHolder>();
    help->set_position(kHelpX, kHelpY);
    help->set_scale(kHelpScale);
    help->set_key(kHelpKey);
    elements->append(help);
    // The cursor and the select call below look up rows by choice, so the rows have to be there
    // first.
    add_rows();
    rows.show_in(elements);
    rows.place_cursor(choice);
    repeater = create<InputRepeater>(controls, kLeftButton | kRightButton);
    children.append(repeater);
    rows[u32(choice)]->call<Widget::vt::select>();
}

GUEST_FUNCTION(8009C9A0, SettingsPage::destroy)
void* SettingsPage::destroy(s32 flag) {
    // The string and the rows are taken down while the page still stands; flag goes to the base
    // alone.
    name.destroy(-1);
    rows.destroy(-1);
    return FrameworkObject::destroy(flag);
}

void SettingsPage::add_rows() {
    SaveData* data = &save_data;
    add_row(create<VolumeWidget>(kMusicVolume, Vec2i{kLeft, 96}, &data->music_volume, VolumeWidget::kMusic));
    add_row(create<VolumeWidget>(kEffectsVolume, Vec2i{kLeft, 116}, &data->effects_volume, VolumeWidget::kEffects));
    // The numbers to listen to are fields of the page, so changing them does not make the saved
    // data differ.
    add_row(create<SoundTestWidget>(kMusicTest, Vec2i{kLeft, 136}, &music, SoundTestWidget::kMusic));
    add_row(create<SoundTestWidget>(kEffectsTest, Vec2i{kLeft, 156}, &effect, SoundTestWidget::kEffects));
    add_row(create<ChoiceWidget>(difficulty_label.get(), Vec2i{kLeft, 176}, &data->difficulty));
    add_row(create<NumberChoiceWidget>(kLives, Vec2i{kLeft, 196}, &data->lives_choice));
    add_row(create<TwoLineChoiceWidget>(kExtraLives, Vec2i{kLeft, 216}, &data->extra_life_choice));
    // Gets the page as well, since its text box is queued in the page's actions.
    add_row(create<NameWidget>(this, kName, Vec2i{kLeft, 260}, &name));
    using Button = ActionButtonWidget;
    add_row(create<Button>(kAdjust, Vec2i{kLeft, 288}, Button::kAdjustment, Button::kAdjustmentHelp));
    add_row(create<Button>(kControllers, Vec2i{kLeft, 308}, Button::kControllers, Button::kControllersHelp));
    add_row(create<Button>(kDefaults, Vec2i{kLeft, 352}, Button::kDefaults, Button::kDefaultsHelp));
    add_row(create<Button>(kBack, Vec2i{kLeft, 372}, Button::kBack, Button::kUsualHelp));
}

void SettingsPage::add_row(Widget* row) {
    rows.push_back(row);
    // Some rows, such as NameWidget, use the holder in show_help without asking whether there is
    // one, so it is set as soon as the row is added.
    row->set_help_holder(help);
}

GUEST_FUNCTION(80096550, SettingsPage::handle_input)
void SettingsPage::handle_input() {
    u32 pressed = controls->pressed();
    // A move of the cursor uses up the step: other buttons pressed with it do not reach the row.
    if (rows.move_cursor(choice, pressed & (kUpButton | kDownButton))) return;
    Widget* row = rows[u32(choice)];
    // Volumes and sound tests have long ranges, so they get the repeater's buttons and can be
    // stepped by holding a side. Other rows get new presses only.
    u32 buttons = cast<VolumeWidget>(row) || cast<SoundTestWidget>(row) ? u32(repeater->buttons) : pressed;
    if (buttons == 0) return;
    // Codes without a case, such as the 0 that NameWidget returns, ask nothing of the page.
    switch (row->call<Widget::vt::input>(buttons)) {
    case ActionButtonWidget::kLeave: return leave();
    case ActionButtonWidget::kAdjust: return adjust_screen();
    case ActionButtonWidget::kRestoreDefaults: return restore_defaults();
    case ActionButtonWidget::kShowControllers: return open_page(actions, elements, create<InputStatePanel>());
    }
}

// The title's pictures are lit up, to adjust the screen by them.
void SettingsPage::adjust_screen() {
    owner->tween_pictures(kWhite, kBrighteningFrames);
    open_page(actions, elements, create<AdjustmentPage>(controls, owner));
}

void SettingsPage::restore_defaults() {
    save_data->restore_options();
    // The name row shows the page's copy, so that has to be fetched again before the rows are
    // refreshed.
    name = save_data->player_name;
    rows.refresh();
}

void SettingsPage::leave() {
    // Compares the bytes of the whole data with the copy, so a setting that was changed and then
    // changed back causes no save.
    if (std::memcmp(&before, &save_data, sizeof before) != 0)
        actions.append(save_manager->create_job_task(SaveManager::kData, 1));
    // Queued behind the save task, if there is one, so that the save comes first.
    actions.append(finish_later(this));
}
