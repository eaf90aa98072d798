#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/menus/input_repeater.h"

struct StringLabel;
struct TextObject;

// The player enters a name letter by letter: left and right choose one, or the end. It is the player's name from then
// on, also when it was asked for a ranking.
struct TextBox : FrameworkObject {
    static constexpr Address kTable = 0x80245640;
    static constexpr u32 kMostLetters = 8;

    be_s32 locked;  // always 0
    be_u32 length;  // of the name
    be_u32 choice;  // among the letters; the last one is the end
    be_s32 blinking;
    Ptr<TextObject> letter, caret;
    Ptr<RemoteChannel> controls;
    Ptr<StringLabel> label;
    Ptr<InputRepeater> repeater;
    Ptr<GameString> name;

    void construct(StringLabel* label, RemoteChannel* controls, GameString* name);
    void update();

private:
    bool is_at_end();
    void read_buttons();
    void add_letter();
    void delete_letter();
    void move();
    void end();
    void show();
};
static_assert(sizeof(TextBox) == 152 && offsetof(TextBox, name) == 148);
