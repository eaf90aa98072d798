#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vec2.h"
#include "guest/kernel/vector.h"

struct DrawCommandBuffer;
struct ModelInstance;
struct PauseMenuItem;
struct PlayStage;
struct RemoteChannel;
struct TextObject;

// Lies over a play that stands still, with a small menu. Whoever opens it has paused the stage.
struct PauseScreen : FrameworkObject {
    static constexpr Address kTable = 0x80244400;
    static constexpr s32 kCodeIsOver = -1;

    Member state_function;

    // The menu
    Ptr<ModelInstance> cursor;
    Vec2 origin;  // of its first item
    be_u32 selected;
    Ptr<PlayStage> stage;
    Ptr<RemoteChannel> controls;
    GuestVector<Ptr<PauseMenuItem>> items;
    GuestVector<Ptr<TextObject>> texts;  // the items' labels
    Ptr<LockedList> menu;                // owns all of these

    Ptr<be_s32> answer;  // 1: the player leaves the play
    be_s32 quit_answer;  // to the question whether to do so

    Ptr<DrawCommandBuffer> frozen_frame;  // what lay over the play field
    be_s32 code_steps[2];                 // in each secret code, or kCodeIsOver: no button counts any more
    u8 is_replay;
    u8 replay_ended;  // so there is nothing to go on with

    void construct(PlayStage* stage, be_s32* answer, u8 is_replay, u8 replay_ended);
    void* destroy(s32 flag);
    void update();  // its step

    void build_menu();
    void run_menu();
    void await_answer();

private:
    void place_cursor();
    void refresh_label();
    void ask();
    u32 follow_codes(u32 pressed);
    bool is_code_complete(u32 code, u32 pressed);
};
static_assert(sizeof(PauseScreen) == 200 && offsetof(PauseScreen, stage) == 140 &&
              offsetof(PauseScreen, answer) == 176 && offsetof(PauseScreen, is_replay) == 196);

// The menu's only item: it ends the play.
struct PauseMenuItem : TaskNode {
    static constexpr Address kTable = 0x80244398;

    GameString text;  // stays empty
    Ptr<PauseScreen> screen;
    Ptr<PlayStage> stage;

    void construct(PauseScreen* screen);
    void* destroy(s32 flag);

    GameString label();
};
static_assert(sizeof(PauseMenuItem) == 36);

// Runs when the player has confirmed the question: it darkens the screen and ends the pause.
struct QuitConfirmHolder : FrameworkObject {
    static constexpr Address kTable = 0x80244350;

    Ptr<PauseScreen> screen;

    void construct(PauseScreen* screen);

    void confirm();  // its step
};
static_assert(sizeof(QuitConfirmHolder) == 116);
