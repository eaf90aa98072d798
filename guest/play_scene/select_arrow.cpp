/*
 * Draws a glow and then the arrow at the same position, colour and scale, with the glow's alpha
 * swinging along a sine. Each draw moves the phase on, even while the arrow is hidden.
 */
#include "guest/play_scene/select_arrow.h"

#include <cmath>

namespace {

constexpr Constant<f32> kPi{0x8039CCF8}, kHalfTurn{0x8039CCFC};
constexpr Constant<f32> kMeanGlow{0x8039CD00}, kGlowSwing{0x8039CD04}, kFullGlow{0x8039CD08};

constexpr ImageRect kGlow{2, 80, 0, 24, 32, 12, 8, 0x10000000}, kArrow{2, 64, 0, 16, 16, 8, 8, 0};

u8 glowing(u8 alpha, u32 phase) {
    f32 angle = f32(phase) * kPi / kHalfTurn;
    f32 swing = f32(std::sin(f64(angle)));
    // The alpha swings around kMeanGlow / kFullGlow of its value. Mean plus swing must not exceed
    // kFullGlow, or a full alpha would overflow the byte.
    return u8(to_s32(std::nearbyint(f32(alpha) * (kMeanGlow + kGlowSwing * swing) / kFullGlow)));
}

}  // namespace

void SelectArrow::construct() {
    DrawObject::construct();
    vtable = kTable;
    phase = 0;
}

GUEST_FUNCTION(80088020, TaskNode::destroy)
GUEST_FUNCTION(80088160, TaskNode::destroy)

GUEST_FUNCTION(80087350, SelectArrow::draw)
void SelectArrow::draw() {
    if (!is_hidden()) {
        for (const ImageRect* image : {&kGlow, &kArrow}) {
            DrawCommand command;
            build_draw_command(&command, image);
            command.position = get_position();
            command.colour = get_colour();
            command.scale = get_scale();
            if (image == &kGlow) command.colour.alpha = glowing(command.colour.alpha, phase);
            current_draw_buffer_large->push_command(command, get_key());
        }
    }
    // At 8 degrees a draw, one swing takes 45 draws.
    phase += 8;
}
