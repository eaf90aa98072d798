#pragma once

// Opens the audio device, which from then on plays what mixer.h mixes; a second call does nothing. Without a device
// the sounds run on unheard. The environment variable AUDIO_WAV names a file for a copy of the output.
void audio_start();
