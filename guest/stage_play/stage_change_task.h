#pragma once

#include "guest/kernel/lists.h"

struct PlayStage;
struct StageMap;

// Takes the play from one stage to the next while the player flies on: the old map fades, the new one is loaded in its
// place and fades in.
struct StageChangeTask : TaskNode {
    static constexpr Address kTable = 0x80243058;

    Ptr<PlayStage> stage;
    Ptr<LockedList> tasks;  // of the present step; the next one begins when it is empty
    Ptr<StageMap> map;
    be_u32 step;

    void construct(PlayStage* stage);
    void* destroy(s32 flag);
    void update();
    void drop_fades();  // the player can be lost meanwhile, and the map is loaded anew

private:
    void load_map();
    void enter_map();
    void show_map();
};
static_assert(sizeof(StageChangeTask) == 32);
