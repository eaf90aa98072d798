#pragma once

#include "runtime/core/call.h"

// The sound library: an archive's sounds, played through handles. Its archives are in a plain form of our own; one in
// another form is accepted and stays silent.

struct Sound;
struct SoundArchive;

// Holds the sound that was started through it. The word becomes 0 when the sound ends or is stopped.
struct SoundHandle {
    Ptr<Sound> sound;

    SoundHandle* construct();
    SoundHandle* destroy(s32 flag);
};
static_assert(sizeof(SoundHandle) == 4);

struct SoundHeap {
    be_u32 vtable;
    Ptr<void> memory;
    be_u32 size;
    u8 unused[32];
};
static_assert(sizeof(SoundHeap) == 44);

struct SoundArchivePlayer {
    Ptr<SoundArchive> archive;
    Ptr<Sound> sounds;
    be_u32 vtable;
    u8 unused[224];
};
static_assert(sizeof(SoundArchivePlayer) == 236);

enum SoundOutputMode { kStereo = 0, kSurround = 1, kMono = 3 };
void snd_system_init();  // opens the audio device
void snd_set_output_mode(SoundOutputMode mode);

void snd_sound_set_param(Sound* sound, f32 volume, s32 frames);  // a new sound is heard from its first volume on
void snd_sound_stop(Sound* sound);
void snd_sound_pause(Sound* sound, bool pause);
bool snd_sound_get_pause_state(Sound* sound);
void snd_handle_detach(SoundHandle* handle);  // the sound goes on
