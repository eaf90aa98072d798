/*
 * Builds the settings page for the picture's size and place and runs it. The setting rows get
 * pointers straight into the save data, so there is no separate copy to apply when the page
 * closes. In each step update takes the repeater's buttons, offers them to the cursor and then to
 * the chosen row, whose result may restore the defaults or leave the page.
 */
#include "guest/menus/adjustment_page.h"

#include "guest/data/game_params.h"
#include "guest/input/controller_buttons.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/band_setting_widget.h"
#include "guest/menus/button_widget.h"
#include "guest/menus/input_repeater.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/number_setting_widget.h"
#include "guest/menus/title_screen.h"
#include "guest/saves/save_data.h"

namespace {

constexpr Text kTitle{0x802448B4};
constexpr Text kX{0x802448D4}, kY{0x802448E0}, kWidth{0x80398EC8}, kHeight{0x80398ED0};
constexpr Text kTexts{0x80398ED8}, kGauge{0x80398EE0}, kDefaults{0x80244514}, kBack{0x80398DE8};

constexpr s32 kLeft = 160;
constexpr s32 kTitleMargin = 4;
// A quarter of full brightness, 64 of 255 in red, green and blue, with full alpha.
constexpr Rgba kDimmed = 0x404040FF;

}  // namespace

GUEST_FUNCTION(80097380, AdjustmentPage::construct)
void AdjustmentPage::construct(RemoteChannel* controls_, TitleScreen* owner_) {
    FrameworkObject::construct();
    owner = owner_;
    vtable = kTable;
    controls = controls_;
    elements = make_parallel_list(0);
    children.append(elements);
    TextObject* title = make_label(kTitle, {112, 40}, kLargeFont);
    elements->append_all({title, make_frame(title, kTitleMargin)});
    // The rows must exist before they can be shown and before the cursor can be placed at one.
    add_rows();
    rows.show_in(elements);
    place_cursor();
    repeater = create<InputRepeater>(controls, kLeftButton | kRightButton);
    children.append(repeater);
}

GUEST_FUNCTION(8009D180, AdjustmentPage::destroy)
void* AdjustmentPage::destroy(s32 flag) {
    // rows is a member, so -1 releases its contents and not its memory. It goes first because the
    // base's destroy may delete the whole page.
    rows.destroy(-1);
    return FrameworkObject::destroy(flag);
}

void AdjustmentPage::add_rows() {
    SaveData* data = &save_data;
    constexpr SaveData::Range places = SaveData::kScreenPlaces, sizes = SaveData::kScreenSizes;
    constexpr SaveData::Range texts = SaveData::kTextsPlaces, gauge = SaveData::kGaugePlaces;
    // The order of these calls is the numbering that choice uses: 0 is the horizontal place, 6 the
    // defaults and 7 the way back.
    rows.push_back(create<NumberSettingWidget>(kX, Vec2i{kLeft, 128}, &data->screen_x, places.lowest, places.highest));
    rows.push_back(create<NumberSettingWidget>(kY, Vec2i{kLeft, 152}, &data->screen_y, places.lowest, places.highest));
    rows.push_back(
        create<NumberSettingWidget>(kWidth, Vec2i{kLeft, 176}, &data->screen_width, sizes.lowest, sizes.highest));
    rows.push_back(
        create<NumberSettingWidget>(kHeight, Vec2i{kLeft, 200}, &data->screen_height, sizes.lowest, sizes.highest));
    rows.push_back(create<BandSettingWidget>(kTexts, Vec2i{kLeft, 224}, &data->texts_y, texts.lowest, texts.highest, 16,
                                             34, BandSettingWidget::kTexts));
    rows.push_back(create<BandSettingWidget>(kGauge, Vec2i{kLeft, 248}, &data->gauge_y, gauge.lowest, gauge.highest,
                                             446, 20, BandSettingWidget::kGauge));
    rows.push_back(create<ButtonWidget>(kDefaults, Vec2i{kLeft, 288}, kRestoreDefaults, 1u));
    rows.push_back(create<ButtonWidget>(kBack, Vec2i{kLeft, 336}, kLeave, 1u));
}

GUEST_FUNCTION(800985D0, AdjustmentPage::place_cursor)
void AdjustmentPage::place_cursor() { rows.place_cursor(choice); }

GUEST_FUNCTION(800982C0, AdjustmentPage::update)
void AdjustmentPage::update() {
    u32 buttons = repeater->buttons;
    // Buttons that moved the cursor aren't passed on, so one press can't both change the row and
    // act on it.
    if (buttons == 0 || rows.move_cursor(choice, buttons)) return;
    // Other results, such as the 0 of a band row, ask nothing of the page.
    switch (rows[u32(choice)]->call<Widget::vt::input>(buttons)) {
    case kLeave: return leave();
    case kRestoreDefaults: return restore_defaults();
    }
}

void AdjustmentPage::restore_defaults() {
    save_data->restore_adjustments();
    // The save data changed behind the rows' backs, so they must show their numbers anew.
    rows.refresh();
}

void AdjustmentPage::leave() {
    owner->tween_pictures(kDimmed, game_params->fade_frames);
    // The page stays until the owner's dimming list is empty and finishes after that; the tween is
    // therefore started first.
    actions.append_all({wait_until_empty(owner->dimming), finish_later(this)});
}
