#pragma once

#include "guest/kernel/framework_object.h"

struct SaveManager : FrameworkObject {
    u8 unused[8];

    void construct() { call_address<void, SaveManager*>(0x800AEED0, this); }
};
static_assert(sizeof(SaveManager) == 120);

constexpr Global<Ptr<SaveManager>> save_manager{0x8039A5E0};
