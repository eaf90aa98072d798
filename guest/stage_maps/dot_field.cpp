/*
 * Draws a field of small dots that drift to the left and come back in at the right. The dots live
 * in a fixed array, and draw both paints and moves them, so the field advances once for each draw.
 * Positions, speeds and colours come from the game's shared random generator, so a change in when
 * or how often dots are scattered alters what later users draw from it.
 */
#include "guest/stage_maps/dot_field.h"

#include "guest/kernel/mt_random.h"
#include "runtime/core/loops.h"

namespace {

constexpr Constant<f32> kZero{0x8039CBE8};
constexpr Constant<f32> kBottom{0x8039CC4C}, kRight{0x8039CC50}, kFastest{0x8039CC54}, kSlowest{0x8039CC58};
constexpr Constant<f32> kLeft{0x8039CC5C};
constexpr Constant<f32> kNewTop{0x8039CC2C}, kNewBottom{0x8039CC60}, kNewRight{0x8039CC64};
constexpr Vec2 kSize{2, 2};

f32 random_between(f32 lo, f32 hi) { return random_generator->next_float(lo, hi); }

// Recorded plays count on the order of the draws.
void scatter(DotField::Dot& dot, f32 top, f32 bottom, f32 left, f32 right) {
    dot.position.y = random_between(top, bottom);
    dot.position.x = random_between(left, right);
    dot.velocity = {random_between(kFastest, kSlowest), kZero};
    dot.colour = random_generator->next_u32();
}

}  // namespace

GUEST_FUNCTION(80082F70, DotField::construct)
void DotField::construct(s32 key_, StageMap* map_) {
    DrawObject::construct();
    map = map_;
    vtable = kTable;
    set_key(key_);
    // Sets the bit of each dot, so that all of them take part.
    for (be_u32& word : active) word = 0xFFFFFFFF;
    // The first dots are spread over the whole width; later ones enter beyond the right edge.
    for (Dot& dot : each(dots)) scatter(dot, kZero, kBottom, kZero, kRight);
}

GUEST_FUNCTION(800830C0, DotField::destroy)
void* DotField::destroy(s32 flag) { return TaskNode::destroy(flag); }

// Dots that can't be seen don't move.
GUEST_FUNCTION(80083100, DotField::draw)
void DotField::draw() {
    u8 alpha = get_colour().alpha;
    if (alpha == 0) return;
    s32 key_ = get_key();
    for (u32 i : times(u32(std::size(dots)))) {
        // One bit for each dot: dot 37 is bit 5 of word 1.
        if (!(active[i / 32] >> i % 32 & 1)) continue;
        Dot& dot = dots[i];
        Rgba colour_ = dot.colour;
        // The dot's own alpha is scaled by that of the field: 200 under 128 gives 100.
        colour_.alpha = u8(colour_.alpha * alpha / 255);
        current_draw_buffer_large->push_rect({dot.position, kSize, colour_}, key_);
        dot.position += dot.velocity;
        if (dot.position.x < kLeft) scatter(dot, kNewTop, kNewBottom, kRight, kNewRight);
    }
}
