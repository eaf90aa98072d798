#include "sample/sound_writer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr u32 kAlignment = 32;

void align(Bytes& bytes, std::size_t step = kAlignment) { bytes.resize((bytes.size() + step - 1) / step * step); }
void append(Bytes& bytes, const Bytes& more) { bytes.insert(bytes.end(), more.begin(), more.end()); }

// A block is written from its ends inwards: a record comes after all that it leads to, but for the one at the start.
struct Block {
    u32 magic;
    Bytes content;

    template<class T> SoundReference add(const T& record) {
        align(content, 4);
        u32 offset = u32(content.size());
        put(content, record);
        return {SoundReference::kOffset, 0, 0, offset};
    }
    SoundReference add_table(const std::vector<SoundReference>& entries) {
        SoundReference table = add(be_u32(u32(entries.size())));
        for (const SoundReference& entry : entries) put(content, entry);
        return table;
    }
    template<class T> void set(u32 offset, const T& record) { std::memcpy(&content[offset], &record, sizeof record); }
};

u32 header_size(std::size_t blocks) {
    return u32(sizeof(SoundFileHeader) + blocks * sizeof(SoundBlockPlace) + kAlignment - 1) / kAlignment * kAlignment;
}

// Where the content of the last block will begin in its file.
u32 last_content(const std::vector<Block>& blocks) {
    u32 offset = header_size(blocks.size());
    for (std::size_t i = 0; i + 1 < blocks.size(); ++i)
        offset += u32(sizeof(SoundBlockHeader) + blocks[i].content.size() + kAlignment - 1) / kAlignment * kAlignment;
    return offset + u32(sizeof(SoundBlockHeader));
}

Bytes make_file(u32 magic, const std::vector<Block>& blocks) {
    Bytes body, places;
    u32 start = header_size(blocks.size());
    for (const Block& block : blocks) {
        u32 offset = start + u32(body.size());
        put(body, SoundBlockHeader{block.magic, 0});
        append(body, block.content);
        align(body);
        be_u32 size = start + u32(body.size()) - offset;
        std::memcpy(&body[offset - start + offsetof(SoundBlockHeader, size)], &size, sizeof size);
        put(places, SoundBlockPlace{offset, size});
    }
    Bytes file;
    put(file, SoundFileHeader{magic, 0xFEFF, 0x0100, u32(start + body.size()), u16(start), u16(blocks.size())});
    append(file, places);
    align(file);
    append(file, body);
    return file;
}

// Samples as a file holds them, for one channel.
struct Coded {
    Bytes bytes;
    Adpcm adpcm{};
};

constexpr u32 kAdpcmFrame = Wave::kAdpcmFrame;
constexpr s32 kPredictors[8][2] = {{0, 0},        {1900, 0},      {3960, -1940}, {3800, -1850},
                                   {3400, -1650}, {2700, -1300}, {1400, -900},  {-900, -600}};

struct AdpcmFrame {
    f64 error = INFINITY;
    u8 bytes[8];
    s32 decoded[kAdpcmFrame + 2];  // the two samples before come first
};

void try_frame(AdpcmFrame& best, const s32* history, const s32* samples, u32 pair, u32 exponent) {
    auto [c1, c2] = kPredictors[pair];
    AdpcmFrame frame{0, {u8(pair << 4 | exponent)}, {history[0], history[1]}};
    for (u32 i = 0; i < kAdpcmFrame; ++i) {
        s64 expected = s64(c1) * frame.decoded[i + 1] + s64(c2) * frame.decoded[i];
        f64 rest = (f64(samples[i]) - f64(expected) / 2048) / (1 << exponent);
        s32 half = s32(std::clamp(std::nearbyint(rest), -8.0, 7.0));
        s64 value = ((s64(half) << exponent) * 2048 + 1024 + expected) >> 11;
        frame.decoded[i + 2] = s32(std::clamp<s64>(value, -32768, 32767));
        frame.bytes[1 + i / 2] |= (half & 15) << (i % 2 ? 0 : 4);
        frame.error += std::pow(frame.decoded[i + 2] - samples[i], 2);
        if (frame.error >= best.error) return;
    }
    best = frame;
}

// Tries each pair of coefficients with the exponents near the one that its largest misses ask for.
AdpcmFrame best_frame(const s32* history, const s32* samples) {
    AdpcmFrame best;
    for (u32 pair = 0; pair < std::size(kPredictors); ++pair) {
        s32 before = history[0], last = history[1];
        f64 largest = 0;
        for (u32 i = 0; i < kAdpcmFrame; ++i) {
            f64 miss = samples[i] - (f64(kPredictors[pair][0]) * last + f64(kPredictors[pair][1]) * before) / 2048;
            largest = std::max(largest, std::abs(miss));
            before = std::exchange(last, samples[i]);
        }
        u32 exponent = u32(std::clamp(std::ceil(std::log2(largest / 7 + 1e-9)), 0.0, 13.0));
        for (u32 more = 0; more < 3; ++more) try_frame(best, history, samples, pair, exponent + more - (exponent > 0));
    }
    return best;
}

Coded code_adpcm(const std::vector<s16>& samples, u32 loop_start) {
    Coded coded;
    for (u32 i = 0; i < 16; ++i) coded.adpcm.coefficients[i / 2][i % 2] = s16(kPredictors[i / 2][i % 2]);
    s32 history[2] = {};
    for (u32 at = 0; at < samples.size(); at += kAdpcmFrame) {
        s32 wanted[kAdpcmFrame];
        for (u32 i = 0; i < kAdpcmFrame; ++i) {
            u32 from = at + i, end = u32(samples.size());
            if (from >= end) from = loop_start < end ? loop_start + (from - end) % (end - loop_start) : end - 1;
            wanted[i] = samples[from];
        }
        AdpcmFrame frame = best_frame(history, wanted);
        if (loop_start - at < kAdpcmFrame) {
            coded.adpcm.loop_header = frame.bytes[0];
            coded.adpcm.loop_before = s16(frame.decoded[loop_start - at]);
            coded.adpcm.loop_last = s16(frame.decoded[loop_start - at + 1]);
        }
        coded.bytes.insert(coded.bytes.end(), std::begin(frame.bytes), std::end(frame.bytes));
        std::copy_n(frame.decoded + kAdpcmFrame, 2, history);
    }
    coded.adpcm.header = coded.bytes[0];
    return coded;
}

Coded code(const Recording& recording, u32 channel) {
    const std::vector<s16>& samples = recording.channels[channel];
    if (recording.format == Wave::kAdpcm) return code_adpcm(samples, recording.loop_start);
    Coded coded;
    for (s16 sample : samples) {
        if (recording.format == Wave::kBits16) put(coded.bytes, be_s16(sample));
        else coded.bytes.push_back(u8(std::clamp((sample + 128) >> 8, -128, 127)));
    }
    return coded;
}

// The places where a recording loops and ends, as counted by streams.
SoundFormat format_of(const Recording& recording) {
    u32 frames = u32(recording.channels[0].size());
    bool loops = recording.loop_start < frames;
    return {u8(recording.format), loops, u8(recording.channels.size()),
            {u8(recording.rate >> 16), u8(recording.rate >> 8), u8(recording.rate)}, {},
            loops ? recording.loop_start : 0, frames};
}

// Waves count the half-bytes of ADPCM, headers included, and name the last sample instead of the place behind it.
void count_as_waves(SoundFormat& format) {
    format.end -= 1;
    if (format.format != Wave::kAdpcm) return;
    for (be_u32* place : {&format.loop_start, &format.end})
        *place = *place / kAdpcmFrame * 16 + *place % kAdpcmFrame + 2;
}

// Leaves the samples to the caller, who knows where they go.
void add_wave(Block& block, u32 record, const Recording& recording, Bytes& samples) {
    WaveInfo info{format_of(recording)};
    count_as_waves(info.format);
    info.data_offset = u32(samples.size());
    std::vector<be_u32> channels;
    for (u32 i = 0; i < recording.channels.size(); ++i) {
        Coded coded = code(recording, i);
        SoundReference adpcm = block.add(coded.adpcm);
        u32 place = u32(samples.size()) - info.data_offset;
        channels.push_back(block.add(WaveChannel{place, adpcm.offset - record}).offset - record);
        append(samples, coded.bytes);
        align(samples);
    }
    info.channel_table = u32(block.content.size()) - record;
    for (be_u32 channel : channels) put(block.content, channel);
    block.set(record, info);
}

WaveNote make_note(const WaveEffect& effect, u32 wave) {
    return {s32(wave), effect.envelope, 0, 0, 0, effect.key, effect.volume, 64, 0, 1};
}

SoundReference of_type(SoundReference place, u8 type) { return {place.kind, type, 0, place.offset}; }

// What is chosen up to a key or a velocity.
struct Choice {
    u8 highest;
    SoundReference entry;
};

SoundReference add_choices(Block& bank, const std::vector<Choice>& choices) {
    if (choices.size() == 1 && choices[0].highest == 127) return choices[0].entry;
    auto has_gap = [](const Choice& one, const Choice& next) { return next.highest != one.highest + 1; };
    bool is_list = choices.size() > 1 && std::ranges::adjacent_find(choices, has_gap) == choices.end();
    Bytes record;
    if (is_list) record = {choices.front().highest, choices.back().highest};
    else record.push_back(u8(choices.size()));
    for (const Choice& choice : choices)
        if (!is_list) record.push_back(choice.highest);
    align(record, 4);
    for (const Choice& choice : choices) put(record, choice.entry);
    SoundReference place = bank.add(record[0]);
    bank.content.pop_back();
    append(bank.content, record);
    return of_type(place, is_list ? kBankList : kBankRanges);
}

SoundReference add_instrument(Block& bank, const InstrumentParts& parts, std::vector<const Recording*>& recordings) {
    std::vector<Choice> keys;
    for (auto part = parts.begin(); part != parts.end();) {
        std::vector<Choice> velocities;
        u8 key = part->highest_key;
        for (; part != parts.end() && part->highest_key == key; ++part) {
            WaveNote note = make_note(part->wave, u32(recordings.size()));
            note.pan = part->wave.pan;
            note.pitch = part->wave.pitch;
            note.plays_through = part->plays_through;
            recordings.push_back(&part->wave.recording);
            velocities.push_back({part->highest_velocity, of_type(bank.add(note), kBankNote)});
            bank.content.resize(bank.content.size() + 28);  // references that nobody needs
        }
        keys.push_back({key, add_choices(bank, velocities)});
    }
    return add_choices(bank, keys);
}

// A list of records, whose samples lie apart.
Block list_waves(const std::vector<const Recording*>& recordings, WaveStore store, Bytes& samples) {
    u32 count = u32(recordings.size());
    u32 entry_size = store == WaveStore::kReferences ? sizeof(SoundReference) : sizeof(be_u32);
    Block list{sound_magic("WAVE"), Bytes(sizeof(be_u32) + count * entry_size)};
    list.set(0, be_u32(count));
    for (u32 i = 0; i < count; ++i) {
        SoundReference record = list.add(WaveInfo{});
        u32 entry = u32(sizeof(be_u32)) + i * entry_size;
        if (store == WaveStore::kReferences) list.set(entry, record);
        else if (store == WaveStore::kOffsets) list.set(entry, record.offset);
        else list.set(entry, be_u32(u32(record.offset + sizeof(SoundBlockHeader))));
        add_wave(list, record.offset, *recordings[i], samples);
    }
    return list;
}

// A file for each wave. With padding, the wave's record says where the samples begin.
Bytes archive_waves(const std::vector<const Recording*>& recordings, bool padded) {
    Block places{sound_magic("TABL"), Bytes(sizeof(be_u32))}, files{sound_magic("DATA")};
    places.set(0, be_u32(u32(recordings.size())));
    for (const Recording* recording : recordings) {
        Block info{sound_magic("INFO"), Bytes(sizeof(WaveInfo))}, data{sound_magic("DATA")};
        add_wave(info, 0, *recording, data.content);
        if (padded) {
            constexpr u32 kPadding = kAlignment - sizeof(SoundBlockHeader);
            data.content.insert(data.content.begin(), kPadding, 0);
            u32 record = header_size(2) + u32(sizeof(SoundBlockHeader));
            info.set(offsetof(WaveInfo, data_offset), be_u32(last_content({info, data}) + kPadding - record));
        }
        Bytes file = make_file(sound_magic("RWAV"), {info, data});
        u32 place = u32(files.content.size() + (padded ? 0 : sizeof(SoundBlockHeader)));
        put(places.content, SoundReference{SoundReference::kOffset, 0, 0, place}, be_u32(u32(file.size())));
        append(files.content, file);
    }
    return make_file(sound_magic("RWAR"), {places, files});
}

WaveFile make_wave_file(u32 magic, const Block& notes, const std::vector<const Recording*>& recordings,
                        WaveStore store) {
    if (store == WaveStore::kArchive || store == WaveStore::kPaddedArchive)
        return {make_file(magic, {notes}), archive_waves(recordings, store == WaveStore::kPaddedArchive)};
    Bytes samples;
    Block list = list_waves(recordings, store, samples);
    return {make_file(magic, {notes, list}), samples};
}

}  // namespace

Bytes make_stream(const Recording& recording) {
    constexpr u32 kBlockSize = 8192;
    constexpr u32 kBlockSamples[] = {kBlockSize, kBlockSize / 2, kBlockSize / 8 * kAdpcmFrame};
    u32 samples = kBlockSamples[recording.format], frames = u32(recording.channels[0].size());
    u32 blocks = (frames + samples - 1) / samples, last_samples = frames - (blocks - 1) * samples;
    u32 last_size = u32(Wave::frames_size(recording.format, last_samples));
    u32 padded_size = (last_size + kAlignment - 1) / kAlignment * kAlignment;

    Block head{sound_magic("HEAD"), Bytes(sizeof(StreamHead))}, data{sound_magic("DATA"), Bytes(24)};
    std::vector<Coded> channels;
    Bytes list{u8(recording.channels.size()), 0, 0, 0};
    for (u32 i = 0; i < recording.channels.size(); ++i) {
        channels.push_back(code(recording, i));
        put(list, head.add(head.add(channels[i].adpcm)));
        channels[i].bytes.resize((blocks - 1) * kBlockSize + padded_size);
    }
    for (u32 block = 0; block < blocks; ++block) {
        u32 size = block + 1 < blocks ? kBlockSize : padded_size;
        for (const Coded& channel : channels) {
            auto start = channel.bytes.begin() + block * kBlockSize;
            data.content.insert(data.content.end(), start, start + size);
        }
    }
    StreamInfo info{format_of(recording), 0, blocks, kBlockSize, samples, last_size, last_samples, padded_size};
    SoundReference stream = head.add(info), tracks = head.add_table({}), listed = head.add(be_u32(0));
    head.content.resize(listed.offset);
    append(head.content, list);
    head.set(0, StreamHead{stream, tracks, listed});
    std::vector<Block> all{head, data};
    info.data_offset = last_content(all) + 24;
    all[0].set(stream.offset, info);
    return make_file(sound_magic("RSTM"), all);
}

WaveFile make_waves(const std::vector<WaveEffect>& effects, WaveStore store) {
    Block sounds{sound_magic("DATA"), Bytes(sizeof(be_u32) + effects.size() * sizeof(SoundReference))};
    sounds.set(0, be_u32(u32(effects.size())));
    for (u32 i = 0; i < effects.size(); ++i) {
        SoundReference note = sounds.add(make_note(effects[i], i));
        SoundReference settings = sounds.add(WaveSettings{effects[i].pitch, effects[i].pan});
        SoundReference notes = sounds.add_table({note}), tracks = sounds.add_table({});
        SoundReference sound = sounds.add(WaveSound{settings, tracks, notes});
        sounds.set(u32(sizeof(be_u32) + i * sizeof sound), sound);
    }
    std::vector<const Recording*> recordings;
    for (const WaveEffect& effect : effects) recordings.push_back(&effect.recording);
    return make_wave_file(sound_magic("RWSD"), sounds, recordings, store);
}

WaveFile make_bank(const std::vector<InstrumentParts>& instruments, WaveStore store) {
    Block bank{sound_magic("DATA"), Bytes(sizeof(be_u32) + instruments.size() * sizeof(SoundReference))};
    bank.set(0, be_u32(u32(instruments.size())));
    std::vector<const Recording*> recordings;
    for (u32 i = 0; i < instruments.size(); ++i) {
        SoundReference instrument = add_instrument(bank, instruments[i], recordings);
        bank.set(u32(sizeof(be_u32) + i * sizeof instrument), instrument);
    }
    return make_wave_file(sound_magic("RBNK"), bank, recordings, store);
}

ScoreFile make_scores(const std::vector<ScoreWriter>& scores, const std::vector<InstrumentParts>& instruments) {
    ScoreFile result;
    Bytes commands;
    for (const ScoreWriter& score : scores) {
        result.starts.push_back(u32(commands.size()));
        score.append_to(commands);
    }
    Block data{sound_magic("DATA")};
    put(data.content, be_u32(sizeof(SoundBlockHeader) + sizeof(be_u32)));
    append(data.content, commands);
    result.scores = make_file(sound_magic("RSEQ"), {data});
    result.bank = make_bank(instruments);
    return result;
}

Bytes make_sound_archive(const std::vector<ListedSound>& sounds, const std::vector<std::string>& streams,
                         const WaveFile& waves, const std::vector<u8>& limits, const ScoreFile& scores) {
    Block labels{sound_magic("SYMB")}, info{sound_magic("INFO"), Bytes(sizeof(ArchiveInfo))};
    Block files{sound_magic("FILE")};
    std::vector<SoundReference> sound_list, player_list, file_list, item_list;
    for (const ListedSound& sound : sounds) {
        SoundReference details = sound.kind == ArchiveSound::kSequence
                                     ? info.add(ArchiveScoreDetails{scores.starts[sound.index]})
                                     : info.add(ArchiveWaveDetails{sound.index});
        sound_list.push_back(info.add(ArchiveSound{0, sound.file, sound.player, {}, sound.volume, sound.priority,
                                                   sound.kind, 0, details}));
    }
    for (u8 limit : limits) player_list.push_back(info.add(ArchivePlayer{0, limit}));
    for (const std::string& path : streams) {
        SoundReference text = info.add(path[0]);
        info.content.pop_back();
        info.content.insert(info.content.end(), path.c_str(), path.c_str() + path.size() + 1);
        file_list.push_back(info.add(ArchiveFile{0, 0, 0, text, info.add_table({})}));
    }
    // The other files lie in one group, each with its samples behind it.
    const Bytes none;
    for (auto [data, samples] : {std::pair(&waves.sounds, &waves.samples), std::pair(&scores.scores, &none),
                                 std::pair(&scores.bank.sounds, &scores.bank.samples)}) {
        u32 places[2], number = u32(item_list.size());
        for (const Bytes* part : {data, samples}) {
            align(files.content);
            places[part == samples] = u32(files.content.size());
            append(files.content, *part);
        }
        u32 data_size = u32(data->size()), wave_size = u32(samples->size());
        item_list.push_back(info.add(ArchiveItem{u32(file_list.size()), places[0], data_size, places[1], wave_size}));
        SoundReference place = info.add_table({info.add(ArchivePlace{0, number})});
        file_list.push_back(info.add(ArchiveFile{data_size, wave_size, 0, {}, place}));
    }
    u32 size = u32(files.content.size());
    SoundReference bank = info.add(ArchiveBank{0, u32(file_list.size()) - 1});
    ArchiveGroup group{0, 0, {}, 0, size, 0, size, info.add_table(item_list)};
    SoundReference group_place = info.add(group);
    info.set(0, ArchiveInfo{info.add_table(sound_list), info.add_table({bank}), info.add_table(player_list),
                            info.add_table(file_list), info.add_table({group_place}), info.add_table({})});

    std::vector<Block> all{labels, info, files};
    group.data_offset = group.wave_offset = last_content(all);
    all[1].set(group_place.offset, group);
    return make_file(sound_magic("RSAR"), all);
}
