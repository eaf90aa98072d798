#include "display.h"

#include "input.h"
#include "runtime/core/log.h"
#include "runtime/gx/screen.h"
#include "settings.h"
#include "sharpness.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace {

SDL_Window *window, *game_window;  // the game's context needs a window too; it stays hidden
SDL_GLContext context, game_context;
GLuint reading;  // the framebuffer through which frames are read
bool fullscreen;
std::atomic<PictureSize> window_size, picture_size;  // kept by the window's thread
GLint largest_texture;
Sharpness sharpness;

struct Shot {
    u64 number;
    std::shared_ptr<GpuPicture> frame;
};

std::mutex mutex;  // guards what the others leave for the presenter
std::condition_variable something_new, shots_saved;
bool outdated;  // what the window shows
std::shared_ptr<GpuPicture> newest;
u64 frame_number;
std::vector<Shot> shots;

u64 number_from_environment(const char* name) {
    const char* text = std::getenv(name);
    return text ? std::strtoull(text, nullptr, 10) : 0;
}

const u64 shot_every = number_from_environment("SHOT_EVERY"), end_frame = number_from_environment("END_FRAME");

// The largest picture of the right shape that fits.
PictureSize fit(PictureSize space) {
    s32 across = g_cfg.widescreen ? 16 : 4, down = g_cfg.widescreen ? 9 : 3;
    s32 width = std::clamp((space.height * across + down / 2) / down, 1, std::max(space.width, 1));
    return {width, std::clamp((width * down + across / 2) / across, 1, std::max(space.height, 1))};
}

// -> where in the window; y counts from its bottom
SDL_Rect draw_frame(GpuPicture* frame) {
    PictureSize space = window_size, size = fit(space);
    s32 x = (space.width - size.width) / 2, y = (space.height - size.height) / 2;
    gl::Clear(GL_COLOR_BUFFER_BIT);
    if (frame) {
        gl::WaitSync(frame->drawn, 0, GL_TIMEOUT_IGNORED);
        gl::BindFramebuffer(GL_READ_FRAMEBUFFER, reading);
        gl::FramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, frame->texture, 0);
        gl::BlitFramebuffer(0, 0, frame->size.width, frame->size.height, x, y + size.height, x + size.width, y,
                            GL_COLOR_BUFFER_BIT, GL_LINEAR);
        gl::DeleteSync(std::exchange(frame->shown, gl::FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0)));
    }
    return {x, y, size.width, size.height};
}

void save(const Shot& shot) {
    SDL_Rect place = draw_frame(shot.frame.get());
    std::size_t row = std::size_t(place.w) * 3;
    std::vector<u8> pixels(row * place.h);
    gl::BindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    gl::PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl::ReadPixels(place.x, place.y, place.w, place.h, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
    const char* chosen = std::getenv("SHOT_DIR");
    std::string folder = chosen ? chosen : ".";
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    char name[40];
    std::snprintf(name, sizeof name, "/frame_%06llu.ppm", static_cast<unsigned long long>(shot.number));
    std::string path = folder + name;
    FILE* file = std::fopen(path.c_str(), "wb");
    if (!file) return log_line("[sdl] can't write %s", path.c_str());
    std::fprintf(file, "P6\n%d %d\n255\n", place.w, place.h);
    for (s32 y = place.h; y-- > 0;) std::fwrite(&pixels[y * row], 1, row, file);
    std::fclose(file);
}

s32 times_of_window() {
    constexpr s32 kWidth = kWholeScreen.width, kHeight = kWholeScreen.height;
    return std::min((picture_size.load().height + kHeight - 1) / kHeight, largest_texture / kWidth);
}

void outdate() {
    std::lock_guard lock(mutex);
    outdated = true;
    something_new.notify_one();
}

void present() {
    std::unique_lock lock(mutex);
    something_new.wait(lock, [] { return outdated; });
    outdated = false;
    std::shared_ptr<GpuPicture> frame = newest;
    std::vector<Shot> due = std::exchange(shots, {});
    u64 number = frame_number;
    lock.unlock();

    for (const Shot& shot : due) save(shot);
    shots_saved.notify_one();
    if (end_frame && number >= end_frame) quit(kQuit);
    draw_frame(is_looked_at(number) ? frame.get() : nullptr);
    SDL_GL_SwapWindow(window);
}

void measure_window() {
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) return;
    PictureSize size;
    SDL_GL_GetDrawableSize(window, &size.width, &size.height);
    window_size = size;
    picture_size = fit(size);
}

void set_fullscreen(bool on) {
    fullscreen = on;
    SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    SDL_ShowCursor(on ? SDL_DISABLE : SDL_ENABLE);
}

[[noreturn]] void fail_start(const char* what) { fail(kStartFailure, "[sdl] %s: %s", what, SDL_GetError()); }

// Without a display SDL draws where nobody sees it. That counts only for those who ask for it.
bool is_display_wanted() {
    std::string driver = SDL_GetCurrentVideoDriver();
    const char* wanted = SDL_GetHint("SDL_VIDEODRIVER");  // SDL before 2.0.22 has no constant for it
    return driver != "offscreen" || (wanted && std::string(wanted).find(driver) != std::string::npos);
}

SDL_Window* open_window(s32 width, s32 height, u32 flags) {
    SDL_Window* opened = SDL_CreateWindow("Kestrix Ostrale", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                          height, SDL_WINDOW_OPENGL | flags);
    if (!opened) fail_start("no window with OpenGL can be opened");
    return opened;
}

// How high the title bar is, the system tells only once the window is open, and Wayland never.
void leave_room_for_title_bar(const SDL_Rect& desktop) {
    SDL_PumpEvents();
    int height, top = 0, bottom = 0;
    SDL_GetWindowSize(window, nullptr, &height);
    SDL_GetWindowBordersSize(window, &top, nullptr, &bottom, nullptr);
    if (SDL_GetCurrentVideoDriver() == std::string("wayland")) top = desktop.h / 10;  // a guess that includes panels
    if (height + top + bottom <= desktop.h) return;
    PictureSize size = fit({desktop.w, desktop.h - top - bottom});
    SDL_SetWindowSize(window, size.width, size.height);
    SDL_SetWindowPosition(window, desktop.x + (desktop.w - size.width) / 2, desktop.y + top);
}

SDL_GLContext create_context(SDL_Window* for_window) {
    SDL_GLContext created = SDL_GL_CreateContext(for_window);
    if (!created && !std::getenv("LIBGL_ALWAYS_SOFTWARE")) {  // as on most small ARM boards: Mesa can draw itself
        ::setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
        quit_and_restart();
    }
    if (!created) fail_start("the game needs a graphics driver with OpenGL 3.3");
    return created;
}

}  // namespace

void display_open() {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail_start("no display (SDL_VIDEODRIVER=offscreen plays without)");
    if (!is_display_wanted())
        fail(kStartFailure, "[sdl] there is no display to open a window on: SDL_VIDEODRIVER=offscreen plays without");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);

    SDL_Rect desktop;
    if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) desktop = {0, 0, 1 << 14, 1 << 14};
    s32 height = std::min(480 * g_cfg.window_scale, desktop.h);
    PictureSize size = fit({desktop.w, height});
    window = open_window(size.width, size.height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    leave_room_for_title_bar(desktop);
    context = create_context(window);
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
    game_window = open_window(1, 1, SDL_WINDOW_HIDDEN);
    game_context = create_context(game_window);
    gl::load();
    gl::GetIntegerv(GL_MAX_TEXTURE_SIZE, &largest_texture);
    SDL_GL_MakeCurrent(game_window, nullptr);
    SDL_StopTextInput();  // or an input method keeps letters for itself
    if (g_cfg.fullscreen) set_fullscreen(true);
    measure_window();
}

void display_run() {
    // The presenter may wait for the display; events can't, the game wants them in its next frame.
    std::thread([] {
        if (SDL_GL_MakeCurrent(window, context) != 0) fail_start("the window can't be drawn to");
        SDL_GL_SetSwapInterval(g_cfg.vsync);
        gl::GenFramebuffers(1, &reading);
        for (;;) present();
    }).detach();
    for (SDL_Event event; SDL_WaitEvent(&event);) {
        if (event.type == SDL_QUIT) return;
        input_event(event);
        if (g_cfg.fullscreen != fullscreen) {
            set_fullscreen(g_cfg.fullscreen);
            ::setenv("FULLSCREEN", fullscreen ? "1" : "0", 1);  // for the process after a restart
        }
        if (event.type != SDL_WINDOWEVENT) continue;
        if (event.window.event == SDL_WINDOWEVENT_CLOSE) return;  // SDL_QUIT waits for the hidden window as well
        measure_window();
        outdate();
    }
    fail_start("no events");
}

void display_use_game_context() {
    if (SDL_GL_MakeCurrent(game_window, game_context) != 0) fail_start("the game can't draw");
}

PictureSize display_picture_size() { return picture_size; }

PictureSize display_drawing_size() {
    s32 times = std::min(times_of_window(), sharpness.most);
    return {kWholeScreen.width * times, kWholeScreen.height * times};
}

void display_show(std::shared_ptr<GpuPicture> frame, bool late) {
    constexpr std::size_t kMostUnsaved = 8;
    if (!shot_every) sharpness.judge(late, times_of_window());  // saved pictures are alike on every machine
    std::unique_lock lock(mutex);
    if (end_frame && frame_number == end_frame) return;
    ++frame_number;
    if (shot_every && frame_number % shot_every == 0) {
        shots_saved.wait(lock, [] { return shots.size() < kMostUnsaved; });
        shots.push_back({frame_number, frame});
    }
    newest = std::move(frame);
    lock.unlock();
    outdate();
}

u64 display_frame_number() {
    std::lock_guard lock(mutex);
    return frame_number;
}
