#pragma once

#include "runtime/core/call.h"

// The sound library: plays the sounds of an archive through handles. It knows archives in a plain form of our own; one
// in another form is accepted and stays silent.

// An archive file. All offsets count from the file's start. The header leads to a block of names, one for each sound,
// and to the information block: SoundArchiveInfo, then its three tables.

struct SoundArchiveHeader {
    static constexpr u32 kMagic = 0x536E6441, kVersion = 1;

    be_u32 magic, version;
    be_u32 label_offset, label_size;
    be_u32 info_offset, info_size;
};

using SoundLabel = char[16];

struct SoundFilePosition {
    be_u32 group;
    be_u32 index;  // of the group's items
};

struct SoundGroupInfo {
    be_u32 item_count;
    be_u32 external_path;  // 0: its files lie in the archive
    be_u32 data_offset;
    be_u32 first_item;
    be_u32 wave_offset;
    be_u32 unused;
};

struct SoundItemInfo {
    be_u32 unused_a;
    be_u32 data_offset;  // in the group's data, a SoundData
    be_u32 unused_b;
    be_u32 wave_offset;  // in the group's wave data, the samples
    be_u32 unused_c;
};
static_assert(sizeof(SoundGroupInfo) == 24 && sizeof(SoundItemInfo) == 20);

struct SoundArchiveInfo {
    be_u32 sound_count, group_count, item_count;

    const SoundFilePosition* positions() const { return reinterpret_cast<const SoundFilePosition*>(this + 1); }
    const SoundGroupInfo* groups() const { return reinterpret_cast<const SoundGroupInfo*>(positions() + sound_count); }
    const SoundItemInfo* items() const { return reinterpret_cast<const SoundItemInfo*>(groups() + group_count); }
};

struct SoundData {
    be_u32 channels;    // 1, or 2 side by side
    be_u32 frames;      // 32000 a second
    be_u32 loop_start;  // the frame that follows the last one; frames itself: the sound ends there
};

// Reads an archive file that lies in memory.
struct SoundArchiveFile {
    Ptr<const u8> image;
    be_u32 image_size;
    Ptr<const SoundArchiveInfo> info;  // null: nothing can be played
    Ptr<const SoundLabel> labels;
    be_u32 label_offset, label_size;
    be_u32 info_offset, info_size;
    be_u32 label_count;
    Ptr<const char> name;  // for the log
    u8 unused[28];
};
static_assert(sizeof(SoundArchiveFile) == 68 && offsetof(SoundArchiveFile, label_offset) == 16);

void snd_archive_file_construct(SoundArchiveFile* file);
void snd_archive_file_read_header(SoundArchiveFile* file, const char* name, const u8* image, u32 size);
void snd_archive_file_load_info(SoundArchiveFile* file, const u8* block, u32 size);
void snd_archive_file_load_labels(SoundArchiveFile* file, const u8* block, u32 size);

// The game derives its archive from this one and gives the library the addresses of the data.
struct SoundArchive : Object {
    Ptr<SoundArchiveFile> reader;
    char external_root[256];
};
static_assert(sizeof(SoundArchive) == 264);

void snd_archive_construct(SoundArchive* archive);
void snd_archive_reset(SoundArchive* archive);
void snd_archive_attach_reader(SoundArchive* archive, SoundArchiveFile* reader);
const SoundFilePosition* snd_archive_lookup_c(SoundArchive* archive, u32 file);  // null when unknown, like the next
const SoundGroupInfo* snd_archive_lookup_a(SoundArchive* archive, u32 group);
const SoundItemInfo* snd_archive_lookup_b(SoundArchive* archive, u32 group, u32 index);

// A started sound. It stays valid after its end, until another one takes its place.
struct Sound;

// Holds the sound that was started through it. The word becomes 0 when the sound ends or is stopped.
struct SoundHandle {
    Ptr<Sound> sound;

    SoundHandle* construct();
    SoundHandle* destroy(s32 flag);
};
static_assert(sizeof(SoundHandle) == 4);

void snd_sound_set_param(Sound* sound, f32 volume, s32 frames);  // a new sound is heard from its first volume on
void snd_sound_stop(Sound* sound);
void snd_sound_pause(Sound* sound, bool pause);
bool snd_sound_get_pause_state(Sound* sound);
void snd_handle_detach(SoundHandle* handle);  // the sound goes on

// Room for a group's sounds. It stays empty: they are played where they lie in the archive.
struct SoundHeap {
    be_u32 vtable;
    Ptr<void> memory;
    be_u32 size;
    u8 unused[32];
};
static_assert(sizeof(SoundHeap) == 44);

void snd_heap_construct(SoundHeap* heap);
bool snd_heap_create(SoundHeap* heap, void* memory, u32 size);

struct SoundArchivePlayer {
    Ptr<SoundArchive> archive;
    Ptr<Sound> sounds;  // one for each voice of the mixer
    u8 unused[228];
};
static_assert(sizeof(SoundArchivePlayer) == 236);

void snd_archive_player_construct(SoundArchivePlayer* player);
u32 snd_archive_player_required_size(SoundArchivePlayer* player, SoundArchive* archive);
u32 snd_archive_player_stream_size(SoundArchivePlayer* player, SoundArchive* archive);
bool snd_archive_player_setup(SoundArchivePlayer* player, SoundArchive* archive, void* work, u32 work_size,
                              void* stream_buffer, u32 stream_size);
bool snd_archive_player_load_group(SoundArchivePlayer* player, u32 group, SoundHeap* heap, u32 block_size);
void snd_archive_player_update(SoundArchivePlayer* player);
void detail_StartSound(SoundArchivePlayer* player, SoundHandle* handle, u32 sound);

enum SoundOutputMode { kStereo = 0, kSurround = 1, kMono = 3 };

void snd_system_init();  // opens the audio device
void snd_ax_manager_set_output_mode(SoundOutputMode mode);
