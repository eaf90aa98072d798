#pragma once

#include <string>
#include <vector>

// The player's copy of the game: tmd.bin, main.dol, the folder content, and the folder nand with the saves.
extern std::string game_folder;

// The first candidate that holds tmd.bin: the argument if there is one, else "game" to "../../../game" seen from each
// of the folders. Ends the program with a message when there is none.
std::string find_game_folder(const std::string& argument, const std::vector<std::string>& folders);

// For as long as the program runs, others that want the same folder end with a message: they would overwrite the saves.
void lock_game_folder();
