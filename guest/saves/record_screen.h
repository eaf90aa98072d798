#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"
#include "guest/kernel/vector.h"

struct BufferedTextList;
struct InputRepeater;
struct ModelInstance;
struct RemoteChannel;
struct TextObject;

// A saved play: the scores of its loops, and what the player wants with it.
struct RecordScreen : FrameworkObject {
    static constexpr Address kTable = 0x80245430;

    enum Option : s32 { kGoBack, kUse, kDelete };  // use: play it again, or overwrite it
    enum Result : s32 { kBack, kUsed, kDeleted };

    Member state_function;
    u8 mode;  // of the RecordListPanel
    Ptr<RemoteChannel> controls;
    Ptr<InputRepeater> repeater;
    be_u32 slot;
    be_s32 choice;  // an Option
    GuestVector<Ptr<TextObject>> options;
    Ptr<BufferedTextList> scores;
    Ptr<ModelInstance> cursor;
    be_s32 answer;
    Ptr<be_s32> result;
    be_u32 blocks;  // that the new play needs

    void construct(RemoteChannel* controls, u8 mode, u32 slot, be_s32* result, u32 blocks);
    void* destroy(s32 flag);

    void update() { state_function.call(this); }
    void state_menu();
    void state_delete_answer();
    void state_overwrite_answer();

private:
    void add_text(const char* text, const Vec2i& place);
    void add_options();
    void add_scores();
    void place_cursor();
    void move(s32 by);
    void scroll(s32 by);
    void confirm();
    void ask(u32 question, const Member& next);
    void end(Result result);
};
static_assert(sizeof(RecordScreen) == 176 && offsetof(RecordScreen, options) == 144);
