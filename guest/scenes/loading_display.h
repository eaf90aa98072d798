#pragma once

#include "guest/kernel/framework_object.h"

struct TextObject;

// What the player sees while the game's files are loaded.
struct LoadingDisplay : FrameworkObject {
    static constexpr Address kTable = 0x802427A0;

    Ptr<TextObject> text;

    void construct();

    void load_files();  // by a worker
};
static_assert(sizeof(LoadingDisplay) == 116);
