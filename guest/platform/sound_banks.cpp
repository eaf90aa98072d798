#include "guest/platform/sound_banks.h"

#include <algorithm>
#include <map>

namespace {

struct NoteList {
    u8 lowest, highest;
    u8 unused[2];
    SoundReference entries[];  // for each number between them
};

// What is played for some keys, or for some velocities.
struct Part {
    u8 lowest, highest;
    SoundReference entry;
};

bool is_nothing(const SoundReference& entry) {
    return entry.kind != SoundReference::kOffset || entry.type == 0 || entry.type == kBankNothing;
}

Unreadable unknown(const SoundReference& entry) {
    return {"its bank has an entry of type " + std::to_string(entry.type)};
}

std::vector<Part> parts(const SoundBlock& data, const SoundReference& entry) {
    if (is_nothing(entry)) return {};
    if (entry.type > kBankNothing) throw unknown(entry);
    std::vector<Part> result;
    if (entry.type == kBankNote) return {{0, 127, entry}};
    if (entry.type == kBankRanges) {
        u32 count = data.at<u8>(entry.offset);
        const u8* highest = &data.at<u8>(u64(entry.offset) + 1, count);
        u64 entries = u64(entry.offset) + (1 + count + 3) / 4 * 4;
        for (u32 i = 0, lowest = 0; i < count; lowest = highest[i++] + 1u)
            result.push_back({u8(lowest), highest[i], data.at<SoundReference>(entries + i * sizeof(SoundReference))});
    }
    if (entry.type == kBankList) {
        auto& list = data.at<NoteList>(entry.offset);
        u32 count = list.highest >= list.lowest ? list.highest - list.lowest + 1u : 0;
        auto* entries = &data.at<SoundReference>(u64(entry.offset) + sizeof list, count);
        for (u32 i = 0; i < count; ++i) result.push_back({u8(list.lowest + i), u8(list.lowest + i), entries[i]});
    }
    return result;
}

Region read_region(SoundBytes file, SoundBytes wave_data, const WaveNote& note) {
    Region region{};
    region.wave = read_note(file, wave_data, note);
    region.key = note.key;
    region.volume = volume_of(note.volume);
    region.pan = note.pan;
    region.plays_through = note.plays_through;
    return region;
}

// Instruments play many notes at once, so that their waves are decoded beforehand, each one once for all its notes.
void decode(Wave& wave, const be_s16*& decoded, Bank& bank, BankRoom& room) {
    u64 count = u64(wave.frames) * wave.channel_count;
    if (wave.format != Wave::kAdpcm || (!decoded && count > room.samples)) return;
    if (!decoded) {
        room.samples -= u32(count);
        std::vector<s16> samples(count);
        WaveReader reader;
        reader.start(wave);
        reader.read(samples.data(), wave.frames, wave.frames);
        decoded = bank.samples.emplace_back(samples.begin(), samples.end()).data();
    }
    wave.format = Wave::kBits16;
    for (u32 i = 0; i < wave.channel_count; ++i) {
        auto* data = reinterpret_cast<const u8*>(decoded + i * wave.frames);
        wave.channels[i].data = wave.channels[i].last_data = data;
    }
}

}  // namespace

InstrumentBank read_bank(SoundBytes file, SoundBytes wave_data, BankRoom& room) {
    SoundBlock data = sound_block(file, sound_magic("DATA"));
    const SoundTable& table = data.table({SoundReference::kOffset});
    auto bank = std::make_shared<Bank>();
    InstrumentBank result{bank};
    std::map<s32, const be_s16*> decoded;  // by the wave's number
    auto read = [&](auto part) {
        if (room.notes == 0) return;
        --room.notes;
        try {
            part();
        } catch (const Unreadable& reason) {
            if (result.fault.empty()) result.fault = reason.what;
        }
    };
    auto read_notes = [&](Instrument& instrument, const Part& keys) {
        for (const Part& velocities : parts(data, keys.entry)) {
            if (is_nothing(velocities.entry)) continue;
            read([&] {
                if (velocities.entry.type != kBankNote) throw unknown(velocities.entry);
                auto& note = data.follow<WaveNote>(velocities.entry);
                Region region = read_region(file, wave_data, note);
                region.keys = {keys.lowest, keys.highest};
                region.velocities = {velocities.lowest, velocities.highest};
                decode(region.wave, decoded[note.wave], *bank, room);
                instrument.push_back(region);
            });
        }
    };
    for (u32 i = 0; i < table.count && room.notes; ++i) {
        Instrument& instrument = bank->instruments.emplace_back();
        read([&] {
            for (const Part& keys : parts(data, table.entries[i])) read([&] { read_notes(instrument, keys); });
        });
    }
    if (room.notes == 0 && result.fault.empty()) result.fault = "its bank has too many notes";
    return result;
}

std::span<const u8> read_commands(SoundBytes file) {
    constexpr u32 kHeader = sizeof(SoundBlockHeader);
    SoundBlock data = sound_block(file, sound_magic("DATA"));
    u32 offset = std::max<u32>(data.at<be_u32>(0), kHeader + sizeof(be_u32)) - kHeader;  // it counts the header, too
    data.at<u8>(offset);
    return data.bytes.subspan(offset);
}
