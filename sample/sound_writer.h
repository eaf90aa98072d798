#pragma once

#include "guest/platform/sound_files.h"
#include "sample/files.h"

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
};

// Games list their waves in several ways: by offsets from the list or from its block's start, by references, or in an
// archive of their own.
enum class WaveStore { kOffsets, kBlockOffsets, kReferences, kArchive };
struct WaveFile {
    Bytes sounds, samples;  // two files: they lie apart
};
WaveFile make_waves(const std::vector<WaveEffect>& effects, WaveStore store = WaveStore::kOffsets);

struct ListedSound {
    u8 kind;    // ArchiveSound::Kind
    u32 file;   // the streams come first
    u32 index;  // of a wave's effect
    u8 volume = 127;
    u32 player = 0;
    u8 priority = 64;
};
// The limits say how many sounds of each player play at once.
Bytes make_sound_archive(const std::vector<ListedSound>& sounds, const std::vector<std::string>& streams,
                         const WaveFile& waves, const std::vector<u8>& limits);
