#pragma once

#include "sample/synthesizer.h"

#include <string>

// The orchestra that plays the sample's music.

struct Musician {
    const char* name;
    u32 low = 0;  // the lowest note of the chords that it plays, 60 is the C in the middle of a piano; 0: it has a tune
    f32 volume;

    // Its wave: a saw, or a pulse of that width, or a sine that another one bends
    f32 width = 0, ratio = 0, bend = 0;
    f32 detune = 6;  // cents between the two strings that each note has
    f32 wide = 0;    // 1: one of them on each side

    // Seconds, but for the part of the volume that stays while the note is held
    f32 attack = 0.005, decay = 0.3, stays = 0.6, release = 0.1;
    // Which overtones are heard at first and later on, and how soon that is
    f32 bright = 10, dark = 5, closes = 0.2;
    f32 vibrato = 0;  // cents; it begins late

    f32 pan = 0, room = 0.15, echo = 0;  // -1 left, 1 right; how much of it comes back
};

struct Drum {
    const char* name;
    f32 volume;
    f32 from = 0, to = 0, skin = 0;                   // Hz at first and later, seconds
    f32 noise = 0, above = 0, rattle = 0, crack = 0;  // volume, Hz, seconds, volume of its first moment
    f32 pan = 0, room = 0.05;
};

const Musician* find_musician(const std::string& name);  // null: there is none
const Drum* find_drum(const std::string& name);

// Where they play: what is heard of them directly, and what goes to the walls and to the echo.
class Hall {
public:
    explicit Hall(u32 frames) : dry(frames), room(frames), echo(frames) {}

    void play(const Musician& musician, u32 start, u32 length, f32 pitch, f32 volume);
    void play(const Drum& drum, u32 start, f32 volume);
    Tape mix(u32 echo_delay) const;

private:
    void add(u32 at, f32 left, f32 right, f32 pan, f32 to_room, f32 to_echo);

    Tape dry, room, echo;
};
