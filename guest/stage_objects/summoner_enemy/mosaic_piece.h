#pragma once

#include "guest/display/model_instance_b.h"

struct MosaicLayer;

// A piece of the mosaic. After a while it flies in from the middle of the screen, and stays until it is sent away.
struct MosaicPiece : ModelInstanceB {
    static constexpr Address kTable = 0x80240788;

    enum Phase : s32 { kInMosaic = 0, kSentAway = 10, kFlyingAway = 11 };

    Ptr<MosaicLayer> layer;
    Ptr<LockedList> flights;  // null until the first one
    Vec2 home;
    be_s32 delay;
    be_s32 phase;
    u8 unused_140;

    void construct(MosaicLayer* layer, const ImageRect& image, const Vec2& home);
    void* destroy(s32 flag);

    void run();

private:
    void come();
    void fly_in();
    void land();
};
static_assert(sizeof(MosaicPiece) == 144 && offsetof(MosaicPiece, phase) == 136);
