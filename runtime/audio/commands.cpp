#include "runtime/audio/commands.h"

#include <algorithm>

namespace {

// Commands from here on have a number of one byte, or of two, known or not.
constexpr u8 kFirstByte = 0xB0, kFirstWord = 0xE0;

struct Reader {
    std::span<const u8> bytes;
    u32& place;
    bool is_whole = true;

    u8 byte() {
        if (place < bytes.size()) return bytes[place++];
        is_whole = false;
        return 0;
    }
    s32 word() {
        u8 high = byte();
        return s16(high << 8 | byte());
    }
    s32 offset() {
        u8 highest = byte(), high = byte();
        return highest << 16 | high << 8 | byte();
    }
    s32 length() {
        u32 value = 0;
        for (int groups = 0; groups < 4; ++groups) {
            u8 group = byte();
            value = value << 7 | (group & 127);
            if (group < 128) break;
        }
        return s32(value);
    }
    ScoreNumber random() {
        s32 lowest = word();
        return {ScoreNumber::kRandom, lowest, word()};
    }
    ScoreNumber variable() { return {ScoreNumber::kVariable, byte()}; }
};

bool has_number(u8 code) {
    return code <= Command::kInstrument || (code >= Command::kOpenTrack && code <= Command::kCall) ||
           (code >= kFirstByte && code <= Command::kCalculate) || code == Command::kTracksUsed;
}

s32 written_number(u8 code, Reader& in) {
    if (code <= Command::kInstrument) return in.length();
    if (code <= Command::kCall) return in.offset();
    if (code == Command::kTranspose || code == Command::kBend) return s8(in.byte());
    return code < kFirstWord ? in.byte() : in.word();
}

}  // namespace

s32 Command::fit(s32 value) const {
    if (code == kTranspose || code == kBend) return std::clamp(value, -128, 127);
    return code >= kFirstByte && code < kFirstWord ? std::clamp(value, 0, 255) : value;
}

Command read_command(std::span<const u8> commands, u32& place) {
    Reader in{commands, place};
    Command command{};
    u8 code = in.byte(), timing = 0, source = 0;
    if (code == Command::kIf) command.if_held = true, code = in.byte();
    if (code >= Command::kAfter && code <= Command::kAfterVariable) timing = code, code = in.byte();
    if (code == Command::kWithRandom || code == Command::kWithVariable) source = code, code = in.byte();
    command.code = code;
    command.is_known = has_number(code) || code >= Command::kInstrumentsEnvelope;

    if (code < Command::kWait || code == Command::kOpenTrack || code == Command::kCalculate) command.first = in.byte();
    if (code == Command::kCalculate && command.first < kFirstWord) command.second = in.byte();
    if (has_number(code)) {
        if (source == Command::kWithRandom) command.number = in.random();
        else if (source == Command::kWithVariable) command.number = in.variable();
        else command.number = {ScoreNumber::kWritten, written_number(code, in)};
    }
    if (timing == Command::kAfter) command.ticks = {ScoreNumber::kWritten, in.word()};
    else if (timing == Command::kAfterRandom) command.ticks = in.random();
    else if (timing == Command::kAfterVariable) command.ticks = in.variable();
    command.is_whole = in.is_whole;
    return command;
}
