#include "sample/script_assembler.h"

#include "sample/output.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <sstream>

namespace {

struct Command {
    const char* name;
    u32 address = 0;  // of its code in the game, or 0: only threads and gates know it
};

// By number.
constexpr Command kCommands[] = {
    {"nothing", 0x8006C880},
    {"end", 0x8006C868},
    {"wait", 0x8006C784},            // frames
    {"wait_scroll", 0x8006C71C},     // x
    {"wait_large", 0x8006C760},      // until no large enemy is left
    {"yield", 0x8006E46C},
    {"loop", 0x8006C7D4},            // times
    {"end_loop", 0x8006C7EC},
    {"move_by", 0x8006CBE0},         // slot x y frames exponent
    {"move", 0x8006CBE0},
    {"model", 0x8006CA54},           // slot texture key
    {"sprite", 0x8006D14C},          // slot texture key
    {"rect", 0x8006D8A0},            // slot key x y width height
    {"text", 0x8006D378},            // slot key text large
    {"wide_text", 0x8006D45C},       // slot key text speed
    {"message", 0x8006D5EC},         // slot key record speed: the record has the first language's text
    {"delete", 0x8006D0A4},          // slot
    {"thread", 0x8006CB08},          // slot record
    {"scale", 0x8006CE28},           // slot x% y% frames exponent
    {"colour", 0x8006CF28},          // slot blue green red alpha frames
    {"play", 0x8006CFD4},            // slot animation ending: 1 loops, 2 hides
    {"speed", 0x8006D054},           // slot speed
    {"grid", 0x8006D0F0},            // slot on
    {"wait_model", 0x8006CDD8},      // slot
    {"window", 0x8006D254},          // slot x y width height
    {"pivot", 0x8006D2E8},           // slot x y
    {"fit_text", 0x8006D7EC},        // slot width
    {"wait_text", 0x8006D798},       // slot
    {"bars", 0x8006D98C},            // top bottom frames exponent
    {"scroll_speed", 0x8006C818},    // percent frames
    {"seek", 0x8006E3DC},            // x y
    {"seed", 0x8006CA38},            // number
    {"forget_events", 0x8006DCD0},
    {"create", 0x8006C850},          // kind and its numbers
    {"create_gate", 0x8006DAB8},     // x y length record
    {"fade_layer", 0x8006DC3C},      // layer alpha frames
    {"change_layer", 0x8006DC60},    // layer texture frames delay
    {"change_scenery", 0x8006C898},
    {"tiles", 0x8006DCEC},           // left top right bottom
    {"tiles_to", 0x8006DD18},        // x y
    {"paste_tiles", 0x8006DD34},     // layer
    {"clear_ground", 0x8006E048},    // left top right bottom
    {"picture", 0x8006E39C},         // texture path
    {"sheet", 0x8006E2E0},           // texture path, and the paths of other languages
    {"goto", 0x8006E0D4},            // record
    {"if_stage", 0x8006E0EC},        // record selector relation number
    {"if", 0x8006E0EC},              // record number relation number
    {"call", 0x8006E204},            // record
    {"return", 0x8006E23C},
    {"if_button", 0x8006E25C},       // record flag
    {"if_event", 0x8006DC90},        // bit record
    {"set", 0x8006E2BC},             // variable number
    {"music", 0x8006DB50},           // track
    {"fade_music", 0x8006DBC8},      // frames
    {"sound", 0x8006DBEC},           // place in the list at 80230C60
    {"stop_sound", 0x8006DC20},      // number
    {"gate_move"},                   // x y frames exponent
    {"gate_fly"},                    // x y speed exponent
    {"gate_wait_move"},
    {"gate_wait"},                   // frames
    {"gate_length"},                 // length frames exponent
    {"gate_open"},                   // frames exponent
    {"gate_close"},                  // frames exponent
    {"gate_sound"},                  // place in the list at 80230708
    {"gate_end"},
    {"thread_move"},                 // x y frames exponent
    {"thread_scale"},                // x% y% frames exponent
    {"thread_play"},                 // animation ending
    {"thread_wait"},                 // frames
    {"thread_wait_model"},
    {"thread_end"},
    {"alarm", 0x8006C9B4},           // from_x period
    {"nothing_b", 0x8006C88C},
    {"nothing_c", 0x8006DAAC},
    {}, {},
};
static_assert(std::size(kCommands) == 76);

// Between the operands of a comparison.
constexpr const char* kRelations[] = {"", "=", "<>", ">=", ">", "<=", "<"};

template<class Range, class Same> int index_of(const Range& range, Same same) {
    auto found = std::find_if(std::begin(range), std::end(range), same);
    return found == std::end(range) ? -1 : int(found - std::begin(range));
}

class Assembler {
public:
    explicit Assembler(const std::string& text) {
        each_line(text, [this](std::istringstream&, const std::string& first) {
            if (first.back() == ':') labels[first.substr(0, first.size() - 1)] = record_count;
            else ++record_count;
        });
        each_line(text, [this](std::istringstream& line, const std::string& first) {
            if (first.back() != ':') add_record(line, first);
        });
    }

    Bytes file() const {
        Bytes file;
        put(file, entry("restart"), entry("lost"), u32(records.size()));
        file.insert(file.end(), records.begin(), records.end());
        put(file, u32(names.size()));
        u32 offset = 0;
        for (const std::string& name : names) {
            put(file, offset);
            offset += u32(name.size()) + 1;
        }
        for (const std::string& name : names) file.insert(file.end(), name.c_str(), name.c_str() + name.size() + 1);
        return file;
    }

private:
    [[noreturn]] void fail(const std::string& what) const {
        std::fprintf(stderr, "scene script: %s\n%s\n", what.c_str(), source_line.c_str());
        std::exit(1);
    }

    template<class F> void each_line(const std::string& text, F take) {
        std::istringstream lines(text);
        while (std::getline(lines, source_line)) {
            std::istringstream words(source_line.substr(0, source_line.find("//")));
            if (std::string first; words >> first) take(words, first);
        }
    }

    s32 entry(const char* label) const {
        auto found = labels.find(label);
        return found == labels.end() ? -1 : found->second;
    }

    void add_record(std::istringstream& line, const std::string& command) {
        std::array<s32, 7> words{};
        words[0] = index_of(kCommands, [&](const Command& c) { return c.name && c.name == command; });
        if (words[0] < 0) fail("no command is called " + command);
        std::size_t count = 1;
        while (line >> std::ws && line.peek() != EOF) {
            if (count == words.size()) fail("a command has at most six numbers");
            words[count++] = argument(line);
        }
        put(records, words);
    }

    s32 argument(std::istringstream& line) {
        std::string word;
        if (line.peek() == '"') {
            line.get();
            std::getline(line, word, '"');
            names.push_back(word);
            return s32(names.size() - 1);
        }
        line >> word;
        if (auto label = labels.find(word); label != labels.end()) return label->second;
        int relation = index_of(kRelations, [&](const char* r) { return r == word; });
        if (relation > 0) return relation;
        char* end;
        s32 value = word.find('.') == std::string::npos ? s32(std::strtol(word.c_str(), &end, 0))
                                                         : std::bit_cast<s32>(std::strtof(word.c_str(), &end));
        if (*end) fail("there is no " + word);
        return value;
    }

    std::map<std::string, s32> labels;
    std::vector<std::string> names;
    Bytes records;
    s32 record_count = 0;
    std::string source_line;
};

}  // namespace

Bytes assemble_script(const std::string& text) { return Assembler(text).file(); }

Bytes script_commands() {
    Bytes table;
    for (const Command& command : kCommands) put(table, be_u32(command.address));
    return table;
}
