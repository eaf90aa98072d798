#pragma once

#include "runtime/audio/instrument.h"

// Mixes sounds to 32000 Hz stereo. The game's side starts and steers voices, the audio device's thread mixes them.
// Neither ever waits for the other: all they share is a few words for each voice.

constexpr u32 kVoices = 160;
constexpr u32 kNoVoice = ~0u;

u32 voice_start(const Wave& wave);  // -> the voice, or kNoVoice. It waits for its first volume
u32 voice_start(const Score& score);
void voice_set_volume(u32 voice, f32 volume, u32 frames);  // moves there in that time
void voice_pause(u32 voice, bool pause);
void voice_stop(u32 voice);
bool voice_plays(u32 voice);   // until its wave or the last track of its score has ended
bool voice_active(u32 voice);  // until it has faded, its last notes included

void mix_set_mono(bool mono);
void mix(s16* output, u32 frames);  // by one thread only
