#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct InputRecording;
struct RemoteChannel;

// A play that can be saved.
struct PlayRecord {
    Ptr<InputRecording> recording;
    be_u32 score;
    be_u32 stage, loop;  // that it ended in
    be_u32 difficulty;
    be_u32 ship_kind;
    be_u32 blocks;  // that it takes
    GuestVector<be_u32> score_history;
};
static_assert(sizeof(PlayRecord) == 40);

// The list of saved plays: it keeps a new one, or the player picks one.
struct RecordListPanel : FrameworkObject {
    static constexpr Address kTable = 0x80245478;

    enum Mode : u8 { kSaves, kPicks };

    u8 unused[92];

    // The result is the slot, or -1 when the player leaves. What is to be saved is copied.
    void construct(u8 mode, RemoteChannel* controls, be_s32* result, s32 selection, const PlayRecord* record,
                   u32 fades_in) {
        call_address<void, RecordListPanel*, u8, RemoteChannel*, be_s32*, s32, const PlayRecord*, u32>(
            0x8008F9F0, this, mode, controls, result, selection, record, fades_in);
    }
};
static_assert(sizeof(RecordListPanel) == 204);
