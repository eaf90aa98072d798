#pragma once

#include "guest/platform/sound_banks.h"
#include "sample/output.h"
#include "sample/score_writer.h"

// Writes sound files as the console's games have them.

struct Recording {
    static constexpr u32 kEnds = ~0u;

    std::vector<std::vector<s16>> channels;
    Wave::Format format = Wave::kAdpcm;
    u32 rate = 32000;
    u32 loop_start = kEnds;
};

Bytes make_stream(const Recording& recording);

struct WaveEffect {
    Recording recording;
    u8 volume = 127, pan = 64;
    f32 pitch = 1;
    Envelope envelope{};
    u8 key = 60;  // at which the recording sounds as it is
};

// Games list their waves in several ways: by offsets from the list or from its block's start, by references, or in an
// archive of their own, where samples may begin behind some padding.
enum class WaveStore { kOffsets, kBlockOffsets, kReferences, kArchive, kPaddedArchive };
struct WaveFile {
    Bytes sounds, samples;  // two files: they lie apart
};
WaveFile make_waves(const std::vector<WaveEffect>& effects, WaveStore store = WaveStore::kOffsets);

// What an instrument plays up to a key and, among those of the same key, up to a velocity. Keys that follow one another
// one by one, as those of drums do, are kept as a list, which begins with the first one.
struct InstrumentPart {
    WaveEffect wave;
    u8 highest_key = 127, highest_velocity = 127;
    bool plays_through = false;  // to the wave's end, however short its notes are
};
using InstrumentParts = std::vector<InstrumentPart>;

// Sounds that are kept as notes, and the instruments for all of them.
struct ScoreFile {
    Bytes scores;
    std::vector<u32> starts;
    WaveFile bank;
};
WaveFile make_bank(const std::vector<InstrumentParts>& instruments, WaveStore store = WaveStore::kOffsets);
ScoreFile make_scores(const std::vector<ScoreWriter>& scores, const std::vector<InstrumentParts>& instruments);

struct ListedSound {
    u8 kind;    // ArchiveSound::Kind
    u32 file;   // the streams come first, then the waves, then the scores
    u32 index;  // among the waves or the scores
    u8 volume = 127;
    u32 player = 0;
    u8 priority = 64;
};
// The limits say how many sounds of each player play at once.
Bytes make_sound_archive(const std::vector<ListedSound>& sounds, const std::vector<std::string>& streams,
                         const WaveFile& waves, const std::vector<u8>& limits, const ScoreFile& scores = {});
