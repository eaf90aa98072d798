#include "guest/data/read_error_screen.h"

#include "guest/app/game_app.h"
#include "guest/app/render_passes.h"
#include "guest/data/text_table.h"
#include "guest/display/glyph_rows.h"
#include "guest/kernel/power.h"
#include "guest/menus/text_element.h"
#include "guest/platform/os.h"
#include "guest/platform/vi.h"
#include "guest/saves/save_manager.h"

constexpr u32 kBufferSize = 512 << 10;
constexpr u32 kMessage = 31;
constexpr s32 kLayer = -150;
constexpr Address kNoWaking = 0x800A6590;  // what a thread waits for that isn't to run again

bool read_error_requested;

namespace {

// Everything it draws with comes from the executable: no file can be trusted now, and the error may have come before
// the game's own set-up.
[[noreturn]] void show() {
    auto* buffer = create<DrawCommandBuffer>(kBufferSize);
    current_draw_buffer_small = buffer;
    build_glyph_rows();
    video_system->load_texture_data(kWideFontSlot, kWideFontPicture.begin(), kGXTlutRGB5A3);
    text_table_fill();
    TextElement* element = nullptr;
    while (!power_requested) {
        video_begin_frame(video_system);
        buffer->reset();
        if (!element) element = create<TextElement>(text_get(kMessage), kLayer, 1);
        element->tick();
        render_pass(video_system, buffer);
        video_end_frame(video_system);
        VIWaitForRetrace();
    }
    if (save_manager) save_manager->keep_data();
    system_shutdown();
}

}  // namespace

GUEST_FUNCTION(800A6590, read_error_screen)
void read_error_screen(const char* path) {
    OSReport("%s can't be read", path);
    if (thread_number(thread_current()) == 1) show();
    read_error_requested = true;
    for (;;) thread_sleep(kNoWaking);
}

void read_error_screen_if_requested() {
    if (read_error_requested) show();
}
