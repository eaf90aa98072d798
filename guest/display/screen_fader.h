#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/lists.h"

struct RectObject;

// Lies over the whole picture and darkens it, or gives it any colour.
struct ScreenFader : TaskNode {
    static constexpr Address kTable = 0x80243BB8;

    Ptr<LockedList> fades;
    Ptr<RectObject> cover;

    void construct();  // clear
    void* destroy(s32 flag);

    void update();

    // Each takes the place of the fade that is under way. 0 frames: at once; fade_in takes one frame.
    void fade_out(s32 frames);
    void fade_in(s32 frames);
    void fade_to(const Rgba& from, const Rgba& to, s32 frames);

    // Fades for the caller's own list of actions. They start when that runs them, whatever the fader is doing.
    LockedList* make_fade(const Rgba& from, const Rgba& to, s32 frames);
    LockedList* make_fade_from_clear(s32 frames);  // to black
    LockedList* make_fade_from_black(s32 frames);
    TaskNode* make_wait_node();  // done when no fade is under way
};
static_assert(sizeof(ScreenFader) == 24);

constexpr Global<Ptr<ScreenFader>> screen_fader{0x8039A864};  // there as long as the play scene is
