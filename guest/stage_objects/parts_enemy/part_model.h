#pragma once

#include "guest/object_framework/simple_object.h"

// A beam that an InterpPartsEnemy fires across the whole field. It stays in front of the enemy while it gathers light,
// burns and thins out.
struct PartModel : SimpleObject {
    static constexpr Address kTable = 0x8023D358;

    enum Phase : s32 {
        kGathering = 0,
        kIgniting = 1,
        kFlaring = 2,
        kBurning = 10,
        kThinning = 11,
        kBreakingOff = 20,  // for whoever wants to end it early
        kGoingOut = 21,
    };

    Ptr<LockedList> tweens;
    Ptr<SimpleObject> parent;
    be_s32 gathering_frames, burning_frames;
    be_s32 wait_frames;
    Ptr<ModelInstance> model;
    Vec2 offset;  // from the parent

    void construct(SimpleObject* parent, const Vec2& offset, s32 gathering_frames, s32 burning_frames);
    void update();

private:
    void next_phase();
};
static_assert(sizeof(PartModel) == 204 && offsetof(PartModel, offset) == 196);
