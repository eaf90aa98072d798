#pragma once

#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"

// The game's messages, by number, in the language of the executable.

constexpr Global<GuestVector<GameString>> messages{0x802D7AEC};
constexpr Constant<u32> text_language{0x80398CB0};  // 0: the one with full-width letters

void text_table_fill();                  // from the built-in message list, once
void text_table_load(const char* text);  // appends one
GameString text_get(u32 message);

u32 get_text_language();  // text_language
