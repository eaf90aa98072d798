/*
 * Covers the screen with a light grey rectangle whose opacity comes from a table, one entry per
 * update, and finishes itself after the last.
 */
#include "guest/object_framework/screen_flash.h"

#include "guest/app/draw_commands.h"

namespace {

constexpr Table<u8> kAlpha{0x8039B96C};
constexpr u32 kFrames = 6;

}  // namespace

GUEST_FUNCTION(8001FFF0, ScreenFlash::construct)
void ScreenFlash::construct(s32 draw_key_) {
    FrameworkObject::construct();
    vtable = kTable;
    frame = 0;
    draw_key = draw_key_;
}

GUEST_FUNCTION(80020050, ScreenFlash::update)
void ScreenFlash::update() {
    // frame is 0 to 5 here: the sixth update counts it to 6 and finishes the flash.
    u8 alpha = kAlpha[frame];
    // An entry of zero draws nothing but still takes its frame.
    if (alpha != 0) draw_buffer_single->push_rect({{0, 0}, {640, 480}, {0xEF, 0xEF, 0xEF, alpha}}, draw_key);
    if (++frame >= kFrames) finish();
}

// The same destructors once more, for the tables of this file's classes.
GUEST_FUNCTION(800205C0, FrameworkObject::destroy)
GUEST_FUNCTION(80020460, TaskNode::destroy)
GUEST_FUNCTION(800204A0, TaskNode::destroy)
GUEST_FUNCTION(80020640, TaskNode::destroy)

GUEST_FUNCTION(80020680, pair_static_init<0x8039A650, 0x8039B974, 0x8039B908>)
