#pragma once

#include "guest/platform/sound.h"
#include "runtime/audio/instrument.h"

#include <variant>
#include <vector>

// What a sound is made of; nothing, if it can't be read.
using SoundSource = std::variant<std::monostate, Wave, Score>;

// Reads all sounds of an archive, by number. The log names those that won't be heard, or not whole, and says what their
// files look like.
std::vector<SoundSource> load_sounds(SoundArchive* archive);
