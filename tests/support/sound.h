/*
 * Makes the sound interface in bare memory: just its TaskNode part and the manager are
 * constructed, before the global points to it.
 */
#pragma once

#include "guest/kernel/heap.h"
#include "guest/sound/sound_interface.h"
#include "guest/sound/sound_manager.h"

// The game's sound, without the audio device.
inline SoundInterface* create_sound() {
    auto* sound = static_cast<SoundInterface*>(game_new(sizeof(SoundInterface)));
    sound->TaskNode::construct(SoundInterface::kTable);
    sound->manager = create<SoundManager>();
    sound_interface = sound;
    return sound;
}
