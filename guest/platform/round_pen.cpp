#include "guest/platform/round_pen.h"

#include "guest/platform/gx.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

constexpr f32 kDegree = 3.14159265f / 180;

PenPoint operator+(PenPoint a, PenPoint b) { return {a.x + b.x, a.y + b.y}; }
PenPoint operator-(PenPoint a, PenPoint b) { return {a.x - b.x, a.y - b.y}; }
PenPoint operator*(PenPoint a, f32 k) { return {a.x * k, a.y * k}; }

// Cuts across a line, from the left edge's outside to the right one's.
using Cut = PenPoint[4];

// At the ends the cuts move out to the tip and get shorter: turn goes from -90 to 90 degrees, 0 is straight across.
void add_cut(std::vector<PenPoint>& cuts, f32 outside, f32 inside, PenPoint at, PenPoint ahead, f32 turn) {
    PenPoint along = ahead * std::sin(turn * kDegree), across = PenPoint{ahead.y, -ahead.x} * std::cos(turn * kDegree);
    cuts.push_back(at + (along + across) * outside);
    cuts.push_back(at + (along + across) * inside);
    cuts.push_back(at + (along - across) * inside);
    cuts.push_back(at + (along - across) * outside);
}

PenPoint direction(PenPoint from, PenPoint to) {
    PenPoint way = to - from;
    f32 length = std::hypot(way.x, way.y);
    return length > 0 ? way * (1 / length) : PenPoint{1, 0};
}

void draw_line(const RoundPen& pen, const PenPoint* points, std::size_t count, f32 radius) {
    constexpr f32 kStep = 15;
    f32 outside = radius + pen.softness, inside = std::max(radius - pen.softness, 0.0f);
    std::vector<PenPoint> cuts;
    PenPoint ahead = direction(points[0], points[count > 1]);
    for (f32 turn = -90; turn < 0; turn += kStep) add_cut(cuts, outside, inside, points[0], ahead, turn);
    for (std::size_t i = 0; i < count; ++i) {
        ahead = direction(points[i ? i - 1 : 0], points[std::min(i + 1, count - 1)]);
        add_cut(cuts, outside, inside, points[i], ahead, 0);
    }
    for (f32 turn = kStep; turn <= 90; turn += kStep) add_cut(cuts, outside, inside, points[count - 1], ahead, turn);

    u32 colors[] = {pen.color & ~0xFFu, pen.color, pen.color, pen.color & ~0xFFu};
    auto put = [&](std::size_t i) {
        GXPosition2f32(cuts[i].x, cuts[i].y);
        GXColor1u32(colors[i % 4]);
    };
    GXBegin(kGXQuads, 0, u16((cuts.size() / 4 - 1) * 12));
    for (std::size_t i = 0; i + 4 < cuts.size(); ++i) {
        if (i % 4 == 3) continue;
        put(i);
        put(i + 1);
        put(i + 5);
        put(i + 4);
    }
}

// A letter's lines consist of points and arcs, joined as they follow each other. The base line is y = 0, up is positive.
struct Piece {
    f32 x, y;               // the point, or the arc's middle
    f32 width = 0, height = 0;  // the arc's radii
    f32 from = 0, to = 0;       // its ends in degrees, counterclockwise from the right
};

struct Letter {
    char character;
    f32 width;
    std::vector<std::vector<Piece>> lines;
};

constexpr f32 kHeight = 14, kPenRadius = 0.95f, kGap = 4;

const Letter kLetters[] = {
    {'C', 11.5f, {{{7, 7, 7, 7, 48, 312}}}},
    {'Q', 14, {{{7, 7, 7, 7, 0, 360}}, {{9, 4}, {13.5f, -0.5f}}}},
    {'R', 9, {{{0, 0}, {0, 14}}, {{0, 14}, {4.5f, 10.25f, 3.75f, 3.75f, 90, -90}, {0, 6.5f}}, {{4.8f, 6.5f}, {9, 0}}}},
    {'a', 9.5f, {{{4.75f, 5, 4.75f, 5, 0, 360}}, {{9.5f, 10}, {9.5f, 0}}}},
    {'e', 9.5f, {{{0.2f, 5.2f}, {9.4f, 5.2f}}, {{4.75f, 5, 4.75f, 5, 2, 315}}}},
    {'i', 0, {{{0, 10}, {0, 0}}, {{0, 13.8f}}}},
    {'n', 8.4f, {{{0, 10}, {0, 0}}, {{4.2f, 5.8f, 4.2f, 4.2f, 180, 0}, {8.4f, 0}}}},
    {'o', 10, {{{5, 5, 5, 5, 0, 360}}}},
    {'r', 4.8f, {{{0, 10}, {0, 0}}, {{4.4f, 5.6f, 4.4f, 4.4f, 180, 80}}}},
    {'s', 7, {{{3.5f, 7.5f, 3.1f, 2.5f, 35, 270}, {3.5f, 2.5f, 3.5f, 2.5f, 90, -145}}}},
    {'t', 5.5f, {{{2, 13.5f}, {4.8f, 2.8f, 2.8f, 2.8f, 180, 275}}, {{0, 10}, {5.5f, 10}}}},
    {'u', 8.4f, {{{0, 10}, {4.2f, 4.2f, 4.2f, 4.2f, 180, 360}}, {{8.4f, 10}, {8.4f, 0}}}},
};

const Letter* letter_of(char character) {
    const Letter* found = std::find_if(std::begin(kLetters), std::end(kLetters),
                                       [&](const Letter& letter) { return letter.character == character; });
    return found != std::end(kLetters) ? found : nullptr;
}

std::vector<PenPoint> points_of(const std::vector<Piece>& line) {
    constexpr f32 kStep = 12;
    std::vector<PenPoint> points;
    for (const Piece& piece : line) {
        s32 steps = s32(std::ceil(std::abs(piece.to - piece.from) / kStep));
        for (s32 i = 0; i <= steps; ++i) {
            f32 angle = (piece.from + (piece.to - piece.from) * f32(i) / f32(std::max(steps, 1))) * kDegree;
            points.push_back({piece.x + piece.width * std::cos(angle), piece.y + piece.height * std::sin(angle)});
        }
    }
    return points;
}

}  // namespace

void RoundPen::line(std::initializer_list<PenPoint> points, f32 radius) const {
    draw_line(*this, points.begin(), points.size(), radius);
}

void RoundPen::text(std::string_view text, PenPoint middle, f32 height) const {
    f32 scale = height / kHeight, width = -kGap;
    for (char c : text)
        if (const Letter* letter = letter_of(c)) width += letter->width + kGap;
    PenPoint corner = middle + PenPoint{-width / 2 * scale, height / 2};
    for (char c : text) {
        const Letter* letter = letter_of(c);
        if (!letter) continue;
        for (const std::vector<Piece>& line : letter->lines) {
            std::vector<PenPoint> points = points_of(line);
            for (PenPoint& point : points) point = corner + PenPoint{point.x, -point.y} * scale;
            draw_line(*this, points.data(), points.size(), kPenRadius * scale);
        }
        corner.x += (letter->width + kGap) * scale;
    }
}
