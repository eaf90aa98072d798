#include "guest/app/render_passes.h"
#include "guest/stage_maps/stage_map.h"
#include "guest/stage_maps/tile_layer.h"
#include "runtime/gx/screen.h"
#include "tests/support/no_driver.h"
#include "tests/support/plain_textures.h"

#include <benchmark/benchmark.h>

// A map's frame, from its cells to OpenGL, whose calls do nothing here: six layers, all of them fading to another
// texture, with no two tiles that could be joined. Items are cells on the screen.

namespace {

constexpr u32 kLayers = 6;

TileLayer* make_layer(StageMap* map, u32 number, s32 width, s32 height) {
    auto* layer = create<TileLayer>(map, number, 0u, u8(255), Vec2{1, 1}, u8(0));
    layer->width = width, layer->height = height;
    layer->cells = static_cast<be_u16*>(game_new_array(u32(width * height) * 2));
    for (s32 i = 0; i < width * height; ++i) layer->cells[i] = u16(1 + i * 7 % 4000);
    layer->scroll = {f32(width * 8 - 313), f32(height * 8 - 229)};
    return layer;
}

}  // namespace

static void BM_tile_layers(benchmark::State& state) {
    open_plain_textures();
    auto* buffer = create<DrawCommandBuffer>(0x140000);
    current_draw_buffer_large = buffer;
    auto* map = static_cast<StageMap*>(game_new(sizeof(StageMap)));
    for (u32 i = 0; i < kLayers; ++i)
        map->layers.push_back(make_layer(map, i, s32(state.range(0)), s32(state.range(1))));
    leave_out_driver();
    for (auto _ : state) {
        buffer->reset();
        for (TileLayer* layer : map->layers) {
            layer->set_texture(layer->texture + 1, 2, 0);
            layer->draw();
        }
        render_pass(video_system, buffer);
        screen.draw();
    }
    gl::load();
    state.SetItemsProcessed(state.iterations() * buffer->count);
    state.counters["commands"] = f64(u32(buffer->count));
    for (TileLayer* layer : map->layers) layer->destroy(1);
    buffer->destroy(1);
}
BENCHMARK(BM_tile_layers)->Args({80, 60})->Args({640, 480})->Unit(benchmark::kMillisecond);
