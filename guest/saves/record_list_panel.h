#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"
#include "guest/kernel/vector.h"

struct InputRecording;
struct ModelInstance;
struct RemoteChannel;
struct TextObject;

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

// The list of saved plays: it keeps a new one, which is saved at once, or the player picks one. What else has changed
// is saved when the player leaves.
struct RecordListPanel : FrameworkObject {
    static constexpr Address kTable = 0x80245478;

    enum Mode : u8 { kSaves, kPicks };
    enum Step : s32 { kBrowse, kLeaveAnswer, kStoreAnswer, kOverwriteResult, kPickResult, kStored };

    Ptr<RemoteChannel> controls;
    Ptr<LockedList> entries;  // the rows and the cursor
    Ptr<ModelInstance> cursor;
    be_s32 selection;  // a slot, or kExit
    Ptr<be_s32> result;
    u8 mode;
    be_u32 unused;
    be_s32 step;           // a Step
    be_s32 screen_result;  // of the RecordScreen
    PlayRecord record;     // to be saved
    u8 changed, stored;
    be_s32 answer;
    Ptr<TextObject> difficulty_text, ship_text;

    // The result is the slot, or -1 when the player leaves. What is to be saved is copied.
    void construct(u8 mode, RemoteChannel* controls, be_s32* result, s32 selection, const PlayRecord* record,
                   u32 fades_in);
    void* destroy(s32 flag);

    void build_entries();
    void show_selection();
    void update();
    void store_record(u32 slot, InputRecording* recording);

private:
    TextObject* add_text(const char* text, const Vec2i& place);
    void add_row(u32 slot);
    void keep_play();
    void save();
    void return_from_screen();
    void browse();
    void move(s32 by);
    void choose_exit();
    void choose_slot();
    void ask(const char* question, Step next);
    void leave(bool fades);
};
static_assert(sizeof(RecordListPanel) == 204 && offsetof(RecordListPanel, record) == 148);
