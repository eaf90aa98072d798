#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/vec2.h"

struct MosaicPiece;

// The way of a piece of the mosaic, in a spiral around the middle of the screen.
struct MosaicFlight : TaskNode {
    Ptr<MosaicPiece> piece;
    Vec2 home;
    be_u32 elapsed, frames;
    be_f32 exponent;
    be_f32 first_heading, last_heading;  // from the middle
    be_f32 first_distance, last_distance;

protected:
    void begin(MosaicPiece* piece, const Vec2& outer_end, f32 exponent);
    bool fly(f32 first_scale, f32 last_scale);  // -> false when it is over
};
static_assert(sizeof(MosaicFlight) == 56);

// From the middle to its place.
struct MosaicFlightIn : MosaicFlight {
    static constexpr Address kTable = 0x80240754;

    void construct(MosaicPiece* piece, const Vec2& home);
    void run();
};

// Back to the middle, where it stays.
struct MosaicFlightOut : MosaicFlight {
    static constexpr Address kTable = 0x80240724;

    void construct(MosaicPiece* piece);
    void run();
};
