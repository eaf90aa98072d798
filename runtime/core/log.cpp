#include "log.h"

#include <atomic>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <sys/file.h>
#include <thread>
#include <unistd.h>
#include <vector>

void (*show_failure)(const char* message);
char** program_arguments;

namespace {

std::mutex mutex;
FILE* file = stderr;
std::vector<std::function<void()>> exit_actions;

std::mutex unfinished_mutex;
std::condition_variable all_finished;
int unfinished;

std::atomic<bool> restarts;

std::string format_text(const char* format, va_list arguments) {
    va_list copy;
    va_copy(copy, arguments);
    std::string text(std::size_t(std::vsnprintf(nullptr, 0, format, copy)), '\0');
    va_end(copy);
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    return text;
}

void write_line(const std::string& text) {
    std::lock_guard lock(mutex);
    std::fputs(text.c_str(), file);
    if (text.empty() || text.back() != '\n') std::fputc('\n', file);
    std::fflush(file);
}

}  // namespace

bool log_open(const std::string& path) {
    FILE* opened = std::fopen(path.c_str(), "ae");  // not for the process after a restart
    if (!opened) return false;
    bool taken =
        ::flock(fileno(opened), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;  // by a program that still runs
    if (taken) return std::fclose(opened), false;
    (void)!::ftruncate(fileno(opened), 0);
    file = opened;
    return true;
}

void log_line(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write_line(format_text(format, arguments));
    va_end(arguments);
}

void at_exit_run(std::function<void()> action) {
    std::lock_guard lock(mutex);
    exit_actions.push_back(std::move(action));
}

void quit(ExitCode code) {
    static std::atomic<std::thread::id> quitting;
    std::thread::id none, self = std::this_thread::get_id();
    if (!quitting.compare_exchange_strong(none, self)) {
        if (quitting.load() == self) std::_Exit(code);  // a crash on the way out
        for (;;) pause();
    }
    {
        std::unique_lock lock(unfinished_mutex);
        // A disk that has to wake up first, or is busy, takes its time.
        all_finished.wait_for(lock, std::chrono::seconds(60), [] { return unfinished == 0; });
    }
    alarm(3);  // ends the process if the sound device, say, doesn't let itself be closed
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(mutex);
        actions.swap(exit_actions);
    }
    while (!actions.empty()) {
        actions.back()();
        actions.pop_back();
    }
    std::fflush(nullptr);
    alarm(0);
    if (restarts && program_arguments) ::execv("/proc/self/exe", program_arguments);
    std::_Exit(code);
}

void quit_and_restart() {
    restarts = true;
    quit(kQuit);
}

void fail(ExitCode code, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::string text = format_text(format, arguments);
    va_end(arguments);
    write_line(text);
    if (file != stderr) std::fprintf(stderr, "%s\n", text.c_str());
    if (show_failure) show_failure(text.c_str());
    quit(code);
}

FinishFirst::FinishFirst() {
    std::lock_guard lock(unfinished_mutex);
    ++unfinished;
}

FinishFirst::~FinishFirst() {
    std::lock_guard lock(unfinished_mutex);
    if (--unfinished == 0) all_finished.notify_all();
}
