#include "settings.h"

#include "runtime/core/files.h"
#include "runtime/core/log.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <optional>
#include <sstream>
#include <variant>
#include <vector>

Settings g_cfg;

namespace {

struct Key {
    const char* name;
    std::variant<bool Settings::*, s32 Settings::*, f64 Settings::*, Grip Settings::*> field;
    f64 low, high;
    std::vector<const char*> words;  // low to high, then in the same order what else is understood; none: a number
    const char* comment;
};

const std::vector<const char*> kSwitch = {"0", "1", "off", "on", "no", "yes", "false", "true"};

// clang-format off
const Key kKeys[] = {
    {"widescreen", &Settings::widescreen, 0, 1, kSwitch,
     "0: 4:3, in which what is round looks round, 1: stretched to 16:9, as the console does"},
    {"vsync", &Settings::vsync, 0, 1, kSwitch, "1: no tearing, 0: the shortest way to the screen"},
    {"fullscreen", &Settings::fullscreen, 0, 1, kSwitch, "1: start in fullscreen (F11 or Alt+Enter changes it)"},
    {"window_scale", &Settings::window_scale, 1, 8, {}, "the window's size at the start, 1 to 8 times the console's"},
    {"controls", &Settings::controls, kRemote, kClassic, {"remote", "nunchuk", "classic"},
     "how the console's controller is held: remote, nunchuk or classic (table above)"},
    {"swap_ab_xy", &Settings::swap_ab_xy, 0, 1, kSwitch, "1: a game controller's A and B, X and Y change places"},
    {"speed", &Settings::speed, 0.25, 8, {}, "the game's speed, 0.25 to 8; 1 is the console's"},
};
// clang-format on

constexpr char kTemplateHead[] =
    R"(# The game's settings. A line that is deleted gets its first value back, and so does a deleted file.
#
# Keys (by their place on a US keyboard) and game controller: what they do, and what they are on the console's
# controller, however it is held.
#
#   keyboard           game controller    in play           in menus    remote   nunchuk   classic
#   arrows or W A S D  pad or left stick  fly               choose      pad      pad       pad
#   X or K             B                  shoot, missiles   back        1        B         b
#   Z, Y, J or space   A                  use a power-up    confirm     2        A         a
#   Enter              Start              pause, go on      go on       +        +         +
#   C or U             X                                                A        1         x
#   V or I             Y                                                B        2         y
#   Q                  left shoulder                                             Z         L
#   E                  right shoulder                                            C         R
#   Escape             Back or Guide      HOME menu         HOME menu   HOME     HOME      HOME
#
#   Tab held: fast forward.   F11 or Alt+Enter: fullscreen.
#
# Each press shoots once. With the nunchuk, Z (A) shoots and X (B) uses a power-up. The game's own settings choose
# other buttons, and one that goes on shooting while it is held. Where a menu has a row that leads back, use that.
# A game controller that does nothing may be unknown to SDL: look up SDL_GAMECONTROLLERCONFIG.
)";

std::string trimmed(const std::string& text) {
    const char* spaces = " \t\r\n";
    auto first = text.find_first_not_of(spaces);
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(spaces) - first + 1);
}

std::string name_of(const Key& key, f64 value) {
    if (!key.words.empty()) return key.words[std::size_t(value - key.low)];
    char text[32];
    std::snprintf(text, sizeof text, "%g", value);
    return text;
}

std::optional<f64> parse(const Key& key, const std::string& text) {
    if (!key.words.empty()) {
        auto word = std::find(key.words.begin(), key.words.end(), text);
        if (word == key.words.end()) return {};
        return key.low + std::fmod(f64(word - key.words.begin()), key.high - key.low + 1);
    }
    f64 value;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    bool fits = error == std::errc() && end == text.data() + text.size() && value >= key.low && value <= key.high;
    if (!fits || (std::holds_alternative<s32 Settings::*>(key.field) && value != std::floor(value))) return {};
    return value;
}

f64 get(const Key& key) {
    return std::visit([](auto field) { return f64(g_cfg.*field); }, key.field);
}

// `where` names the place for the player: file and line, or the environment.
void take(const Key& key, const std::string& text, const std::string& where) {
    std::optional<f64> value = parse(key, text);
    if (!value)
        return log_line("[setup] %s: '%s' is no value for %s, it stays %s", where.c_str(), text.c_str(), key.name,
                        name_of(key, get(key)).c_str());
    std::visit(
        [&](auto field) {
            using T = std::remove_reference_t<decltype(g_cfg.*field)>;
            g_cfg.*field = T(*value);
        },
        key.field);
}

void take_line(const std::string& line, const std::string& where) {
    std::string text = trimmed(line.substr(0, line.find_first_of("#;")));
    if (text.empty() || text[0] == '[') return;
    auto equals = text.find('=');
    std::string name = trimmed(text.substr(0, equals));
    auto key = std::find_if(std::begin(kKeys), std::end(kKeys), [&](const Key& k) { return name == k.name; });
    if (equals == std::string::npos || key == std::end(kKeys))
        return log_line("[setup] %s: '%s' is no setting", where.c_str(), text.c_str());
    take(*key, trimmed(text.substr(equals + 1)), where);
}

void read_file(const std::string& path) {
    std::string text = read_host_file(path);
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);  // a mark that some editors leave
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) take_line(line, path + ":" + std::to_string(number));
}

void write_template(const std::string& path) {
    std::string text = kTemplateHead;
    for (const Key& key : kKeys)
        text += std::string("\n# ") + key.comment + "\n" + key.name + " = " + name_of(key, get(key)) + "\n";
    replace_file(path, text);
}

void read_environment() {
    for (const Key& key : kKeys) {
        std::string name = key.name;
        std::transform(name.begin(), name.end(), name.begin(), [](char c) { return char(std::toupper(c)); });
        if (const char* value = std::getenv(name.c_str())) take(key, value, "environment variable " + name);
    }
}

}  // namespace

void settings_load(const std::string& working_folder, const std::string& program_folder) {
    g_cfg = {};
    std::string here = working_folder + "/kestrix.ini", beside_program = program_folder + "/kestrix.ini";
    if (std::filesystem::exists(here)) read_file(here);
    else if (std::filesystem::exists(beside_program)) read_file(beside_program);
    else write_template(beside_program);
    read_environment();
}
