#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"
#include "guest/kernel/vector.h"

struct InputRepeater;
struct ModelInstance;
struct RemoteChannel;

// The player chooses where to play on: left and right turn to the loops reached so far, below are their stages with a
// number for each start point, and last the way back.
struct StageSelectPage : FrameworkObject {
    static constexpr Address kTable = 0x80245600;

    struct Answer {
        u8 went_back;
        be_u32 loop, stage, checkpoint;
    };

    be_u32 column, row;
    GuestVector<GuestVector<Vec2>> rows;  // where the cursor can stand
    Ptr<LockedList> texts;                // of this loop
    Ptr<ModelInstance> cursor;
    Ptr<RemoteChannel> controls;
    Ptr<InputRepeater> repeater;
    be_u32 loop;
    Ptr<Answer> answer;
    be_u32 last_loop;
    be_u32 held_frames;  // of the button that shows all loops

    void construct(RemoteChannel* controls, Answer* answer);
    void* destroy(s32 flag);
    void update();  // its step

    void build(u32 loop);
    void place_cursor();

private:
    void add_point(const char* text, const Vec2i& place, const Vec2& cursor_offset = {});
    void add_stage(u32 stage);

    u32 pressed_buttons();
    void confirm();
    void change_row(u32 step);
    void change_column(s32 step);
    void change_loop(s32 step);
};
static_assert(sizeof(StageSelectPage) == 164 && sizeof(StageSelectPage::Answer) == 16 &&
              offsetof(StageSelectPage, loop) == 148);
