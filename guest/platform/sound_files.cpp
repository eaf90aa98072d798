#include "guest/platform/sound_files.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdio>

namespace {

constexpr u32 kWaveArchive = sound_magic("RWAR");
constexpr u32 kWaveFile = sound_magic("RWAV");
constexpr int kMiddle = 64;   // of pans
constexpr int kWaveKey = 60;  // at which waves are played

SoundBytes part(SoundBytes bytes, u64 offset, u64 size) {
    if (offset > bytes.size() || size > bytes.size() - offset) throw Unreadable{"its samples are cut off"};
    return bytes.subspan(offset, size);
}

void set_rate(Wave& wave, f32 rate) {
    if (!(rate >= 1 && rate <= Wave::kHighestRate)) throw Unreadable{"its rate is " + std::to_string(rate)};
    wave.rate = u32(std::lrint(rate));
}

u32 rate_of(const SoundFormat& format) { return format.rate[0] << 16 | format.rate[1] << 8 | format.rate[2]; }

Wave read_format(const SoundFormat& format) {
    if (format.format > Wave::kAdpcm) throw Unreadable{"its samples have format " + std::to_string(format.format)};
    if (format.channels == 0 || format.channels > Wave::kChannels)
        throw Unreadable{"it has " + std::to_string(format.channels) + " channels"};
    Wave wave{};
    wave.format = Wave::Format(format.format);
    set_rate(wave, f32(rate_of(format)));
    wave.channel_count = format.channels;
    return wave;
}

void set_length(Wave& wave, u32 frames, bool loops, u32 loop_start) {
    if (frames == 0 || (loops && loop_start >= frames)) throw Unreadable{"its length or its loop is wrong"};
    wave.frames = frames;
    wave.loop_start = loops ? loop_start : frames;
}

u32 frames_of_half_bytes(u32 place) { return place / 16 * Wave::kAdpcmFrame + std::max(place % 16, 2u) - 2; }

// The channels' samples lie from the start on, each at its own offset.
Wave read_wave(const SoundBlock& info, u64 offset, SoundBytes samples, u64 start = 0) {
    auto& record = info.at<WaveInfo>(offset);
    const SoundFormat& format = record.format;
    Wave wave = read_format(format);
    bool adpcm = wave.format == Wave::kAdpcm;
    u64 places[Wave::kChannels];
    for (u32 i = 0; i < wave.channel_count; ++i) {
        u32 place = info.at<be_u32>(offset + record.channel_table + 4 * i);
        auto& channel = info.at<WaveChannel>(offset + place);
        places[i] = start + channel.data_offset;
        if (adpcm) wave.channels[i].adpcm = &info.at<Adpcm>(offset + channel.adpcm_offset);
    }
    auto frames = [&](u32 place) { return adpcm ? frames_of_half_bytes(place) : place; };
    auto reach = [&](u32 count) {
        u64 size = Wave::frames_size(wave.format, count);
        return std::all_of(places, places + wave.channel_count, [&](u64 place) {
            u64 end = samples.size();
            for (u32 i = 0; i < wave.channel_count; ++i)
                if (places[i] > place) end = std::min(end, places[i]);
            return place + size <= end;
        });
    };
    // The end names the last sample, the place behind it or one that was rounded up: the last that the samples reach.
    u32 end = frames(format.end) + (!adpcm || format.end % 16 >= 2);
    u32 excess = 0, most = std::min(end, Wave::kAdpcmFrame + 1);
    while (excess < most && !reach(end - excess)) ++excess;
    if (excess < most) end -= excess;  // else something is damaged, and it stays as it is
    set_length(wave, end, format.loops, frames(format.loop_start));
    wave.block_frames = wave.frames;
    u64 size = Wave::frames_size(wave.format, wave.frames);
    for (u32 i = 0; i < wave.channel_count; ++i)
        wave.channels[i].data = wave.channels[i].last_data = part(samples, places[i], size).data();
    return wave;
}

// The wave's record says where its samples lie, counted from itself. What doesn't lead to them means their block's
// start.
Wave read_wave_file(SoundBytes file) {
    SoundBlock info = sound_block(file, sound_magic("INFO"));
    SoundBytes samples = sound_block(file, sound_magic("DATA")).bytes;
    s64 start = info.bytes.data() + info.at<WaveInfo>(0).data_offset - samples.data();
    Wave padded, wave;
    if (start <= 0 || !is_readable([&] { padded = read_wave(info, 0, samples, u64(start)); }))
        return read_wave(info, 0, samples);
    if (begins_as_recorded(padded) || !is_readable([&] { wave = read_wave(info, 0, samples); })) return padded;
    return begins_as_recorded(wave) ? wave : padded;
}

// An archive of waves has a file for each. Their places count from its block's start or from the content.
Wave read_archived_wave(SoundBytes archive, u32 index) {
    struct Entry {
        SoundReference place;
        be_u32 size;
    };
    SoundBlock table = sound_block(archive, sound_magic("TABL"));
    if (index >= table.at<be_u32>(0)) throw Unreadable{"there is no wave " + std::to_string(index)};
    auto& entry = table.at<Entry>(4 + u64(index) * sizeof(Entry));
    SoundBytes files = sound_block(archive, sound_magic("DATA")).bytes;
    u64 start = u64(files.data() - archive.data()) + entry.place.offset;
    bool from_content = start + sizeof(be_u32) <= archive.size() && SoundBlock{archive}.at<be_u32>(start) == kWaveFile;
    if (!from_content) start -= sizeof(SoundBlockHeader);
    return read_wave_file(archive.subspan(std::min<u64>(start, archive.size())));
}

bool is_wave_record(const SoundBlock& waves, u32 offset) {
    const SoundFormat& format = waves.at<WaveInfo>(offset).format;
    return format.format <= Wave::kAdpcm && format.channels >= 1 && format.channels <= Wave::kChannels &&
           rate_of(format) >= 1 && rate_of(format) <= Wave::kHighestRate;
}

// Offsets or references lead to the records of a block of waves. Offsets count from the block's start or from its
// content; the first record, which has only the list before it, tells from which.
Wave read_listed_wave(SoundBytes file, SoundBytes samples, u32 index) {
    SoundBlock waves = sound_block(file, sound_magic("WAVE"));
    if (index >= waves.at<be_u32>(0)) throw Unreadable{"there is no wave " + std::to_string(index)};
    u32 offset;
    if (waves.at<u8>(4) == SoundReference::kOffset) {
        offset = waves.at<SoundReference>(4 + u64(index) * sizeof(SoundReference)).offset;
    } else {
        constexpr u32 kHeader = sizeof(SoundBlockHeader);
        u32 first = waves.at<be_u32>(4);
        bool from_start = first >= kHeader && is_wave_record(waves, first - kHeader);
        offset = waves.at<be_u32>(4 + u64(index) * 4) - (from_start ? kHeader : 0);
    }
    return read_wave(waves, offset, samples, waves.at<WaveInfo>(offset).data_offset);
}

// Numbers that can't be meant count as none.
f32 likely_pitch(f32 pitch) { return pitch > 0.01f && pitch < 100 ? pitch : 1; }

// An envelope on which nothing would be heard for seconds, or for good, can't be meant either.
bool is_likely(const Envelope& envelope) {
    return envelope.attack > 0 && (envelope.sustain > 0 || envelope.decay < 127);
}

}  // namespace

bool is_sound_file(SoundBytes file) {
    constexpr u32 kKnown[] = {sound_magic("RSTM"), sound_magic("RWSD"), sound_magic("RSEQ"), sound_magic("RBNK")};
    return file.size() >= sizeof(SoundFileHeader) && std::ranges::count(kKnown, u32(SoundBlock{file}.at<be_u32>(0)));
}

std::string first_bytes(SoundBytes bytes) {
    constexpr std::size_t kShown = 44;
    std::string text;
    for (std::size_t i = 0; i < std::min(bytes.size(), kShown); ++i) {
        char digits[4];
        std::snprintf(digits, sizeof digits, i % 4 ? "%02X" : " %02X", bytes[i]);
        text += digits;
    }
    return text;
}

// The header's numbers may be too low: it ends where the first block begins, and a block is as long as it says itself.
SoundBlock sound_block(SoundBytes file, u32 magic) {
    constexpr u32 kLongestHeader = 128;
    SoundBlock whole{file};
    auto& header = whole.at<SoundFileHeader>(0);
    constexpr u32 kShortest = sizeof header + sizeof(SoundBlockPlace);
    u32 first = file.size() < kShortest ? 0u : u32(whole.at<SoundBlockPlace>(sizeof header).offset);
    u32 end = std::max<u32>(header.header_size, std::min(first, kLongestHeader));
    for (u64 at = sizeof header; at + sizeof(SoundBlockPlace) <= std::min<u64>(end, file.size());
         at += sizeof(SoundBlockPlace)) {
        auto& place = whole.at<SoundBlockPlace>(at);
        if (u64(place.offset) + sizeof(SoundBlockHeader) > file.size()) continue;
        auto& block = whole.at<SoundBlockHeader>(place.offset);
        if (block.magic != magic) continue;
        SoundBytes content = file.subspan(place.offset + sizeof block);
        u32 size = std::max<u32>({place.size, block.size, sizeof block}) - sizeof block;
        return {content.first(std::min<std::size_t>(content.size(), size))};
    }
    auto letters = [](u32 word) {
        std::string text;
        for (int shift = 24; shift >= 0; shift -= 8)
            text += std::isprint(u8(word >> shift)) ? char(word >> shift) : '?';
        return text;
    };
    throw Unreadable{"its file, " + letters(header.magic) + ", version " + std::to_string(header.version) +
                     ", has no block " + letters(magic)};
}

f32 volume_of(u8 volume) { return std::min(f32(volume) / 127, 1.0f); }

bool begins_as_recorded(const Wave& wave) {
    return std::all_of(wave.channels, wave.channels + wave.channel_count, [](const Wave::Channel& channel) {
        return !channel.adpcm || channel.adpcm->header == 0 || channel.adpcm->header == channel.data[0];
    });
}

bool sound_file_names_waves(SoundBytes file) {
    u32 magic = file.size() < sizeof(be_u32) ? 0 : u32(SoundBlock{file}.at<be_u32>(0));
    return magic == sound_magic("RWSD") || magic == sound_magic("RBNK");
}

Match match_waves(SoundBytes file, SoundBytes wave_data) {
    constexpr u32 kMostWaves = 16, kProof = 2;
    Match match = Match::kMaybe;
    bool fits = is_readable([&] {
        if (SoundBlock{wave_data}.at<be_u32>(0) == kWaveArchive) {
            match = Match::kYes;
            return;
        }
        u32 count = sound_block(file, sound_magic("WAVE")).at<be_u32>(0), proven = 0;
        for (u32 i = 0; i < std::min(count, kMostWaves); ++i) {
            Wave wave = read_listed_wave(file, wave_data, i);
            if (!begins_as_recorded(wave)) throw Unreadable{"other samples lie there"};
            if (wave.format == Wave::kAdpcm && wave.channels[0].adpcm->header) ++proven;
        }
        if (proven >= kProof) match = Match::kYes;
    });
    return fits ? match : Match::kNo;
}

Wave read_stream(SoundBytes file) {
    SoundBlock block = sound_block(file, sound_magic("HEAD"));
    auto& head = block.at<StreamHead>(0);
    auto& stream = block.follow<StreamInfo>(head.stream);
    SoundFormat format = stream.format;
    format.channels = std::min<u8>(format.channels, Wave::kChannels);  // the others are further tracks
    Wave wave = read_format(format);

    u32 size = stream.block_size, samples = stream.block_samples, last = stream.blocks - 1;
    u64 all = u64(last) * samples + stream.last_samples;
    bool is_adpcm = wave.format == Wave::kAdpcm;
    bool fits = Wave::frames_size(wave.format, samples) <= size && (!is_adpcm || samples % Wave::kAdpcmFrame == 0);
    if (stream.blocks == 0 || samples == 0 || stream.last_samples > samples || all > 0xFFFFFFFF || (last && !fits))
        throw Unreadable{"its blocks don't fit together"};
    bool loops = stream.format.loops;
    bool has_end = loops && stream.format.end > 0;
    set_length(wave, has_end ? u32(std::min<u64>(all, stream.format.end)) : u32(all), loops, stream.format.loop_start);
    wave.block_frames = samples;
    u64 step = u64(size) * stream.format.channels;
    wave.block_step = u32(step);
    u32 end_block = (wave.frames - 1) / samples;
    u64 end_size = Wave::frames_size(wave.format, wave.frames - end_block * samples);
    for (u32 i = 0; i < wave.channel_count; ++i) {
        u32 distance = end_block == last ? u32(stream.last_padded_size) : size;
        Wave::Channel& channel = wave.channels[i];
        channel.last_data = part(file, stream.data_offset + end_block * step + u64(i) * distance, end_size).data();
        channel.data = end_block ? file.data() + stream.data_offset + u64(i) * size : channel.last_data;
        if (!is_adpcm) continue;
        u64 entry = u64(head.channels.offset) + sizeof(StreamChannels) + i * sizeof(SoundReference);
        channel.adpcm = &block.follow<Adpcm>(block.follow<SoundReference>(block.at<SoundReference>(entry)));
    }
    wave.volume = wave.sides(kMiddle);
    return wave;
}

Wave read_note(SoundBytes file, SoundBytes wave_data, const WaveNote& note) {
    bool archived = SoundBlock{wave_data}.at<be_u32>(0) == kWaveArchive;
    Wave wave = archived ? read_archived_wave(wave_data, note.wave) : read_listed_wave(file, wave_data, note.wave);
    set_rate(wave, f32(wave.rate) * likely_pitch(note.pitch));
    if (is_likely(note.envelope)) wave.envelope = note.envelope;
    return wave;
}

Wave read_wave_sound(SoundBytes file, SoundBytes wave_data, u32 index) {
    SoundBlock data = sound_block(file, sound_magic("DATA"));
    auto& sound = data.entry<WaveSound>({SoundReference::kOffset}, index);
    auto& settings = data.follow<WaveSettings>(sound.settings);
    auto& note = data.entry<WaveNote>(sound.notes, 0);  // more than one are unusual
    Wave wave = read_note(file, wave_data, note);
    set_rate(wave, f32(wave.rate) * likely_pitch(settings.pitch));
    f32 played = f32(wave.rate) * std::exp2(f32(kWaveKey - note.key) / 12);
    if (played >= 1 && played <= Wave::kHighestRate) set_rate(wave, played);  // else the key can't be meant
    wave.volume = wave.sides(f32(settings.pan + note.pan - kMiddle)) * volume_of(note.volume);
    return wave;
}
