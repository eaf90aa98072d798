/*
 * Paints game sprites as stacks of filled shapes, a later fill covering the earlier ones, around
 * an origin near the sprite's middle, with x to the right and y downwards. The draw_ functions
 * paint at once, while the other builders return a Draw, a closure that holds copies of its
 * arguments and paints one frame when called with a picture and a phase. Phase runs from 0 to 1
 * over an animation. Looping motion goes through pulse or turns by one step of a symmetrical
 * pattern, so that the last frame leads back into the first. One-way motion is blended as from +
 * (to - from) * phase, so swapping the two ends plays it backwards. No state is kept between
 * frames; irregular detail comes from noise with fixed seeds and indices.
 */
#include "sample/sprites.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// Gives 0 at phase 0, 1 at 0.5 and 0 again at 1, with no jump in value or speed where a loop
// restarts. Phases above 1 work too, since the cosine repeats, and callers use that to add
// offsets.
f32 pulse(f32 phase) { return 0.5f - 0.5f * std::cos(phase * 2 * std::numbers::pi_v<f32>); }
// The point at this distance from the origin, starting on the positive x axis. A negative angle or
// one beyond 360 is fine.
Point around(f32 radius, f32 degrees) { return turned(Point{radius, 0}, degrees); }

// Hot light becomes smoke.
Paint burning(f32 age) {
    constexpr Paint kAges[] = {
        {rgb(0xFFE890), rgb(0xFFFFE8), rgb(0xFFFFFF), 3}, {rgb(0xFF8020), rgb(0xFFD850), rgb(0xFFFFD0), 3},
        {rgb(0xC02830), rgb(0xFF8028), rgb(0xFFE078), 3}, {rgb(0x581840), rgb(0xB83030), rgb(0xFF9840), 3},
        {rgb(0x201430), rgb(0x503050), rgb(0x907080), 3}, {rgb(0x201430), rgb(0x403050), rgb(0x685870), 3}};
    // The clamp stops short of 1 so that place stays below 5 and the index plus one never passes
    // the sixth paint. Age 0.5 gives 2.5, an even blend of the third and fourth paints; age 1
    // becomes 4.995, nearly the last one.
    f32 place = std::clamp(age, 0.0f, 0.999f) * 5;
    return mixed(kAges[int(place)], kAges[int(place) + 1], place - std::floor(place));
}

// Way is the offset from the root to the tip, not the tip's own position. The pale core covers the
// first half of that way at half the width.
void draw_flame(Picture& picture, Point from, Point way, f32 width) {
    picture.fill(line(from, from + way, width), rounded(kFire, width));
    picture.fill(line(from, from + way * 0.5f, width * 0.5f), rgb(0xFFFFF0));
}

void draw_orb(Picture& picture, Point centre, f32 r, const Paint& paint) {
    picture.fill(circle(centre, r), rounded(paint, r));
    // The highlight sits up and to the left. Its far edge is about 0.39r + 0.3r from the centre,
    // so it stays inside the orb.
    picture.fill(circle(centre + Point{-r * 0.25f, -r * 0.3f}, r * 0.3f), rgb(0xFFFFFF));
}

// Open runs from 0 to 1 and sets the size of the glow in the eye. The eye is given in picture
// units and keeps its size whatever the turret's size is.
void draw_turret(Picture& picture, f32 size, const Paint& paint, Point eye, f32 open) {
    f32 r = size / 2;
    picture.fill(box({-r, -r * 0.6f}, size, r * 1.4f, r * 0.3f), rounded(paint, r * 0.35f));
    picture.fill(box({-r, r * 0.45f}, size, r * 0.3f, 1), mixed(paint, kDark, 0.6f));
    picture.fill(circle(eye, 5.5f), kDark);
    // The glow's radius goes from 1 to 4.5, which leaves a dark rim even when fully open, because
    // the socket's radius is 5.5.
    picture.fill(circle(eye, 1 + 3.5f * open), rounded(kFire, 4));
}

}  // namespace

void draw_player(Picture& picture, f32 bank, const Paint& hull) {
    // Banking is faked by rolling both wings about the ship's long axis and keeping just the
    // height of their tips. At bank 0 the near tip is about 3.8 off the axis and the far one 3.3
    // on the other side. At bank 1 the angles are -27 and -83, so both tips are on the same side.
    f32 far = turned(Point{7, 0}, -28 - 55 * bank).y, near = turned(Point{8, 0}, 28 - 55 * bank).y;
    auto wing = [](f32 tip) { return polygon({{-6, 0.5f}, {4, 0.5f}, {-5, tip}, {-9, tip}}, 0.6f); };
    // The far wing goes behind the hull and is darkened; the near wing is filled after the hull
    // and cockpit so that it passes in front of them.
    picture.fill(wing(far), mixed(hull, kDark, 0.5f));
    picture.fill(polygon({{-10, -2}, {-3, -3.4f}, {5, -2}, {10.5f, 0.6f}, {4, 2.6f}, {-9, 2.2f}}, 0.5f), hull);
    picture.fill(box({-11, -1.2f}, 3, 2.8f, 0.5f), kDark);
    picture.fill(ellipse({2.5f, -1.6f - bank}, 6.5f, 3), rounded(kGlass, 2));
    picture.fill(wing(near), rounded(hull, 2));
    picture.fill(line({-6, near * 0.8f}, {-3, near * 0.5f}, 1), kRed.middle);
}

void draw_missile(Picture& picture, f32 degrees, const Paint& paint) {
    // Each point is turned about the origin before its shape is built. This also works for the
    // flame's offset, because turning about the origin turns directions in the same way. At 0
    // degrees the nose points to the right.
    auto at = [=](f32 x, f32 y) { return turned(Point{x, y}, degrees); };
    draw_flame(picture, at(-4, 0), at(-2, 0), 2);
    picture.fill(polygon({at(-4.5f, -3), at(-2, -1), at(-2, 1), at(-4.5f, 3)}), kRed);
    picture.fill(line(at(-3, 0), at(3.5f, 0), 3), rounded(paint, 2));
    picture.fill(circle(at(4.2f, 0), 1.2f), kRed.middle);
}

// A gun on its base; the barrel turns.
void draw_gun(Picture& picture, f32 degrees, const Paint& paint) {
    // The barrel comes first, so that the round mount hides its root at any angle.
    picture.fill(line({0, 0}, around(7, degrees), 3), rounded(kDark, 1.5f));
    picture.fill(circle(around(6.5f, degrees), 1.2f), kFire.middle);
    picture.fill(circle({0, 1}, 4.5f), rounded(paint, 4));
    picture.fill(box({-6, 4}, 12, 4, 1), rounded(paint, 1.5f));
}

void draw_platform(Picture& picture) {
    picture.fill(polygon({{-31, 0}, {-26, -7}, {26, -7}, {31, 0}, {26, 7}, {-26, 7}}, 1), rounded(kSteel, 5));
    picture.fill(box({-22, -2}, 44, 4, 1), kDark);
    for (f32 x : {-16.0f, 0.0f, 16.0f}) picture.fill(circle({x, 0}, 1.5f), kFire.middle);
}

void draw_ringed_planet(Picture& picture, Point centre, f32 radius) {
    constexpr f32 kTilt = -18;
    const Paint ring_paint{rgb(0x584078), rgb(0xC89CB0), rgb(0xFFE8D8), radius / 20};
    // Hole and outline are flat ellipses around the planet's centre, cut first and tilted
    // together, which keeps the ring's band even.
    Shape hole = ellipse(centre, radius * 2.8f, radius * 0.44f);
    Shape ring = turned(cut(ellipse(centre, radius * 3.56f, radius * 0.71f), hole), centre, kTilt);
    Shape front = ring;
    // Keeps the ring only where, with the tilt undone, a point lies below the planet's centre.
    // Elsewhere a distance of 1 means outside the shape. The lambda holds a copy of ring, not of
    // front, so it doesn't call itself.
    front.distance = [=](Point p) { return turned(p - centre, -kTilt).y > 0 ? ring(p) : 1; };
    // Whole ring, planet, front half of the ring: in this order the far side vanishes behind the
    // planet and the near side crosses it.
    picture.fill(ring, ring_paint);
    picture.fill(circle(centre, radius), {rgb(0x2A1C50), rgb(0xB85C70), rgb(0xFFDCA8), radius});
    picture.fill(front, ring_paint);
}

Draw dart(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2;
        // The dart flies to the left, its nose at -r. The flame starts at 0.35r and is at most
        // 0.65r long, so its end point reaches r, the right edge, at full pulse.
        draw_flame(picture, {r * 0.35f, 0}, {r * (0.35f + 0.3f * pulse(phase)), 0}, r * 0.3f);
        picture.fill(polygon({{-r, 0}, {r * 0.7f, -r * 0.75f}, {r * 0.3f, 0}, {r * 0.7f, r * 0.75f}}), paint);
        picture.fill(polygon({{-r, 0}, {0, -r * 0.25f}, {r * 0.5f, 0}, {0, r * 0.25f}}), rounded(kSteel, 2));
        picture.fill(ellipse({-r * 0.25f, 0}, r * 0.5f, r * 0.24f), kGlass.middle);
    };
}

Draw saucer(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2;
        picture.fill(circle({0, -r * 0.15f}, r * 0.55f), rounded(kGlass, r * 0.5f));
        picture.fill(ellipse({0, r * 0.15f}, size, r * 0.8f), paint);
        for (int i = 0; i < 3; ++i) {
            // Three lamps a third of the way apart move right by one place per loop. At phase 0
            // they stand at -1, -1/3 and 1/3; at phase 1 the third has wrapped round to -1 and the
            // same three places are filled, so the loop has no visible seam.
            f32 place = std::fmod(phase + f32(i), 3) / 3 * 2 - 1;
            picture.fill(circle({place * r * 0.8f, r * 0.2f}, r * 0.12f), kFire.light);
        }
    };
}

Draw spinner(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2;
        for (int blade = 0; blade < 4; ++blade) {
            // A loop is a quarter turn. With four equal blades, each one ends where the next
            // began.
            f32 angle = 90 * (phase + f32(blade));
            picture.fill(polygon({around(r * 0.2f, angle - 60), around(r, angle), around(r * 0.55f, angle + 35)}, 0.5f),
                         paint);
        }
        picture.fill(circle({0, 0}, r * 0.42f), rounded(kSteel, r * 0.4f));
        picture.fill(circle({0, 0}, r * 0.18f), kPink.middle);
    };
}

Draw walker(Paint paint, f32 raised) {
    return [=](Picture& picture, f32 phase) {
        // With raised above 0 the walker stands up instead of walking: the body lifts by up to 4 *
        // raised and the step is held at 0. Otherwise the step swings between -1.5 and 1.5.
        f32 lift = raised * phase * 4, step = raised > 0 ? 0 : 3 * (pulse(phase) - 0.5f);
        for (f32 side : {-1.0f, 1.0f}) {
            // The step moves both feet the same way but the knees in opposite ways. The feet stay
            // at y 9 while the body lifts, and the knees follow by half as much, so the legs seem
            // to stretch.
            Point knee{side * 6 + step * side, 3 - lift * 0.5f}, foot{side * 5 + step, 9};
            picture.fill(line({side * 3, -lift}, knee, 2.2f), kDark);
            picture.fill(line(knee, foot, 2.2f), kDark);
        }
        picture.fill(line({-2, -1 - lift}, {-9, -2 - lift}, 2.4f), kDark);
        picture.fill(ellipse({0, -1 - lift}, 13, 10), paint);
        picture.fill(ellipse({-3, -2.5f - lift}, 4.5f, 3.2f), kFire.middle);
    };
}

void draw_gun_carriage(Picture& picture, const Paint& paint, f32 degrees) {
    // At 180 degrees the barrel points to the left. The offset of -2 is added after the turn, so
    // the barrel swings about its own root and not about the origin.
    picture.fill(line({0, -2}, around(9, degrees) + Point{0, -2}, 3), rounded(kDark, 1.5f));
    picture.fill(polygon({{-7, 3}, {-4, -4}, {5, -4}, {8, 3}}, 0.8f), paint);
}

Draw crawler(Paint paint, f32 raised) {
    return [=](Picture& picture, f32 phase) {
        // The barrel swings away from level by up to 75 * raised degrees and back within one loop.
        // With raised at 0 it stays level.
        draw_gun_carriage(picture, paint, 180 + 75 * raised * pulse(phase));
        // The tracks go last so that they overlap the lower edge of the carriage. The temporary
        // Draw is used at once and not kept.
        tracks()(picture, phase);
    };
}

Draw tracks() {
    return [](Picture& picture, f32 phase) {
        picture.fill(box({-9, 2}, 18, 7, 3.4f), kDark);
        for (int wheel = -1; wheel <= 1; ++wheel) {
            Point centre{f32(wheel) * 5, 5.5f};
            picture.fill(circle(centre, 2.1f), rounded(kSteel, 2));
            picture.fill(circle(centre + around(1, 120 * phase), 0.7f), kDark.dark);
        }
    };
}

Draw mortar(Paint paint, f32 from, f32 to) {
    return [=](Picture& picture, f32 phase) {
        // Unlike the crawler's, this swing goes one way. From and to are parts of a quarter turn:
        // 0 is level, 1 is a full 90 degrees further.
        draw_gun_carriage(picture, paint, 180 + 90 * (from + (to - from) * phase));
    };
}

Draw seeker(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        // The fins open from 0.7r to r and close again, so their tips never leave the sprite's
        // height.
        f32 r = size / 2, spread = 0.7f + 0.3f * pulse(phase);
        for (f32 side : {-1.0f, 1.0f}) {
            picture.fill(polygon({{-r * 0.1f, side * r * 0.4f}, {r, side * r * spread}, {r * 0.5f, side * r * 0.2f}}),
                         kBrass);
        }
        picture.fill(circle({-r * 0.15f, 0}, r * 0.62f), rounded(paint, r * 0.6f));
        picture.fill(circle({-r * 0.4f, 0}, r * 0.3f), rgb(0xFFFFFF));
        picture.fill(circle({-r * 0.48f, 0}, r * 0.15f), kRed.dark);
    };
}

Draw mine(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2;
        for (int spike = 0; spike < 8; ++spike) {
            // Eight spikes stand 45 degrees apart and turn by 45 degrees per loop, so each takes
            // its neighbour's place and the mine seems to spin without end.
            f32 angle = 45 * (f32(spike) + phase);
            picture.fill(polygon({around(r * 0.6f, angle - 14), around(r, angle), around(r * 0.6f, angle + 14)}),
                         kSteel);
        }
        // At 0.68r the body is larger than the 0.6r at which the spikes' bases lie, so it hides
        // them.
        picture.fill(circle({0, 0}, r * 0.68f), rounded(paint, r * 0.6f));
        picture.fill(circle({0, 0}, r * 0.26f), mix(kRed.dark, kFire.middle, pulse(phase)));
    };
}

Draw worm(f32 size, Paint paint, bool head) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2, jaw = 20 + 25 * pulse(phase);
        if (head) {
            for (f32 side : {-1.0f, 1.0f}) {
                // The jaws are mirrored about the direction to the left and open between 20 and 45
                // degrees. They are filled before the body, which covers their roots. Body
                // segments, with head false, skip both jaws and eye.
                picture.fill(line({-r * 0.3f, side * r * 0.3f}, around(r * 0.9f, 180 - side * jaw), r * 0.28f), kBrass);
            }
        }
        picture.fill(circle({r * 0.1f, 0}, r * 0.75f), rounded(paint, r * 0.7f));
        picture.fill(ellipse({r * 0.25f, -r * 0.2f}, r * 0.9f, r * 0.3f), mixed(paint, kSteel, 0.5f));
        if (head) picture.fill(circle({-r * 0.15f, -r * 0.15f}, r * 0.2f), kFire.light);
    };
}

Draw hatch(f32 size, Paint paint, f32 from, f32 to) {
    return [=](Picture& picture, f32 phase) {
        // From and to say how far the hatch is open: 0 is shut, 1 fully open. Even then the gap is
        // 0.55r per side out of 0.7r, so a strip of each door stays in view.
        f32 r = size / 2, gap = (from + (to - from) * phase) * r * 0.55f;
        picture.fill(box({-r, -r * 0.5f}, size, size * 0.75f, 2), paint);
        picture.fill(box({-r * 0.7f, -r * 0.3f}, r * 1.4f, r * 0.9f, 1), kDark.dark);
        picture.fill(ellipse({0, r * 0.15f}, r * 0.9f, r * 0.5f), kPink.middle);
        for (f32 side : {-1.0f, 1.0f}) {
            f32 width = r * 0.7f - gap;
            // Each door keeps its outer edge and shrinks towards it, so the right one needs a new
            // left edge for each width. With size 40 the opening is 28 wide: shut, the doors are
            // 14 wide each and meet in the middle; open, 3 each.
            picture.fill(box({side < 0 ? -r * 0.7f : r * 0.7f - width, -r * 0.3f}, width, r * 0.9f, 1),
                         rounded(kSteel, 2));
        }
    };
}

Draw turret(f32 size, Paint paint, Point eye, f32 from, f32 to) {
    return [=](Picture& picture, f32 phase) { draw_turret(picture, size, paint, eye, from + (to - from) * phase); };
}

Draw mounted(Draw turret) {
    return [=](Picture& picture, f32 phase) {
        picture.fill(box({-4, 8}, 8, 12), rounded(kSteel, 3));
        // This calls the parameter, which hides the function of the same name here. It comes after
        // the post so that the turret covers the post's upper end.
        turret(picture, phase);
    };
}

Draw turning_turret(f32 size, Paint paint, Point eye) {
    // The closed eye slides from eye.x through the middle at phase 0.5 to -eye.x, which reads as
    // the turret turning round. To go on from there, the next picture needs the mirrored eye.
    return [=](Picture& picture, f32 phase) { draw_turret(picture, size, paint, {eye.x * (1 - 2 * phase), eye.y}, 0); };
}

Draw rock(f32 size, Paint paint, u32 seed) {
    return [=](Picture& picture, f32 phase) {
        std::vector<Point> corners;
        for (u32 i = 0; i < 9; ++i) {
            // Nine corners, 40 degrees apart, go round in order, so uneven distances can't make
            // the outline cross itself. Phase changes the angle alone and not the noise indices,
            // so the rock keeps its shape while it makes one full turn.
            corners.push_back(around(size * (0.36f + 0.12f * noise(seed, i)), 360 * phase + 40 * f32(i)));
        }
        picture.fill(polygon(corners), rounded(paint, size / 3));
        for (u32 i = 0; i < 3; ++i) {
            // Craters and corners use separate ranges of noise indices, so that their
            // irregularities don't mirror each other. A new use needs a range of its own.
            Point crater = around(size * 0.22f, 360 * phase + 130 * f32(i) + 60 * noise(seed, 20 + i));
            picture.fill(circle(crater, size * (0.04f + 0.05f * noise(seed, 30 + i))), paint.dark);
        }
    };
}

Draw plate(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        // A crescent bulging to the right: a smaller ellipse, shifted left, is cut from a
        // full-height one. Both widths grow with the pulse while the heights stay fixed.
        f32 r = size / 2, thick = 0.35f + 0.2f * pulse(phase);
        picture.fill(
            cut(ellipse({0, 0}, size * thick * 1.6f, size), ellipse({-r * 0.5f, 0}, size * thick, size * 0.8f)), paint);
        picture.fill(ellipse({r * thick * 0.9f, 0}, r * 0.25f, r * 0.7f), kGlass.light);
    };
}

Draw pointer(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        // The arrow nudges between -0.2r and 0. Its back starts 0.6r left of x and its tip 0.8r
        // right of it, so it stays within 0.8r on both sides.
        f32 r = size / 2, x = r * (0.2f * pulse(phase) - 0.2f);
        picture.fill(polygon({{x - r * 0.6f, -r * 0.7f}, {x + r * 0.8f, 0}, {x - r * 0.6f, r * 0.7f}}), paint);
    };
}

Draw core(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2;
        picture.fill(box({-r, -r * 0.8f}, size, size * 0.8f, r * 0.25f), rounded(paint, r * 0.25f));
        for (f32 side : {-1.0f, 1.0f}) {
            // Taking off half the band's thickness of 0.16r centres each band on its line, which
            // keeps the upper and lower ones symmetrical.
            picture.fill(box({-r * 0.8f, side * r * 0.58f - r * 0.08f}, r * 1.6f, r * 0.16f, 1),
                         mixed(paint, kDark, 0.6f));
        }
        picture.fill(circle({-r * 0.2f, 0}, r * 0.46f), kDark);
        picture.fill(circle({-r * 0.2f, 0}, r * 0.36f), rounded(mixed(kPink, kFire, pulse(phase)), r * 0.35f));
    };
}

Draw heart() {
    return [](Picture& picture, f32 phase) {
        // The centre lies 8 above the origin because the lower spike is longer. The tips end at -8
        // - 59 = -67 and -8 + 75 = 67, so the whole sprite is still centred on the origin.
        const Point middle{0, -8};
        const Paint armour = mixed(kViolet, kDark, 0.45f), inner = mixed(kSteel, kDark, 0.5f);
        f32 beat = pulse(phase);
        for (f32 way : {-1.0f, 1.0f}) {  // upwards, downwards: to both tips, which aren't equally far away
            f32 tip = way < 0 ? 59 : 75;
            auto at = [=](f32 x, f32 y) { return middle + Point{x, way * y}; };
            picture.fill(polygon({at(-7, 14), at(-5, tip - 12), at(0, tip), at(5, tip - 12), at(7, 14)}, 1), inner);
            // The lamps fill the spike up to its taper: three at 30, 37 and 44 upwards, five up to
            // 58 downwards. The offset of -1 is added after the mirroring because a box grows
            // downwards on both sides, and this centres it on y.
            for (f32 y = 30; y < tip - 12; y += 7) picture.fill(box(at(-2, y) + Point{0, -1}, 4, 2), kFire.middle);
            for (f32 side : {-1.0f, 1.0f}) {
                auto beside = [=](f32 x, f32 y) { return at(side * x, y); };
                picture.fill(polygon({beside(9, 24), beside(24, 17), beside(17, 40), beside(8, tip - 6)}, 1), armour);
                picture.fill(polygon({beside(20, 19), beside(34, 3), beside(31, 22), beside(20, 36)}, 1), armour);
                picture.fill(line(beside(24, 21), beside(29, 12), 1.5f), rounded(kBrass, 1));
                picture.fill(line(beside(13, 29), beside(11, tip - 18), 1.5f), rounded(kBrass, 1));
            }
        }
        picture.fill(circle(middle, 26), rounded(kDark, 4));
        for (int i = 0; i < 8; ++i)
            picture.fill(circle(middle + around(23, f32(i) * 45 + 22), 1.8f), rounded(kBrass, 1.5f));
        // The heart swells from 17 to 20. The rivets reach inwards to 23 - 1.8 = 21.2, so it
        // doesn't touch them.
        picture.fill(circle(middle, 17 + 3 * beat), rounded(mixed(kRed, kPink, 0.6f * beat), 12));
        for (int i = 0; i < 5; ++i) {  // veins
            f32 angle = f32(i) * 72 + 10;
            Point bend = middle + around(10, angle + 14);
            picture.fill(line(middle + around(4, angle), bend, 1.6f), kRed.dark);
            // The outer ends move with the same 3 * beat as the heart's edge and stay 1 inside it,
            // so the veins stretch with the muscle.
            picture.fill(line(bend, middle + around(16 + 3 * beat, angle - 4), 1.2f), kRed.dark);
        }
        picture.fill(circle(middle, 4 + 4 * beat), rounded(kFire, 5));
    };
}

Draw gate_cap(f32 size, Paint paint) {
    return [=](Picture& picture, f32) {
        f32 r = size / 2;
        picture.fill(polygon({{-r, -r * 0.4f}, {-r * 0.5f, -r}, {r * 0.5f, -r}, {r, -r * 0.4f}, {r * 0.5f, r * 0.7f},
                              {-r * 0.5f, r * 0.7f}}, 1), paint);
        picture.fill(box({-r * 0.35f, r * 0.1f}, r * 0.7f, r * 0.8f, 1), rounded(kGlass, r * 0.3f));
        picture.fill(circle({0, -r * 0.4f}, r * 0.25f), kFire.middle);
    };
}

Draw column(f32 width, f32 height, Paint paint) {
    return [=](Picture& picture, f32) {
        picture.fill(box({-width / 2, -height / 2}, width, height, 2), paint);
        // One panel per width of height, beginning half a width below the top: for 16 by 48 they
        // are centred on -16, 0 and 16. A height that is a multiple of the width fills the column
        // evenly. Width must be above 0, since it is also the loop's step.
        for (f32 y = -height / 2 + width / 2; y < height / 2; y += width) {
            picture.fill(box({-width * 0.3f, y - width * 0.35f}, width * 0.6f, width * 0.7f, 2), rounded(kDark, 2));
            picture.fill(circle({0, y}, width * 0.12f), kFire.middle);
        }
    };
}

Draw item(char letter_on_it, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        picture.fill(circle({0, 0}, 7.4f), mixed(kSteel, kBrass, pulse(phase)));
        picture.fill(circle({0, 0}, 5.8f), rounded(paint, 5));
        picture.fill(letter(letter_on_it, {-2.9f, -4}, 1.15f, 1.3f), rgb(0xFFFFFF));
    };
}

void draw_hull(Picture& picture) {
    for (f32 side : {-1.0f, 1.0f}) {
        // Describes one half and mirrors it by the sign of y, so a change to a coordinate keeps
        // both halves alike. What crosses the middle is filled once, after the loop.
        auto at = [=](f32 x, f32 y) { return Point{x, side * y}; };
        picture.fill(line(at(40, 15), at(49, 15), 9), kDark);
        picture.fill(polygon({at(-36, 10), at(-34, 16), at(-16, 27), at(28, 28), at(44, 20), at(44, 10)}, 1), kViolet);
        picture.fill(polygon({at(-22, 17), at(-10, 22), at(20, 22), at(24, 17)}, 1), kSteel);
        for (f32 x : {-8.0f, 2.0f, 12.0f}) picture.fill(circle(at(x, 19.5f), 1.8f), kFire.middle);
        picture.fill(line(at(-34, 12), at(6, 12), 2), kBrass);
    }
    picture.fill(box({8, -11}, 34, 22, 2), rounded(kDark, 4));
    picture.fill(box({14, -5}, 22, 10, 2), rounded(kSteel, 3));
}

void draw_hull_core(Picture& picture, f32 phase, bool damaged) {
    picture.fill(circle({0, 0}, 10), kDark);
    // Damage changes both ends of the glow, from pink and fire to red and dark, and adds three
    // cracks 120 degrees apart.
    picture.fill(circle({0, 0}, 8), rounded(mixed(damaged ? kRed : kPink, damaged ? kDark : kFire, pulse(phase)), 8));
    for (f32 crack : {20.0f, 140.0f, 260.0f}) {
        if (damaged) picture.fill(line(around(2, crack), around(9, crack + 25), 1.4f), kFire.light);
    }
}

Draw column_hull() {
    return [](Picture& picture, f32 phase) {
        for (f32 side : {-1.0f, 1.0f}) {
            auto at = [=](f32 x, f32 y) { return Point{x, side * y}; };
            picture.fill(polygon({at(-28, 12), at(-22, 24), at(0, 32), at(26, 30), at(34, 12)}, 2), rounded(kBrass, 5));
            picture.fill(polygon({at(-8, 18), at(2, 26), at(20, 25), at(24, 18)}, 1), kDark);
            for (f32 x : {2.0f, 10.0f, 18.0f})
                picture.fill(circle(at(x, 21.5f), 1.8f), mixed(kFire, kRed, pulse(phase)).middle);
        }
        picture.fill(box({10, -13}, 24, 26, 2), rounded(kDark, 4));
    };
}

Draw column_segment(f32 from, f32 to) {
    return [=](Picture& picture, f32 phase) {
        picture.fill(box({-8, -12}, 44, 24), kDark);
        for (f32 side : {-1.0f, 1.0f}) {
            // The two blocks are 21 high and span -32 to -11 and 11 to 32. They are placed by
            // their top edges, as a box grows downwards, and leave a passage of 22 between them.
            f32 top = side < 0 ? -32 : 11;
            picture.fill(box({-20, top}, 56, 21, 3), rounded(kSteel, 5));
            picture.fill(box({-12, top + 6}, 40, 9, 2), rounded(kViolet, 3));
            for (f32 x : {-6.0f, 8.0f, 22.0f}) picture.fill(circle({x, top + 10.5f}, 2), kFire.middle);
        }
        // Each shutter covers up to 11, half of the passage, so at open 0 the two meet at y 0.
        // Under 1 unit they are left out. The return skips the rest of the function, so anything
        // that must show in an open segment has to be filled before it.
        f32 shut = 11 * (1 - from - (to - from) * phase);
        if (shut < 1) return;
        picture.fill(box({0, -11}, 20, shut, 1), kBrass);
        picture.fill(box({0, 11 - shut}, 20, shut, 1), kBrass);
    };
}

Draw door(f32 from, f32 to) {
    return [=](Picture& picture, f32 phase) {
        // The same rule as for the shutters, with halves of 10 that shrink towards the top and
        // bottom edges. A fully open door paints nothing at all.
        f32 height = 10 * (1 - from - (to - from) * phase);
        if (height < 1) return;
        picture.fill(box({-12, -10}, 24, height, 1), kSteel);
        picture.fill(box({-12, 10 - height}, 24, height, 1), kSteel);
    };
}

Draw wing(f32 from, f32 to, f32 side) {
    return [=](Picture& picture, f32 phase) {
        // Side is 1 or -1 and says which way the wing grows. The root stays at -side * 20, so a
        // full length of 40 ends at side * 20 and the extended wing is centred on the origin.
        f32 length = 40 * (from + (to - from) * phase), root = -side * 20;
        if (length < 2) return;
        f32 tip = root + side * length;
        picture.fill(polygon({{-14, root}, {-8, tip}, {8, tip}, {14, root}}, 1), kViolet);
        picture.fill(line({0, root}, {0, tip}, 4), rounded(kSteel, 2));
        picture.fill(circle({0, tip - side * 3}, 3), kPink.middle);
    };
}

Draw exhaust(f32 length, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        // The jets start at the left edge, -length / 2, and reach at most length, so their tips
        // never pass the right edge.
        f32 reach = length * (0.75f + 0.25f * pulse(phase));
        for (f32 y : {-15.0f, 15.0f}) {
            auto jet = [=](f32 width, f32 end) {
                return polygon({{-length / 2, y - width}, {end - length / 2, y}, {-length / 2, y + width}}, 0.5f);
            };
            picture.fill(jet(4, reach), paint.middle);
            picture.fill(jet(2, reach * 0.6f), paint.light);
        }
    };
}

Draw freighter(int containers) {
    return [=](Picture& picture, f32 phase) {
        const Paint kLoads[] = {kRed, kBrass, kGreen, kGlass};
        draw_flame(picture, {39, 3}, {5 + 2 * pulse(phase), 0}, 4);
        for (int i = 0; i < containers; ++i)
            picture.fill(box({-19 + 13 * f32(i), -9}, 12, 11, 1), rounded(mixed(kLoads[i % 4], kSteel, 0.3f), 2));
        for (f32 x : {-10.0f, 7.0f, 24.0f})
            if (containers == 0) picture.fill(circle({x, -3}, 8), rounded(kBrass, 7));
        Shape hull = polygon({{-46, 4}, {-34, 1}, {34, 1}, {40, -4}, {42, 9}, {30, 12}, {-30, 12}}, 1);
        picture.fill(hull, rounded(kSteel, 4));
        picture.fill(polygon({{-35, 3}, {-32, -9}, {-23, -11}, {-21, 3}}, 1), rounded(kViolet, 3));
        picture.fill(box({-32, -7}, 6, 3, 1), kGlass.light);
        for (f32 x = -24; x < 32; x += 8) picture.fill(circle({x, 7}, 1), kFire.light);
    };
}

// Height of the ground at x, between 1 and 23. The waves run 3, 7 and 16 whole times over
// kStripWidth, so the surface has the same height and slope at both ends and strips can be laid
// side by side. Other factors must stay whole numbers for this to hold.
f32 strip_surface(f32 x) {
    f32 angle = x / kStripWidth * 2 * std::numbers::pi_v<f32>;
    return 12 - 5 * std::sin(3 * angle) - 4 * std::sin(7 * angle + 1) - 2 * std::sin(16 * angle);
}

void draw_strip(Picture& picture, f32 phase) {
    constexpr int kMargin = 24, kStep = 4;
    std::vector<Point> corners;
    // The outline runs past both ends and below the bottom by the margin, so that the shading
    // along its edges falls outside the strip and leaves no seam between neighbours.
    for (int x = -kMargin; x <= kStripWidth + kMargin; x += kStep) corners.push_back({f32(x), strip_surface(f32(x))});
    corners.push_back({kStripWidth + kMargin, kStripHeight + kMargin});
    corners.push_back({-kMargin, kStripHeight + kMargin});
    picture.fill(polygon(corners), rounded(mixed(kGreen, kDark, 0.35f), 9));
    for (u32 i = 0; i < 26; ++i) {
        f32 x = 10 + 12 * f32(i), y = strip_surface(x) + 9 + 14 * noise(51, i), size = 3 + 3 * noise(52, i);
        picture.fill(circle({x, y}, size), rounded(mixed(kGreen, kDark, 0.6f), size));
        if (i % 3 != 0) continue;
        // Every third clump glows. Its offset of i / 9 grows by a third of a loop from one glowing
        // clump to the next, so the light travels along the strip and still closes at phase 1.
        f32 glow = pulse(phase + f32(i) / 9);
        picture.fill(circle({x, y}, size * (0.4f + 0.3f * glow)), mix(kPink.dark, kPink.light, glow));
    }
    for (u32 i = 0; i < 16; ++i) {
        f32 x = 10 + 20 * f32(i), y = strip_surface(x) + 34 + 16 * noise(53, i);
        picture.fill(line({x - 8, y + 8 * noise(54, i)}, {x + 9, y}, 3), rounded(kDark, 1.5f));
    }
}

void draw_shell(Picture& picture) {
    for (f32 side : {-1.0f, 1.0f}) {
        auto at = [=](f32 x, f32 y) { return Point{x, side * y}; };
        picture.fill(polygon({at(-16, 0), at(-18, 14), at(-30, 19), at(-30, 38), at(-16, 49), at(6, 48), at(20, 36),
                              at(32, 16), at(32, 0)}, 2), rounded(kRock, 7));
        picture.fill(polygon({at(-22, 26), at(-20, 36), at(-10, 42), at(4, 41), at(14, 32), at(2, 26)}, 2),
                     rounded(kGreen, 4));
        for (f32 x : {-14.0f, -4.0f, 6.0f}) picture.fill(circle(at(x, 33), 2.2f), kPink.middle);
        picture.fill(line(at(4, 6), at(26, 12), 3), rounded(kBrass, 1.5f));
        picture.fill(line(at(0, 14), at(18, 22), 3), rounded(kBrass, 1.5f));
    }
    // The socket lies across the middle line, so it must follow both mirrored halves or the second
    // would cover part of it.
    picture.fill(circle({-14, 0}, 17), rounded(kDark, 6));
}

void draw_strut(Picture& picture) {
    picture.fill(polygon({{34, -9}, {-20, -7.5f}, {-40, -1}, {-42, 3}, {-20, 7.5f}, {34, 9}}, 2), rounded(kRock, 6));
    for (f32 x : {-18.0f, -4.0f, 10.0f, 24.0f}) picture.fill(line({x, -7}, {x + 4, 7}, 2.5f), rounded(kGreen, 1.2f));
    picture.fill(circle({32, 0}, 9), rounded(kBrass, 6));
}

void draw_claw(Picture& picture) {
    for (f32 side : {-1.0f, 1.0f}) {
        picture.fill(line({6, side * 5}, {-9, side * 9}, 4.5f), rounded(kBrass, 2));
        picture.fill(line({-9, side * 9}, {-21, side * 3}, 3.5f), rounded(kBrass, 2));
    }
    picture.fill(ellipse({10, 0}, 22, 19), rounded(kGreen, 8));
    picture.fill(circle({3, 0}, 4), rounded(kPink, 3));
}

Draw eye(f32 size, f32 from, f32 to) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2, gap = r * 0.8f * (from + (to - from) * phase);
        picture.fill(circle({0, 0}, r), rounded(kPink, r * 0.8f));
        picture.fill(ellipse({-r * 0.3f, 0}, r * 0.6f, r * 1.1f), kDark.dark);
        picture.fill(circle({-r * 0.4f, -r * 0.2f}, r * 0.12f), kFire.light);
        Shape lids = circle({0, 0}, r);
        // The lids are a full disc with an opening cut out that is 2 * gap high. For size 20,
        // fully open, gap is 8 and the opening 16 high. Below 0.5 nothing is cut, the disc hides
        // the pupil painted before it, and a dark line marks the closed slit.
        if (gap >= 0.5f) lids = cut(lids, ellipse({-r * 0.2f, 0}, size * 1.1f, 2 * gap));
        picture.fill(lids, rounded(kRed, r * 0.4f));
        if (gap < 0.5f) picture.fill(line({-r, 0}, {r * 0.5f, 0}, 1.5f), kDark.dark);
    };
}

Draw thorns(f32 size) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2;
        for (f32 way = 0; way < 360; way += 60) {
            // Each spike is offset by its share of the circle, so a wave of growth runs round once
            // per loop. When the spike at 0 degrees is shortest, the one at 180 is longest.
            f32 reach = r * (0.85f + 0.15f * pulse(phase + way / 360));
            picture.fill(polygon({around(r * 0.45f, way - 18), around(reach, way), around(r * 0.45f, way + 18)}),
                         rounded(kBrass, 2));
        }
        picture.fill(ring({0, 0}, r * 0.5f, r * 0.25f), rounded(kBrass, 2));
    };
}

Draw leaf(f32 from, f32 to) {
    return [=](Picture& picture, f32 phase) {
        // Here from and to are lengths in picture units, not parts of an opening. The leaf grows
        // one way while it rocks between 30 and 55 degrees.
        f32 length = from + (to - from) * phase, angle = 30 + 25 * pulse(phase);
        picture.fill(turned(ellipse({0, 0}, length, length * 0.6f), {0, 0}, angle), rounded(kGreen, 3));
        picture.fill(turned(box({-length * 0.3f, -0.4f}, length * 0.6f, 0.8f), {0, 0}, angle), kGreen.light);
    };
}

Draw orb(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        draw_orb(picture, {0, 0}, size / 2 * (0.8f + 0.2f * pulse(phase)), paint);
    };
}

Draw splitting_orb(f32 size, Paint paint, Point way) {
    return [=](Picture& picture, f32 phase) {
        // Both halves lie on the same spot at phase 0 and look like one orb. Way is the full
        // offset at phase 1, not a unit direction, so its length sets how far they part.
        for (f32 side : {-1.0f, 1.0f}) draw_orb(picture, way * (side * phase), size * 0.4f, paint);
    };
}

Draw bullet(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2;
        picture.fill(circle({0, 0}, r), mix(paint.dark, paint.middle, pulse(phase)));
        picture.fill(circle({0, 0}, r * 0.72f), paint.middle);
        picture.fill(circle({0, 0}, r * 0.45f), rgb(0xFFFFFF));
    };
}

Draw bolt(f32 length, f32 width, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        // Taking the width off the length leaves room for half a width beyond each end of the
        // line. For 16 by 4 the line runs from -6 to 6. The pulse only thins the bolt, never
        // widens it beyond width.
        f32 half = (length - width) / 2, thick = width * (0.8f + 0.2f * pulse(phase));
        picture.fill(line({-half, 0}, {half, 0}, thick), paint.middle);
        picture.fill(line({-half * 0.4f, 0}, {half, 0}, thick * 0.5f), rgb(0xFFFFFF));
    };
}

// A crescent that grows on its way.
Draw wave(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 height = size * (0.35f + 0.65f * phase), width = size * 0.45f;
        // The cutting ellipse is shifted left, which leaves the thick edge on the right. Its
        // height follows the growing one, so the crescent keeps its form while it grows from 35%
        // to full height.
        Shape crescent = cut(ellipse({0, 0}, width, height), ellipse({-width * 0.35f, 0}, width, height * 0.9f));
        picture.fill(crescent, rounded(paint, 2));
    };
}

Draw flame(f32 size) {
    return [=](Picture& picture, f32 phase) {
        // The root stays at 0.3 of the size and the tip moves between -0.05 and -0.35 of it, so
        // the flame flickers at its left end alone.
        draw_flame(picture, {size * 0.3f, 0}, {-size * (0.35f + 0.3f * pulse(phase)), 0}, size * 0.3f);
    };
}

Draw beam(f32 length, f32 width, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 thick = width * (0.7f + 0.3f * pulse(phase));
        picture.fill(box({-length / 2, -thick / 2}, length, thick), rounded(paint, thick / 2));
        picture.fill(box({-length / 2, -thick / 6}, length, thick / 3), rgb(0xFFFFFF));
    };
}

Draw spark_column(f32 width, f32 height, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        for (f32 side : {-1.0f, 1.0f}) {
            auto at = [&](f32 part) {
                // One whole wave fits the height, so top and bottom swing alike at any phase and
                // stacked columns join. The two strands mirror each other and cross where the sine
                // is 0.
                f32 swing = std::sin((part + phase) * 2 * std::numbers::pi_v<f32>);
                return Point{side * width * 0.3f * swing, (part - 0.5f) * height};
            };
            constexpr int kPieces = 8;
            // Starts one piece above the top and ends one below the bottom, from -1/8 to 9/8, so
            // that no line ends show at the picture's edges.
            for (int i = -1; i <= kPieces; ++i) {
                picture.fill(line(at(f32(i) / kPieces), at(f32(i + 1) / kPieces), width * 0.2f),
                             rounded(paint, width * 0.1f));
            }
        }
    };
}

// Damage goes from 0 to 2. It darkens ice and metal in steps, adds cracks, and at 2 turns the eyes
// red. The side plates come first so that the face overlaps their inner edges.
void draw_mask(Picture& picture, int damage) {
    const Paint ice = mixed(kGlass, kDark, 0.3f * f32(damage)), metal = mixed(kSteel, kDark, 0.25f * f32(damage));
    for (f32 side : {-1.0f, 1.0f}) {
        auto at = [=](f32 x, f32 y) { return Point{side * x, y}; };
        picture.fill(polygon({at(14, -66), at(30, -75), at(28, -48), at(18, -40)}, 1), ice);
        picture.fill(polygon({at(24, -40), at(46, -58), at(42, -14), at(30, -6)}, 1), ice);
        picture.fill(polygon({at(30, -10), at(44, -8), at(34, 34), at(24, 30)}, 1), mixed(ice, kViolet, 0.4f));
    }
    picture.fill(polygon({{0, -74}, {20, -66}, {31, -34}, {32, 4}, {22, 46}, {0, 75}, {-22, 46}, {-32, 4}, {-31, -34},
                          {-20, -66}}, 2), rounded(metal, 8));
    picture.fill(polygon({{0, -30}, {5, 8}, {9, 24}, {0, 30}, {-9, 24}, {-5, 8}}, 1), rounded(metal, 3));
    for (f32 side : {-1.0f, 1.0f}) {
        auto at = [=](f32 x, f32 y) { return Point{side * x, y}; };
        picture.fill(polygon({at(7, -14), at(26, -22), at(27, -8), at(12, -2)}, 1), kDark.dark);
        picture.fill(polygon({at(11, -11), at(23, -16), at(23, -10), at(13, -6)}, 1),
                     damage == 2 ? kRed.middle : kFire.middle);
        picture.fill(polygon({at(12, 12), at(26, 4), at(18, 42)}, 1), mixed(ice, kViolet, 0.5f));
    }
    picture.fill(polygon({{-14, 40}, {0, 35}, {14, 40}, {8, 50}, {0, 53}, {-8, 50}}, 1), kDark.dark);
    for (f32 x : {-8.0f, 0.0f, 8.0f}) picture.fill(polygon({{x - 3, 37}, {x + 3, 37}, {x, 45}}), kSteel.light);
    picture.fill(circle({0, -52}, 15), rounded(kDark, 5));
    // Each level adds nine cracks. Their places depend on i alone, so the nine of level 1 stay
    // where they are when level 2 adds nine more.
    for (int i = 0; i < 9 * damage; ++i) {
        f32 angle = 360 * noise(31, u32(i)), length = 10 + 14 * noise(32, u32(i));
        Point from{46 * (noise(33, u32(i)) - 0.5f), 110 * (noise(34, u32(i)) - 0.5f)};
        Point to = from + around(length, angle);
        picture.fill(line(from, to, 1.6f), kDark.dark);
        picture.fill(line(to, to + around(length * 0.6f, angle + 50), 1.4f), kDark.dark);
    }
}

void draw_mask_core(Picture& picture) {
    picture.fill(circle({0, 0}, 13), rounded(kRed, 5));
    for (int i = 0; i < 6; ++i) picture.fill(circle(around(11, f32(i) * 60), 3), rounded(kBrass, 2));
    picture.fill(circle({0, 0}, 7), rounded(kPink, 7));
    picture.fill(circle({-2, -2}, 2), kPink.light);
}

void draw_mask_socket(Picture& picture) {
    picture.fill(ring({0, 0}, 11, 6), rounded(kBrass, 3));
    for (int i = 0; i < 4; ++i) picture.fill(circle(around(11, 45 + f32(i) * 90), 2.4f), kGlass.middle);
}

void draw_ice_block(Picture& picture) {
    constexpr f32 kWidth = 38, kHeight = 63;
    picture.fill(box({-kWidth / 2, -kHeight / 2}, kWidth, kHeight, 2), rounded(kGlass, 5));
    picture.fill(box({-kWidth / 2 + 6, -kHeight / 2 + 7}, kWidth - 12, kHeight - 14, 2), rounded(kDark, 4));
    picture.fill(polygon({{0, -20}, {9, 0}, {0, 20}, {-9, 0}}, 1), rounded(kViolet, 6));
}

Draw bubble(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2 - 1;
        picture.fill(ring({0, 0}, r, 1.6f), paint.middle);
        for (int i = 0; i < 3; ++i) {
            // Three groups of highlights turn by a third of a circle per loop, so each ends where
            // the next one started.
            f32 angle = 120 * (f32(i) + phase);
            for (f32 step : {0.0f, 8.0f, 16.0f}) picture.fill(circle(around(r, angle + step), 1.6f), paint.light);
        }
    };
}

Draw explosion(f32 size, u32 seed) {
    return [=](Picture& picture, f32 phase) {
        constexpr u32 kPuffs = 12;
        for (u32 i = 0; i < kPuffs; ++i) {
            // Puffs start at different times but reach age 1 together at phase 1. One born at 0.2
            // has age 0.4 / 0.8 = 0.5 at phase 0.6. Births lie below 0.35, so the divisor stays
            // well above 0.
            f32 born = 0.35f * noise(seed, i), age = (phase - born) / (1 - born);
            if (age < 0) continue;
            f32 rise = size * 0.08f * age;
            // The square root of the noise spreads the puffs evenly over the disc; plain noise
            // would crowd them in the middle. The second root makes them fly out fast and then
            // slow down.
            f32 distance = size * 0.3f * std::sqrt(noise(seed, 20 + i)) * (0.4f + 0.6f * std::sqrt(age));
            // The last factor brings the radius to 0 at age 1, so the explosion ends empty.
            f32 radius = size * (0.1f + 0.09f * noise(seed, 40 + i)) * (0.5f + 2 * std::sqrt(age)) * (1 - age * age);
            // Rise is taken off as well because the puff is moved up by that much afterwards;
            // without it, puffs near the top would be cut off.
            distance = std::min(distance, size / 2 - radius - rise);  // the picture ends there
            Point centre = around(distance, 360 * noise(seed, 60 + i)) - Point{0, rise};
            if (radius > 0.6f) picture.fill(circle(centre, radius), rounded(burning(age), radius));
        }
    };
}

Draw flash(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        f32 r = size / 2 * (1 - 0.75f * phase), thin = r * 0.16f;
        for (f32 angle : {0.0f, 45.0f}) {
            f32 reach = angle == 0 ? r : r * 0.6f;
            std::vector<Point> corners;
            // Alternating far and near corners 45 degrees apart make a star with four points. The
            // second star is turned by 45 degrees and shorter, so its points fall between those of
            // the first.
            for (int i = 0; i < 8; ++i) corners.push_back(around(i % 2 ? thin : reach, angle + 45 * f32(i)));
            picture.fill(polygon(corners), paint.middle);
        }
        picture.fill(circle({0, 0}, r * 0.3f), rgb(0xFFFFFF));
    };
}

Draw shock(f32 size, Paint paint) {
    return [=](Picture& picture, f32 phase) {
        // The ring widens quickly, then slows: a quarter of the way through it has done half of
        // its growth. It ends at 0.475 of the size and thins to 1 unit on the way. Phase must not
        // be negative because of the root.
        f32 r = size / 2 * (0.2f + 0.75f * std::sqrt(phase));
        picture.fill(ring({0, 0}, r, size * 0.14f * (1 - phase) + 1), mixed(kFire, paint, phase).middle);
    };
}

Draw points(std::string number) {
    return [=](Picture& picture, f32 phase) {
        // Half the width of the text at 6 units per character, which centres it: three digits
        // start at -9. The count is made a float before the minus sign, as negating the unsigned
        // size would wrap round.
        f32 left = -f32(number.size()) * 3;
        Shape digits = text_shape(number, {left, -4 - 2 * phase}, 1, 1.1f);
        // The thickened dark copy goes under the digits as an outline, so they stay readable on
        // bright ground.
        picture.fill(grown(digits, 0.8f), rgb(0x181428));
        picture.fill(digits, mix(kFire.light, kGlass.light, phase));
    };
}

Draw circling_comet(f32 size) {
    return [=](Picture& picture, f32 phase) {
        // Runs from the tail's end to the head, so that larger, brighter dots cover the smaller
        // ones behind them. The tail trails the head by 200 degrees, and the head's outer edge
        // stays at 0.48 of the size, just inside the picture.
        for (int i = 12; i >= 0; --i) {
            f32 part = f32(i) / 12;
            Point place = around(size * 0.36f, 360 * phase - 200 * part);
            picture.fill(circle(place, size * 0.12f * (1 - part * 0.85f)),
                         mix(rgb(0xF0FFFF), rgb(0x4838A0), std::sqrt(part)));
        }
    };
}

// It rises to the right, and its tail flickers.
Draw flying_comet(f32 length) {
    return [=](Picture& picture, f32 phase) {
        constexpr int kSteps = 24;
        constexpr f32 kHead = 3.5f, kRise = 0.17f;
        Point head{length / 2 - kHead - 1, -kRise * length / 2};
        // Sized so that the tail ends as far from the left edge as the head's centre is from the
        // right one. For length 40 the head is at x 15.5 and the tail ends at -15.5, drawing in by
        // up to 4 with the pulse.
        Point tail = Point{-1, kRise} * (length - 9 - 4 * pulse(phase));
        for (int i = kSteps; i >= 0; --i) {
            f32 part = f32(i) / kSteps;
            Colour colour = mix(rgb(0xA8ECFF), rgb(0x4838A0), part);
            picture.fill(circle(head + tail * part, kHead * (1 - 0.8f * std::sqrt(part))), colour);
        }
        // Paints over the last dot, which has the same place and radius, to give the head its own
        // colouring.
        picture.fill(circle(head, kHead), kComet);
    };
}
