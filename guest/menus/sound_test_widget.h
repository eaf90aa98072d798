#pragma once

#include "guest/menus/widget.h"

// The player listens to the game's music, as far as it has been heard in play, or to its sounds.
struct SoundTestWidget : Widget {
    static constexpr Address kTable = 0x80244DD0, kType = 0x80398F28;

    enum Kind : s32 { kMusic, kEffects };

    Ptr<TextObject> value_text;
    Ptr<be_s32> number;
    be_s32 kind;
    be_u32 allowed;  // music: a bit for each piece

    void construct(const char* name, const Vec2i& place, be_s32* number, s32 kind);
    void* destroy(s32 flag);

    void refresh();
    s32 input(u32 buttons);
    void show_help();

private:
    void play_music(u32 buttons);
    void step_music(s32 direction);
    void play_effects(u32 buttons);
};
static_assert(sizeof(SoundTestWidget) == 144);
