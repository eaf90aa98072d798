#pragma once

#include "sample/sound_writer.h"

// Plays music that is written as text; music.cpp says how. A slip in it ends the builder with the place's name.
Recording play_composition(const std::string& title, const std::string& text);
