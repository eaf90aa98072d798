#include "guest/app/game_app.h"
#include "guest/app/start.h"
#include "guest/app/table_functions.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_manager.h"
#include "runtime/core/executable.h"
#include "runtime/core/game_folder.h"
#include "runtime/core/log.h"
#include "runtime/core/threads.h"
#include "runtime/shell/display.h"
#include "runtime/shell/input.h"
#include "runtime/shell/settings.h"

#include <SDL.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <thread>

namespace {

std::string folder_of_program() {
    char* path = SDL_GetBasePath();
    std::string folder = path ? path : "./";
    SDL_free(path);
    return folder.substr(0, folder.size() - 1);
}

std::string environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

void open_log(const std::string& program_folder) {
    std::string temporary = environment("TEMP");
    if (!log_open(program_folder + "/kestrix.log") && !temporary.empty()) log_open(temporary + "/kestrix.log");
}

// A box that nobody can see would hang the program.
void show_message_box(const char* message) {
    std::string driver = environment("SDL_VIDEODRIVER");
    bool screen = !environment("DISPLAY").empty() || !environment("WAYLAND_DISPLAY").empty();
    if (screen && driver != "offscreen" && driver != "dummy")
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Kestrix Ostrale", message, nullptr);
}

thread_local bool runs_game;

void run_game() {
    runs_game = true;
    threads_start(
        [] {
            register_table_functions();
            saved_data_reset();
            start_game();
        },
        16, kFirstStack);
    quit(kQuit);
}

// As on the console, the game then ends itself between two frames, and saves before. It listens from its first one on.
// One that waits for a disk to wake up takes its time, and one that hangs never listens.
[[noreturn]] void press_power() {
    for (int tries = 0; tries < 100; ++tries) {
        interrupt_post([] { power_requested = 1; });
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    log_line("[setup] the game was closed and hasn't ended itself in time");
    quit(kQuit);
}

// Xlib calls this on each thread that finds the display gone. The game's own does so while it reads the controllers,
// and can't go back to its frame.
int close_without_display(void*) {
    if (!runs_game) {
        SDL_JoystickEventState(SDL_IGNORE);  // or the game's thread waits for this one's locks, to report them
        press_power();
    }
    if (save_manager) save_manager->keep_data();
    quit(kQuit);
}

// The player also closes the game with its terminal, or with the whole desktop.
void close_with_surroundings() {
    std::signal(SIGPIPE, SIG_IGN);  // whatever is written to may be gone
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // nohup
    using Handler = int (*)(void* display);
    if (void* set_handler = SDL_LoadFunction(SDL_LoadObject("libX11.so.6"), "XSetIOErrorHandler"))
        reinterpret_cast<Handler (*)(Handler)>(set_handler)(close_without_display);
}

}  // namespace

// kestrix [GAME FOLDER]
int main(int argc, char** argv) {
    program_arguments = argv;
    std::string program_folder = folder_of_program(), working_folder = std::filesystem::current_path();
    open_log(program_folder);
    show_failure = show_message_box;
    memory_reserve();
    settings_load(working_folder, program_folder);
    game_folder = find_game_folder(argc > 1 ? argv[1] : "", {program_folder, working_folder});
    lock_game_folder();
    executable_load(game_folder + "/main.dol");

    input_open();
    display_open();
    close_with_surroundings();
    std::thread(run_game).detach();
    display_run();
    press_power();
}
