#pragma once

#include "guest/kernel/lists.h"
#include "guest/sound/sound_numbers.h"

struct FadeMusicAction;
struct PlayMusicAction;
struct PlaySoundAction;
struct SoundManager;
struct StopMusicAction;

// The game's front end for sound. Numbers below 18 are music, one at a time; 18 to 127 are effects, each started at
// most once a frame and cutting off its own earlier start. The archive says how many may play together; among too many
// the least important one gives way, and that can be the new one.
struct SoundInterface : TaskNode {
    static constexpr Address kTable = 0x8023C768;

    Ptr<SoundManager> manager;
    u8 music_stopped;

    void construct();
    void* destroy(s32 flag);
    void sound_update();  // once a frame, through the virtual table

    void play_sound(u32 number);
    void stop_sound(u32 number);
    void stop_all_effects();
    void set_effects_volume(f32 volume);

    void play_music(u32 number);
    void stop_music();
    void fade_music(s32 frames);  // to silence; the music keeps playing and the stored volume stays
    void pause_music();
    void resume_music();
    u32 is_music_paused();
    void set_music_volume(f32 volume);

    // The same requests as nodes for a sequence list.
    PlaySoundAction* make_play_sound_action(u32 number, s32 extra = -1);
    PlayMusicAction* make_play_music_action(u32 number);
    StopMusicAction* make_stop_music_action();
    FadeMusicAction* make_fade_music_action(s32 frames);
};
static_assert(sizeof(SoundInterface) == 24 && offsetof(SoundInterface, music_stopped) == 20);

constexpr Global<Ptr<SoundInterface>> sound_interface{0x8039A5CC};

// Reads all sound files into memory and sets the manager up with them. Once, at start-up.
s32 sound_load_data(SoundInterface* sound);
void sound_file_map_static_init();
