#pragma once

#include "runtime/core/call.h"

// The sound library: plays the sounds of an archive through handles. What an archive and its files look like stands in
// sound_files.h. A sound that can't be read is silent, and the log says why.

// Reads an archive file that lies in memory.
struct SoundArchiveFile {
    Ptr<const u8> image;
    be_u32 image_size;
    Ptr<const u8> info;  // the information block; null: nothing can be played
    be_u32 unused_a;
    be_u32 label_offset, label_size;
    be_u32 info_offset, info_size;
    u8 unused_b[36];
};
static_assert(sizeof(SoundArchiveFile) == 68 && offsetof(SoundArchiveFile, label_offset) == 16);

void snd_archive_file_construct(SoundArchiveFile* file);
void snd_archive_file_read_header(SoundArchiveFile* file, const char* name, const u8* image, u32 size);
void snd_archive_file_load_info(SoundArchiveFile* file, const u8* block, u32 size);

// The game derives its archive from this one and gives the library the addresses of the data.
struct SoundArchive : Object {
    Ptr<SoundArchiveFile> reader;
    char external_root[256];
};
static_assert(sizeof(SoundArchive) == 264);

// The game's answer to the path of a file outside of the archive: its part that lies in memory.
struct SoundFileStream : Object {
    u8 flag;
    be_u32 unused, word_12, word_16;
    Ptr<u8> data;
    be_u32 length;
    be_u32 position;
};
static_assert(sizeof(SoundFileStream) == 32 && offsetof(SoundFileStream, data) == 20);

// Where a file lies: a group's item.
struct SoundPosition {
    be_u32 group, index;
};

struct SoundGroupInfo {
    be_u32 unused;
    Ptr<const char> external_path;  // null: its files lie in the archive
    be_u32 data_offset, data_size;
    be_u32 wave_offset, wave_size;
};

struct SoundItemInfo {
    be_u32 file;
    be_u32 data_offset, data_size;  // in the group's data
    be_u32 wave_offset, wave_size;  // in the group's wave data
};
static_assert(sizeof(SoundGroupInfo) == 24 && sizeof(SoundItemInfo) == 20);

void snd_archive_construct(SoundArchive* archive);
void snd_archive_reset(SoundArchive* archive);
void snd_archive_attach_reader(SoundArchive* archive, SoundArchiveFile* reader);
bool snd_archive_lookup_c(SoundArchive* archive, u32 file, SoundPosition* position);  // false: unknown, like the next
bool snd_archive_lookup_a(SoundArchive* archive, u32 group, SoundGroupInfo* info);
bool snd_archive_lookup_b(SoundArchive* archive, u32 group, u32 index, SoundItemInfo* info);

// A started sound. It stays valid after its end, until another one takes its place.
struct Sound;

// Holds the sound that was started through it. The word becomes 0 when the sound has faded, is stopped, or gives way to
// another one.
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
    be_u32 starts;
    u8 unused[224];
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
