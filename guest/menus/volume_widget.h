#pragma once

#include "guest/menus/widget.h"

// How loud the music or everything else plays: the player hears it at once.
struct VolumeWidget : Widget {
    static constexpr Address kTable = 0x80244E28, kType = 0x80398F30;

    enum Channel : s32 { kMusic, kEffects };

    Ptr<TextObject> value_text;
    Ptr<be_s32> volume;
    be_s32 channel;

    void construct(const char* name, const Vec2i& place, be_s32* volume, s32 channel);

    void refresh();
    s32 input(u32 buttons);
    void show_help();
};
static_assert(sizeof(VolumeWidget) == 140);
