#pragma once

#include "guest/object_framework/simple_object.h"

// Lights that flare up in front of the scenery, one after the other, each at a place of its own.
struct DecorModelObject : SimpleObject {
    static constexpr Address kTable = 0x8023E198;

    Member state_function;

    void construct(PlayStage* owner);

    void update() { state_function.call(this); }
    void state_text();  // has their picture loaded
    void init();        // sets them off, and ends with the last
};
static_assert(sizeof(DecorModelObject) == 184);
