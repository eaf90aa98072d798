#pragma once

#include "runtime/core/types.h"

#include <span>

// A number in a score: written there, random between two, or that of a variable.
struct ScoreNumber {
    enum Source : u8 { kWritten, kRandom, kVariable };

    Source source;
    s32 value, highest;
};

// A command of a score. A track's time is counted in ticks.
struct Command {
    enum Code : u8 {  // lower ones are the keys of notes
        kWait = 0x80,
        kInstrument = 0x81,
        kOpenTrack = 0x88,
        kJump = 0x89,
        kCall = 0x8A,
        kWithRandom = 0xA0,  // these six stand before another command
        kWithVariable = 0xA1,
        kIf = 0xA2,
        kAfter = 0xA3,
        kAfterRandom = 0xA4,
        kAfterVariable = 0xA5,
        kTicksPerQuarter = 0xB0,
        kHold = 0xB1,
        kVelocityScale = 0xB3,
        kPan = 0xC0,
        kTrackVolume = 0xC1,
        kWholeVolume = 0xC2,
        kTranspose = 0xC3,
        kBend = 0xC4,
        kBendRange = 0xC5,
        kNotesWait = 0xC7,
        kTie = 0xC8,
        kSlideFrom = 0xC9,
        kVibratoDepth = 0xCA,
        kVibratoSpeed = 0xCB,
        kVibratoTarget = 0xCC,
        kVibratoRange = 0xCD,
        kSlides = 0xCE,
        kSlideTime = 0xCF,
        kAttack = 0xD0,
        kDecay = 0xD1,
        kSustain = 0xD2,
        kRelease = 0xD3,
        kLoop = 0xD4,
        kSecondVolume = 0xD5,
        kNotePan = 0xDC,
        kPedal = 0xDF,
        kVibratoDelay = 0xE0,
        kQuartersPerMinute = 0xE1,
        kSweep = 0xE3,
        kCalculate = 0xF0,
        kInstrumentsEnvelope = 0xFB,
        kLoopEnd = 0xFC,
        kReturn = 0xFD,
        kTracksUsed = 0xFE,
        kTrackEnd = 0xFF,
    };
    enum Calculation : u8 {
        kSet = 0x80,
        kAdd = 0x81,
        kSubtract = 0x82,
        kMultiply = 0x83,
        kDivide = 0x84,
        kShift = 0x85,
        kRandomUpTo = 0x86,
        kAnd = 0x87,
        kOr = 0x88,
        kXor = 0x89,
        kNot = 0x8A,
        kModulo = 0x8B,
        kIsEqual = 0x90,
        kIsAtLeast = 0x91,
        kIsMore = 0x92,
        kIsAtMost = 0x93,
        kIsLess = 0x94,
        kIsOther = 0x95,
    };

    u8 code;
    u8 first, second;  // a note's velocity; a calculation and its variable; the track to open
    ScoreNumber number;
    ScoreNumber ticks;  // until the number is reached
    bool if_held;       // only if the last comparison did
    bool is_known, is_whole;

    s32 fit(s32 value) const;  // a variable's or a random one, cut to what could be written there
};

// Reads the command at the place, which moves on to the next one.
Command read_command(std::span<const u8> commands, u32& place);
