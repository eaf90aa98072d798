/*
 * Moves a stage map on by a frame, and passes its scroll position and colours to its layers.
 * update steps the map's objects, then the dot field, the speed ramp and the background; the
 * background needs a dot field, from which it takes its brightness. A ramp is started by
 * set_speed, moved on by step_ramp and closed by end_ramp, and a ramp_frames other than 0 marks it
 * as running.
 */
#include "guest/display/draw_actions.h"
#include "guest/stage_maps/definition_job.h"
#include "guest/stage_maps/dot_field.h"
#include "guest/stage_maps/stage_map.h"
#include "guest/stage_maps/tile_layer.h"

namespace {

constexpr Constant<f32> kZero{0x8039CBE8}, kBackgroundScale{0x8039CC08}, kBackgroundSpeed{0x8039CC0C};

constexpr s32 kBackgroundKey = 37, kBackgroundWidth = 640;  // on the screen, where it repeats itself
constexpr u32 kBackgroundSlot = 15;
constexpr Rgba kBlack = 0x000000FF, kClear = 0xFFFFFF00;

}  // namespace

GUEST_FUNCTION(8007F4E0, StageMap::update)
void StageMap::update() {
    objects->tick();
    if (dot_field) dot_field->tick();
    if (ramp_frames != 0) step_ramp();
    if (dot_field) draw_background();
}

GUEST_FUNCTION(8007F920, StageMap::scroll_pos)
GUEST_FUNCTION(8007FEA0, StageMap::scroll_speed)
GUEST_FUNCTION(8007F930, StageMap::set_offset)

GUEST_FUNCTION(8007F8B0, StageMap::update_positions)
void StageMap::update_positions(const Vec2& place) {
    scroll = place;
    for (TileLayer* layer : layers) layer->scroll = scroll;
}

GUEST_FUNCTION(8007FEB0, StageMap::set_speed)
void StageMap::set_speed(u32 frames, f32 speed_) {
    if (frames == 0) return end_ramp(speed_);
    // Starts from the speed of the moment, so a ramp that replaces another doesn't jump.
    ramp_start = speed;
    ramp_end = speed_;
    ramp_frames = frames;
    ramp_elapsed = 0;
}

void StageMap::step_ramp() {
    // From 1 to 3 in 4 frames gives 1.5, 2 and 2.5, then the end value itself, free of rounding.
    if (++ramp_elapsed >= ramp_frames) return end_ramp(ramp_end);
    speed = ramp_start + (ramp_end - ramp_start) * f32(ramp_elapsed) / f32(ramp_frames);
}

void StageMap::end_ramp(f32 speed_) {
    speed = speed_;
    ramp_start = ramp_end = kZero;
    ramp_frames = ramp_elapsed = 0;
}

// As bright as its dots.
void StageMap::draw_background() {
    Vec2i place = floored(background_scroll);
    ImageRect image{kBackgroundSlot, 0, 0, 320, 240, 0, 0, 0};
    DrawCommand command;
    build_draw_command(&command, &image);
    command.scale = {kBackgroundScale, kBackgroundScale};
    // The dots' alpha becomes a shade of grey with full alpha, so the picture darkens instead of
    // turning transparent.
    u8 shade = dot_field->get_colour().alpha;
    command.colour = Rgba(shade, shade, shade, 255);
    // At 700 the pictures start at -60 and 580; at 0 a single one fills the width.
    for (s32 x = -(place.x % kBackgroundWidth); x < kBackgroundWidth; x += kBackgroundWidth) {
        command.position = {f32(x), f32(place.y)};
        current_draw_buffer_large->push_command(command, kBackgroundKey);
    }
    current_draw_buffer_large->push_rect({{0, 16}, {640, 464}, kBlack}, kBackgroundKey);
    background_scroll.x += kBackgroundSpeed;
}

GUEST_FUNCTION(8007FF30, StageMap::make_layer_fade)
LockedList* StageMap::make_layer_fade(Rgba from, Rgba to, u32 frames, f32 exponent) {
    bool hides = to == kBlack || to == kClear;
    LockedList* fades = make_parallel_list(1);
    for (TileLayer* layer : layers) {
        // A fade that hides would first show such a layer in the colour it starts from.
        if (hides && layer->get_colour().alpha == 0) continue;
        fades->append(make_colour_tween(layer, from, to, s32(frames), exponent));
    }
    return fades;
}

GUEST_FUNCTION(80080090, StageMap::set_layer_colour)
void StageMap::set_layer_colour(const Rgba& colour_) {
    for (TileLayer* layer : layers) layer->set_colour(colour_);
}

GUEST_FUNCTION(8007FDE0, StageMap::make_definition_job)
DefinitionJob* StageMap::make_definition_job(const char* path) { return create<DefinitionJob>(this, path); }
