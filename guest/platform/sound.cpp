#include "guest/platform/sound.h"

#include "guest/platform/sound_banks.h"
#include "runtime/audio/device.h"
#include "runtime/audio/mixer.h"
#include "runtime/audio/score_player.h"
#include "runtime/core/convert.h"
#include "runtime/core/log.h"
#include "runtime/core/threads.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <utility>
#include <variant>

struct Sound {
    Ptr<SoundHandle> handle;
    be_u32 voice;
    be_u32 player;  // kNoPlayer once it is stopped, though it still fades
    be_u32 start;   // a later one has a higher number
    u8 priority;
    u8 paused;
};

namespace {

constexpr f32 kFramesPerSecond = 60;
constexpr u32 kNoPlayer = ~0u;

// The game's archive answers where a file and its wave data lie, or 0, and opens files outside of it.
constexpr Address kFileAddress = 0x801CC7D0, kWaveDataAddress = 0x801CC880, kOpenFile = 0x801CC990;

SoundBlock info_of(SoundArchive* archive) {
    const SoundArchiveFile* file = archive->reader;
    if (!file || !file->info) throw Unreadable{"there is no archive"};
    return {{file->info + sizeof(SoundBlockHeader), file->info_size - sizeof(SoundBlockHeader)}};
}

const char* text(const SoundBlock& info, const SoundReference& reference) {
    const char* start = &info.follow<char>(reference);
    if (!std::memchr(start, 0, info.bytes.size() - reference.offset)) throw Unreadable{"a path has no end"};
    return start;
}

// From there on to the archive's end.
SoundBytes archived_file(SoundArchive* archive, Address question, u32 number) {
    auto* start = call_address<const u8*, SoundArchive*, u32>(question, archive, number);
    if (!start) throw Unreadable{"the archive doesn't hold its file " + std::to_string(number)};
    const SoundArchiveFile* file = archive->reader;
    return {start, file->image + file->image_size};
}

SoundBytes stream_file(SoundArchive* archive, u32 number) {
    SoundBlock info = info_of(archive);
    auto& file = info.entry<ArchiveFile>(info.at<ArchiveInfo>(0).files, number);
    if (file.path.kind == SoundReference::kNone) return archived_file(archive, kFileAddress, number);
    const char* path = text(info, file.path);
    OnGuestStack<SoundFileStream> buffer;
    auto* stream = call_address<SoundFileStream*, SoundArchive*, void*, u32, const char*, u32, u32>(
        kOpenFile, archive, buffer.get(), sizeof(SoundFileStream), path, 0, ~0u);
    if (!stream) throw Unreadable{std::string("there is no file ") + path};
    return SoundBytes(+stream->data, u32(stream->length));
}

const ArchiveSound& find_sound(SoundArchive* archive, u32 number) {
    SoundBlock info = info_of(archive);
    return info.entry<ArchiveSound>(info.at<ArchiveInfo>(0).sounds, number);
}

// What a sound of the archive is made of.
using SoundSource = std::variant<Wave, Score>;

std::map<u32, InstrumentBank> banks;  // those that the archive's scores are played on

Wave read_wave_of(SoundArchive* archive, const ArchiveSound& sound) {
    if (sound.kind == ArchiveSound::kStream) return read_stream(stream_file(archive, sound.file));
    if (sound.kind != ArchiveSound::kWave) throw Unreadable{"it is of kind " + std::to_string(sound.kind)};
    return read_wave_sound(archived_file(archive, kFileAddress, sound.file),
                           archived_file(archive, kWaveDataAddress, sound.file),
                           info_of(archive).follow<ArchiveWaveDetails>(sound.details).index);
}

Score read_score(SoundArchive* archive, const ArchiveSound& sound) {
    auto& details = info_of(archive).follow<ArchiveScoreDetails>(sound.details);
    auto bank = banks.find(details.bank);
    if (bank == banks.end()) throw Unreadable{"its bank isn't loaded"};
    return {read_commands(archived_file(archive, kFileAddress, sound.file)), details.start, bank->second.bank};
}

const InstrumentBank& load_bank(SoundArchive* archive, const ArchiveSound& sound, BankRoom& room) {
    SoundBlock info = info_of(archive);
    u32 number = info.follow<ArchiveScoreDetails>(sound.details).bank;
    if (banks.contains(number)) return banks[number];
    u32 file = info.entry<ArchiveBank>(info.at<ArchiveInfo>(0).banks, number).file;
    SoundBytes notes = archived_file(archive, kFileAddress, file);
    return banks[number] = read_bank(notes, archived_file(archive, kWaveDataAddress, file), room);
}

SoundSource read_sound(SoundArchive* archive, const ArchiveSound& sound) {
    f32 volume = volume_of(sound.volume);
    if (sound.kind == ArchiveSound::kSequence) {
        Score score = read_score(archive, sound);
        score.volume = volume;
        return score;
    }
    Wave wave = read_wave_of(archive, sound);
    wave.volume = wave.volume * volume;
    return wave;
}

// Makes a sound ready -> what is wrong with it though it can be played, or an empty text.
std::string load_sound(SoundArchive* archive, const ArchiveSound& sound, BankRoom& room) {
    if (sound.kind != ArchiveSound::kSequence) {
        read_sound(archive, sound);
        return "";
    }
    const InstrumentBank& bank = load_bank(archive, sound, room);
    std::string fault = ScorePlayer::find_fault(read_score(archive, sound));
    return fault.empty() || bank.fault.empty() ? fault : fault + " (" + bank.fault + ")";
}

void release(Sound* sound) {
    if (sound->handle) sound->handle->sound = nullptr;
    sound->handle = nullptr;
}

// How many sounds of one of the archive's players play at once. 0: any number, as without such a player.
u32 limit_of(SoundArchive* archive, u32 player) {
    u32 limit = 0;
    is_readable([&] {
        SoundBlock info = info_of(archive);
        limit = info.entry<ArchivePlayer>(info.at<ArchiveInfo>(0).players, player).limit;
    });
    return limit;
}

// In a full player the sound with the lowest priority ends, the oldest among equals. False: the wanted one's is lower
// still, so it isn't started.
bool make_room(SoundArchivePlayer* player, const ArchiveSound& wanted) {
    u32 limit = limit_of(player->archive, wanted.player), playing = 0;
    if (limit == 0) return true;
    auto rank = [](const Sound* sound) { return std::pair(sound->priority, u32(sound->start)); };
    Sound* lowest = nullptr;
    for (Sound* sound = player->sounds; sound != player->sounds + kVoices; ++sound) {
        if (sound->player != wanted.player || !voice_active(sound->voice)) continue;
        ++playing;
        if (!lowest || rank(sound) < rank(lowest)) lowest = sound;
    }
    if (playing < limit) return true;
    if (wanted.priority < lowest->priority) return false;
    snd_sound_stop(lowest);
    return true;
}

}  // namespace

void snd_archive_file_construct(SoundArchiveFile* file) { *file = {}; }

void snd_archive_file_read_header(SoundArchiveFile* file, const char* name, const u8* image, u32 size) {
    *file = {};
    file->image = image;
    file->image_size = size;
    try {
        SoundBlock whole{{image, size}};
        auto& header = whole.at<SoundFileHeader>(0);
        if (header.magic != sound_magic("RSAR")) throw Unreadable{"it is no sound archive"};
        auto& labels = whole.at<SoundBlockPlace>(sizeof header);
        auto& info = whole.at<SoundBlockPlace>(sizeof header + sizeof labels);
        whole.at<u8>(info.offset, info.size);
        file->label_offset = labels.offset;
        file->label_size = labels.size;
        file->info_offset = info.offset;
        file->info_size = info.size;
    } catch (const Unreadable& reason) {
        log_line("[audio] %s can't be read: %s", name, reason.what.c_str());
    }
}

void snd_archive_file_load_info(SoundArchiveFile* file, const u8* block, u32 size) {
    if (size >= sizeof(SoundBlockHeader)) file->info = block;
}

void snd_archive_construct(SoundArchive* archive) { snd_archive_reset(archive); }

void snd_archive_reset(SoundArchive* archive) {
    archive->reader = nullptr;
    std::strcpy(archive->external_root, "/");
}

void snd_archive_attach_reader(SoundArchive* archive, SoundArchiveFile* reader) { archive->reader = reader; }

bool snd_archive_lookup_c(SoundArchive* archive, u32 file, SoundPosition* position) {
    return is_readable([&] {
        SoundBlock info = info_of(archive);
        auto& places = info.entry<ArchiveFile>(info.at<ArchiveInfo>(0).files, file).places;
        auto& place = info.entry<ArchivePlace>(places, 0);
        *position = {place.group, place.index};
    });
}

bool snd_archive_lookup_a(SoundArchive* archive, u32 number, SoundGroupInfo* result) {
    return is_readable([&] {
        SoundBlock info = info_of(archive);
        auto& group = info.entry<ArchiveGroup>(info.at<ArchiveInfo>(0).groups, number);
        const char* path = group.path.kind == SoundReference::kNone ? nullptr : text(info, group.path);
        *result = {0, path, group.data_offset, group.data_size, group.wave_offset, group.wave_size};
    });
}

bool snd_archive_lookup_b(SoundArchive* archive, u32 group, u32 index, SoundItemInfo* result) {
    return is_readable([&] {
        SoundBlock info = info_of(archive);
        auto& items = info.entry<ArchiveGroup>(info.at<ArchiveInfo>(0).groups, group).items;
        auto& item = info.entry<ArchiveItem>(items, index);
        *result = {item.file, item.data_offset, item.data_size, item.wave_offset, item.wave_size};
    });
}

void snd_sound_set_param(Sound* sound, f32 volume, s32 frames) {
    f32 seconds = f32(std::max(frames, 0)) / kFramesPerSecond;
    voice_set_volume(sound->voice, volume > 0 ? std::min(volume, 1.0f) : 0, to_u32(seconds * kSampleRate));
}

void snd_sound_stop(Sound* sound) {
    voice_stop(sound->voice);
    sound->player = kNoPlayer;
    release(sound);
}

void snd_sound_pause(Sound* sound, bool pause) {
    sound->paused = pause;
    voice_pause(sound->voice, pause);
}

bool snd_sound_get_pause_state(Sound* sound) { return sound->paused; }

void snd_handle_detach(SoundHandle* handle) {
    if (handle->sound) release(handle->sound);
}

void snd_heap_construct(SoundHeap* heap) { *heap = {}; }

bool snd_heap_create(SoundHeap* heap, void* memory, u32 size) {
    heap->memory = memory;
    heap->size = size;
    return memory;
}

void snd_archive_player_construct(SoundArchivePlayer* player) { *player = {}; }

u32 snd_archive_player_required_size(SoundArchivePlayer*, SoundArchive*) { return kVoices * sizeof(Sound); }

u32 snd_archive_player_stream_size(SoundArchivePlayer*, SoundArchive*) { return 32; }  // nothing is streamed

bool snd_archive_player_setup(SoundArchivePlayer* player, SoundArchive* archive, void* work, u32 work_size, void*,
                              u32) {
    if (!work || work_size < kVoices * sizeof(Sound)) return false;
    player->archive = archive;
    player->sounds = static_cast<Sound*>(work);
    for (u32 i = 0; i < kVoices; ++i) player->sounds[i] = {nullptr, i, kNoPlayer};
    return true;
}

// Sounds are played where they lie. Those that can't be are named once, here.
bool snd_archive_player_load_group(SoundArchivePlayer* player, u32, SoundHeap*, u32) {
    const SoundTable* sounds;
    try {
        SoundBlock info = info_of(player->archive);
        sounds = &info.table(info.at<ArchiveInfo>(0).sounds);
    } catch (const Unreadable& reason) {
        log_line("[audio] the game runs without sound: %s", reason.what.c_str());
        return false;
    }
    banks.clear();
    bool whole = true;
    BankRoom room;
    for (u32 i = 0; i < sounds->count; ++i) {
        try {
            std::string fault = load_sound(player->archive, find_sound(player->archive, i), room);
            if (fault.empty()) continue;
            log_line("[audio] sound %u won't be heard whole: %s", i, fault.c_str());
        } catch (const Unreadable& reason) {
            log_line("[audio] sound %u won't be heard: %s", i, reason.what.c_str());
        }
        whole = false;
    }
    return whole;
}

// Tells the game which sounds have ended.
void snd_archive_player_update(SoundArchivePlayer* player) {
    if (!player->sounds) return;
    for (Sound* sound = player->sounds; sound != player->sounds + kVoices; ++sound)
        if (sound->handle && !voice_active(sound->voice)) release(sound);
}

void detail_StartSound(SoundArchivePlayer* player, SoundHandle* handle, u32 id) {
    snd_handle_detach(handle);
    if (!player->sounds) return;
    is_readable([&] {
        const ArchiveSound& wanted = find_sound(player->archive, id);
        SoundSource source = read_sound(player->archive, wanted);
        if (!make_room(player, wanted)) return;
        u32 voice = std::visit([](const auto& heard) { return voice_start(heard); }, source);
        if (voice == kNoVoice) return;
        Sound* sound = player->sounds + voice;
        release(sound);  // its last one may have ended since the last update
        *sound = {handle, voice, wanted.player, ++player->starts, wanted.priority};
        handle->sound = sound;
    });
}

void snd_system_init() { audio_start(); }

void snd_ax_manager_set_output_mode(SoundOutputMode mode) { mix_set_mono(mode == kMono); }
