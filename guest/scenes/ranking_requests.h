#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/saves/save_data.h"

struct OnlineServices;
struct WidgetScreen;

// Waits until an online request has ended.
struct RequestWaitNode : TaskNode {
    static constexpr Address kTable = 0x80245C08;

    Ptr<OnlineServices> services;

    void construct(OnlineServices* services);
    void update();
};
static_assert(sizeof(RequestWaitNode) == 20);

// A few requests to the online service, one after the other. The result is 0, or 1 as soon as one has failed.
struct RankingRequest : FrameworkObject {
    Ptr<be_s32> result;
    be_u32 step;
    Ptr<OnlineServices> services;

protected:
    void construct(Address table, be_s32* result);
    void connect(u8 category_set, const char* player_name);
    void go_on(u32 started);  // to the next step, when the request has ended
    bool has_failed();        // the last one
    void end(s32 result);
};

// Fetches the player's own rank and the best records of a difficulty.
struct RankingDownloadTask : RankingRequest {
    static constexpr Address kTable = 0x80245C80;

    enum Step : u32 { kConnect, kFetchRank, kFetchRecords };

    Ptr<be_u32> own_rank;
    be_s32 difficulty;
    be_s32 room;
    Ptr<SaveData::OnlineRecord> records;
    Ptr<be_s32> count;
    u8 category_set;

    void construct(WidgetScreen* screen, be_s32* result);
    void update();
};
static_assert(sizeof(RankingDownloadTask) == 148);

// Sends a record, and keeps it as the one that the service has of its difficulty.
struct RecordUploadTask : RankingRequest {
    static constexpr Address kTable = 0x80245C40;

    enum Step : u32 { kConnect, kSend, kKeep };

    Ptr<SaveData::OnlineRecord> record;

    void construct(SaveData::OnlineRecord* record, be_s32* result);
    void update();
};
static_assert(sizeof(RecordUploadTask) == 128);
