#pragma once

#include "guest/kernel/framework_object.h"

struct ControllerInput;

// The menu behind the HOME button. While it is open, it runs in place of the game.
struct HomeMenu : FrameworkObject {
    u8 unused_a[11668];
    u8 closed;
    u8 unused_b[11];

    void construct(ControllerInput* input) {
        call_address<void, HomeMenu*, ControllerInput*>(0x8000E6B0, this, input);
    }
    void open() { call_address<void, HomeMenu*>(0x8000EE00, this); }
    u8 is_enabled() { return call_address<u8, HomeMenu*>(0x8000ECD0, this); }
    u8 is_allowed() { return call_address<u8, HomeMenu*>(0x8000ECF0, this); }
};
static_assert(sizeof(HomeMenu) == 11792 && offsetof(HomeMenu, closed) == 11780);

constexpr Global<Ptr<HomeMenu>> home_menu{0x8039A970};
