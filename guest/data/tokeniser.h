#pragma once

#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"

// Definition files are lines of text, and lines are tokens:
//     KEY = VALUE, "A VALUE WITH SPACES"  ; a comment
// "=" is a token of its own. "," is one only for readers that ask for it; for the others it just separates.

using StringVector = GuestVector<GameString>;

// How long a character is that begins with a byte above ASCII.
constexpr u32 kShiftJis = 0, kUtf8 = 1;

StringVector load_text_lines(const char* path, u32 text_mode);  // none when the file can't be read
StringVector string_list_build(const char* text, u32 length, u32 text_mode);
StringVector tokenize_line(const GameString& line, u32 list_tokens, u32 text_mode);
