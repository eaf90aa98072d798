#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/stage_play/play_result.h"
#include "guest/stage_play/play_setup.h"

struct InputRecording;
struct PlayStage;
struct RemoteChannel;
struct SavedPlay;

// Leads from the opening to the title, through the menus into a play, and back.
//
// It is always in one state, a function that runs once a frame while nothing is queued among its actions. Each queues
// what the player sees next, and names the state that comes after it.
struct FirstScene : FrameworkObject {
    static constexpr Address kTable = 0x80242828;

    Ptr<PlayStage> stage;  // that is being played
    be_u32 unused_116;
    Ptr<InputRecording> recording;  // of the play, or what it shows
    Member state_function;

    // How the play has ended, and what the player answers when it stands still
    PlayResult result;
    be_s32 pause_answer;  // 1: leave the play
    u8 full_noticed;      // the player knows that the recording is full
    Ptr<RemoteChannel> controls;
    Ptr<LockedList> play;    // holds the stage
    Ptr<LockedList> inputs;  // and what reads the controls

    PlaySetup setup;  // the title's answer
    u8 is_replay;
    be_s32 record_answer;  // the slot in which the play was saved
    be_s32 full_answer;    // 1: end the play

    // first_scene.cpp: from the start of the game to the choice of a play

    void construct();
    void* destroy(s32 flag);
    void update() { state_function.call(this); }  // its step

    void show_splash();
    void load_stage_points();
    void show_opening();
    void show_title();
    void prepare_play();
    void save();

    // play_states.cpp: from the start of a play to its place in the rankings

    void start_play();
    void watch_play();
    void after_full_notice();
    void after_pause();
    void offer_records();

private:
    void load();
    void tell_story();
    const SavedPlay* load_replay();
    void watch_replay();
    void pause_play(u8 replay_ended);
    void tell_recording_is_full();
    void end_play();
};
static_assert(sizeof(FirstScene) == 216 && offsetof(FirstScene, result) == 136 && offsetof(FirstScene, play) == 176 &&
              offsetof(FirstScene, is_replay) == 204);
