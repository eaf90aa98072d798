#include "scripted_input.h"

#include "input.h"
#include "runtime/core/log.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <iterator>
#include <sstream>

namespace {

// clang-format off
constexpr struct { const char* name; u32 button; } kNames[] = {
    {"LEFT", kLeft}, {"RIGHT", kRight}, {"DOWN", kDown}, {"UP", kUp}, {"A", kA}, {"B", kB}, {"X", kX}, {"Y", kY},
    {"L", kL}, {"R", kR}, {"PLUS", kPlus}, {"MINUS", kMinus}, {"HOME", kHome},
};
// clang-format on

constexpr u64 kTap = 4;

bool parse_number(const std::string& text, u64& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

bool parse_press(const std::string& entry, ScriptedPress& press) {
    auto colon = entry.find(':'), star = entry.find('*');
    u64 length = kTap;
    if (colon == std::string::npos || !parse_number(entry.substr(0, colon), press.first)) return false;
    if (star != std::string::npos && !parse_number(entry.substr(star + 1), length)) return false;
    press.end = press.first + length;
    press.buttons = 0;
    std::istringstream names(entry.substr(colon + 1, star - colon - 1));
    for (std::string name; std::getline(names, name, '+');) {
        auto found = std::find_if(std::begin(kNames), std::end(kNames), [&](auto& n) { return name == n.name; });
        if (found == std::end(kNames)) return false;
        press.buttons |= found->button;
    }
    return press.buttons != 0;
}

}  // namespace

std::vector<ScriptedPress> script_parse(const std::string& script) {
    std::vector<ScriptedPress> presses;
    std::istringstream entries(script);
    for (std::string entry; std::getline(entries, entry, ',');) {
        ScriptedPress press;
        if (parse_press(entry, press)) presses.push_back(press);
        else log_line("[input] AUTOPRESS: '%s' is no press like 300:RIGHT+B*30", entry.c_str());
    }
    return presses;
}

u32 scripted_buttons(u64 frame) {
    static const auto& presses = *new std::vector<ScriptedPress>([] {  // the game may read it until the end
        const char* script = std::getenv("AUTOPRESS");
        return script_parse(script ? script : "");
    }());
    u32 buttons = 0;
    for (const ScriptedPress& p : presses)
        if (frame >= p.first && frame < p.end) buttons |= p.buttons;
    return buttons;
}
