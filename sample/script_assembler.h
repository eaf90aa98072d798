#pragma once

#include "runtime/core/types.h"
#include "sample/executable.h"

// Makes the files of scene scripts from lines that people can read:
//
//     start:                        a label stands for the number of the record that follows it
//         model 0 2 50              a command and its numbers, here slot, texture and key
//         move 0 320 240 60 2.0     a number with a point is a float
//         text 1 40 "Hello" 1       texts go into the file's list of names
//         wait 120
//         goto start                // remarks
//
// A script begins with its first record. In a stage it goes on at the label lost when a life is lost, and at restart
// when the player comes back.
Bytes assemble_script(const std::string& text);

// The game's table of commands, by number.
Bytes script_commands();
