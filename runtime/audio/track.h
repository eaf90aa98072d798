#pragma once

#include "runtime/audio/commands.h"
#include "runtime/audio/ramp.h"
#include "runtime/audio/variables.h"
#include "runtime/audio/wave.h"

#include <optional>

// One of a score's tracks: where it reads, and how its notes sound: from now on, or at once where a Ramp moves.
class Track {
public:
    enum VibratoTarget : u8 { kPitch, kVolume, kPan };

    bool plays = false;
    bool awaits_note = false;  // goes on when its wave has ended
    bool comparison = true;    // how the last one came out
    u32 place = 0;             // of the next command
    u32 wait = 0;              // ticks
    Variables variables;

    u32 instrument = 0;
    std::optional<u8> attack, decay, sustain, release, hold;  // instead of the instrument's
    Ramp volume{127, 127}, second_volume{127, 127}, pan{64, 64}, bend{0, 0};
    s32 bend_range = 2, transposed = 0;  // semitones; the bend is counted in 128ths of its range
    s32 velocity_scale = 127, note_pan = 64;
    bool notes_wait = true, ties = false, slides = false, pedal = false;
    s32 last_key = 60;
    s32 slide_time = 0;      // its square times 5 / 32 ms for each semitone; 0: the note's length
    s32 sweep = 0;           // 64ths of a semitone
    s32 vibrato_depth = 0;   // 128ths of its range
    s32 vibrato_speed = 16;  // steps of 100 / 256 Hz
    s32 vibrato_range = 1;   // semitones, 6 decibels or half the pan's width
    s32 vibrato_delay = 0;   // steps of 5 ms
    u8 vibrato_target = kPitch;

    Track() = default;
    explicit Track(u32 start) : plays(true), place(start) {}

    void advance();  // by a tick
    Envelope envelope(const Envelope& instruments) const;
    void set(u8 code, s32 number, u32 ticks);  // what commands of this kind change; unknown ones are passed over

    bool enter_loop(u8 rounds) { return enter({place, rounds, false}); }  // false: too deep
    void repeat_loop();
    bool call(u32 target);
    void leave_call();

private:
    struct Frame {
        u32 place;
        u8 rounds;  // left of a loop; 0: it never ends
        bool is_call;
    };

    bool enter(Frame frame);

    Frame frames[8];
    u32 depth = 0;
};
