#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vec2.h"
#include "guest/kernel/vector.h"
#include "guest/kernel/worker.h"
#include "guest/saves/save_data.h"

struct OnlineServices;
struct RemoteChannel;

// The ranking screen.
struct WidgetScreen : FrameworkObject {
    static constexpr Address kTable = 0x80245CC0;

    u8 unused_a[40];
    GuestVector<Ptr<TaskNode>> widgets;  // that can be selected
    u8 unused_b[56];
    GameString names[10];
    u8 unused_c[2584];

    void construct(RemoteChannel* controls) {
        call_address<void, WidgetScreen*, RemoteChannel*>(0x8009DA20, this, controls);
    }

    // Takes a play's score into a table, and asks for a name when it ranks; otherwise the screen has ended already.
    void construct_for_record(RemoteChannel* controls, u32 category, const SaveData::RankingRecord* record) {
        call_address<void, WidgetScreen*, RemoteChannel*, u32, const SaveData::RankingRecord*>(
            0x8009DBE0, this, controls, category, record);
    }
    void* destroy(s32 flag);
};
static_assert(sizeof(WidgetScreen) == 2924 && offsetof(WidgetScreen, widgets) == 152 &&
              offsetof(WidgetScreen, names) == 220);

// One of the screen's functions, run by a worker because it may take long.
struct ScreenJob : MemberCallJob {
    static constexpr Address kTable = 0x802459F0;

    Ptr<be_s32> result;  // the function's argument

    void run() { function.call(target, result.address); }
};
static_assert(sizeof(ScreenJob) == 68);

// Waits until an online request has ended.
struct RequestWaitNode : TaskNode {
    static constexpr Address kTable = 0x80245C08;

    Ptr<OnlineServices> services;

    void update();
};
static_assert(sizeof(RequestWaitNode) == 20);

// Places on the screen.
constexpr Global<Vec2> screen_float_pair{0x8039A910};
constexpr Global<Vec2i> screen_anchor{0x8039A918};
constexpr Global<Vec2i[2]> screen_row_positions{0x802D7F88};
