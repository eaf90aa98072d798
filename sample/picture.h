#pragma once

#include "guest/data/palette_manager.h"
#include "sample/files.h"

#include <array>
#include <functional>

// Drawing tools for the sample's pictures. Everything is made of shapes lit from the upper left; sprites take their
// colours from one palette, so that the game's colour tables can change all of them.

struct Point {
    f32 x, y;

    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
    friend Point operator*(Point a, f32 k) { return {a.x * k, a.y * k}; }
};

Point turned(Point point, f32 degrees);  // clockwise on the screen

f32 noise(u32 seed, u32 number);  // below 1, and the same each time

struct Colour {
    f32 red, green, blue, alpha = 1;
};

constexpr Colour rgb(u32 code) {
    return {f32(code >> 16 & 255) / 255, f32(code >> 8 & 255) / 255, f32(code & 255) / 255};
}
constexpr Colour faded(Colour colour, f32 alpha) { return {colour.red, colour.green, colour.blue, alpha}; }
Colour mix(Colour a, Colour b, f32 part);

// A shape is the distance from any point to its edge, negative inside, and a box that holds all of it.
struct Shape {
    std::function<f32(Point)> distance;
    Point low, high;

    f32 operator()(Point point) const { return distance(point); }
};

Shape circle(Point centre, f32 radius);
Shape ellipse(Point centre, f32 width, f32 height);
Shape box(Point corner, f32 width, f32 height, f32 rounding = 0);
Shape line(Point from, Point to, f32 width);
Shape polygon(std::vector<Point> corners, f32 rounding = 0);
Shape ring(Point centre, f32 radius, f32 width);
Shape joined(std::vector<Shape> shapes);
Shape cut(Shape shape, Shape hole);
Shape grown(Shape shape, f32 by);
Shape moved(Shape shape, Point by);
Shape turned(Shape shape, Point about, f32 degrees);
Shape mirrored(Shape shape, f32 height);  // top and bottom change places at this height

// A surface: its colours from shadow to light, and how far in from the edge it is rounded.
struct Paint {
    Colour dark, middle, light;
    f32 bevel = 3;
};
Paint rounded(Paint paint, f32 bevel);
Paint mixed(const Paint& a, const Paint& b, f32 part);

class Picture {
public:
    Picture(int width, int height, Colour ground = {0, 0, 0, 0})
        : width(width), height(height), pixels(std::size_t(width * height), ground) {}

    int width, height;
    std::vector<Colour> pixels;
    Point origin{0, 0};  // where shapes have their zero point

    Colour& at(int x, int y) { return pixels[std::size_t(y * width + x)]; }
    Colour at(int x, int y) const { return pixels[std::size_t(y * width + x)]; }

    void fill(const Shape& shape, const Paint& paint);
    void fill(const Shape& shape, Colour colour);
    void glow(Point centre, f32 radius, Colour colour);  // light added, fading outwards
    void add(const Shape& shape, Colour colour);         // light added
    void outline(Colour colour);                         // around what is drawn, one pixel wide
    void paste(const Picture& picture, int x, int y);
    Picture part(int x, int y, int width, int height) const;
};

SourceColour source_colour(Colour colour);

// The 256 colours of all sprites: 16 rows from dark to light. Entry 0 is transparent.
using Palette = std::array<SourceColour, 256>;
const Palette& sprite_palette();

Bytes bitmap_8(const Picture& picture);   // with the sprite palette; transparent below half opacity
Bytes bitmap_own(const Picture& picture); // with a palette of its own, for at most 255 colours
Bytes bitmap_4(const Picture& picture);   // opacity as 16 greys
Bytes bitmap_24(const Picture& picture);
Bytes texture_file(const std::vector<Picture>& pictures);  // 16-bit colours with opacity

// Letters. All of ASCII is there; anything else shows as a question mark.
Shape letter(char c, Point corner, f32 step, f32 width);  // strokes over a grid of 5 by 8 points
Shape text_shape(const std::string& text, Point corner, f32 step, f32 width);
constexpr f32 text_width(std::size_t letters, f32 step) { return (f32(letters) * 6 - 1) * step; }
void draw_small_letter(Picture& picture, char c, int x, int y);  // white in a cell of 8 by 8
constexpr int kTinyAdvance = 5;
void draw_tiny_text(Picture& picture, const std::string& text, int x, int y);  // white capitals, five pixels high
