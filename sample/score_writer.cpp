#include "sample/score_writer.h"

#include <sstream>

namespace {

void put_length(Bytes& bytes, u32 length) {
    for (int shift = 21; shift > 0; shift -= 7)
        if (length >> shift) bytes.push_back(u8(length >> shift | 128));
    bytes.push_back(length & 127);
}

void set_offset(u8* place, u32 offset) {
    for (int i = 0; i < 3; ++i) place[i] = u8(offset >> (16 - 8 * i));
}

u8 key_of(const std::string& name) {
    std::istringstream in(name);
    int step = read_step(in);
    return u8(12 * (in.get() - '0' + 1) + step);
}

std::vector<std::string> words(const char* text) {
    std::istringstream in(text);
    std::vector<std::string> result;
    for (std::string word; in >> word;) result.push_back(word);
    return result;
}

}  // namespace

int read_step(std::istream& in) {
    constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G
    int letter = in.get();
    if (letter < 'A' || letter > 'G') return -2;
    int step = kSteps[letter - 'A'];
    if (in.peek() == '#') in.get(), ++step;
    else if (in.peek() == 'b') in.get(), --step;
    return step;
}

ScoreWriter& ScoreWriter::note(u8 key, u32 ticks, u8 velocity) {
    bytes.insert(bytes.end(), {key, velocity});
    put_length(bytes, ticks);
    return *this;
}

ScoreWriter& ScoreWriter::notes(const char* names, u32 ticks, u8 velocity) {
    for (const std::string& name : words(names))
        if (name == ".") wait(ticks);
        else note(key_of(name), ticks, velocity);
    return *this;
}

ScoreWriter& ScoreWriter::chord(const char* names, u32 ticks, u8 velocity) {
    return set(Command::kNotesWait, 0).notes(names, ticks, velocity).set(Command::kNotesWait, 1).wait(ticks);
}

ScoreWriter& ScoreWriter::wait(u32 ticks) { return set(Command::kWait, s32(ticks)); }

ScoreWriter& ScoreWriter::set(Command::Code what, s32 number) {
    bytes.push_back(what);
    if (what <= Command::kInstrument) put_length(bytes, u32(number));
    else if (what < Command::kVibratoDelay) bytes.push_back(u8(number));
    else put(bytes, be_s16(s16(number)));
    return *this;
}

ScoreWriter& ScoreWriter::move(Command::Code what, s32 number, s16 ticks) {
    bytes.push_back(Command::kAfter);
    set(what, number);
    put(bytes, be_s16(ticks));
    return *this;
}

ScoreWriter& ScoreWriter::vary(Command::Code what, s16 lowest, s16 highest) {
    bytes.insert(bytes.end(), {Command::kWithRandom, what});
    put(bytes, be_s16(lowest), be_s16(highest));
    return *this;
}

ScoreWriter& ScoreWriter::loop(u8 times, const ScoreWriter& part) {
    set(Command::kLoop, times);
    for (Apart other : part.apart) {
        other.place += u32(bytes.size());
        apart.push_back(other);
    }
    add(part.bytes);
    return add({Command::kLoopEnd});
}

ScoreWriter& ScoreWriter::call(const ScoreWriter& part) {
    bytes.push_back(Command::kCall);
    return write_apart(part, Command::kReturn);
}

ScoreWriter& ScoreWriter::track(u8 number, const ScoreWriter& part) {
    bytes.insert(bytes.end(), {Command::kOpenTrack, number});
    return write_apart(part, Command::kTrackEnd);
}

ScoreWriter& ScoreWriter::write_apart(const ScoreWriter& part, Command::Code end) {
    apart.push_back({u32(bytes.size()), {part}, end});
    return add({0, 0, 0});
}

ScoreWriter& ScoreWriter::add(const Bytes& commands) {
    bytes.insert(bytes.end(), commands.begin(), commands.end());
    return *this;
}

void ScoreWriter::append_to(Bytes& commands, Command::Code end) const {
    u32 start = u32(commands.size());
    commands.insert(commands.end(), bytes.begin(), bytes.end());
    commands.push_back(end);
    for (const Apart& other : apart) {
        set_offset(&commands[start + other.place], u32(commands.size()));
        other.part[0].append_to(commands, other.end);
    }
}
