/*
 * Draws grids of tiles as draw commands, either straight to the screen or by way of a shared
 * texture. Each frame draw advances a cross-fade and the palette cycle, then draw_tiles computes a
 * CellWindow from scroll, parallax and shake, and push_grid emits the visible cells. The same
 * push_grid serves the screen, the texture and the plain TileGridView; TilePlaces and the table of
 * mirror flags hold what differs between them.
 */
#include "guest/stage_maps/tile_layer.h"

#include "guest/app/render_passes.h"
#include "guest/data/palette_manager.h"
#include "guest/kernel/heap.h"
#include "guest/stage_maps/stage_map.h"
#include "runtime/core/convert.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<f32> kStill{0x8039CBE8};
constexpr Constant<f32> kScale{0x8039CC08}, kTileSize{0x8039CC24}, kTileMiddle{0x8039CC28};
constexpr Constant<f32> kOffscreenScale{0x8039CBFC}, kOffscreenWidth{0x8039CC18}, kOffscreenHeight{0x8039CC1C};
constexpr Constant<f64> kPalettePeriod{0x8039CC10};
constexpr Table<be_u32> kMirrorFlags{0x80230D80};
constexpr be_u32 kNoMirrorFlags[4]{};

constexpr s32 kPalettes = 32;
constexpr s32 kSheetColumns = 64, kLongestRun = 16;
constexpr u32 kCommandSize = 72;  // in a buffer
// Room for one command per cell of the window, 31 * 41 * 72 = 91512 bytes, which is enough even
// when no tiles can be joined.
constexpr u32 kOffscreenBuffer = CellWindow::kRows * CellWindow::kColumns * kCommandSize;

struct TileGrid {
    const be_u16* cells;
    s32 width, height;
};

// Where the middle of the first tile is drawn, how far away the next ones are, and how large they are.
struct TilePlaces {
    f32 x, y, distance, scale;

    static TilePlaces on_screen(const CellWindow& window) {
        return {f32(window.x), f32(window.y), CellWindow::kCellSize, kScale};
    }
    // The scroll within a cell is left out here; draw_offscreen applies it to the finished
    // picture.
    static TilePlaces off_screen() { return {kTileMiddle, kTileMiddle, kTileSize, kOffscreenScale}; }
};

// Tiles that lie side by side in the grid and in the texture are drawn as one piece.
s32 run_length(const be_u16* cells, s32 room) {
    // A run must not pass the end of a texture row, where the next number lies at the left again:
    // cells 62, 63, 64 give a run of 2. This limit also keeps the sum below from carrying out of
    // the 12 bits of the number.
    s32 longest = std::min({room, kLongestRun, kSheetColumns - cells[0] % kSheetColumns});
    s32 length = 1;
    while (length < longest && cells[length] == cells[0] + length) ++length;
    return length;
}

// Draws what the window shows of a grid. The look has what all tiles share.
void push_grid(DrawCommandBuffer* target, s32 key, const TileGrid& grid, const CellWindow& window,
               const TilePlaces& places, DrawCommand look, const be_u32* mirror_flags) {
    if (!grid.cells || grid.width <= 0 || grid.height <= 0) return;
    // Columns are clipped to the grid while rows wrap around. A window wholly beside the grid has
    // start >= end and draws nothing.
    s32 start = std::max(window.column, 0), end = std::min(window.column + CellWindow::kColumns, grid.width);
    // Brings rows above the grid into range too: row -2 of 30 becomes 28.
    s32 row = (window.row % grid.height + grid.height) % grid.height;
    u32 flags = look.flags;
    f32 tile_size = kTileSize;
    // The pivot stays in the first tile however long a piece is, so the position below is that of
    // the first tile alone.
    look.pivot = {kTileMiddle, kTileMiddle};
    look.scale = {places.scale, places.scale};
    look.rotation = kStill;
    for (u32 i : times(CellWindow::kRows)) {
        const be_u16* cells = grid.cells + row * grid.width;
        for (s32 column = start, length; column < end; column += length) {
            u32 cell = cells[column], number = cell & 0xFFF;
            // Set before the test for an empty cell, because the loop advances by it.
            length = 1;
            if (number == 0) continue;
            look.flags = flags | mirror_flags[cell >> 14];
            // Mirroring a piece as a whole would also reverse the order of its tiles, so tiles
            // mirrored across are drawn singly.
            if (!(look.flags & kMirrorX)) length = run_length(cells + column, grid.width - column);
            look.position = {places.x + f32(column - window.column) * places.distance,
                             places.y + f32(i) * places.distance};
            look.size = {f32(length) * tile_size, tile_size};
            look.source = {f32(number % kSheetColumns) * tile_size, f32(number / kSheetColumns) * tile_size};
            target->push_command(look, key);
        }
        if (++row == grid.height) row = 0;
    }
}

}  // namespace

CellWindow::CellWindow(Vec2 scroll) {
    s32 left = to_s32(std::floor(scroll.x)), top = to_s32(std::floor(scroll.y));
    // Shift and mask round downwards for negative positions as well. A left of 37 gives column 2
    // and x = 8 - 5 = 3; a left of -5 gives column -1 and x = 8 - 11 = -3.
    column = left >> 4, row = top >> 4;
    x = kCellSize / 2 - (left & 15), y = kCellSize / 2 - (top & 15);
}

GUEST_FUNCTION(80080110, TileLayer::construct)
void TileLayer::construct(StageMap* owner_, u32 texture_, u32 flags_, u8 opacity_, const Vec2& parallax_, u8 tag_) {
    DrawObject::construct();
    vtable = kTable;
    owner = owner_;
    // While this is null draw_tiles returns at once; width and height count only together with
    // cells.
    cells = nullptr;
    texture = texture_;
    scroll = {kStill, kStill};
    flags = flags_;
    opacity = opacity_;
    parallax = parallax_;
    tag = tag_;
    hidden = offscreen = fading = 0;
    palette_base = kOwnPalette;
    palette = 0;
    palette_phase = palette_speed = kStill;
}

GUEST_FUNCTION(800801D0, TileLayer::destroy)
void* TileLayer::destroy(s32 flag) {
    game_delete_array(cells);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(80080240, TileLayer::hide)
GUEST_FUNCTION(80080250, TileLayer::show)
GUEST_FUNCTION(800816A0, TileLayer::set_offscreen)
GUEST_FUNCTION(800816B0, TileLayer::tiles)

GUEST_FUNCTION(800816C0, TileLayer::set_texture)
void TileLayer::set_texture(u32 texture_, u32 frames, s32 delay) {
    fading = frames != 0;
    // A call during a fade starts again from the texture still in place; 0 frames end a running
    // fade.
    if (fading) fade_count = 0, fade_texture = texture_, fade_length = frames, fade_delay = delay;
    else texture = texture_;
}

// The new texture comes first, so that it ends on top of the old one.
GUEST_FUNCTION(80080260, TileLayer::draw)
void TileLayer::draw() {
    if (fading) step_fade();
    if (palette_base != kOwnPalette) step_palette();
    draw_tiles(texture, get_colour());
}

void TileLayer::step_fade() {
    if (fade_delay > 0) {
        // The delay uses up whole frames before the count starts. A fade_length of 4 then gives
        // alpha 63, 127 and 191, and on the fourth frame the textures are swapped, in time for
        // draw to show the new one in full.
        --fade_delay;
    } else if (++fade_count < fade_length) {
        Rgba colour = get_colour();
        colour.alpha = u8(fade_count * 255 / fade_length);
        draw_tiles(fade_texture, colour);
    } else {
        texture = fade_texture;
        fading = 0;
    }
}

// Up through the palettes, and back.
void TileLayer::step_palette() {
    palette_phase = f32(std::fmod(f64(f32(palette_phase + palette_speed)), kPalettePeriod));
    s32 step = to_s32(palette_phase);
    // Steps 0 to 31 go up and 32 to 63 come down, so step 40 gives palette 23 and both end
    // palettes last for two steps.
    palette = u32(palette_base + (step < kPalettes ? step : 2 * kPalettes - 1 - step));
}

GUEST_FUNCTION(800803A0, TileLayer::draw_tiles)
void TileLayer::draw_tiles(u32 sheet, const Rgba& colour) {
    if (!cells) return;
    // Comes before the test of hidden, as the shared texture is rendered in either case. The sheet
    // and colour passed in are not used on this path.
    if (offscreen) return draw_offscreen();
    DrawCommand look{.flags = flags, .texture = sheet, .colour = colour};
    look.colour.alpha = u8(colour.alpha * opacity / 255);
    if (hidden || look.colour.alpha == 0) return;
    if (palette_base != kOwnPalette) look.palette = palette_manager->convert(palette);
    CellWindow shown = window();
    push_grid(current_draw_buffer_large, get_key(), {cells, width, height}, shown, TilePlaces::on_screen(shown), look,
              kMirrorFlags.begin());
}

// All layers share one texture, and it is shown after everything has been drawn into it. So all of them look like the
// last one, hidden or not, and a cross-fade shows nothing of the new texture before its end.
void TileLayer::draw_offscreen() {
    render_offscreen();
    if (hidden) return;
    CellWindow shown = window();
    constexpr s32 kMiddle = CellWindow::kCellSize / 2;
    DrawCommand picture{
        .texture = kLayerSlotB,
        .position = {f32(shown.x - kMiddle), f32(shown.y - kMiddle)},
        .size = {kOffscreenWidth, kOffscreenHeight},
        .source = {kStill, kStill},
        .pivot = {kStill, kStill},
        .scale = {kScale, kScale},
        .rotation = kStill,
        .colour = 0xFFFFFFFF,
    };
    current_draw_buffer_large->push_command(picture, get_key());
}

GUEST_FUNCTION(80080C20, TileLayer::render_offscreen)
void TileLayer::render_offscreen() {
    auto* buffer = create<DrawCommandBuffer>(kOffscreenBuffer);
    DrawCommand look{.flags = flags, .texture = texture, .colour = get_colour()};
    // Opacity replaces the alpha of the layer's colour here, whereas draw_tiles multiplies the
    // two.
    look.colour.alpha = opacity;
    push_grid(buffer, get_key(), {cells, width, height}, window(), TilePlaces::off_screen(), look,
              kMirrorFlags.begin());
    render_pass_with_copy(video_system, buffer, &video_system->texture_slots[kLayerSlotB]);
    buffer->destroy(1);
}

CellWindow TileLayer::window() {
    // Shake is not scaled by parallax, so it moves near and far layers by the same whole pixels:
    // scroll 100, parallax 0.5 and shake 3.7 give 50 - 3 = 47.
    return CellWindow(
        {scroll.x * parallax.x - std::floor(owner->shake.x), scroll.y * parallax.y - std::floor(owner->shake.y)});
}

GUEST_FUNCTION(80081180, TileGridView::draw)
void TileGridView::draw() {
    if (is_hidden()) return;
    DrawCommand look{.texture = 1, .colour = get_colour()};
    CellWindow window(scroll);
    // The size is read from the map, so map must be set and cells must hold as many entries as the
    // map's grid.
    push_grid(current_draw_buffer_large, get_key(), {cells, map->width, map->height}, window,
              TilePlaces::on_screen(window), look, kNoMirrorFlags);
}
