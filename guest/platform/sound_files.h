#pragma once

#include "runtime/audio/wave.h"

#include <span>
#include <string>

// The files in which the console's games keep their sound: an archive that lists all sounds, streams for music, and
// waves for effects. All are outside input: whatever doesn't fit is thrown as Unreadable, and costs one sound.
//
// The game's own archive wasn't at hand when this was written. So every form that the bytes can tell apart is read, as
// in sound_banks.h and sound_places.h. Who has a copy can see which one it is, and take out the others.

struct Unreadable {
    std::string what;  // for the log, after "sound 40 won't be heard: "
};

template<class F> bool is_readable(F read) {
    try {
        read();
        return true;
    } catch (const Unreadable&) {
        return false;
    }
}

using SoundBytes = std::span<const u8>;

consteval u32 sound_magic(const char (&text)[5]) {
    return u32(text[0]) << 24 | u32(text[1]) << 16 | u32(text[2]) << 8 | u32(text[3]);
}

// Each file begins with this and a place for each of its blocks, each block with its magic and size. The block's
// content follows, from which references count.

struct SoundFileHeader {
    be_u32 magic;
    be_u16 byte_order, version;
    be_u32 size;
    be_u16 header_size, block_count;  // the count may be too low
};

struct SoundBlockPlace {
    be_u32 offset, size;
};

struct SoundBlockHeader {
    be_u32 magic, size;
};

struct SoundReference {
    enum Kind : u8 { kNone, kOffset };

    u8 kind, type;
    be_u16 unused;
    be_u32 offset;
};

struct SoundTable {
    be_u32 count;
    SoundReference entries[];
};

// The archive's information block.

struct ArchiveInfo {
    SoundReference sounds, banks, players, files, groups, limits;  // tables but for the last
};

struct ArchiveSound {
    enum Kind : u8 { kSequence = 1, kStream, kWave };

    be_u32 name, file, player;
    SoundReference place;
    u8 volume;    // 127 is full, here and below
    u8 priority;  // against other sounds of its player
    u8 kind, filter;
    SoundReference details;
    be_u32 user[2];
    u8 pan_mode, pan_curve;
    u8 unused[2];
};

struct ArchivePlayer {
    be_u32 name;
    u8 limit;  // how many of its sounds play at once; 0: any number
    u8 unused_a[3];
    be_u32 unused_b[2];
};

struct ArchiveWaveDetails {
    be_u32 index;  // in the sound's file
    be_u32 tracks;
    u8 priorities[4];
};

struct ArchiveScoreDetails {
    be_u32 start;  // among the commands of the sound's file
    be_u32 bank;
    be_u32 tracks;
    u8 priorities[4];
};

struct ArchiveBank {
    be_u32 name, file, unused;
};

struct ArchiveFile {
    be_u32 size, wave_size;
    be_s32 unused;
    SoundReference path;    // of a file outside of the archive
    SoundReference places;  // the groups and items that have it: ArchivePlace
};

struct ArchivePlace {
    be_u32 group, index;
};

struct ArchiveGroup {
    be_u32 name;
    be_s32 unused;
    SoundReference path;
    be_u32 data_offset, data_size;
    be_u32 wave_offset, wave_size;
    SoundReference items;
};

struct ArchiveItem {
    be_u32 file;
    be_u32 data_offset, data_size;  // in the group's data
    be_u32 wave_offset, wave_size;  // in the group's wave data
    be_u32 unused;
};
static_assert(sizeof(ArchiveSound) == 44 && sizeof(ArchivePlayer) == 16);
static_assert(sizeof(ArchiveFile) == 28 && sizeof(ArchiveGroup) == 40);

// Streams and waves.

struct SoundFormat {
    u8 format;  // Wave::Format
    u8 loops;
    u8 channels;
    u8 rate[3];
    u8 unused[2];
    be_u32 loop_start, end;
};

struct StreamHead {
    SoundReference stream, tracks, channels;
};

struct StreamInfo {
    SoundFormat format;
    be_u32 data_offset;  // from the file's start
    be_u32 blocks;
    be_u32 block_size, block_samples;  // for each channel
    be_u32 last_size, last_samples;
    be_u32 last_padded_size;
};

struct StreamChannels {
    u8 count;
    u8 unused[3];
    SoundReference entries[];  // each leads to a reference to the channel's Adpcm
};

struct WaveInfo {
    SoundFormat format;    // ADPCM's places are counted in half-bytes, 16 to a frame
    be_u32 channel_table;  // an offset for each channel, counted from here as all the others
    be_u32 data_offset;
    be_u32 unused;
};

struct WaveChannel {
    be_u32 data_offset, adpcm_offset;
    be_u32 volumes[4];
    be_u32 unused;
};

struct WaveSound {
    SoundReference settings, tracks, notes;
};

struct WaveSettings {
    be_f32 pitch;
    u8 pan;  // 0 left, 64 middle, 127 right, here and below
    u8 unused[3];
};

struct WaveNote {
    be_s32 wave;
    Envelope envelope;
    u8 unused_a;
    u8 plays_through;  // an instrument's: the end of its length doesn't release it
    u8 unused_b;
    u8 key;  // at which the wave sounds as it is
    u8 volume, pan, unused_c;
    be_f32 pitch;
};
static_assert(sizeof(StreamInfo) == 44 && sizeof(WaveInfo) == 28 && sizeof(WaveNote) == 20);

// A block's content.
struct SoundBlock {
    SoundBytes bytes;

    template<class T> const T& at(u64 offset, u64 count = 1) const {
        if (offset > bytes.size() || (bytes.size() - offset) / sizeof(T) < count)
            throw Unreadable{"a table leads out of its file"};
        return *reinterpret_cast<const T*>(bytes.data() + offset);
    }
    template<class T> const T& follow(const SoundReference& reference) const {
        if (reference.kind != SoundReference::kOffset) throw Unreadable{"a reference is missing"};
        return at<T>(reference.offset);
    }
    const SoundTable& table(const SoundReference& reference) const {
        auto& table = follow<SoundTable>(reference);
        at<SoundReference>(reference.offset + sizeof table, table.count);
        return table;
    }
    template<class T> const T& entry(const SoundReference& reference, u32 index) const {
        auto& entries = table(reference);
        if (index >= entries.count) throw Unreadable{"a table has no entry " + std::to_string(index)};
        return follow<T>(entries.entries[index]);
    }
};

bool is_sound_file(SoundBytes file);
std::string first_bytes(SoundBytes bytes);  // for the log: of a file its magic, version, sizes and blocks
SoundBlock sound_block(SoundBytes file, u32 magic);
f32 volume_of(u8 volume);  // 127 is full, and more is no louder

bool sound_file_names_waves(SoundBytes file);  // whose samples lie apart from it
// Whether they lie there. Only those of ADPCM and archives tell for certain.
enum class Match { kNo, kMaybe, kYes };
Match match_waves(SoundBytes file, SoundBytes wave_data);
// ADPCM's record repeats the first byte of its samples, so that a wrong place can be told.
bool begins_as_recorded(const Wave& wave);

Wave read_stream(SoundBytes file);
// What a note of a file plays, at the note's own pitch. The waves may lie apart from it.
Wave read_note(SoundBytes file, SoundBytes wave_data, const WaveNote& note);
// A sound of a file of waves.
Wave read_wave_sound(SoundBytes file, SoundBytes wave_data, u32 index);
