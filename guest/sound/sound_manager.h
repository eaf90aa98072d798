#pragma once

#include "guest/kernel/lists.h"
#include "guest/sound/sound_archive.h"

// Owns the archive, the player and the handles through which all sounds run: one for the music, 128 for effects.
struct SoundManager : TaskNode {
    static constexpr Address kTable = 0x802CCBDC;

    struct Buffer {
        Ptr<void> block;  // deleted with the manager
        be_u32 unused[5];
    };

    Ptr<PreloadedSoundArchive> archive;
    Ptr<SoundArchivePlayer> archive_player;
    Ptr<SoundHandle> music_handle;
    Ptr<SoundHandle> effect_handles;
    Ptr<SoundHeap> sound_heap;
    be_f32 music_volume, effects_volume;
    Ptr<void> spare_block;        // heap A
    Ptr<void> sound_heap_memory;  // heap B
    Ptr<void> player_buffer;      // heap A
    Ptr<void> stream_buffer;      // heap B
    Buffer buffer_records[256];
    u8 unused[96];

    void construct();
    void* destroy(s32 flag);
    void release_data();
    void update();

    void start_music(u32 sound);
    void stop_music();
    void fade_music(s32 frames);
    void pause_music();
    void resume_music();
    u32 is_music_paused();
    void set_music_volume(f32 volume);

    void start_effect(u32 sound, u32 slot);
    void stop_effect(u32 slot);
    void stop_all_effects();
    void set_effects_volume(f32 volume);
};
static_assert(sizeof(SoundManager) == 6300 && offsetof(SoundManager, buffer_records) == 60);

void sound_system_start();
void sound_manager_setup(SoundManager* manager, SoundFileMap* files, const char* archive_name);
