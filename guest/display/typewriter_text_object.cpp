/*
 * Shows a growing part of its text and moves through phases: a starting delay, typing, then either
 * staying or holding and fading out. draw() is the clock: each visible call blinks the cursor,
 * advances the phase by one step and draws, so hiding the text pauses everything. One countdown
 * serves the start, the letters and the hold in turn.
 */
#include "guest/display/typewriter_text_object.h"

#include "runtime/core/convert.h"

constexpr Constant<f32> kInvisible{0x8039CEA8}, kFullOpacity{0x8039CEB8}, kFadeStep{0x8039CEC8};
constexpr s32 kStartDelay = 30, kLetterDelay = 2;

GUEST_FUNCTION(800A94A0, TypewriterTextObject::construct)
void TypewriterTextObject::construct(const char* text_, u8 font_, DrawTarget* target_, s32 hold_frames_) {
    TextObject::construct(text_, font_, target_);
    vtable = kTable;
    // Taken once: a later set_text() doesn't change how many letters are typed.
    length = text.size();
    phase = kWaiting;
    blink = typed = 0;
    hold_frames = hold_frames_;
    countdown = kStartDelay;
    letter_delay = kLetterDelay;
    opacity = kFullOpacity;
    glow_opacity = kInvisible;
}

GUEST_FUNCTION(800A95E0, TypewriterTextObject::draw)
void TypewriterTextObject::draw() {
    if (is_hidden()) return;
    if (phase == kEnded) return finish();
    blink = (blink + 1) % 8;
    // Cut before advance(), so a letter typed in this update appears in the next.
    GameString shown = text.substr(0, typed);
    if (blink < 4) shown += '_';
    advance();
    Rgba colour_ = get_colour();
    u8 alpha = colour_.alpha;
    for (f32 factor : {f32(opacity), f32(glow_opacity)}) {
        // The glow starts out invisible, so normally only the first pass draws.
        if (!(factor > kInvisible)) continue;
        colour_.alpha = u8(to_s32(alpha * factor));
        draw_glyphs(shown.c_str(), get_position(), colour_);
    }
}

void TypewriterTextObject::advance() {
    if (phase == kWaiting) {
        // Typing begins in the same update, with the countdown at 0: after 30 waiting updates the
        // 31st types the first letter.
        if (countdown == 0) phase = kTyping;
        else --countdown;
    }
    if (phase == kTyping) {
        type();
    } else if (phase == kHolding) {
        if (countdown == 0) fade();
        else --countdown;
    }
}

void TypewriterTextObject::type() {
    // With a delay of 2 the countdown goes 2, 1, 0, so a letter comes every third update. After
    // the last letter one more delay passes before the phase changes.
    if (countdown-- != 0) return;
    countdown = letter_delay;
    if (typed < length) {
        ++typed;
    } else if (hold_frames == 0) {
        phase = kStaying;
    } else {
        countdown = hold_frames;
        phase = kHolding;
    }
}

void TypewriterTextObject::fade() {
    // Moves towards invisible from either side. The last piece, a step or less, is taken whole,
    // and the next visible draw() finishes the node.
    f32 left = opacity - kInvisible;
    if (left > kFadeStep) {
        opacity -= kFadeStep;
    } else if (left < -kFadeStep) {
        opacity += kFadeStep;
    } else {
        opacity = kInvisible;
        phase = kEnded;
    }
}
