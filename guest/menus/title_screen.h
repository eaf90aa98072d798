#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/menus/stage_select_page.h"

struct BlinkText;
struct ImageRect;
struct ModelInstance;
struct ModelInstanceB;
struct PlaySetup;
struct Rgba;

// The game's title and its main menu. It ends when the player has chosen what to play.
struct TitleScreen : FrameworkObject {
    static constexpr Address kTable = 0x802455A0;
    static constexpr s32 kNoRecord = -1;

    enum Entry : s32 { kPlayOn, kPlayRanked, kSavedPlays, kRankings, kManual, kSettings, kCredits, kEntryCount };

    Member state_function;
    Ptr<RemoteChannel> controls;
    Ptr<LockedList> dimming;  // of the background, and on some pages of the title
    Ptr<LockedList> pictures;
    Ptr<LockedList> menu;  // rests while the page of an entry is shown
    u8 unused[20];
    be_s32 choice;  // an Entry
    Ptr<ModelInstanceB> background, title, strip;
    Ptr<ModelInstance> cursor;
    Ptr<BlinkText> prompt;
    be_s32 record_answer;  // the saved play that the player has picked
    Ptr<PlaySetup> answer;
    StageSelectPage::Answer stage_answer;
    be_s32 record_slot;
    be_u32 idle_frames;

    // With a slot of the saved plays it begins at their list.
    void construct(PlaySetup* answer, s32 record_slot);
    void update() { state_function.call(this); }  // its step

    void check_unlocks();
    void build_title();
    void wait_for_press();
    void run_menu();
    void after_stage_select();
    void after_record_list();

    void build_menu();
    void tween_picture_grey(u32 level);                   // the title
    void tween_pictures(const Rgba& colour, s32 frames);  // and the background

private:
    ModelInstanceB* add_picture(const ImageRect& image, s32 key, f32 scale);
    void add_prompt();

    void place_cursor();
    void move(s32 step);
    void open_entry();
    void show_page(FrameworkObject* page, const Member& brighten);
    void show_records(s32 slot, const Member& next);
    void return_to_menu(const Member& brighten, const Member& next);
    void leave(const PlaySetup& setup);
    void count_idle_frame();
};
static_assert(sizeof(TitleScreen) == 216 && offsetof(TitleScreen, choice) == 160 &&
              offsetof(TitleScreen, stage_answer) == 192);
