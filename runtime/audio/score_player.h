#pragma once

#include "runtime/audio/note.h"
#include "runtime/audio/variables.h"

#include <string>

// Plays a score: its tracks read their commands tick by tick, and their notes are mixed. Whatever stands there, it
// can't lead out of its file nor hold up the mixer.
class ScorePlayer {
public:
    void start(const Score& score, ScoreCommons& commons);
    bool add(f32* sum, const f32* gains, u32 frames);  // false: all tracks have ended and the last note is silent
    void release();                                    // ends the tracks and lets their notes fade
    bool plays() const;                                // false: all tracks have ended, though notes may still fade
    u32 sounding() const;                              // notes

    // Reads a score's beginning without a sound -> what is wrong there, or an empty text. Songs strike drums that their
    // kit never had: a missing note is a fault if others were left out of the bank, too, or if there is no other.
    static std::string find_fault(const Score& score, bool bank_is_whole = true);

private:
    static constexpr u32 kTracks = 16, kNotes = 24;

    bool advance();  // by Level::kStep frames; false as above
    void run_ticks();
    void tick();
    void follow(Track& track);
    void perform(Track& track, const Command& command);
    void calculate_variable(Track& track, const Command& command, s32 operand);
    void play(Track& track, s32 written_key, u8 velocity, u32 length);
    Note* new_note(const Track& track, u8 key, u8 velocity);  // null: its instrument has none there
    void end(Track& track);
    void give_up(Track& track, const char* fault);

    template<class F> void each_note(const Track& track, F act);
    s32 value(Track& track, const ScoreNumber& number);
    s16* variable(Track& track, u32 number);  // null: there is none
    void report(const char* what, s32 number = 0);

    Score score;
    ScoreCommons* commons;
    Track tracks[kTracks];
    Note notes[kNotes];
    Variables variables;
    s32 volume, ticks_per_quarter, quarters_per_minute;
    u32 time;           // since the last tick
    u32 patience;       // how many commands may still be read
    u32 frames_left;    // until the next step
    const char* fault;  // the first one; null: none
    s32 fault_number;
    s32 lacking;  // the first instrument that lacked a note; -1: none
};
