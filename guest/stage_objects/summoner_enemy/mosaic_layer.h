#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct DrawCommandBuffer;
struct MosaicPiece;
struct PlayStage;

// A mosaic behind the play field, which comes together piece by piece. It has a texture of its own, so that the pieces
// lie over each other without the field's sprites getting between them.
struct MosaicLayer : FrameworkObject {
    static constexpr Address kTable = 0x80240880;

    Ptr<DrawCommandBuffer> buffer;  // of its pieces
    Ptr<LockedList> cells;
    Ptr<PlayStage> owner;
    be_s32 landed;
    GuestVector<Ptr<MosaicPiece>> pieces;  // all of them, and once more in the order in which they landed

    void construct(PlayStage* owner);
    void* destroy(s32 flag);

    void update();
    void send_piece_away();  // the one that landed last
};
static_assert(sizeof(MosaicLayer) == 140 && offsetof(MosaicLayer, pieces) == 128);
