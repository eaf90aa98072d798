#include "guest/app/render_passes.h"
#include "guest/kernel/heap.h"
#include "runtime/gx/screen.h"
#include "tests/support/no_driver.h"
#include "tests/support/offscreen.h"

#include <benchmark/benchmark.h>

#include <random>
#include <utility>

// Buffers as the game fills them; the last count is the most that the large one holds.

namespace {

constexpr u32 kTextures = 12;

void open_video() {
    static bool open = false;
    if (std::exchange(open, true)) return;
    open_offscreen_display();
    create<VideoSystem>();
    auto* bitmap = static_cast<u8*>(game_new_array(54 + 1024 + 256 * 256));
    bitmap[19] = 1, bitmap[23] = 1, bitmap[28] = 8;  // 256 x 256, 8 bits
    for (u32 slot = 0; slot < kTextures; ++slot) video_system->load_texture_data(slot, bitmap, kGXTlutRGB5A3);
    game_delete_array(bitmap);
}

void fill(DrawCommandBuffer* buffer, u32 count) {
    std::mt19937 random(1);
    buffer->reset();
    for (u32 i = 0; i < count; ++i) {
        ImageRect image{random() % kTextures, 16, 16, 16, 16, 8, 8, random() % 8 ? 0 : random() % 6 << kBlendShift};
        DrawCommand command;
        build_draw_command(&command, &image);
        command.position = {f32(random() % 640), f32(random() % 480)};
        if (random() % 4 == 0) command.rotation = f32(random() % 360);
        buffer->push_command(command, s32(random() % 200));
    }
}

void per_command(benchmark::State& state) {
    state.SetItemsProcessed(state.iterations() * state.range(0));
    state.SetComplexityN(state.range(0));
}

}  // namespace

static void BM_push_and_sort(benchmark::State& state) {
    auto* buffer = create<DrawCommandBuffer>(0x80000);
    auto* pushed = create<DrawCommandBuffer>(0x80000);
    fill(pushed, u32(state.range(0)));
    for (auto _ : state) {
        buffer->reset();
        pushed->copy_into(buffer, {0, 0});
        buffer->sort();
    }
    per_command(state);
    buffer->destroy(1);
    pushed->destroy(1);
}
BENCHMARK(BM_push_and_sort)->RangeMultiplier(3)->Range(9, 7281)->Complexity(benchmark::oNLogN);

// Sorted, prepared and handed to OpenGL, whose calls do nothing here.
static void BM_render_pass(benchmark::State& state) {
    open_video();
    auto* buffer = create<DrawCommandBuffer>(0x80000);
    fill(buffer, u32(state.range(0)));
    leave_out_driver();
    for (auto _ : state) {
        buffer->sorted = 0;
        render_pass(video_system, buffer);
        screen.draw();
    }
    gl::load();
    per_command(state);
    buffer->destroy(1);
}
BENCHMARK(BM_render_pass)->RangeMultiplier(3)->Range(9, 7281)->Complexity(benchmark::oNLogN);
