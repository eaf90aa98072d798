/*
 * Runs a stage off the screen: a step ticks it, renders draw_buffer_single into a texture, empties
 * that buffer for the next step and queues a strip of the texture.
 */
#include "guest/play_scene/demo_window.h"

#include "guest/app/render_passes.h"
#include "guest/stage_play/play_stage.h"

constexpr ImageRect kWindow{kLayerSlotB, 16, 224, 608, 120, 0, 0, 0};

void DemoWindow::construct(PlayStage* stage_) {
    FrameworkObject::construct();
    vtable = kTable;
    stage = stage_;
}

GUEST_FUNCTION(80088060, FrameworkObject::destroy)
GUEST_FUNCTION(800880E0, FrameworkObject::destroy)

GUEST_FUNCTION(800878E0, DemoWindow::step)
void DemoWindow::step() {
    stage->tick();
    render_pass_with_copy(video_system, draw_buffer_single, &video_system->texture_slots[kLayerSlotB]);
    draw_buffer_single->reset();
    show_through_window(kWindow);
}

void show_through_window(const ImageRect& window) {
    DrawCommand command;
    build_draw_command(&command, &window);
    // A strip is shown where it is cut from: kWindow comes from 16, 224 and goes there.
    command.position = command.source;
    current_draw_buffer_large->push_command(command, 0);
}
