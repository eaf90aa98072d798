#pragma once

// The body of the first guest thread: the executable's static initialisers, then the game's main function.
void start_game();

void run_static_initialisers();
