#pragma once

#include "guest/display/text_object.h"

struct RemoteChannel;
struct TextBox;

// Shows a text that lies elsewhere, such as a name that the player enters.
struct StringLabel : TextObject {
    static constexpr Address kTable = 0x80245CF8;

    Ptr<GameString> source;

    void construct(GameString* source);

    TextBox* create_text_box(RemoteChannel* controls);  // for the player to change it
    void refresh_text();                                // after it has changed
};
static_assert(sizeof(StringLabel) == 76);
