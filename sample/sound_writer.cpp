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

// Waves count the half-bytes of ADPCM, headers included.
void count_half_bytes(be_u32& place) { place = place / kAdpcmFrame * 16 + place % kAdpcmFrame + 2; }

// Leaves the samples to the caller, who knows where they go.
void add_wave(Block& block, u32 record, const Recording& recording, Bytes& samples) {
    WaveInfo info{format_of(recording)};
    if (recording.format == Wave::kAdpcm) count_half_bytes(info.format.loop_start), count_half_bytes(info.format.end);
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
    u32 count = u32(effects.size());
    WaveFile result;
    Block sounds{sound_magic("DATA"), Bytes(sizeof(be_u32) + count * sizeof(SoundReference))};
    u32 entry_size = store == WaveStore::kReferences ? sizeof(SoundReference) : sizeof(be_u32);
    Block list{sound_magic("WAVE"), Bytes(sizeof(be_u32) + count * entry_size)};
    Block places{sound_magic("TABL"), Bytes(sizeof(be_u32))}, files{sound_magic("DATA")};
    sounds.set(0, be_u32(count));
    list.set(0, be_u32(count));
    places.set(0, be_u32(count));
    for (u32 i = 0; i < count; ++i) {
        const WaveEffect& effect = effects[i];
        SoundReference note = sounds.add(WaveNote{s32(i), 127, 127, 127, 127, 0, {}, 60, effect.volume, 64, 0, 1});
        SoundReference settings = sounds.add(WaveSettings{effect.pitch, effect.pan});
        SoundReference notes = sounds.add_table({note}), tracks = sounds.add_table({});
        SoundReference sound = sounds.add(WaveSound{settings, tracks, notes});
        sounds.set(u32(sizeof(be_u32) + i * sizeof sound), sound);
        if (store != WaveStore::kArchive) {
            SoundReference record = list.add(WaveInfo{});
            u32 entry = u32(sizeof(be_u32)) + i * entry_size;
            if (store == WaveStore::kReferences) list.set(entry, record);
            else if (store == WaveStore::kOffsets) list.set(entry, record.offset);
            else list.set(entry, be_u32(u32(record.offset + sizeof(SoundBlockHeader))));
            add_wave(list, record.offset, effect.recording, result.samples);
            continue;
        }
        Block info{sound_magic("INFO"), Bytes(sizeof(WaveInfo))}, data{sound_magic("DATA")};
        add_wave(info, 0, effect.recording, data.content);
        Bytes file = make_file(sound_magic("RWAV"), {info, data});
        u32 place = u32(sizeof(SoundBlockHeader) + files.content.size());
        put(places.content, SoundReference{SoundReference::kOffset, 0, 0, place}, be_u32(u32(file.size())));
        append(files.content, file);
    }
    if (store == WaveStore::kArchive) result.samples = make_file(sound_magic("RWAR"), {places, files});
    std::vector<Block> blocks{sounds};
    if (store != WaveStore::kArchive) blocks.push_back(list);
    result.sounds = make_file(sound_magic("RWSD"), blocks);
    return result;
}

Bytes make_sound_archive(const std::vector<ListedSound>& sounds, const std::vector<std::string>& streams,
                         const WaveFile& waves, const std::vector<u8>& limits) {
    Block labels{sound_magic("SYMB")}, info{sound_magic("INFO"), Bytes(sizeof(ArchiveInfo))};
    Block files{sound_magic("FILE"), waves.sounds};
    align(files.content);
    u32 samples = u32(files.content.size());
    append(files.content, waves.samples);

    std::vector<SoundReference> sound_list, player_list, file_list;
    for (const ListedSound& sound : sounds) {
        SoundReference details = info.add(ArchiveWaveDetails{sound.index});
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
    SoundReference place = info.add(ArchivePlace{0, 0});
    u32 data_size = u32(waves.sounds.size()), wave_size = u32(waves.samples.size());
    SoundReference places = info.add_table({place});
    file_list.push_back(info.add(ArchiveFile{data_size, wave_size, 0, {}, places}));
    SoundReference item = info.add(ArchiveItem{u32(streams.size()), 0, data_size, 0, wave_size});
    ArchiveGroup group{0, 0, {}, 0, data_size, 0, wave_size, info.add_table({item})};
    SoundReference group_place = info.add(group), none = info.add_table({});
    ArchiveInfo head{info.add_table(sound_list), none, info.add_table(player_list), info.add_table(file_list),
                     info.add_table({group_place}), none};
    info.set(0, head);

    std::vector<Block> all{labels, info, files};
    group.data_offset = last_content(all);
    group.wave_offset = group.data_offset + samples;
    all[1].set(group_place.offset, group);
    return make_file(sound_magic("RSAR"), all);
}
