#pragma once

#include "types.h"

#include <functional>
#include <string>

// The log: one line a call, "[tag] text", into the log file and, for errors, also to the player.

bool log_open(const std::string& path);  // until one is open, lines go to standard error
void log_line(const char* format, ...) __attribute__((format(printf, 1, 2)));

enum ExitCode { kQuit = 0, kStartFailure = 1, kNoFunction = 2, kAbort = 3, kPanic = 4 };

// Ends the process: runs what at_exit_run has collected, newest first, flushes the log and leaves at once, whatever
// other threads are doing. Callable from any thread; the first call counts.
[[noreturn]] void quit(ExitCode code);
[[noreturn]] void quit_and_restart();  // in place of the process a new one begins, with the same arguments
extern char** program_arguments;       // as main got them; without them nothing begins anew
void at_exit_run(std::function<void()> action);

// Logs the message, shows it to the player and ends the process.
[[noreturn]] void fail(ExitCode code, const char* format, ...) __attribute__((format(printf, 2, 3)));
extern void (*show_failure)(const char* message);  // the shell's message box, once there is one

// While one of these lives, quit waits for it: a file being replaced is either old or new, and the player's last
// save is the new one.
struct FinishFirst {
    FinishFirst();
    ~FinishFirst();
};
