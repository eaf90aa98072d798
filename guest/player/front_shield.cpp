/*
 * Flies two pieces to their places ahead of the player and then lets them absorb hits, shrinking
 * as they do. state_enter fixes where the curves start, state_fly_in moves the pieces along them
 * and state_guard holds them in place, tests the ground and wears them down. Size, radius,
 * distance and hit boxes all derive from strength, so that is the one value to change. update runs
 * the state first and sets the models' keys afterwards.
 */
#include "guest/player/front_shield.h"

#include "guest/data/palette_manager.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039BA48};
constexpr Constant<f32> kStartX{0x8039BAD8}, kStartHeight{0x8039BA50};  // above and below the player
constexpr Constant<f32> kBendBehind{0x8039BAB0}, kBendHeight{0x8039BA4C};
constexpr Constant<f32> kEndAhead{0x8039BA7C}, kEndY[] = {{0x8039BAC8}, {0x8039BAE4}};
constexpr Constant<f32> kWholeWay{0x8039BA54}, kWayStep{0x8039BAE0}, kTwice{0x8039BA58};
constexpr Constant<f32> kWeight{0x8039BADC};
constexpr Constant<f32> kSizeOfHit{0x8039BAE8}, kLeastSize{0x8039BA54};
constexpr Constant<f32> kRadius{0x8039BAB0}, kDistance{0x8039BAE4};
constexpr Constant<f32> kFeelerTurn{0x8039BAEC};

constexpr Constant<Member> kEnter{0x8023E820}, kFlyIn{0x8023E82C}, kGuard{0x8023E838};

constexpr s32 kAnimations[] = {42, 41};
constexpr s32 kKey = 19, kLeavingKey = 4;
constexpr s32 kStrength = 16;

}  // namespace

void FrontShield::construct(PlayerObject* player_) {
    PlayerShield::construct(kTable, player_);
    strength = kStrength;
    state_function = kEnter;
}

GUEST_FUNCTION(80026A00, FrontShield::update)
void FrontShield::update() {
    state_function.call(this);
    for (ModelInstance* model : models) model->set_key(shared_state->is_leaving ? kLeavingKey : kKey);
}

GUEST_FUNCTION(80026AA0, FrontShield::state_enter)
void FrontShield::state_enter() {
    position = player->position;
    for (u32 i : times(2u)) show_model(i, kAnimations[i], kKey);
    // The starts are fixed here once, while bends and ends are worked out anew in each step of the
    // flight.
    curves[0].start = {kStartX, position.y - kStartHeight};
    curves[1].start = {kStartX, position.y + kStartHeight};
    way_flown = kZero;
    set_weight(kWeight);
    owner->add_rank_points(kRankPoints);
    state_function = kFlyIn;
    state_function.call(this);
}

// Hits do it no harm yet.
GUEST_FUNCTION(80026C60, FrontShield::state_fly_in)
void FrontShield::state_fly_in() {
    take_hit();
    // The rest of the function still runs in the update that ends the flight, so the pieces reach
    // their end points before guarding begins.
    if (approach_float(way_flown, kWholeWay, kWayStep)) state_function = kGuard;
    position = player->position;
    // The bends have the opposite signs to the starts, minus for the start of the first piece and
    // plus for its bend.
    curves[0].bend = position + Vec2{-kBendBehind, kBendHeight};
    curves[1].bend = position + Vec2{-kBendBehind, -kBendHeight};
    f32 t = way_flown, rest = kWholeWay - t;
    for (u32 i : times(2u)) {
        Vec2 end = position + Vec2{kEndAhead, kEndY[i]};
        // A quadratic Bezier curve. Halfway, start, bend and end weigh 1/4, 1/2 and 1/4. Because
        // the end is taken from the player's present position, the pieces arrive beside it even if
        // it moves.
        models[i]->set_position(curves[i].start * (rest * rest) + curves[i].bend * (kTwice * rest * t) + end * (t * t));
    }
    s32 reach = to_s32(std::floor(kRadius * size()));
    for (ModelInstance* model : models) add_hit_boxes(Rect::around(floored(model->get_position()), reach, reach));
}

GUEST_FUNCTION(800271C0, FrontShield::state_guard)
void FrontShield::state_guard() {
    if (ground_pause != 0) --ground_pause;
    else if (touches_ground()) scrape(ground_pause);
    // wear_down is reached only after a hit. When it reports that nothing is left, no boxes are
    // added any more.
    if (take_hit() && !wear_down()) return use_up();

    Vec2 place = player->position;
    s32 r = radius(), ahead = distance();
    models[0]->set_position(place + Vec2{f32(ahead), f32(-r)});
    models[1]->set_position(place + Vec2{f32(ahead), f32(r)});
    s32 x = to_s32(place.x) + ahead, y = to_s32(place.y);
    // The boxes meet at the player's height. With r = 10 the pieces sit at y - 10 and y + 10, and
    // their boxes span y - 20 to y and y to y + 20.
    add_hit_boxes({x - r, y - 2 * r, x + r, y});
    add_hit_boxes({x - r, y, x + r, y + 2 * r});
}

f32 FrontShield::size() { return f32(u32(strength)) * kSizeOfHit + kLeastSize; }
s32 FrontShield::radius() { return to_s32(size() * kRadius); }
// The product is cut to a whole number before it is halved: 33.7 gives 33, then 16, and with the
// 16 added 32.
s32 FrontShield::distance() { return to_s32(size() * kDistance) / 2 + 16; }

// Feels along an arc around each piece.
bool FrontShield::touches_ground() {
    for (s32 side : {-1, 1}) {
        f32 height = f32(to_s32(f32(side) * kRadius * size()));
        // Five feelers for each piece, starting from its middle. Step 0 points straight away from
        // the player's line, so with a height of 10 it tests 20 from that line. Multiplying by
        // side mirrors the arc for the other piece.
        for (s32 step = -1; step <= 3; ++step) {
            Vec2 feeler = turned({kZero, height}, f32(-step * side) * kFeelerTurn);
            Vec2 point = player->position + Vec2{f32(distance()), height} + feeler;
            if (owner->stage_map()->hit_test(floored(point), 1)) return true;
        }
    }
    return false;
}

bool FrontShield::wear_down() {
    // The sixteenth hit brings 0 and returns before the models are touched. Otherwise size()
    // already sees the lowered strength.
    if (--strength == 0) return false;
    for (ModelInstance* model : models) {
        if (strength == 1) model->set_palette(palette_manager->convert(kWornPalette));
        model->set_scale(size());
    }
    return true;
}
