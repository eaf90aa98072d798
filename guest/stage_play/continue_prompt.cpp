/*
 * A countdown in frames that finishes at 0 or on the start button. It writes the answer for yes
 * alone, so the caller has to set it to no beforehand.
 */
#include "guest/stage_play/continue_prompt.h"

#include "guest/input/controller_input.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/captions.h"

namespace {

constexpr Text kQuestion{0x802432FC}, kNoSeconds{0x80398C10};
constexpr Constant<f32> kSecondsY{0x8039CBC8};

constexpr u32 kSecond = 60;

}  // namespace

void ContinuePrompt::construct(u8* answer_) {
    FrameworkObject::construct();
    vtable = kTable;
    answer = answer_;
    buttons = add_controls(&children);
    question = add_caption(this, create<TextObject>(kQuestion, kLargeFont, &current_draw_buffer_small), kCaptionY);
    seconds = add_caption(this, create<TextObject>(kNoSeconds, kLargeFont, &current_draw_buffer_small), kSecondsY);
    // 599 / 60 is 9, so the first number shown is 9 and each number stands for a full second.
    frames_left = 10 * kSecond - 1;
    is_new = 1;
}

GUEST_FUNCTION(8007B250, ContinuePrompt::update)
void ContinuePrompt::update() {
    is_new = 0;
    u32 before = frames_left;
    if (--frames_left == 0) return finish();
    // Compared as a whole below: two of these buttons pressed in the same frame match none of the
    // cases.
    u32 pressed = buttons->pressed() & (kStartButton | kConfirmButton | kCancelButton);
    if (pressed == kStartButton) {
        sound_interface->play_sound(kSoundStart);
        *answer = 1;
        return finish();
    }
    // 200 becomes 140, but 61 or less becomes 1, never 0: the unsigned count would wrap around at
    // the next decrement.
    if (pressed == kConfirmButton || pressed == kCancelButton)
        frames_left = frames_left > kSecond + 1 ? frames_left - kSecond : 1;
    // Sounds whenever the number changes, whether by waiting or by a button: 360 to 359 turns 6
    // into 5.
    if (frames_left / kSecond != before / kSecond) sound_interface->play_sound(kSoundRefused);
    seconds->set_number(s32(frames_left / kSecond), 1, 0);
}
