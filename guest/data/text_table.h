#pragma once

#include "guest/platform/strings.h"

// The game's messages, by number, in the language of the executable.

void text_table_fill();  // from the built-in message list, once
void text_table_load(const char* text);  // appends one
GameString text_get(u32 message);

u32 global_name_is_set();  // the name that the game was started with
