#pragma once

#include <cstdio>
#include <functional>
#include <sys/wait.h>
#include <unistd.h>

// What a process of its own ends with when it does this: its exit code, or minus the signal that ended it. It says
// nothing on the way.
inline int exit_code_of(const std::function<void()>& action) {
    pid_t child = fork();
    if (child == 0) {
        (void)!freopen("/dev/null", "w", stderr);
        action();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}
