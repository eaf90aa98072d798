/*
 * Each step keeps its request from construct until run passes it to sound_interface. run calls
 * finish straight after, without checking whether the sound or fade has ended, so a sequence that
 * should last as long needs its own wait.
 */
#include "guest/sound/sound_actions.h"

// One destroy serves all four addresses, as the step types add nothing but plain numbers that need
// no cleanup.
GUEST_FUNCTION(8000DCA0, TaskNode::destroy)
GUEST_FUNCTION(8000DCE0, TaskNode::destroy)
GUEST_FUNCTION(8000DD20, TaskNode::destroy)
GUEST_FUNCTION(8000DD60, TaskNode::destroy)

void PlaySoundAction::construct(u32 number, s32 extra) {
    TaskNode::construct(kTable);
    sound_number = number;
    extra_value = extra;
}

GUEST_FUNCTION(8000D390, PlaySoundAction::run)
void PlaySoundAction::run() {
    sound_interface->play_sound(sound_number);
    finish();
}

void StopMusicAction::construct() { TaskNode::construct(kTable); }

GUEST_FUNCTION(8000D470, StopMusicAction::run)
void StopMusicAction::run() {
    sound_interface->stop_music();
    finish();
}

void PlayMusicAction::construct(u32 number) {
    TaskNode::construct(kTable);
    music_number = number;
}

GUEST_FUNCTION(8000D4C0, PlayMusicAction::run)
void PlayMusicAction::run() {
    sound_interface->play_music(music_number);
    finish();
}

void FadeMusicAction::construct(s32 frames_) {
    TaskNode::construct(kTable);
    frames = frames_;
}

GUEST_FUNCTION(8000D560, FadeMusicAction::run)
void FadeMusicAction::run() {
    sound_interface->fade_music(frames);
    finish();
}
