#pragma once

#include "guest/display/model_instance_b.h"
#include "guest/display/rect_object.h"
#include "guest/kernel/framework_object.h"

// A picture that comes out of the dark and goes back into it.
struct SplashScreen : FrameworkObject {
    static constexpr Address kTable = 0x802427E0;

    Ptr<LockedList> fades;
    Ptr<ModelInstanceB> picture;
    Ptr<RectObject> ground;

    void construct();

private:
    LockedList* make_fade(Rgba from, Rgba to);
};
static_assert(sizeof(SplashScreen) == 124);
