#include "guest/app/render_passes.h"
#include "runtime/gx/screen.h"
#include "tests/support/no_driver.h"
#include "tests/support/plain_textures.h"

#include <benchmark/benchmark.h>

#include <random>

// Buffers as the game fills them; the last count is the most that the one for sprites holds.

namespace {

std::mt19937 random(1);

void fill(DrawCommandBuffer* buffer, u32 count) {
    buffer->reset();
    for (u32 i = 0; i < count; ++i) {
        ImageRect image{
            random() % kPlainTextures, 16, 16, 16, 16, 8, 8, random() % 8 ? 0 : random() % 6 << kBlendShift};
        DrawCommand command;
        build_draw_command(&command, &image);
        command.position = {f32(random() % 640), f32(random() % 480)};
        if (random() % 4 == 0) command.rotation = f32(random() % 360);
        buffer->push_command(command, s32(random() % 200));
    }
}

// Each round sorts anew: an order that is sorted already, or learnt by the processor, would take less time.
void mix(DrawCommandBuffer* buffer) {
    for (auto* entry = +buffer->index; entry != buffer->index_end; ++entry) entry->key = s32(random() % 200);
    buffer->sorted = 0;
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
        mix(pushed);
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
    open_plain_textures();
    auto* buffer = create<DrawCommandBuffer>(0x80000);
    fill(buffer, u32(state.range(0)));
    leave_out_driver();
    for (auto _ : state) {
        mix(buffer);
        render_pass(video_system, buffer);
        screen.draw();
    }
    gl::load();
    per_command(state);
    buffer->destroy(1);
}
BENCHMARK(BM_render_pass)->RangeMultiplier(3)->Range(9, 7281)->Complexity(benchmark::oNLogN);
