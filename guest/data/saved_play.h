#pragma once

#include "runtime/core/call.h"

// A play as it lies in a slot of the record table: this head, the score after each loop, and the recorded buttons.
struct SavedPlay {
    static constexpr u32 kFirstVersion = 0x10000, kVersion = 0x10001;

    be_u32 head_size;
    be_u32 version;
    be_u32 ship_kind;
    be_u32 difficulty;  // a Difficulty
    u8 unused_a[20];
    be_u32 first_version_length;
    be_u32 packed;
    be_u32 score;
    be_u32 date;         // the year, and a byte each for the month and the day
    be_u32 stage, loop;  // that it ended in; the stage is 0 when it ended with a loop
    be_u32 length;       // of the recording, in bytes
    u8 unused_b[32];

    u32 recording_size() const { return version == kFirstVersion ? first_version_length : length; }
    u64 size() const;                          // of all that it takes
    const u8* recording(u32 slot_size) const;  // null: the play is damaged
};
static_assert(sizeof(SavedPlay) == 96 && offsetof(SavedPlay, packed) == 40 && offsetof(SavedPlay, length) == 60);
