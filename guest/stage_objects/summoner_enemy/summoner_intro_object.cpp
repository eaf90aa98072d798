/*
 * Moves four sparks in along the upper and lower screen edges, then winds them into the summoner's
 * head. update() is a small state machine: tweens in the shared list change points and orbits, and
 * each frame the sprites are placed from those values. A phase is over when the list has run
 * empty, so each phase must fill it before the next update looks.
 */
#include "guest/stage_objects/summoner_enemy/summoner_intro_object.h"

#include "guest/display/interpolation.h"
#include "guest/display/model_instance_b.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/stage_objects/summoner_enemy/summoner_images.h"

namespace {

constexpr Constant<f32> kZero{0x8039C468};
constexpr s32 kDrawKey = 16;

// They slide along the upper and the lower edge
constexpr Constant<f32> kLeftEdge{0x8039C468}, kRightEdge{0x8039C4B4}, kUpperEdge{0x8039C574}, kLowerEdge{0x8039C578};
constexpr Constant<f32> kLeftEnd{0x8039C580}, kRightEnd{0x8039C57C}, kSlideExponent{0x8039C584};
constexpr s32 kSlideFrames = 60;

// From the middle of the screen to the summoner's head
constexpr Constant<f32> kMiddleX{0x8039C46C}, kMiddleY{0x8039C470}, kHeadHeight{0x8039C4C0};
constexpr Constant<f32> kRiseExponent{0x8039C514}, kGatherExponent{0x8039C540};
constexpr Constant<f32> kSpin{0x8039C4C8}, kSpinStep{0x8039C508};
constexpr s32 kCirclingFrames = 180;

}  // namespace

void SummonerIntroObject::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    phase = kStarting;
    moves = make_parallel_list(0);
    children.append(moves);
}

GUEST_FUNCTION(80058030, FrameworkObject::destroy)

GUEST_FUNCTION(80056FB0, SummonerIntroObject::update)
void SummonerIntroObject::update() {
    switch (phase) {
    case kStarting: return start();
    case kComing:
        // Placed before the test for the end, so the sparks are still drawn from the tweens'
        // latest values in the frame that starts the circling.
        for (u32 i : times(kSparks)) sparks[i]->set_position(points[i]);
        if (moves->empty()) begin_circling();
        return;
    case kCircling:
        circle();
        if (moves->empty()) finish();
    }
}

void SummonerIntroObject::start() {
    for (u32 i : times(kSparks)) {
        // Bit 0 picks the side and bit 1 the edge: 0 is upper left, 1 upper right, 2 lower left, 3
        // lower right.
        const bool right = i & 1, lower = i & 2;
        points[i] = {right ? kRightEdge : kLeftEdge, lower ? kLowerEdge : kUpperEdge};
        sparks[i] = create<ModelInstanceB>(kSummonerImages[kSparkImage]);
        sparks[i]->set_key(kDrawKey);
        sparks[i]->set_position(points[i]);
        children.append(sparks[i]);
        // Only x differs from the start, so the spark stays on its edge.
        Vec2 end{right ? kRightEnd : kLeftEnd, points[i].y};
        moves->append(make_tween(&points[i], end, kSlideFrames, kSlideExponent));
    }
    phase = kComing;
}

void SummonerIntroObject::begin_circling() {
    const Vec2 middle{kMiddleX, kMiddleY}, head = middle - Vec2{kZero, kHeadHeight};
    for (u32 i : times(kSparks)) {
        Vec2 way = points[i] - middle;
        // Changes each place into distance and heading around the middle. With the point itself
        // moved to the middle, point plus orbit begins where the spark already is, and it doesn't
        // jump.
        orbits[i] = {length(way), angle_of(way)};
        points[i] = middle;
        moves->append(make_tween(&orbits[i].distance, kZero, kCirclingFrames, kGatherExponent));
        moves->append(make_tween(&points[i], head, kCirclingFrames, kRiseExponent));
    }
    // The turning starts from rest; circle() brings it up to kSpin step by step.
    spin = kZero;
    phase = kCircling;
}

void SummonerIntroObject::circle() {
    approach_float(spin, kSpin, kSpinStep);
    for (u32 i : times(kSparks)) {
        Orbit& orbit = orbits[i];
        orbit.heading += spin;
        // Heading 0 lies straight above the point. As the distance shrinks to zero while the point
        // rises, the circle closes on the head.
        sparks[i]->set_position(points[i] + turned({kZero, -orbit.distance}, orbit.heading));
    }
}
