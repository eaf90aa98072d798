#include "sample/picture.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace {

f32 length(Point p) { return std::sqrt(p.x * p.x + p.y * p.y); }
f32 dot(Point a, Point b) { return a.x * b.x + a.y * b.y; }
f32 unit(f32 x) { return std::clamp(x, 0.0f, 1.0f); }

// How far outside a box a point lies at least; below 0 inside.
f32 outside(Point p, Point low, Point high) {
    return std::max(std::max(low.x - p.x, p.x - high.x), std::max(low.y - p.y, p.y - high.y));
}

Point nearest_on_line(Point p, Point from, Point to) {
    Point way = to - from;
    f32 square = dot(way, way);
    return square == 0 ? from : from + way * unit(dot(p - from, way) / square);
}

void blend(Colour& ground, Colour colour, f32 cover) {
    f32 alpha = colour.alpha * cover, together = alpha + ground.alpha * (1 - alpha);
    if (together > 0) ground = faded(mix(ground, colour, alpha / together), together);
}

void add_light(Colour& ground, Colour light, f32 cover) {
    f32 k = light.alpha * cover;
    ground.red = unit(ground.red + light.red * k);
    ground.green = unit(ground.green + light.green * k);
    ground.blue = unit(ground.blue + light.blue * k);
}

template<class Draw> void each_pixel(Picture& picture, const Shape& shape, Draw draw) {
    Point low = shape.low + picture.origin, high = shape.high + picture.origin;
    int left = std::max(int(std::floor(low.x)) - 1, 0), top = std::max(int(std::floor(low.y)) - 1, 0);
    int right = std::min(int(std::ceil(high.x)) + 1, picture.width);
    int bottom = std::min(int(std::ceil(high.y)) + 1, picture.height);
    for (int y = top; y < bottom; ++y) {
        for (int x = left; x < right; ++x) {
            Point p = Point{f32(x) + 0.5f, f32(y) + 0.5f} - picture.origin;
            f32 distance = shape(p), cover = unit(0.5f - distance);
            if (cover > 0) draw(picture.at(x, y), p, distance, cover);
        }
    }
}

// Shadows of every row lean towards night blue, lights towards warm white.
constexpr u32 kRowColours[16] = {
    0x8C93A8, 0x5A86C8, 0x3C6CE0, 0x30B4E0, 0x28C0A0, 0x3CB454, 0x9CCC3C, 0xF0CC38,
    0xF08830, 0xE04838, 0xE04880, 0xB458D8, 0x7858D0, 0x946848, 0xC8A070, 0xFF9420,
};

int nearest_entry(Colour colour) {
    static const std::vector<u8> entries = [] {
        std::vector<u8> table(1 << 15);
        const Palette& palette = sprite_palette();
        for (int code = 0; code < 1 << 15; ++code) {
            int red = (code >> 10) * 8 + 4, green = (code >> 5 & 31) * 8 + 4, blue = (code & 31) * 8 + 4;
            int best = 1 << 30;
            for (int entry = 1; entry < 256; ++entry) {
                int r = red - palette[entry].red, g = green - palette[entry].green, b = blue - palette[entry].blue;
                int difference = 3 * r * r + 5 * g * g + 2 * b * b;
                if (difference < best) best = difference, table[code] = u8(entry);
            }
        }
        return table;
    }();
    auto five_bits = [](f32 part) { return int(unit(part) * 31.99f); };
    return entries[five_bits(colour.red) << 10 | five_bits(colour.green) << 5 | five_bits(colour.blue)];
}

// Rounds to few levels; a fixed pattern of thresholds keeps gradients smooth.
int level(f32 part, int highest, int x, int y) {
    constexpr int kThresholds[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
    return std::min(highest, int(unit(part) * f32(highest) + (f32(kThresholds[y & 3][x & 3]) + 0.5f) / 16));
}

Bytes bitmap_header(const Picture& picture, u32 bits, u32 colours) {
    u32 start = 54 + 4 * colours, size = u32(picture.width * picture.height) * bits / 8;
    Bytes out = {'B', 'M'};
    put(out, start + size, u32(0), start);
    put(out, u32(40), picture.width, picture.height, u16(1), u16(bits), u32(0), size, u32(0), u32(0), colours, u32(0));
    return out;
}

u8 byte(f32 part) { return u8(unit(part) * 255 + 0.5f); }

template<class Take> void each_pixel_bottom_up(const Picture& picture, Take take) {
    for (int y = picture.height - 1; y >= 0; --y) {
        for (int x = 0; x < picture.width; ++x) take(picture.at(x, y), x, y);
    }
}

}  // namespace

f32 noise(u32 seed, u32 number) {
    u32 x = (seed * 7919 + number + 1) * 2654435761u;
    x = (x ^ x >> 15) * 2246822519u;
    return f32((x ^ x >> 13) >> 8) / f32(1 << 24);
}

Point turned(Point point, f32 degrees) {
    f32 angle = degrees * std::numbers::pi_v<f32> / 180, c = std::cos(angle), s = std::sin(angle);
    return {point.x * c - point.y * s, point.x * s + point.y * c};
}

Colour mix(Colour a, Colour b, f32 part) {
    auto between = [&](f32 x, f32 y) { return x + (y - x) * part; };
    return {between(a.red, b.red), between(a.green, b.green), between(a.blue, b.blue), between(a.alpha, b.alpha)};
}

Shape circle(Point centre, f32 radius) {
    Point corner{radius, radius};
    return {[=](Point p) { return length(p - centre) - radius; }, centre - corner, centre + corner};
}

Shape ellipse(Point centre, f32 width, f32 height) {
    Point half{width / 2, height / 2};
    return {[=](Point p) {
                Point q = p - centre, scaled{q.x / half.x, q.y / half.y};
                Point slope{scaled.x / half.x, scaled.y / half.y};
                f32 reach = length(scaled), steepness = length(slope);
                return steepness == 0 ? -std::min(half.x, half.y) : reach * (reach - 1) / steepness;
            },
            centre - half, centre + half};
}

Shape box(Point corner, f32 width, f32 height, f32 rounding) {
    Point size{width, height}, centre = corner + size * 0.5f, inner{width / 2 - rounding, height / 2 - rounding};
    return {[=](Point p) {
                Point q{std::abs(p.x - centre.x) - inner.x, std::abs(p.y - centre.y) - inner.y};
                f32 inside = std::min(std::max(q.x, q.y), 0.0f);
                return length({std::max(q.x, 0.0f), std::max(q.y, 0.0f)}) + inside - rounding;
            },
            corner, corner + size};
}

Shape line(Point from, Point to, f32 width) {
    Point half{width / 2, width / 2};
    return {[=](Point p) { return length(p - nearest_on_line(p, from, to)) - width / 2; },
            Point{std::min(from.x, to.x), std::min(from.y, to.y)} - half,
            Point{std::max(from.x, to.x), std::max(from.y, to.y)} + half};
}

Shape polygon(std::vector<Point> corners, f32 rounding) {
    Point low = corners[0], high = corners[0], more{rounding, rounding};
    for (Point p : corners) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {[=](Point p) {
                f32 nearest = 1e9f;
                bool inside = false;
                for (std::size_t i = 0, last = corners.size() - 1; i < corners.size(); last = i++) {
                    Point a = corners[i], b = corners[last];
                    nearest = std::min(nearest, length(p - nearest_on_line(p, a, b)));
                    if ((a.y > p.y) == (b.y > p.y)) continue;
                    if (p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) inside = !inside;
                }
                return (inside ? -nearest : nearest) - rounding;
            },
            low - more, high + more};
}

Shape ring(Point centre, f32 radius, f32 width) {
    Shape inner = circle(centre, radius);
    return grown({[inner](Point p) { return std::abs(inner(p)); }, inner.low, inner.high}, width / 2);
}

Shape joined(std::vector<Shape> shapes) {
    Point low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Shape& shape : shapes) {
        low = {std::min(low.x, shape.low.x), std::min(low.y, shape.low.y)};
        high = {std::max(high.x, shape.high.x), std::max(high.y, shape.high.y)};
    }
    return {[shapes = std::move(shapes)](Point p) {
                f32 nearest = 1e9f;
                for (const Shape& shape : shapes) {
                    if (outside(p, shape.low, shape.high) < nearest) nearest = std::min(nearest, shape(p));
                }
                return nearest;
            },
            low, high};
}

Shape cut(Shape shape, Shape hole) {
    Point low = shape.low, high = shape.high;
    return {[=](Point p) { return std::max(shape(p), -hole(p)); }, low, high};
}

Shape grown(Shape shape, f32 by) {
    Point more{by, by}, low = shape.low - more, high = shape.high + more;
    return {[=](Point p) { return shape(p) - by; }, low, high};
}

Shape moved(Shape shape, Point by) {
    Point low = shape.low + by, high = shape.high + by;
    return {[=](Point p) { return shape(p - by); }, low, high};
}

Shape turned(Shape shape, Point about, f32 degrees) {
    Point middle = (shape.low + shape.high) * 0.5f, centre = about + turned(middle - about, degrees);
    f32 reach = length(shape.high - middle);
    return {[=](Point p) { return shape(about + turned(p - about, -degrees)); }, centre - Point{reach, reach},
            centre + Point{reach, reach}};
}

Shape mirrored(Shape shape, f32 height) {
    auto other = [height](Point p) { return Point{p.x, 2 * height - p.y}; };
    Point low = other({shape.low.x, shape.high.y}), high = other({shape.high.x, shape.low.y});
    return {[=](Point p) { return shape(other(p)); }, low, high};
}

Paint rounded(Paint paint, f32 bevel) {
    paint.bevel = bevel;
    return paint;
}

Paint mixed(const Paint& a, const Paint& b, f32 part) {
    return {mix(a.dark, b.dark, part), mix(a.middle, b.middle, part), mix(a.light, b.light, part), a.bevel};
}

void Picture::fill(const Shape& shape, const Paint& paint) {
    constexpr Point kLight{-0.48f, -0.64f};
    constexpr f32 kLightHeight = 0.6f;
    each_pixel(*this, shape, [&](Colour& pixel, Point p, f32 distance, f32 cover) {
        Point slope{shape(p + Point{0.5f, 0}) - shape(p - Point{0.5f, 0}),
                    shape(p + Point{0, 0.5f}) - shape(p - Point{0, 0.5f})};
        f32 tilt = 1 - unit(-distance / paint.bevel), steepness = std::max(length(slope), 1e-6f);
        f32 light = dot(slope * (tilt / steepness), kLight) + std::sqrt(1 - tilt * tilt) * kLightHeight;
        f32 more = (light - kLightHeight) / (1 - kLightHeight);
        Colour colour = light < kLightHeight ? mix(paint.dark, paint.middle, unit(light / kLightHeight))
                                             : mix(paint.middle, paint.light, unit(more));
        blend(pixel, colour, cover);
    });
}

void Picture::fill(const Shape& shape, Colour colour) {
    each_pixel(*this, shape, [&](Colour& pixel, Point, f32, f32 cover) { blend(pixel, colour, cover); });
}

void Picture::add(const Shape& shape, Colour colour) {
    each_pixel(*this, shape, [&](Colour& pixel, Point, f32, f32 cover) { add_light(pixel, colour, cover); });
}

void Picture::glow(Point centre, f32 radius, Colour colour) {
    each_pixel(*this, circle(centre, radius), [&](Colour& pixel, Point p, f32, f32) {
        f32 near = unit(1 - length(p - centre) / radius);
        add_light(pixel, colour, near * near);
    });
}

void Picture::outline(Colour colour) {
    const Picture before = *this;
    auto drawn = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < width && y < height && before.at(x, y).alpha >= 0.5f;
    };
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (drawn(x, y)) continue;
            if (drawn(x - 1, y) || drawn(x + 1, y) || drawn(x, y - 1) || drawn(x, y + 1)) at(x, y) = colour;
        }
    }
}

void Picture::paste(const Picture& picture, int left, int top) {
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) at(left + x, top + y) = picture.at(x, y);
    }
}

Picture Picture::part(int left, int top, int part_width, int part_height) const {
    Picture result(part_width, part_height);
    for (int y = 0; y < part_height; ++y) {
        for (int x = 0; x < part_width; ++x) result.at(x, y) = at(left + x, top + y);
    }
    return result;
}

SourceColour source_colour(Colour colour) {
    return {byte(colour.blue), byte(colour.green), byte(colour.red), 0};
}

const Palette& sprite_palette() {
    static const Palette palette = [] {
        Palette colours{};
        for (int entry = 1; entry < 256; ++entry) {
            f32 part = f32(entry % 16) / 15;
            Colour base = rgb(kRowColours[entry / 16]);
            Colour colour =
                part < 0.6f ? mix(rgb(0x100C24), base, part / 0.6f) : mix(base, rgb(0xFFFCF0), (part - 0.6f) / 0.4f);
            colours[entry] = source_colour(colour);
        }
        return colours;
    }();
    return palette;
}

Bytes bitmap_8(const Picture& picture) {
    Bytes out = bitmap_header(picture, 8, 256);
    put(out, sprite_palette());
    each_pixel_bottom_up(
        picture, [&](Colour colour, int, int) { out.push_back(colour.alpha < 0.5f ? 0 : u8(nearest_entry(colour))); });
    return out;
}

Bytes bitmap_own(const Picture& picture) {
    Palette palette{};
    std::map<u32, u8> entries;
    Bytes pixels;
    each_pixel_bottom_up(picture, [&](Colour colour, int, int) {
        auto five_bits = [](f32 part) { return u8(byte(part) & 0xF8); };
        SourceColour source{five_bits(colour.blue), five_bits(colour.green), five_bits(colour.red), 0};
        if (colour.alpha < 0.5f) return pixels.push_back(0);
        u32 code = u32(source.red << 16 | source.green << 8 | source.blue);
        u8 entry = entries.try_emplace(code, u8(entries.size() + 1)).first->second;
        palette[entry] = source;
        pixels.push_back(entry);
    });
    if (entries.size() > 255) fail("a picture has " + std::to_string(entries.size()) + " colours");
    Bytes out = bitmap_header(picture, 8, 256);
    put(out, palette);
    out.insert(out.end(), pixels.begin(), pixels.end());
    return out;
}

Bytes bitmap_4(const Picture& picture) {
    Bytes out = bitmap_header(picture, 4, 16);
    for (u8 grey = 0; grey < 16; ++grey) put(out, u32(grey * 0x111111));
    u8 left = 0;
    each_pixel_bottom_up(picture, [&](Colour colour, int x, int) {
        u8 grey = u8(unit(colour.alpha) * 15 + 0.5f);
        if (x & 1) out.push_back(u8(left << 4 | grey));
        left = grey;
    });
    return out;
}

Bytes bitmap_24(const Picture& picture) {
    Bytes out = bitmap_header(picture, 24, 0);
    each_pixel_bottom_up(picture, [&](Colour colour, int x, int y) {
        put(out, u8(level(colour.blue, 31, x, y) * 8), u8(level(colour.green, 63, x, y) * 4),
            u8(level(colour.red, 31, x, y) * 8));
    });
    return out;
}

Bytes texture_file(const std::vector<Picture>& pictures) {
    constexpr u32 kVersion = 0x0020AF30, kHeader = 12, kDescriptor = 8, kImage = 36, kOpaqueOrThreeBits = 5;
    u32 count = u32(pictures.size()), images = kHeader + kDescriptor * count;
    Bytes out, texels;
    put(out, be_u32(kVersion), be_u32(count), be_u32(kHeader));
    for (u32 i = 0; i < count; ++i) put(out, be_u32(images + kImage * i), be_u32(0));
    u32 start = (images + kImage * count + 31) & ~31u;
    for (const Picture& picture : pictures) {
        put(out, be_u16(u16(picture.height)), be_u16(u16(picture.width)), be_u32(kOpaqueOrThreeBits),
            be_u32(start + u32(texels.size())), be_u32(0), be_u32(0), be_u32(1), be_u32(1), be_f32(0), be_u32(0));
        for (int tile = 0; tile < picture.width * picture.height / 16; ++tile) {
            int left = tile % (picture.width / 4) * 4, top = tile / (picture.width / 4) * 4;
            for (int texel = 0; texel < 16; ++texel) {
                int x = left + texel % 4, y = top + texel / 4;
                Colour colour = picture.at(x, y);
                int alpha = level(colour.alpha, 7, x, y), bits = alpha == 7 ? 5 : 4;
                int texel_value = alpha == 7 ? 1 : alpha;
                for (f32 part : {colour.red, colour.green, colour.blue}) {
                    texel_value = texel_value << bits | level(part, (1 << bits) - 1, x, y);
                }
                put(texels, be_u16(u16(texel_value)));
            }
        }
    }
    out.resize(start);
    out.insert(out.end(), texels.begin(), texels.end());
    return out;
}
