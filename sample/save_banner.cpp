#include "sample/picture.h"

namespace {

constexpr Paint kPlanet{rgb(0x70406C), rgb(0xC87890), rgb(0xFFD8A0), 14};

void draw_planet(Picture& picture, Point centre, f32 radius, f32 angle) {
    Shape ring = cut(ellipse(centre, radius * 1.9f, radius * 0.5f), ellipse(centre, radius * 1.6f, radius * 0.34f));
    picture.fill(turned(ring, centre, angle), rgb(0xD8A8C0));
    picture.fill(circle(centre, radius), rounded(kPlanet, radius * 0.6f));
}

void draw_comet(Picture& picture, Point head, f32 size) {
    Shape tail = polygon({head, head + Point{size * 5, -size * 2}, head + Point{size * 5, size * 0.2f}});
    picture.add(tail, faded(rgb(0x4880C0), 0.5f));
    picture.glow(head, size * 1.6f, rgb(0xC0E8FF));
}

}  // namespace

// What the console's data manager shows of a save: a picture, and four icons that take turns.
void make_save_banner(GameFiles& files) {
    Picture banner(192, 64, rgb(0x1C1438));
    draw_planet(banner, {146, 30}, 20, -12);
    draw_comet(banner, {28, 40}, 7);
    files.data("save_banner", texture_file({banner}));

    std::vector<Picture> icons;
    for (int i = 0; i < 4; ++i) {
        Picture icon(48, 48, rgb(0x1C1438));
        draw_planet(icon, {24, 24}, 13, f32(-18 + 8 * i));
        icons.push_back(icon);
    }
    files.data("save_icons", texture_file(icons));
}
