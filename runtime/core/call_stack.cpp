#include "call_stack.h"

#if __has_include(<backtrace.h>)

#include <backtrace.h>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <cxxabi.h>

namespace {

constexpr std::size_t kEnough = 300;

struct Walk {
    CallStack stack;
    std::string last;
};

std::string readable(const char* function) {
    char* name = abi::__cxa_demangle(function, nullptr, nullptr, nullptr);
    std::string text = name ? name : function;
    std::free(name);
    return text;
}

// Called for each function on the stack, innermost first, inlined ones too, until it returns something else than 0.
int add_function(void* walk, std::uintptr_t, const char* file, int line, const char* function) {
    auto& [stack, last] = *static_cast<Walk*>(walk);
    if (!file || !function) return 0;
    std::string name = readable(function);
    if (last.empty() && name.find("::find_function(") != name.npos) std::sscanf(name.c_str(), "Slot<%d", &stack.slot);

    bool is_ours = std::strstr(file, "guest/") || std::strstr(file, "runtime/");
    bool passes_on = std::strstr(file, "runtime/core/") || name.ends_with("(Ctx*)");
    if (!is_ours || passes_on || name == last) return 0;  // a function may be there in two parts
    if (!last.empty()) stack.callers += ", ";
    stack.callers += name + " (" + (std::strrchr(file, '/') + 1) + ":" + std::to_string(line) + ")";
    last = name;
    return stack.callers.size() > kEnough;
}

void ignore_error(void*, const char*, int) {}

}  // namespace

CallStack call_stack() {
    Walk walk;
    backtrace_state* program = backtrace_create_state(nullptr, true, ignore_error, nullptr);
    if (program) backtrace_full(program, 0, add_function, ignore_error, &walk);
    if (walk.last.empty()) walk.stack.callers = "unknown";
    return walk.stack;
}

#else

CallStack call_stack() { return {"unknown"}; }

#endif
