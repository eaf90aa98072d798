#include "vi.h"

#include "runtime/core/threads.h"
#include "runtime/shell/display.h"
#include "runtime/shell/input.h"

#include <chrono>
#include <cstdlib>
#include <map>
#include <thread>
#include <utility>

namespace {

constexpr Address kRetrace = 0xCC002000;  // stands for the event
constexpr f64 kRetracesPerSecond = 59.94;

using Clock = std::chrono::steady_clock;

struct Output {
    Address frame_buffer = 0;
    bool black = false;
};

Output next;                                                   // as the game sets it
bool flushed;                                                  // next counts from the next retrace on
std::map<Address, std::shared_ptr<GpuPicture>> frame_buffers;  // what was copied into them

std::atomic<bool> retrace_posted;  // for the game to notice it; a retrace it misses is lost

f64 retraces_per_second() {
    static const char* setting = std::getenv("VI_HZ");
    static const f64 chosen = setting ? std::atof(setting) : 0;
    return (chosen > 0 ? chosen : kRetracesPerSecond) * play_speed();
}

// Whether a retrace has passed without a new frame. Fast-forward may be as slow as the console.
bool is_late() {
    static Clock::time_point last = Clock::now();
    Clock::time_point now = Clock::now();
    f64 seconds = std::chrono::duration<f64>(now - std::exchange(last, now)).count();
    return seconds * std::min(retraces_per_second(), kRetracesPerSecond) > 1.5;
}

void on_retrace() {
    retrace_posted = false;
    if (std::exchange(flushed, false)) {
        display_show(next.black ? nullptr : frame_buffers[next.frame_buffer], is_late());
    }
    thread_wake(kRetrace);
}

void run_clock() {
    for (Clock::time_point time = Clock::now();;) {
        time += std::chrono::duration_cast<Clock::duration>(std::chrono::duration<f64>(1 / retraces_per_second()));
        time = std::max(time, Clock::now());
        std::this_thread::sleep_until(time);
        if (!retrace_posted.exchange(true)) interrupt_post(on_retrace);
    }
}

}  // namespace

void VIInit() {
    static bool clock_runs;
    if (!std::exchange(clock_runs, true)) std::thread(run_clock).detach();
}

void VIConfigure(const GXRenderModeObj*) {}
u32 VIGetTvFormat() { return 0; }
u32 VIGetScanMode() { return 2; }
u32 VIGetNextField() { return 0; }

void VISetNextFrameBuffer(void* frame_buffer) { next.frame_buffer = address_of(frame_buffer); }
void VISetBlack(u32 black) { next.black = black; }
void VIFlush() { flushed = true; }
void VIWaitForRetrace() { thread_sleep(kRetrace); }

void vi_fill_frame_buffer(void* frame_buffer, std::shared_ptr<GpuPicture> picture) {
    frame_buffers[address_of(frame_buffer)] = std::move(picture);
}

std::shared_ptr<GpuPicture> vi_newest_frame() { return frame_buffers[next.frame_buffer]; }
