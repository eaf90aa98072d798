#include "sample/music/composition.h"

#include "sample/music/orchestra.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>
#include <sstream>

namespace {

constexpr u32 kTicks = 4;  // in a beat: the shortest notes
const std::string kChordLine = "chords", kRepeatSign = "|:", kHold = "-", kRest = ".", kSoft = "o";

using Bar = std::vector<std::string>;                     // its parts share its time equally
using Section = std::map<std::string, std::vector<Bar>>;  // by who plays them

struct Composition {
    std::string title;
    f32 tempo = 120;
    u32 beats = 4;  // in a bar
    std::vector<std::string> form;
    std::map<std::string, Section> sections;

    u32 bar() const { return beats * kTicks; }
};

[[noreturn]] void slip(const Composition& piece, const std::string& what) {
    fail("music " + piece.title + ", " + what);
}

bool is_read_by_letters(const std::string& line) {
    const Musician* musician = find_musician(line);
    return find_drum(line) || (musician && musician->low);
}

void read_bars(std::vector<Bar>& bars, bool by_letters, std::istream& in) {
    bars.emplace_back();
    for (std::string word; in >> word;) {
        if (word == "|") bars.emplace_back();
        else if (!by_letters) bars.back().push_back(word);
        else for (char letter : word) bars.back().emplace_back(1, letter);
    }
}

Composition read_composition(const std::string& title, const std::string& text) {
    Composition piece{title};
    std::string section;
    std::istringstream lines(text);
    for (std::string line, first, word; std::getline(lines, line);) {
        std::istringstream in(line);
        if (!(in >> first)) continue;
        if (first == "tempo") in >> piece.tempo;
        else if (first == "beats") in >> piece.beats;
        else if (first == "form") while (in >> word) piece.form.push_back(word);
        else if (first == "section") in >> section;
        else if (first == kChordLine || find_musician(first) || find_drum(first))
            read_bars(piece.sections[section][first], is_read_by_letters(first), in);
        else slip(piece, section + ": nobody is called " + first);
    }
    return piece;
}

struct Event {
    u32 start, length;  // in ticks
    std::string text;
};

// A line that is shorter than its section begins again.
std::vector<Event> events(const Composition& piece, const std::string& name, const std::string& line) {
    const Section& section = piece.sections.at(name);
    const std::vector<Bar>& bars = section.at(line);
    std::size_t count = section.at(kChordLine).size();
    auto refuse = [&](const std::string& what) { slip(piece, name + ", " + line + ": " + what); };
    if (count % bars.size()) refuse(std::to_string(bars.size()) + " bars don't fill it");
    std::vector<Event> events;
    for (u32 i = 0; i < count; ++i) {
        const Bar& bar = bars[i % bars.size()];
        u32 parts = u32(bar.size());
        if (parts == 0 || piece.bar() % parts)
            refuse("bar " + std::to_string(i + 1) + " has " + std::to_string(parts) + " parts");
        u32 length = piece.bar() / parts, start = i * piece.bar();
        for (const std::string& part : bar) {
            if (part != kHold) events.push_back({start, length, part});
            else if (!events.empty()) events.back().length += length;
            start += length;
        }
    }
    std::erase_if(events, [](const Event& event) { return event.text == kRest; });
    return events;
}

// Tones are numbered as on synthesizers: 60 is the C in the middle of a piano.
std::vector<int> read_note(const std::string& text) {
    std::istringstream in(text);
    int step = read_step(in), octave = in.get() - '0';
    if (step < -1 || octave < 0 || octave > 9 || in.peek() != EOF) return {};
    return {step + 12 * (octave + 1)};
}

// The chord's notes in the octave above the lowest: from chord to chord each voice moves as little as it can. Beside a
// major seventh the root would grate: only the bass has it.
std::vector<int> read_chord(const std::string& text, int low) {
    static const std::map<std::string, std::vector<int>> kKinds = {
        {"", {0, 4, 7}},        {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
        {"sus4", {0, 5, 7}},    {"7sus4", {0, 5, 7, 10}}, {"maj7", {4, 7, 11}},    {"m7b5", {0, 3, 6, 10}},
        {"add9", {0, 2, 4, 7}}, {"madd9", {0, 2, 3, 7}}};
    std::istringstream in(text);
    int root = read_step(in);
    std::string kind;
    in >> kind;
    auto found = kKinds.find(kind);
    if (root < -1 || found == kKinds.end()) return {};
    std::vector<int> notes;
    for (int step : found->second) notes.push_back(low + (root + step + 120 - low) % 12);
    std::ranges::sort(notes);
    return notes;
}

std::vector<int> pick(const std::vector<int>& chord, char which) {
    if (which == 'x' || chord.empty()) return chord;
    if (which < '0' || which > '9') return {};
    int number = which - '0', size = int(chord.size());
    return {chord[number % size] + 12 * (number / size)};
}

std::vector<int> notes_of(const Event& event, const Musician& musician, const std::vector<Event>& chords) {
    if (musician.low == 0) return read_note(event.text);
    auto later = std::ranges::find_if(chords, [&](const Event& chord) { return chord.start > event.start; });
    if (later == chords.begin()) return {};
    return pick(read_chord(std::prev(later)->text, int(musician.low)), event.text[0]);
}

f32 hertz(int note) { return 440 * std::exp2(f32(note - 69) / 12); }

f32 accent(const Event& event) {
    if (event.text == kSoft) return 0.4;
    return event.start % kTicks == 0 ? 1 : event.start % 2 == 0 ? 0.9 : 0.82;
}

void play_section(Hall& hall, const Composition& piece, const std::string& name, u32 start, u32 tick) {
    std::vector<Event> chords = events(piece, name, kChordLine);
    for (auto& [line, bars] : piece.sections.at(name)) {
        const Musician* musician = find_musician(line);
        const Drum* drum = find_drum(line);
        for (const Event& event : events(piece, name, line)) {
            u32 at = start + event.start * tick;
            if (drum) hall.play(*drum, at, accent(event));
            if (!musician) continue;
            std::vector<int> notes = notes_of(event, *musician, chords);
            if (notes.empty()) slip(piece, name + ", " + line + ": " + event.text + " can't be played");
            for (int note : notes) hall.play(*musician, at, event.length * tick, hertz(note), accent(event));
        }
    }
}

constexpr u32 kRinging = 2 * kRate;  // after the last notes

struct Take {
    Tape sound;
    u32 loop;  // where it goes on after its end
};

// What is repeated comes once more after the end, whose last notes still ring: there it goes on from the second
// beginning.
Take perform(const Composition& piece) {
    u32 tick = u32(std::lround(60 * kRate / (piece.tempo * kTicks))), end = 0, loop = Recording::kEnds;
    std::vector<std::pair<std::string, u32>> placed;
    for (const std::string& name : piece.form) {
        if (name == kRepeatSign) {
            loop = end;
            continue;
        }
        auto section = piece.sections.find(name);
        if (section == piece.sections.end() || !section->second.contains(kChordLine))
            slip(piece, "section " + name + " has no chords");
        placed.emplace_back(name, end);
        end += u32(section->second.at(kChordLine).size()) * piece.bar() * tick;
    }
    if (loop != Recording::kEnds) {
        for (std::size_t i = 0, count = placed.size(); i < count; ++i)
            if (placed[i].second >= loop) placed.emplace_back(placed[i].first, placed[i].second + end - loop);
        loop += kRinging;
    }
    Hall hall(end + kRinging);
    for (auto& [name, start] : placed) play_section(hall, piece, name, start, tick);
    return {hall.mix(3 * tick), loop};
}

// As the ear hears it: less in the bass, more above. What only rings doesn't count, or short pieces would be too loud.
f32 loudness(const Tape& tape) {
    constexpr f32 kBass = 0.02, kAir = 0.3;
    f64 sum = 0;
    std::size_t played = tape.left.size() - kRinging;
    for (const std::vector<f32>* side : {&tape.left, &tape.right}) {
        f32 below = 0, middle = 0;
        for (f32 value : std::span(*side).first(played)) {
            below += kBass * (value - below);
            middle += kAir * (value - middle);
            f32 heard = value - below + 0.6f * (value - middle);
            sum += heard * heard;
        }
    }
    return f32(std::sqrt(sum / f64(played)));
}

}  // namespace

Recording play_composition(const std::string& title, const std::string& text) {
    constexpr f32 kLoudness = 0.075;  // of every piece; effects are heard above it
    auto [sound, loop] = perform(read_composition(title, text));
    f32 level = kLoudness / loudness(sound);
    return {{samples(sound.left, level), samples(sound.right, level)}, Wave::kAdpcm, kRate, loop};
}
