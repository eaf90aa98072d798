/*
 * Moves a piece along a spiral by interpolating its heading and its distance from the middle with
 * the same curve. begin() works out the spiral for both directions, from the middle outwards; the
 * flight out then swaps the ends. fly() advances one step per run and reports the end one call
 * after the last step.
 */
#include "guest/stage_objects/summoner_enemy/mosaic_flight.h"

#include "guest/display/interpolation.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_objects/summoner_enemy/mosaic_piece.h"

namespace {

constexpr Constant<f32> kZero{0x8039C468}, kMiddleX{0x8039C46C}, kMiddleY{0x8039C470};
constexpr Constant<f32> kLeastTurn{0x8039C490}, kMostTurn{0x8039C480};
constexpr Constant<f32> kInExponent{0x8039C48C}, kOutExponent{0x8039C494};
constexpr Constant<f32> kScale{0x8039C494};

}  // namespace

void MosaicFlight::begin(MosaicPiece* piece_, const Vec2& outer_end, f32 exponent_) {
    piece = piece_;
    elapsed = 0;
    // From 30 to 109 steps, so pieces that start together still arrive apart.
    frames = 30 + random_generator->next_u32() % 80;
    exponent = exponent_;
    Vec2 way = outer_end - Vec2{kMiddleX, kMiddleY};
    last_heading = angle_of(way);
    first_heading = last_heading - random_generator->next_float(kLeastTurn, kMostTurn);
    last_distance = length(way);
    first_distance = kZero;
}

bool MosaicFlight::fly(f32 first_scale, f32 last_scale) {
    // In the last step elapsed equals frames and part is 1, so the curve gets to its end before
    // fly() returns false.
    if (++elapsed > frames) return false;
    f32 part = f32(elapsed) / f32(frames);
    piece->set_scale(ValueInterp::curve(part, first_scale, last_scale, exponent));
    f32 heading = ValueInterp::curve(part, first_heading, last_heading, exponent);
    f32 distance = ValueInterp::curve(part, first_distance, last_distance, exponent);
    piece->set_position(Vec2{kMiddleX, kMiddleY} + turned({kZero, -distance}, heading));
    return true;
}

void MosaicFlightIn::construct(MosaicPiece* piece_, const Vec2& home_) {
    TaskNode::construct(kTable);
    home = home_;
    begin(piece_, home, kInExponent);
}

GUEST_FUNCTION(80057AD0, MosaicFlightIn::run)
void MosaicFlightIn::run() {
    if (fly(kZero, kScale)) return;
    // Sets the exact final values, so that no rounding from the turned path remains in the resting
    // piece.
    piece->set_scale(kScale);
    piece->set_position(home);
    piece->set_rotation(kZero);
    finish();
}

void MosaicFlightOut::construct(MosaicPiece* piece_) {
    TaskNode::construct(kTable);
    begin(piece_, piece_->get_position(), kOutExponent);
    // Heading and distance have to be swapped together, or the path would not start where the
    // piece is now.
    std::swap(first_heading, last_heading);
    std::swap(first_distance, last_distance);
}

// The result is not needed: once over, fly() returns before it touches the piece, which keeps its
// last scale and place.
GUEST_FUNCTION(80057790, MosaicFlightOut::run)
void MosaicFlightOut::run() { fly(kScale, kZero); }

GUEST_FUNCTION(80057FB0, TaskNode::destroy)
GUEST_FUNCTION(80057FF0, TaskNode::destroy)
