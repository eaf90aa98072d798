#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/framework_object.h"

struct PlayStage;

// Runs the stage of a demonstration and shows a strip of it.
struct DemoWindow : FrameworkObject {
    static constexpr Address kTable = 0x80244028;

    Ptr<PlayStage> stage;  // whoever made it deletes it

    void construct(PlayStage* stage);

    void step();
};
static_assert(sizeof(DemoWindow) == 116);

void show_through_window(const ImageRect& window);  // what a texture of the screen's size has there
