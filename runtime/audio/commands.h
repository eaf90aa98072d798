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
        kInstrument,
        kOpenTrack = 0x88,
        kJump,
        kCall,
        kWithRandom = 0xA0,  // these six stand before another command
        kWithVariable,
        kIf,
        kAfter,
        kAfterRandom,
        kAfterVariable,
        kTicksPerQuarter = 0xB0,
        kHold,
        kVelocityScale = 0xB3,
        kPan = 0xC0,
        kTrackVolume,
        kWholeVolume,
        kTranspose,
        kBend,
        kBendRange,
        kNotesWait = 0xC7,
        kTie,
        kSlideFrom,
        kVibratoDepth,
        kVibratoSpeed,
        kVibratoTarget,
        kVibratoRange,
        kSlides,
        kSlideTime,
        kAttack,
        kDecay,
        kSustain,
        kRelease,
        kLoop,
        kSecondVolume,
        kNotePan = 0xDC,
        kPedal = 0xDF,
        kVibratoDelay,
        kQuartersPerMinute,
        kSweep = 0xE3,
        kCalculate = 0xF0,
        kInstrumentsCourse = 0xFB,
        kLoopEnd,
        kReturn,
        kTracksUsed,
        kTrackEnd,
    };
    enum Calculation : u8 {
        kSet = 0x80,
        kAdd,
        kSubtract,
        kMultiply,
        kDivide,
        kShift,
        kRandomUpTo,
        kAnd,
        kOr,
        kXor,
        kNot,
        kModulo,
        kIsEqual = 0x90,
        kIsAtLeast,
        kIsMore,
        kIsAtMost,
        kIsLess,
        kIsOther,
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
