#pragma once

#include "guest/kernel/framework_object.h"

struct ChoiceList;
struct PlayStage;
struct RemoteChannel;
struct ScriptedInput;
struct SelectArrow;
struct TextObject;
struct WideTextHolder;

// Here the player chooses a ship and its powers. A demonstration shows each choice in play.
struct ModeSelectScreen : FrameworkObject {
    static constexpr Address kTable = 0x80244168;

    enum Phase : u32 { kStarting, kChoosing, kClosing };

    be_u32 phase;
    be_u32 choices;  // 3, and up to 5 later in the game
    be_u32 choice;
    Ptr<RemoteChannel> channel;
    Ptr<ChoiceList> list;
    Ptr<WideTextHolder> description;
    be_u32 unused;
    Ptr<SelectArrow> arrows[2];  // to the previous and to the next choice
    Ptr<TextObject> title, subtitle;
    Ptr<PlayStage> stage;  // of the demonstration
    Ptr<ScriptedInput> input;

    void construct();
    void* destroy(s32 flag);

    void update();  // its step
    void start();
    void choose(u32 pressed);
    void close();

private:
    void add_demonstration();
    void add_texts();
    void add_arrows();
    void add_panels();

    void move(s32 direction);
    void bump_arrow(u32 arrow, f32 direction);
    void fill_gauge();
    void show_choice();
    void confirm();
};
static_assert(sizeof(ModeSelectScreen) == 164 && offsetof(ModeSelectScreen, arrows) == 140);

void take_ship(u32 kind);  // with its powers, into the next play
