#include "guest/platform/sound.h"

#include "guest/platform/sound_loader.h"
#include "guest/platform/sound_places.h"
#include "runtime/audio/device.h"
#include "runtime/audio/mixer.h"
#include "runtime/core/convert.h"
#include "runtime/core/log.h"
#include "runtime/core/threads.h"

#include <algorithm>
#include <cstring>
#include <utility>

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

std::vector<SoundSource> sources;  // the archive's sounds, by number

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
// still, so it isn't started. A score whose last notes merely ring takes no place, but its handle reaches them.
bool make_room(SoundArchivePlayer* player, const ArchiveSound& wanted) {
    u32 limit = limit_of(player->archive, wanted.player), playing = 0;
    if (limit == 0) return true;
    auto rank = [](const Sound* sound) { return std::pair(sound->priority, u32(sound->start)); };
    Sound* lowest = nullptr;
    for (Sound* sound = player->sounds; sound != player->sounds + kVoices; ++sound) {
        if (sound->player != wanted.player || !voice_plays(sound->voice)) continue;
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
        if (whole.at<SoundFileHeader>(0).magic != sound_magic("RSAR")) throw Unreadable{"it is no sound archive"};
        auto& labels = whole.at<SoundBlockPlace>(sizeof(SoundFileHeader));
        file->label_offset = labels.offset;
        file->label_size = labels.size;
        SoundBytes info = sound_block(whole.bytes, sound_magic("INFO")).bytes;
        file->info_offset = u32(info.data() - image - sizeof(SoundBlockHeader));
        file->info_size = u32(info.size() + sizeof(SoundBlockHeader));
    } catch (const Unreadable& reason) {
        log_line("[audio] %s can't be read: %s. It begins%s", name, reason.what.c_str(),
                 first_bytes({image, size}).c_str());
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
        const char* path = path_of(info, group.path);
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

// Sounds are played where they lie, those of all groups.
bool snd_archive_player_load_group(SoundArchivePlayer* player, u32, SoundHeap*, u32) {
    sources.clear();
    try {
        sources = load_sounds(player->archive);
        return true;
    } catch (const Unreadable& reason) {
        log_line("[audio] the game runs without sound: %s", reason.what.c_str());
        return false;
    }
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
    if (id >= sources.size() || std::holds_alternative<std::monostate>(sources[id])) return;
    is_readable([&] {
        SoundBlock info = info_of(player->archive);
        auto& wanted = info.entry<ArchiveSound>(info.at<ArchiveInfo>(0).sounds, id);
        if (!make_room(player, wanted)) return;
        auto* wave = std::get_if<Wave>(&sources[id]);
        u32 voice = wave ? voice_start(*wave) : voice_start(std::get<Score>(sources[id]));
        if (voice == kNoVoice) return;
        Sound* sound = player->sounds + voice;
        release(sound);  // its last one may have ended since the last update
        *sound = {handle, voice, wanted.player, ++player->starts, wanted.priority};
        handle->sound = sound;
    });
}

void snd_system_init() { audio_start(); }

void snd_ax_manager_set_output_mode(SoundOutputMode mode) { mix_set_mono(mode == kMono); }
