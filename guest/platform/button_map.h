#pragma once

#include "runtime/core/types.h"

// The buttons of one device as those of another.

struct ButtonPair {
    u32 from, to;
};

template<u32 n> constexpr u32 map_buttons(const ButtonPair (&map)[n], u32 held) {
    u32 buttons = 0;
    for (const ButtonPair& pair : map)
        if (held & pair.from) buttons |= pair.to;
    return buttons;
}
