/*
 * Takes one piece through its delay, its flight in, its rest and its flight out. While it is in
 * the mosaic, come() decides by the delay and by whether the list of flights is empty; landing
 * enters the piece in the layer's list once more. Being sent away is only a change of phase from
 * outside, which run() acts on.
 */
#include "guest/stage_objects/summoner_enemy/mosaic_piece.h"

#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_objects/summoner_enemy/mosaic_flight.h"
#include "guest/stage_objects/summoner_enemy/mosaic_layer.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039C468};
constexpr Constant<f32> kNearness{0x8039C49C};  // what a scale of 1 brings it nearer
constexpr Constant<f32> kShake{0x8039C494}, kShakeDecay{0x8039C498};
constexpr Constant<f32> kUnusedEndA{0x8039C474}, kUnusedEndB{0x8039C478};

constexpr s32 kFirstKey = 34, kFlyingKey = 10000;

}  // namespace

void MosaicPiece::construct(MosaicLayer* layer_, const ImageRect& image, const Vec2& home_) {
    ModelInstanceB::construct(image, &layer_->buffer);
    vtable = kTable;
    layer = layer_;
    flights = nullptr;
    home = home_;
    phase = kInMosaic;
    unused_140 = 0;
    // From 1 to 120 runs. With 3, the third run creates the flight and the fourth makes its first
    // step.
    delay = s32(1 + random_generator->next_u32() % 120);
    set_key(kFirstKey);
    set_scale(kZero);
}

GUEST_FUNCTION(80051C90, MosaicPiece::destroy)
void* MosaicPiece::destroy(s32 flag) {
    delete_node(flights);
    return ModelInstanceB::destroy(flag);
}

GUEST_FUNCTION(80051D10, MosaicPiece::run)
void MosaicPiece::run() {
    switch (phase) {
    case kInMosaic: return come();
    case kSentAway:
        flights->append(create<MosaicFlightOut>(this));
        phase = kFlyingAway;
        // Falls through so that the flight makes its first step in this same run.
        [[fallthrough]];
    case kFlyingAway: flights->tick(); draw();
    }
}

void MosaicPiece::come() {
    if (delay != 0) {
        if (--delay == 0) fly_in();
        return;
    }
    if (!flights->empty()) {
        flights->tick();
        // The list becoming empty within this tick marks the landing, so land() is called only
        // once.
        if (flights->empty()) land();
        else set_key(kFlyingKey - to_s32(get_scale().x * kNearness));
    }
    draw();
}

void MosaicPiece::fly_in() {
    // Both results are dropped, but the calls advance the shared generator; without them all later
    // random numbers would differ.
    random_generator->next_float(kZero, kUnusedEndA);
    random_generator->next_float(kZero, kUnusedEndB);
    flights = make_parallel_list(0);
    flights->append(create<MosaicFlightIn>(this, home));
}

// The later it comes, the further back it lies.
void MosaicPiece::land() {
    layer->owner->start_shake(kShake, kShakeDecay);
    set_key(layer->landed++);
    layer->pieces.push_back(this);
}
