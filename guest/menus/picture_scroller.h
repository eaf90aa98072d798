#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"

struct ModelInstanceB;
struct RemoteChannel;

// Three tall pictures below each other, such as the credits. They pass by themselves until the player takes over.
struct PictureScroller : FrameworkObject {
    static constexpr Address kTable = 0x802454F0;

    enum Phase : s32 { kPassing, kHeld };

    be_s32 phase;
    Vec2 place;  // of the first picture
    Ptr<RemoteChannel> controls;
    Ptr<ModelInstanceB> pictures[3];
    Ptr<LockedList> movements;

    void construct(RemoteChannel* controls, u32 first_slot);  // loads them into three texture slots

    void update();  // its step

private:
    void place_pictures();
    void leave();
};
static_assert(sizeof(PictureScroller) == 144);
