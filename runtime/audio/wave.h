#pragma once

#include "runtime/core/types.h"

constexpr u32 kSampleRate = 32000;  // of what is heard

// Sound as the game's files hold it. It is decoded while it plays: nothing may change or free the bytes until then.

// What a channel's ADPCM samples are decoded with.
struct Adpcm {
    be_s16 coefficients[8][2];
    be_u16 gain;
    be_u16 header;        // of the first frame
    be_s16 last, before;  // the samples before it
    be_u16 loop_header;
    be_s16 loop_last, loop_before;
};
static_assert(sizeof(Adpcm) == 46);

// How the level of a note runs, in the numbers of the game's files: up to the full one, which it keeps for a while,
// down to the one that it keeps until its end, and from there to silence. 127 is the fastest.
struct Envelope {
    u8 attack = 127, decay = 127, sustain = 127, release = 127, hold = 0;
};

// How loud a sound is on either side.
struct Sides {
    f32 left, right;

    Sides operator*(f32 factor) const { return {left * factor, right * factor}; }
};

struct Wave {
    static constexpr u32 kChannels = 8, kHighestRate = 128000;
    static constexpr u32 kAdpcmFrame = 14;  // samples of half a byte, after a header byte

    enum Format { kBits8, kBits16, kAdpcm };

    struct Channel {
        const u8* data;       // of the first block
        const u8* last_data;  // of the last one, which may be the first
        const Adpcm* adpcm;
    };

    Format format;
    u32 rate;  // frames a second
    u32 frames;
    u32 loop_start;    // the frame that follows the last one; frames itself: the sound ends there
    u32 block_frames;  // all blocks but the last have so many
    u32 block_step;    // from a channel's block to its next one
    u32 channel_count;
    Channel channels[kChannels];  // a single one is heard on both sides, others are left and right in turn
    Sides volume{1, 1};
    Envelope envelope;

    bool loops() const { return loop_start < frames; }
    // A pan of 0 is left, 64 the middle, 127 right. A single channel has half its power on each side when it stands in
    // the middle; of others the pan makes one side softer.
    Sides sides(f32 pan) const;
    static u64 frames_size(Format format, u32 frames);  // in bytes, for one channel
};

class WaveReader {
public:
    void start(const Wave& wave);
    // Decodes the next frames, each channel into a row of its own -> how many. Less than asked: the sound has ended.
    u32 read(s16* rows, u32 row_length, u32 count);
    const Wave& wave() const { return source; }

private:
    struct History {
        s32 last, before;
    };

    void decode(u32 channel, u32 count, s16* output);

    Wave source;
    u32 position;
    History history[Wave::kChannels], loop_history[Wave::kChannels];
};
