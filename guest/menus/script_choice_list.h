#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct DrawObject;
struct ModelInstance;
struct RemoteChannel;
struct StageScript;

// Scripts to choose from. Nothing makes one, but the game's tables know it.
struct ScriptChoiceList : FrameworkObject {
    Ptr<RemoteChannel> controls;
    Ptr<ModelInstance> cursor;
    be_s32 choice;
    GuestVector<Ptr<DrawObject>> items;
    Ptr<TaskNode> owner;  // rests while a script plays

    void* destroy(s32 flag);
    void handle_input();  // its step

private:
    void move(s32 step);
    void play_script();
};
static_assert(sizeof(ScriptChoiceList) == 140);

// The same for one that shows a script until it ends or the player confirms.
struct ScriptViewer : FrameworkObject {
    be_u32 unused_a[3];
    Ptr<RemoteChannel> controls;
    be_u32 unused_b[3];
    Ptr<StageScript> script;

    void wait_script_or_confirm();
};
static_assert(sizeof(ScriptViewer) == 144);
