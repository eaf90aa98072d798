#pragma once

#include "guest/display/text_object.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct ControllerInput;
struct ModelInstance;
struct RemoteChannel;

// The kinds of controllers: the player chooses one to assign its buttons.
struct InputStatePanel : FrameworkObject {
    static constexpr Address kTable = 0x80244FF0;

    Ptr<RemoteChannel> controls;
    Ptr<LockedList> elements;
    GuestVector<Ptr<TextObject>> entries;  // the last one is the way back
    Ptr<ModelInstance> cursor;
    be_s32 choice;

    void construct();
    void* destroy(s32 flag);

    void handle_input();  // its step

private:
    void add_entry(TextObject* entry, const Vec2i& place);
    void move(s32 step);
    void open_entry();
};
static_assert(sizeof(InputStatePanel) == 140);

// The name of a kind of controller: white while such a one is connected, else grey.
struct InputStateText : TextObject {
    static constexpr Address kTable = 0x80245030;

    be_s32 kind;
    Ptr<ControllerInput> input;

    void construct(const char* name, s32 kind, ControllerInput* input);
    void draw();  // its update
};
static_assert(sizeof(InputStateText) == 80);
