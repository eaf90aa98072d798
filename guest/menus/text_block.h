#pragma once

#include "guest/display/model_instance.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"

struct RemoteChannel;

// A question with two choices side by side. The answer is the caller's word: 1 for the first choice, 0 for the second;
// what it holds at first is marked.
struct TextBlock : FrameworkObject {
    static constexpr Address kTable = 0x80245320;

    Ptr<ModelInstance> cursor;
    Ptr<RemoteChannel> controls;
    Vec2 cursor_places[2];  // of the first and the second choice
    Ptr<be_s32> answer;
    be_s32 locked_frames;   // before it listens; a press in that time starts them anew
    Ptr<TaskNode> started;  // runs when the first choice is confirmed, and the block waits for it

    // Without a controller it makes its own.
    void construct(RemoteChannel* controls, const GameString& question, const GameString& choice_0,
                   const GameString& choice_1, be_s32* answer, s32 key, TaskNode* started = nullptr, u32 backdrop = 0,
                   s32 locked_frames = 0);
    void* destroy(s32 flag);
    void layout(const GameString& question, const GameString& choice_0, const GameString& choice_1, s32 key);

    void update();

private:
    void place_cursor();
    void choose(s32 choice);
    void confirm();
};
static_assert(sizeof(TextBlock) == 148 && offsetof(TextBlock, answer) == 136);

// Yes or no, in front of all else.
TextBlock* make_question(RemoteChannel* controls, const GameString& question, be_s32* answer, u32 backdrop = 1,
                         TaskNode* started = nullptr, s32 locked_frames = 0);
