/*
 * Steps a number and plays the music or sound it stands for, with kind deciding which of the two
 * the row is for. Input keeps the buttons that matter to that kind, passes them to play_music or
 * play_effects and refreshes the number. Destroying the row stops the music, so a piece started
 * here does not outlast it.
 */
#include "guest/menus/sound_test_widget.h"

#include "guest/input/controller_buttons.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_interface.h"

#include <algorithm>

constexpr Text kAtFirst{0x80399048};
constexpr s32 kValueX = 256;  // from the row's place
constexpr u32 kHelp = 2;      // of the music; the next one is about sounds

// Bits 0 to 14, so these pieces can be chosen even if never played. Up to kLastMusic only 15, 16
// and 17 depend on the saved data.
constexpr u32 kKnownMusic = 0x7FFF;
constexpr s32 kLastMusic = 17, kMostSteps = 10;
constexpr s32 kLastEffect = 88;
constexpr u32 kSides = kLeftButton | kRightButton;

GUEST_FUNCTION(800954C0, SoundTestWidget::construct)
void SoundTestWidget::construct(const char* name_, const Vec2i& place_, be_s32* number_, s32 kind_) {
    Widget::construct(name_, place_);
    vtable = kTable;
    number = number_;
    kind = kind_;
    allowed = kind == kMusic ? save_data->played_music | kKnownMusic : 0xFFFFFFFF;
    value_text = add_text(kAtFirst, place);
    call<vt::refresh>();
}

GUEST_FUNCTION(8009BB90, SoundTestWidget::destroy)
void* SoundTestWidget::destroy(s32 flag) {
    sound_interface->stop_music();
    return Widget::destroy(flag);
}

GUEST_FUNCTION(80095730, SoundTestWidget::refresh)
void SoundTestWidget::refresh() {
    value_text->set_position(place + Vec2i{kValueX, 0});
    value_text->set_number(*number, 3, 0);
}

GUEST_FUNCTION(8009B8A0, SoundTestWidget::input)
s32 SoundTestWidget::input(u32 buttons) {
    if (kind == kMusic) play_music(buttons & (kSides | kConfirmButton | kCancelButton));
    else play_effects(buttons & (kSides | kConfirmButton));
    call<vt::refresh>();
    return 0;
}

void SoundTestWidget::play_music(u32 buttons) {
    switch (buttons) {
    case kLeftButton: return step_music(-1);
    case kRightButton: return step_music(1);
    case kConfirmButton: return sound_interface->play_music(u32(*number));
    case kCancelButton: return sound_interface->stop_music();
    }
}

// To the next piece that may be heard, unless too many others lie before it.
void SoundTestWidget::step_music(s32 direction) {
    s32 piece = *number;
    for (s32 steps = 0; steps < kMostSteps; ++steps) {
        // At an end the clamp keeps trying the same piece until the steps run out. With 15 to 17
        // barred, a step right from 14 stays at 17 for the remaining tries, and the number is
        // still 14 afterwards.
        piece = std::clamp(piece + direction, 0, kLastMusic);
        if (allowed >> piece & 1) {
            *number = piece;
            return;
        }
    }
}

void SoundTestWidget::play_effects(u32 buttons) {
    // Confirm has to come alone to play: together with a side it neither plays nor steps.
    if (buttons == kConfirmButton) {
        sound_interface->stop_all_effects();
        // Numbers count from kSoundMove, so 0 plays that sound itself. The last one, 88, is an
        // exception and stands for the scroll alarm.
        sound_interface->play_sound(*number == kLastEffect ? u32(kSoundScrollAlarm) : kSoundMove + u32(*number));
    } else if (!(buttons & kConfirmButton)) {
        step(*number, 0, kLastEffect, buttons);
    }
}

GUEST_FUNCTION(8009B740, SoundTestWidget::show_help)
void SoundTestWidget::show_help() { help_holder->show_message(kind == kMusic ? kHelp : kHelp + 1); }

GUEST_FUNCTION(8009B730, TaskNode::nothing)
