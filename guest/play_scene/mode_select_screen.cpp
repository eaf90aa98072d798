/*
 * Lets the player go through the choices with up and down while a small stage plays the chosen
 * ship. construct() builds the parts, and update() then goes by phase: the first call starts the
 * music and loads the remaining textures, later ones read the buttons, and after a confirmation
 * close() leaves the screen. The parts share choice: move() changes it and then brings the list,
 * the demonstration and the texts into line. take_ship() hands the final choice on through
 * game_params.
 */
#include "guest/play_scene/mode_select_screen.h"

#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/data/text_table.h"
#include "guest/display/draw_actions.h"
#include "guest/display/rect_object.h"
#include "guest/display/screen_fader.h"
#include "guest/display/text_object.h"
#include "guest/display/wide_text_holder.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/platform/gx.h"
#include "guest/play_scene/choice_list.h"
#include "guest/play_scene/demo_window.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/play_scene/scripted_input.h"
#include "guest/play_scene/scrolling_backdrop.h"
#include "guest/play_scene/select_arrow.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_actions.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Text kSpriteFile{0x80243DFC}, kRowFile{0x80243E24}, kBackdropFile{0x80243E44};
constexpr Text kLabel{0x80243E14};
constexpr Table<Ptr<const char>> kTitles{0x80243DE8};
constexpr u32 kFirstSubtitle = 32, kFirstDescription = 37;  // messages

constexpr u32 kPowers = 6;
constexpr Table<be_u32[kPowers]> kGauges{0x80231540};  // of each choice
constexpr Table<ScriptedInput::Command> kDemonstration{0x80230FD0};

struct Panel {
    Vec2i place, size;  // the width 0 ends them
};
constexpr Table<Panel> kPanels{0x80230F70};
constexpr Rgba kPanelColour = 0x000000B2;

constexpr Constant<f32> kScale{0x8039CCB8}, kTypingSpeed{0x8039CCB8};
constexpr Constant<f32> kLabelX{0x8039CCB0}, kLabelY{0x8039CCB4};
constexpr Constant<f32> kTitleLeft{0x8039CCBC}, kTitleShiftX{0x8039CCC0}, kTitleTop{0x8039CCB8},
    kTitleShiftY{0x8039CCC4};
constexpr Constant<f32> kSubtitleMiddle{0x8039CCC8}, kHalfLetter{0x8039CCCC}, kSubtitleY{0x8039CCD0};
constexpr Constant<f32> kDescriptionX{0x8039CCD4}, kDescriptionY{0x8039CCC0};

constexpr Constant<f32> kArrowX{0x8039CCB0}, kArrowY[] = {{0x8039CD3C}, {0x8039CD40}};
constexpr Constant<f32> kArrowScale{0x8039CCB8}, kMirroredArrowScale{0x8039CCD8};
constexpr Constant<f32> kBumpX{0x8039CCDC}, kBumpY{0x8039CCCC};
constexpr Constant<f32> kBumpExponent{0x8039CCE8}, kReturnExponent{0x8039CCB8};

constexpr s32 kKey = 101, kPanelKey = 109;
constexpr u32 kPrevious = kUpButton, kNext = kDownButton;
constexpr u32 kMusic = 11;
constexpr s32 kWaitAfterChoice = 40;

}  // namespace

// The executable's initialiser table names it. What it sets is constant here.
static void mode_select_static_init() {}
GUEST_FUNCTION(800881A0, mode_select_static_init)

GUEST_FUNCTION(800859D0, ModeSelectScreen::construct)
void ModeSelectScreen::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    phase = kStarting;
    choice = 0;
    // The higher bit wins: unlocked 0 gives 3 choices, 1 gives 4, and 2 or 3 give 5.
    choices = save_data->unlocked & 2 ? 5 : save_data->unlocked & 1 ? 4 : 3;
    screen_fader->fade_in(game_params->fade_frames);
    video_system->load_texture_file(0, kSpriteFile, kGXTlutRGB5A3);
    channel = add_controls(&children);

    // This already uses choice for the ship and the gauge, so choice is set above.
    add_demonstration();
    add_texts();
    list = create<ChoiceList>();
    children.append(list);
    description = create<WideTextHolder>();
    description->set_position(kDescriptionX, kDescriptionY);
    children.append(description);
    add_arrows();
    // The texts, the description and both arrows must exist by now, because this fills or hides
    // them.
    show_choice();
    add_panels();
    children.append(create<ScrollingBackdrop>());
}

GUEST_FUNCTION(80086710, ModeSelectScreen::destroy)
void* ModeSelectScreen::destroy(s32 flag) {
    sound_interface->stop_music();
    // The stage isn't among the children: DemoWindow only ticks it. So it has to be deleted here.
    delete_node(stage);
    return FrameworkObject::destroy(flag);
}

void ModeSelectScreen::add_demonstration() {
    input = create<ScriptedInput>();
    children.append(input);
    // The two need each other. The stage is made with the input's channel, so the input comes
    // first and learns its player afterwards.
    stage = create<PlayStage>(input->channel(0));
    input->player = stage->player();
    children.append(create<DemoWindow>(stage));
    stage->player()->change_ship(choice);
    fill_gauge();
    // The script starts last, when the ship and the gauge are those of the choice.
    input->start(kDemonstration.begin());
}

void ModeSelectScreen::add_texts() {
    auto add = [&](const char* text, u8 font, DrawTarget* target) {
        auto* object = create<TextObject>(text, font, target);
        object->set_scale(kScale);
        object->set_key(kKey);
        children.append(object);
        return object;
    };
    TextObject* label = add(kLabel, kLargeFont, nullptr);
    // Taking off the size of the text makes the given point its far corner, so the label ends
    // there.
    label->set_position(Vec2{kLabelX, kLabelY} - label->layout());
    // Title and subtitle are empty until show_choice() fills them.
    title = add("", kSmallFont, &current_draw_buffer_large);
    title->set_position(Vec2{kTitleLeft + kTitleShiftX, kTitleTop + kTitleShiftY});
    subtitle = add("", kSmallFont, &current_draw_buffer_large);
    subtitle->set_position(Vec2{kSubtitleMiddle, kSubtitleY});
}

void ModeSelectScreen::add_arrows() {
    for (u32 i : times(u32(std::size(arrows)))) {
        arrows[i] = create<SelectArrow>();
        // The arrows differ only in place and in vertical scale.
        arrows[i]->set_scale(Vec2{kArrowScale, i == 0 ? kMirroredArrowScale : kArrowScale});
        arrows[i]->set_position(Vec2{kArrowX, kArrowY[i]});
        arrows[i]->set_key(kKey);
        children.append(arrows[i]);
    }
}

void ModeSelectScreen::add_panels() {
    // The table has no count; the loop relies on a last panel with width 0.
    for (const Panel* panel = kPanels.begin(); panel->size.x != 0; ++panel) {
        auto* rect = create<RectObject>(panel->place, panel->size, kPanelColour);
        rect->set_key(kPanelKey);
        children.append(rect);
    }
}

GUEST_FUNCTION(800867C0, ModeSelectScreen::update)
void ModeSelectScreen::update() {
    switch (phase) {
    case kStarting: return start();
    // Other buttons are masked out first, so holding or pressing one of them doesn't spoil a
    // choice. What is left must be exactly one button to match a case.
    case kChoosing: return choose(channel->pressed() & (kPrevious | kNext | kStartButton | kConfirmButton));
    case kClosing: return close();
    }
}

void ModeSelectScreen::start() {
    sound_interface->play_music(kMusic);
    video_system->load_texture_file(1, kRowFile, kGXTlutRGB5A3);
    video_system->load_texture_file(2, kBackdropFile, kGXTlutRGB5A3);
    // The phase changes at once, so the music and the files are started a single time.
    phase = kChoosing;
}

// Two buttons in one frame do nothing.
void ModeSelectScreen::choose(u32 pressed) {
    switch (pressed) {
    case kPrevious:
        // The choices don't wrap around: the first and the last one are the ends.
        if (choice > 0) move(-1);
        break;
    case kNext:
        if (choice + 1 < choices) move(1);
        break;
    case kStartButton:
    case kConfirmButton: confirm(); break;
    }
}

void ModeSelectScreen::move(s32 direction) {
    // Both are unsigned, so -1 works by wrapping: 2 + 0xFFFFFFFF is 1. choose() has checked the
    // range, which keeps choice from going below 0.
    choice = choice + u32(direction);
    list->scroll_to(s32(choice));
    bump_arrow(direction < 0 ? 0 : 1, f32(direction));
    stage->restore_player_setup();
    fill_gauge();
    // The script begins again from its first command, so each choice is shown from the start.
    input->start(kDemonstration.begin());
    stage->player()->change_ship(choice);
    show_choice();
    sound_interface->play_sound(kSoundMove);
}

void ModeSelectScreen::bump_arrow(u32 arrow, f32 direction) {
    // Both moves use the fixed place of rest and not where the arrow is now. A bump that begins
    // during another one thus still ends at the right place.
    Vec2 rest{kArrowX, kArrowY[arrow]};
    // The direction is -1 or 1, so the two arrows jump to opposite sides, 8 frames out and 4 back.
    Vec2 displaced = rest + Vec2{kBumpX, kBumpY} * direction;
    children.append(sequence({make_move_action(arrows[arrow], rest, displaced, 8, kBumpExponent),
                              make_move_action(arrows[arrow], displaced, rest, 4, kReturnExponent)}));
}

void ModeSelectScreen::fill_gauge() {
    GaugeRow* gauge = stage->gauge_row;
    gauge->clear_items();
    for (u32 item : kGauges[choice]) gauge->add_item(item);
    // The saved copy must be replaced too, or restore_items() would bring back the powers of an
    // earlier choice. The pictures follow with the gauge's next rebuild().
    gauge->save_items();
}

void ModeSelectScreen::show_choice() {
    // Each choice has a message in both groups: choice 2 takes 34 for the subtitle and 39 for the
    // description.
    GameString name = text_get(kFirstSubtitle + choice);
    description->set_message(kFirstDescription + choice, &current_draw_buffer_large, kTypingSpeed, kScale);
    title->set_text(kTitles[choice]);
    subtitle->set_text(name.c_str());
    // The subtitle is centred by counting letters of equal width: 10 letters start 10 half letters
    // left of the middle. Only x changes.
    subtitle->set_position(Vec2{kSubtitleMiddle - kHalfLetter * f32(name.size()), subtitle->get_position().y});
    // An arrow is shown only if there is a choice on its side. With 3 choices, choice 2 hides the
    // second arrow.
    if (choice == 0) arrows[0]->hide();
    else arrows[0]->show();
    if (choice + 1 < choices) arrows[1]->show();
    else arrows[1]->hide();
}

void ModeSelectScreen::confirm() {
    for (SelectArrow* arrow : arrows) arrow->hide();
    // The wait goes into the same list as the actions of close(), ahead of them.
    actions.append(wait(kWaitAfterChoice));
    sound_interface->play_sound(kSoundConfirm);
    // From here on update() no longer reads the buttons, so the choice can't change any more.
    phase = kClosing;
}

void ModeSelectScreen::close() {
    take_ship(choice);
    // Picture and music fade over the same number of frames, and finish_later() follows the wait
    // for the fader.
    s32 frames = game_params->fade_frames;
    screen_fader->fade_out(frames);
    actions.append_all(
        {sound_interface->make_fade_music_action(frames), screen_fader->make_wait_node(), finish_later(this)});
}

void take_ship(u32 kind) {
    GameParams& params = game_params;
    for (u32 i : times(kPowers)) params.gauge_items[i] = s32(kGauges[kind][i]);
    // The six powers fill the entries 0 to 5, and the entry after them is set to 0.
    params.gauge_items[kPowers] = 0;
    params.ship_kind = s32(kind);
}
