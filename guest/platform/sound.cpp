#include "guest/platform/sound.h"

#include "runtime/audio/device.h"
#include "runtime/audio/mixer.h"
#include "runtime/core/convert.h"
#include "runtime/core/log.h"

#include <algorithm>
#include <cstring>

struct Sound {
    Ptr<SoundHandle> handle;
    be_u32 voice;
    u8 paused;
};

namespace {

constexpr f32 kFramesPerSecond = 60;

// The game's archive answers where a sound's data and samples lie, or 0.
constexpr Address kFileAddress = 0x801CC7D0, kWaveDataAddress = 0x801CC880;

bool inside(const SoundArchiveFile* file, u32 offset, u32 size) {
    return offset <= file->image_size && size <= file->image_size - offset;
}

// What a sound plays; false when the archive doesn't have it, or not whole.
bool find_wave(SoundArchive* archive, u32 sound, Wave* wave) {
    auto* data = call_address<u8*, SoundArchive*, u32>(kFileAddress, archive, sound);
    auto* samples = call_address<u8*, SoundArchive*, u32>(kWaveDataAddress, archive, sound);
    if (!data || !samples) return false;
    const SoundArchiveFile* file = archive->reader;
    const u8* end = file->image + file->image_size;
    if (u64(end - data) < sizeof(SoundData)) return false;
    auto* format = reinterpret_cast<const SoundData*>(data);
    *wave = {reinterpret_cast<const be_s16*>(samples), format->channels, format->frames, format->loop_start};
    return (wave->channels == 1 || wave->channels == 2) && wave->frames > 0 && wave->loop_start <= wave->frames &&
           u64(wave->frames) * wave->channels <= u64(end - samples) / sizeof(s16);
}

void release(Sound* sound) {
    if (sound->handle) sound->handle->sound = nullptr;
    sound->handle = nullptr;
}

}  // namespace

void snd_archive_file_construct(SoundArchiveFile* file) { *file = {}; }

void snd_archive_file_read_header(SoundArchiveFile* file, const char* name, const u8* image, u32 size) {
    *file = {};
    file->name = name;
    file->image = image;
    file->image_size = size;
    auto* header = reinterpret_cast<const SoundArchiveHeader*>(image);
    if (size < sizeof *header || header->magic != SoundArchiveHeader::kMagic ||
        header->version != SoundArchiveHeader::kVersion) {
        log_line("[audio] %s has a form that can't be played: the game runs without sound", name);
        return;
    }
    if (!inside(file, header->label_offset, header->label_size) ||
        !inside(file, header->info_offset, header->info_size)) {
        log_line("[audio] %s is cut off: the game runs without sound", name);
        return;
    }
    file->label_offset = header->label_offset;
    file->label_size = header->label_size;
    file->info_offset = header->info_offset;
    file->info_size = header->info_size;
}

void snd_archive_file_load_info(SoundArchiveFile* file, const u8* block, u32 size) {
    if (size == 0) return;
    auto* info = reinterpret_cast<const SoundArchiveInfo*>(block);
    if (size < sizeof *info ||
        size < sizeof *info + u64(info->sound_count) * sizeof(SoundFilePosition) +
               u64(info->group_count) * sizeof(SoundGroupInfo) + u64(info->item_count) * sizeof(SoundItemInfo)) {
        log_line("[audio] %s has damaged tables: the game runs without sound", +file->name);
        return;
    }
    file->info = info;
}

void snd_archive_file_load_labels(SoundArchiveFile* file, const u8* block, u32 size) {
    file->labels = reinterpret_cast<const SoundLabel*>(block);
    file->label_count = size / sizeof(SoundLabel);
}

void snd_archive_construct(SoundArchive* archive) { snd_archive_reset(archive); }

void snd_archive_reset(SoundArchive* archive) {
    archive->reader = nullptr;
    std::strcpy(archive->external_root, "/");
}

void snd_archive_attach_reader(SoundArchive* archive, SoundArchiveFile* reader) { archive->reader = reader; }

static const SoundArchiveInfo* info_of(SoundArchive* archive) {
    return archive->reader ? archive->reader->info : nullptr;
}

const SoundFilePosition* snd_archive_lookup_c(SoundArchive* archive, u32 file) {
    const SoundArchiveInfo* info = info_of(archive);
    return info && file < info->sound_count ? info->positions() + file : nullptr;
}

const SoundGroupInfo* snd_archive_lookup_a(SoundArchive* archive, u32 group) {
    const SoundArchiveInfo* info = info_of(archive);
    return info && group < info->group_count ? info->groups() + group : nullptr;
}

const SoundItemInfo* snd_archive_lookup_b(SoundArchive* archive, u32 group, u32 index) {
    const SoundGroupInfo* items = snd_archive_lookup_a(archive, group);
    if (!items || index >= items->item_count) return nullptr;
    u64 item = u64(items->first_item) + index;
    return item < info_of(archive)->item_count ? info_of(archive)->items() + item : nullptr;
}

void snd_sound_set_param(Sound* sound, f32 volume, s32 frames) {
    f32 seconds = f32(std::max(frames, 0)) / kFramesPerSecond;
    voice_set_volume(sound->voice, volume > 0 ? std::min(volume, 1.0f) : 0, to_u32(seconds * kSampleRate));
}

void snd_sound_stop(Sound* sound) {
    voice_stop(sound->voice);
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
    for (u32 i = 0; i < kVoices; ++i) player->sounds[i] = {nullptr, i, false};
    return true;
}

bool snd_archive_player_load_group(SoundArchivePlayer* player, u32 group, SoundHeap*, u32) {
    const SoundArchiveFile* file = player->archive->reader;
    bool whole = true;
    for (u32 i = 0; file->info && i < file->info->sound_count; ++i) {
        Wave wave;
        if (file->info->positions()[i].group != group || find_wave(player->archive, i, &wave)) continue;
        const char* label = i < file->label_count ? file->labels[i] : "";
        log_line("[audio] sound %u %.16s of %s is damaged and won't be heard", i, label, +file->name);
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
    Wave wave;
    if (!player->sounds || !find_wave(player->archive, id, &wave)) return;
    u32 voice = voice_start(wave);
    if (voice == kNoVoice) return;
    Sound* sound = player->sounds + voice;
    release(sound);  // its last one may have ended since the last update
    sound->handle = handle;
    sound->paused = false;
    handle->sound = sound;
}

void snd_system_init() { audio_start(); }

void snd_ax_manager_set_output_mode(SoundOutputMode mode) { mix_set_mono(mode == kMono); }
