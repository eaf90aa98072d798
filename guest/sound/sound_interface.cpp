/*
 * Turns the game's sound numbers into calls on the sound manager, which it creates and deletes.
 * Music numbers are translated through a table, while an effect's number serves as both the sound
 * and the handle slot. A shared array of flags holds back an effect that has already started in
 * this frame, and sound_update clears it once the manager has had its tick.
 */
#include "guest/sound/sound_interface.h"

#include "guest/kernel/heap.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_actions.h"
#include "guest/sound/sound_manager.h"

constexpr u32 kMusicNumbers = 18, kSoundNumbers = 128;

constexpr Table<be_u32> kMusicSounds{0x80230578};
constexpr Global<u8[kSoundNumbers]> effects_this_frame{0x802D62F8};  // 1: started since the last update

static void forget_effects() {
    for (u8& started : each(effects_this_frame.get())) started = 0;
}

GUEST_FUNCTION(8000C5B0, SoundInterface::construct)
void SoundInterface::construct() {
    TaskNode::construct(kTable);
    // The sound system has to run before the manager is created, because the manager's constructor
    // already builds a player of the sound library.
    sound_system_start();
    manager = create<SoundManager>();
    music_stopped = 1;
    forget_effects();
}

GUEST_FUNCTION(8000C6C0, SoundInterface::destroy)
void* SoundInterface::destroy(s32 flag) {
    delete_node(manager);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(8000CE90, SoundInterface::sound_update)
void SoundInterface::sound_update() {
    manager->tick();
    forget_effects();
}

GUEST_FUNCTION(8000CF70, SoundInterface::play_sound)
void SoundInterface::play_sound(u32 number) {
    // 17 still goes to the music, 18 is the first effect.
    if (number < kMusicNumbers) return play_music(number);
    // The remainder keeps the index inside the 128 flags and matches the manager's choice of
    // handle: 130 would share flag and handle with 2.
    u8& started = effects_this_frame[number % kSoundNumbers];
    if (started) return;
    started = 1;
    // start_effect doesn't stop what its handle is playing, so the earlier start is cut off here.
    manager->stop_effect(number);
    manager->start_effect(number, number);
}

GUEST_FUNCTION(8000D040, SoundInterface::stop_sound)
void SoundInterface::stop_sound(u32 number) { manager->stop_effect(number); }

GUEST_FUNCTION(8000D050, SoundInterface::stop_all_effects)
void SoundInterface::stop_all_effects() {
    manager->stop_all_effects();
    forget_effects();
}

GUEST_FUNCTION(8000D110, SoundInterface::play_music)
void SoundInterface::play_music(u32 number) {
    // Only remainders below 32 fit the 32-bit mask: 5 sets bit 5, 40 sets nothing, and 70 counts
    // as 6.
    if (number % 64 < 32) save_data->played_music |= 1u << number % 64;
    manager->stop_music();
    // A number from 18 up would lie outside the table, so it plays entry 0.
    manager->start_music(kMusicSounds[number < kMusicNumbers ? number : 0]);
    music_stopped = 0;
}

GUEST_FUNCTION(8000D1A0, SoundInterface::stop_music)
void SoundInterface::stop_music() {
    music_stopped = 1;
    manager->stop_music();
}

GUEST_FUNCTION(8000D1B0, SoundInterface::set_music_volume)
void SoundInterface::set_music_volume(f32 volume) { manager->set_music_volume(volume); }

GUEST_FUNCTION(8000D1C0, SoundInterface::set_effects_volume)
void SoundInterface::set_effects_volume(f32 volume) { manager->set_effects_volume(volume); }

GUEST_FUNCTION(8000D1D0, SoundInterface::fade_music)
void SoundInterface::fade_music(s32 frames) { manager->fade_music(frames); }

GUEST_FUNCTION(8000D1E0, SoundInterface::pause_music)
void SoundInterface::pause_music() { manager->pause_music(); }

GUEST_FUNCTION(8000D1F0, SoundInterface::resume_music)
void SoundInterface::resume_music() { manager->resume_music(); }

GUEST_FUNCTION(8000D200, SoundInterface::is_music_paused)
u32 SoundInterface::is_music_paused() { return manager->is_music_paused(); }

GUEST_FUNCTION(8000D210, SoundInterface::make_fade_music_action)
FadeMusicAction* SoundInterface::make_fade_music_action(s32 frames) { return create<FadeMusicAction>(frames); }

GUEST_FUNCTION(8000D270, SoundInterface::make_play_music_action)
PlayMusicAction* SoundInterface::make_play_music_action(u32 number) { return create<PlayMusicAction>(number); }

GUEST_FUNCTION(8000D2D0, SoundInterface::make_stop_music_action)
StopMusicAction* SoundInterface::make_stop_music_action() { return create<StopMusicAction>(); }

GUEST_FUNCTION(8000D320, SoundInterface::make_play_sound_action)
PlaySoundAction* SoundInterface::make_play_sound_action(u32 number, s32 extra) {
    return create<PlaySoundAction>(number, extra);
}
