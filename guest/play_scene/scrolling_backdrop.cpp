/*
 * Covers the screen with two tiled layers that scroll without a visible end. The backdrop's step
 * adds a drift to each layer's position and wraps it, and each layer's draw finds its first tile
 * from that position and pushes one command per repeat.
 */
#include "guest/play_scene/scrolling_backdrop.h"

#include "guest/kernel/heap.h"

#include <cmath>

namespace {

constexpr Constant<f32> kScale{0x8039CCB8};
constexpr Constant<f32> kZero{0x8039CCDC};
constexpr Constant<f32> kFrontDrift{0x8039CD0C}, kBackDrift{0x8039CD10};  // a frame
constexpr Constant<f32> kPeriod{0x8039CD04};                              // after it the pictures lie as before

constexpr s32 kKey = 110;
constexpr s32 kScreenWidth = 640, kScreenHeight = 480;
constexpr ImageRect kImages[] = {{2, 0, 0, 32, 32, 0, 0, 0x10000000}, {2, 32, 0, 32, 32, 0, 0, 0}};

s32 nearest(f32 x) { return to_s32(std::nearbyint(x)); }

// The first tile's place, at most one tile before the screen.
f32 start_of_tiles(f32 place, f32 size) {
    while (place > kZero) place -= size;
    while (place < -size) place += size;
    // The result lies from -size to 0. With a size of 64, 100 becomes -28 and -100 becomes -36,
    // while 0 stays. The size must be above 0, or the loops would not end.
    return place;
}

}  // namespace

void BackdropTile::construct(const ImageRect& image) {
    DrawObject::construct();
    vtable = kTable;
    set_scale(kScale);
    build_draw_command(&command, &image);
}

// The tiles are shown twice as large as they are in the texture.
GUEST_FUNCTION(80087DC0, BackdropTile::draw)
void BackdropTile::draw() {
    Vec2 place = get_position(), scale_ = get_scale();
    s32 left = nearest(start_of_tiles(place.x, scale_.x * command.size.x));
    s32 top = nearest(start_of_tiles(place.y, scale_.y * command.size.y));
    // Tiles are spaced at twice the picture's size, whereas their start wraps at scale times size,
    // so the scale has to stay 2 for the two to agree. A size of 32 gives steps of 64, at most 11
    // columns and 9 rows.
    s32 width = 2 * nearest(command.size.x), height = 2 * nearest(command.size.y);
    command.colour = get_colour();
    command.scale = scale_;
    for (s32 y = top; y < kScreenHeight; y += height) {
        for (s32 x = left; x < kScreenWidth; x += width, irq_check()) {
            command.position = {f32(x), f32(y)};
            current_draw_buffer_large->push_command(command, get_key());
        }
    }
}

void ScrollingBackdrop::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    for (u32 i : times(u32(std::size(layers)))) {
        layers[i] = create<BackdropTile>(kImages[i]);
        layers[i]->set_position(kZero, kZero);
        layers[i]->set_key(kKey);
        children.append(layers[i]);
    }
}

GUEST_FUNCTION(80087650, ScrollingBackdrop::step)
void ScrollingBackdrop::step() {
    // The order matches layers: the first drifts on both axes by the same amount, the second on y
    // alone.
    const Vec2 drifts[] = {{kFrontDrift, kFrontDrift}, {kZero, kBackDrift}};
    for (u32 i : times(u32(std::size(layers)))) {
        Vec2 place = layers[i]->get_position() + drifts[i];
        // A place exactly at the period wraps too. Subtracting the period instead of setting 0
        // keeps the fraction, so the movement doesn't jerk. Nothing wraps at the lower end, which
        // suits drifts that aren't negative.
        if (!(place.x < kPeriod)) place.x -= kPeriod;
        if (!(place.y < kPeriod)) place.y -= kPeriod;
        layers[i]->set_position(place);
    }
}
