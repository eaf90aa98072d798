#include "guest/platform/round_pen.h"

#include "guest/platform/gx.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

namespace {

constexpr f32 kDegree = 3.14159265f / 180;

PenPoint operator+(PenPoint a, PenPoint b) { return {a.x + b.x, a.y + b.y}; }
PenPoint operator-(PenPoint a, PenPoint b) { return {a.x - b.x, a.y - b.y}; }
PenPoint operator*(PenPoint a, f32 k) { return {a.x * k, a.y * k}; }

PenPoint direction(PenPoint from, PenPoint to) {
    PenPoint way = to - from;
    f32 length = std::hypot(way.x, way.y);
    return length > 0 ? way * (1 / length) : PenPoint{1, 0};
}

// A line as a row of cuts across it. Each has four points: where the left edge has faded away, where it begins to, and
// the same on the right.
struct Stroke {
    f32 faded, full;  // half the width
    std::vector<PenPoint> points;

    // At the line's ends the cuts go round its tip: there turn is -90 and 90 degrees, between the ends 0.
    void cut(PenPoint middle, PenPoint ahead, f32 turn) {
        PenPoint along = ahead * std::sin(turn * kDegree);
        PenPoint across = PenPoint{ahead.y, -ahead.x} * std::cos(turn * kDegree);
        PenPoint left = along + across, right = along - across;
        for (PenPoint point : {left * faded, left * full, right * full, right * faded})
            points.push_back(middle + point);
    }

    void draw(u32 color) const {
        auto put = [&](std::size_t i) {
            bool edge = i % 4 == 0 || i % 4 == 3;
            GXPosition2f32(points[i].x, points[i].y);
            GXColor1u32(edge ? color & ~0xFFu : color);
        };
        GXBegin(kGXQuads, 0, u16((points.size() / 4 - 1) * 12));
        for (std::size_t i = 0; i + 4 < points.size(); ++i) {
            if (i % 4 == 3) continue;
            for (std::size_t corner : {i, i + 1, i + 5, i + 4}) put(corner);
        }
    }
};

void draw_line(const RoundPen& pen, std::span<const PenPoint> line, f32 radius) {
    constexpr f32 kStep = 9;
    Stroke stroke{radius + pen.softness, std::max(radius - pen.softness, 0.0f), {}};
    std::size_t last = line.size() - 1;
    for (f32 turn = -90; turn < 0; turn += kStep)
        stroke.cut(line[0], direction(line[0], line[std::min<std::size_t>(1, last)]), turn);
    for (std::size_t i = 0; i <= last; ++i)
        stroke.cut(line[i], direction(line[i ? i - 1 : 0], line[std::min(i + 1, last)]), 0);
    for (f32 turn = kStep; turn <= 90; turn += kStep)
        stroke.cut(line[last], direction(line[last ? last - 1 : 0], line[last]), turn);
    stroke.draw(pen.color);
}

// A letter's lines consist of points and arcs, joined as they follow each other; at a sharp corner a new line begins.
// They stand on y = 0; up is positive.
struct Piece {
    f32 x, y;                   // the point, or the arc's middle
    f32 width = 0, height = 0;  // the arc's radii
    f32 from = 0, to = 0;       // its ends in degrees, counterclockwise from the right
};

struct Letter {
    char character;
    f32 width;
    std::vector<std::vector<Piece>> lines;
};

constexpr f32 kHeight = 14, kPenRadius = 1.05f, kGap = 4;

const Letter kLetters[] = {
    {' ', 3, {}},
    {'.', 0, {{{0, 0}}}},
    {'\'', 0, {{{0, 14}, {0, 11}}}},
    {'?', 8, {{{4, 10, 4, 4, 165, -60}, {4, 4.4f}}, {{4, 0}}}},
    {'C', 11.5f, {{{7, 7, 7, 7, 48, 312}}}},
    {'N', 10.5f, {{{0, 0}, {0, 14}}, {{0, 14}, {10.5f, 0}}, {{10.5f, 0}, {10.5f, 14}}}},
    {'Q', 14, {{{7, 7, 7, 7, 0, 360}}, {{9, 4}, {13.5f, -0.5f}}}},
    {'R', 9, {{{0, 0}, {0, 14}}, {{0, 14}, {4.5f, 10.25f, 3.75f, 3.75f, 90, -90}, {0, 6.5f}}, {{4.8f, 6.5f}, {9, 0}}}},
    {'T', 11, {{{0, 14}, {11, 14}}, {{5.5f, 14}, {5.5f, 0}}}},
    {'Y', 11, {{{0, 14}, {5.5f, 7}}, {{11, 14}, {5.5f, 7}}, {{5.5f, 7}, {5.5f, 0}}}},
    {'a', 9.5f, {{{4.75f, 5, 4.75f, 5, 0, 360}}, {{9.5f, 10}, {9.5f, 0}}}},
    {'d', 9.5f, {{{4.75f, 5, 4.75f, 5, 0, 360}}, {{9.5f, 14}, {9.5f, 0}}}},
    {'e', 9.5f, {{{0.2f, 5.2f}, {9.4f, 5.2f}}, {{4.75f, 5, 4.75f, 5, 2, 315}}}},
    {'h', 8.4f, {{{0, 14}, {0, 0}}, {{4.2f, 5.8f, 4.2f, 4.2f, 180, 0}, {8.4f, 0}}}},
    {'i', 0, {{{0, 10}, {0, 0}}, {{0, 13.8f}}}},
    {'l', 0, {{{0, 14}, {0, 0}}}},
    {'n', 8.4f, {{{0, 10}, {0, 0}}, {{4.2f, 5.8f, 4.2f, 4.2f, 180, 0}, {8.4f, 0}}}},
    {'o', 10, {{{5, 5, 5, 5, 0, 360}}}},
    {'p', 9.5f, {{{4.75f, 5, 4.75f, 5, 0, 360}}, {{0, 10}, {0, -4}}}},
    {'r', 4.8f, {{{0, 10}, {0, 0}}, {{4.4f, 5.6f, 4.4f, 4.4f, 180, 80}}}},
    {'s', 7, {{{3.5f, 7.5f, 3.1f, 2.5f, 35, 270}, {3.5f, 2.5f, 3.5f, 2.5f, 90, -145}}}},
    {'t', 5.5f, {{{2, 13.5f}, {4.8f, 2.8f, 2.8f, 2.8f, 180, 275}}, {{0, 10}, {5.5f, 10}}}},
    {'u', 8.4f, {{{0, 10}, {4.2f, 4.2f, 4.2f, 4.2f, 180, 360}}, {{8.4f, 10}, {8.4f, 0}}}},
    {'v', 8.8f, {{{0, 10}, {4.4f, 0}}, {{4.4f, 0}, {8.8f, 10}}}},
    {'w', 13, {{{0, 10}, {3.25f, 0}}, {{3.25f, 0}, {6.5f, 10}}, {{6.5f, 10}, {9.75f, 0}}, {{9.75f, 0}, {13, 10}}}},
    {'y', 8.8f, {{{0, 10}, {4.4f, 0}}, {{8.8f, 10}, {2.64f, -4}}}},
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

void RoundPen::line(std::initializer_list<PenPoint> points, f32 radius) const { draw_line(*this, points, radius); }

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
            draw_line(*this, points, kPenRadius * scale);
        }
        corner.x += (letter->width + kGap) * scale;
    }
}
