#pragma once

// The end of a game whose files can't be read: the screen says so until the player closes the game. Only the main
// thread can draw it; on any other thread the call asks for it and sleeps. Callers free what they hold: the screen
// needs memory.
[[noreturn]] void read_error_screen(const char* path);

extern bool read_error_requested;

// The main thread's frames begin with this: it enters the screen when another thread has asked for it.
void read_error_screen_if_requested();
