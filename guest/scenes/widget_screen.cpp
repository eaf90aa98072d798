#include "guest/scenes/widget_screen.h"

#include "guest/display/text_object.h"
#include "guest/input/controller_buttons.h"
#include "guest/kernel/runtime_library.h"
#include "guest/online/online_services.h"

constexpr Constant<f32> kPairX{0x8039CE5C}, kPairY{0x8039CE30};

GUEST_FUNCTION(800A31A0, WidgetScreen::destroy)
void* WidgetScreen::destroy(s32 flag) {
    __destroy_arr(names, 10);
    widgets.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(800A3080, MemberCallJob::destroy)
GUEST_FUNCTION(800A30F0, ScreenJob::run)

GUEST_FUNCTION(800A3060, RequestWaitNode::update)
void RequestWaitNode::update() { if (!services->busy) finish(); }

static void screen_file_static_init() {
    screen_float_pair = {kPairX, kPairY};
    screen_anchor = {56, 448};
    screen_row_positions[0] = {40, 284};
    screen_row_positions[1] = {40, 456};
}
GUEST_FUNCTION(800A35A0, screen_file_static_init)

// A widget's answer to the buttons newly pressed: -1 closes the screen.
static s32 close_when_confirmed(Object*, u32 pressed) { return pressed & kConfirmButton ? -1 : 0; }
GUEST_FUNCTION(800A2DB0, close_when_confirmed)

// What the screens' tables hold besides.
GUEST_FUNCTION(800A2D60, TaskNode::nothing)
GUEST_FUNCTION(800A2DA0, TaskNode::nothing)
GUEST_FUNCTION(800A3360, TaskNode::destroy)
GUEST_FUNCTION(800A3130, TextObject::destroy)
GUEST_FUNCTION(800A3260, FrameworkObject::destroy)
GUEST_FUNCTION(800A32E0, FrameworkObject::destroy)
GUEST_FUNCTION(800A33A0, FrameworkObject::destroy)
GUEST_FUNCTION(800A3420, FrameworkObject::destroy)
GUEST_FUNCTION(800A34A0, FrameworkObject::destroy)
GUEST_FUNCTION(800A3520, FrameworkObject::destroy)
