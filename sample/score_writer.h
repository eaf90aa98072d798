#pragma once

#include "runtime/audio/commands.h"
#include "sample/output.h"

// The name of a note, as far as its octave: half tones from C, of which C flat is -1; -2: it is no note.
int read_step(std::istream& in);

// Writes a score, one command after the other:
//
//     ScoreWriter echo, tune;
//     echo.instrument(1).set(Command::kPan, 100).wait(3).notes("C5 E5 G5", 6);
//     tune.tempo(150).track(1, echo).instrument(0).loop(2, ScoreWriter().notes("C5 E5 G5 .", 6)).note(72, 24);
//
// A quarter has 48 ticks. The score ends with its last command, its sound with the last note.
class ScoreWriter {
public:
    ScoreWriter& tempo(s16 quarters_per_minute) { return set(Command::kQuartersPerMinute, quarters_per_minute); }
    ScoreWriter& instrument(u32 number) { return set(Command::kInstrument, s32(number)); }
    ScoreWriter& note(u8 key, u32 ticks, u8 velocity = 127);  // key 60 is C4; 0 ticks: until its wave has ended
    ScoreWriter& notes(const char* names, u32 ticks, u8 velocity = 127);  // "C4 F#4 . C5": "." is a rest
    ScoreWriter& chord(const char* names, u32 ticks, u8 velocity = 127);
    ScoreWriter& wait(u32 ticks);

    // Volumes, pans, vibrato, an envelope instead of the instrument's ...: see Command::Code.
    ScoreWriter& set(Command::Code what, s32 number);
    ScoreWriter& move(Command::Code what, s32 number, s16 ticks);  // reaches it in that time
    ScoreWriter& vary(Command::Code what, s16 lowest, s16 highest);  // another number between them each time

    ScoreWriter& loop(u8 times, const ScoreWriter& part);    // 0: for ever
    ScoreWriter& call(const ScoreWriter& part);              // written apart, as a file keeps what comes again
    ScoreWriter& track(u8 number, const ScoreWriter& part);  // begins now, beside this one
    ScoreWriter& add(const Bytes& commands);                 // others, as they are

    // Behind other scores, with all its parts, each with its end.
    void append_to(Bytes& commands, Command::Code end = Command::kTrackEnd) const;

private:
    struct Apart {
        u32 place;  // of the offset that leads there
        std::vector<ScoreWriter> part;  // one
        Command::Code end;
    };

    ScoreWriter& write_apart(const ScoreWriter& part, Command::Code end);

    Bytes bytes;
    std::vector<Apart> apart;
};
