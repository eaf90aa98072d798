/*
 * Runs the sound library for the game: it owns an archive, a player, a sound heap, one music
 * handle and 128 effect handles. sound_system_start must come first, then construct, then
 * sound_manager_setup, which loads an archive and may be called again for another one. Starting a
 * sound ties it to a handle, and later calls for stopping, pausing or volume go through that
 * handle and skip it when it holds no sound. The volumes are stored here, because they have to be
 * applied anew to each sound that starts.
 */
#include "guest/sound/sound_manager.h"

#include "guest/kernel/runtime_library.h"
#include "guest/platform/sc.h"

constexpr Constant<f32> kDefaultVolume{0x8039D2E8};
constexpr Constant<f32> kFadedVolume{0x8039D2EC};
constexpr Text kSourceFile{0x802CCB98};
constexpr Text kNoArchive{0x802CCBA4};
constexpr Text kNoPlayer{0x802CCBBC};  // nor heap

constexpr u32 kEffects = 128;
constexpr u32 kSoundHeapSize = 3'072'000;
constexpr u32 kResidentGroup = 0;

GUEST_FUNCTION(801CB1AC, SoundHandle::construct)
SoundHandle* SoundHandle::construct() {
    sound = nullptr;
    return this;
}

GUEST_FUNCTION(801CB1B8, SoundHandle::destroy)
SoundHandle* SoundHandle::destroy(s32 flag) {
    // The handle lets go of its sound before its own memory may be freed. A flag of 0 or less
    // leaves the memory alone.
    snd_handle_detach(this);
    if (flag > 0) game_delete(this);
    return this;
}

static void stop(SoundHandle* handle) {
    if (handle->sound) snd_sound_stop(handle->sound);
}

// Reaches only the sound that the handle holds now. With frames the volume changes gradually.
static void set_volume(SoundHandle* handle, f32 volume, s32 frames = 0) {
    if (handle->sound) snd_sound_set_param(handle->sound, volume, frames);
}

GUEST_FUNCTION(801CB0D4, SoundManager::construct)
void SoundManager::construct() {
    TaskNode::construct(kTable);
    music_volume = effects_volume = f32(kDefaultVolume);
    // sound_manager_setup calls release_data before it allocates anything, so these pointers need
    // a defined value even for the first archive.
    spare_block = sound_heap_memory = player_buffer = stream_buffer = nullptr;
    archive = nullptr;
    // destroy passes all 256 blocks to game_delete_array, whether they were ever filled or not.
    for (Buffer& buffer : each(buffer_records)) buffer.block = nullptr;
    archive_player = static_cast<SoundArchivePlayer*>(game_new(sizeof(SoundArchivePlayer)));
    snd_archive_player_construct(archive_player);
    music_handle = create<SoundHandle>();
    effect_handles = __construct_new_array<SoundHandle>(kEffects);
    sound_heap = static_cast<SoundHeap*>(game_new(sizeof(SoundHeap)));
    snd_heap_construct(sound_heap);
}

GUEST_FUNCTION(801CB20C, SoundManager::destroy)
void* SoundManager::destroy(s32 flag) {
    stop_music();
    stop_all_effects();
    // One last update after the stops, while the player, the handles and the archive still exist.
    call<vt::update>();
    game_delete(archive_player);
    music_handle->destroy(1);
    __destroy_new_array<SoundHandle>(effect_handles);
    game_delete(sound_heap);
    // Comes after the player and the sound heap are gone, since both work in the memory that is
    // freed here.
    release_data();
    for (Buffer& buffer : each(buffer_records)) game_delete_array(buffer.block);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(801CB360, SoundManager::release_data)
void SoundManager::release_data() {
    if (archive) archive->call<PreloadedSoundArchive::vt::destroy>(1);
    heap_a_free(spare_block);
    heap_b_free(sound_heap_memory);
    heap_a_free(player_buffer);
    heap_b_free(stream_buffer);
    // Cleared so that the function can run again: each setup calls it, and so does destroy.
    spare_block = sound_heap_memory = player_buffer = stream_buffer = nullptr;
    archive = nullptr;
}

GUEST_FUNCTION(801CBA30, SoundManager::update)
void SoundManager::update() { snd_archive_player_update(archive_player); }

GUEST_FUNCTION(801CB638, SoundManager::start_music)
void SoundManager::start_music(u32 sound) {
    stop(music_handle);
    detail_StartSound(archive_player, music_handle, sound);
    // A new sound knows nothing of the stored volume. This also ends the effect of fade_music,
    // which changed only the sound before it.
    set_volume(music_handle, music_volume);
}

GUEST_FUNCTION(801CB5F0, SoundManager::stop_music)
void SoundManager::stop_music() {
    stop(music_handle);
    // Effects are only stopped; the music handle is also detached from its sound.
    snd_handle_detach(music_handle);
}

GUEST_FUNCTION(801CB978, SoundManager::fade_music)
void SoundManager::fade_music(s32 frames) { set_volume(music_handle, kFadedVolume, frames); }

GUEST_FUNCTION(801CB6B8, SoundManager::pause_music)
void SoundManager::pause_music() {
    // Music that is already paused isn't paused a second time. The tick below follows in either
    // case.
    if (music_handle->sound && !is_music_paused()) snd_sound_pause(music_handle->sound, true);
    tick();
}

GUEST_FUNCTION(801CB778, SoundManager::resume_music)
void SoundManager::resume_music() {
    // is_music_paused is 0 for an empty handle, so no separate test is needed before the sound is
    // used.
    if (is_music_paused()) snd_sound_pause(music_handle->sound, false);
    tick();
}

GUEST_FUNCTION(801CB838, SoundManager::is_music_paused)
u32 SoundManager::is_music_paused() { return music_handle->sound && snd_sound_get_pause_state(music_handle->sound); }

GUEST_FUNCTION(801CB994, SoundManager::set_music_volume)
void SoundManager::set_music_volume(f32 volume) {
    // Stored even when no music plays, so that the next start uses it.
    music_volume = volume;
    set_volume(music_handle, volume);
}

GUEST_FUNCTION(801CB8A4, SoundManager::start_effect)
void SoundManager::start_effect(u32 sound, u32 slot) {
    // The remainder keeps the slot within the array: slot 130 uses handle 2. The sound number
    // itself is passed on unchanged.
    SoundHandle* handle = effect_handles + slot % kEffects;
    detail_StartSound(archive_player, handle, sound);
    set_volume(handle, effects_volume);
}

GUEST_FUNCTION(801CB884, SoundManager::stop_effect)
void SoundManager::stop_effect(u32 slot) { stop(effect_handles + slot % kEffects); }

GUEST_FUNCTION(801CB910, SoundManager::stop_all_effects)
void SoundManager::stop_all_effects() {
    for (SoundHandle& handle : each<SoundHandle>(effect_handles, kEffects)) stop(&handle);
}

GUEST_FUNCTION(801CB9B4, SoundManager::set_effects_volume)
void SoundManager::set_effects_volume(f32 volume) {
    effects_volume = volume;
    for (SoundHandle& handle : each<SoundHandle>(effect_handles, kEffects)) set_volume(&handle, volume);
}

GUEST_FUNCTION(801CB408, sound_system_start)
void sound_system_start() {
    snd_system_init();
    // A mode other than these three leaves the output as snd_system_init set it up.
    switch (SCGetSoundMode()) {
    case 0: return snd_ax_manager_set_output_mode(kMono);
    case 1: return snd_ax_manager_set_output_mode(kStereo);
    case 2: return snd_ax_manager_set_output_mode(kSurround);
    }
}

GUEST_FUNCTION(801CB494, sound_manager_setup)
void sound_manager_setup(SoundManager* manager, SoundFileMap* files, const char* archive_name) {
    manager->stop_music();  // an earlier archive's sounds end with it
    manager->stop_all_effects();
    // Only after the stops, because the playing sounds may still use the archive and the buffers
    // that are freed here.
    manager->release_data();
    PreloadedSoundArchive* archive = manager->archive = create<PreloadedSoundArchive>();
    archive->set_file_map(files);
    // The archive must itself be among the files in the map. If it wasn't stored there, setup
    // returns 0 and the game halts with its name.
    if (!archive->setup(archive_name)) OSPanic(kSourceFile, 210, "%s: %s", kNoArchive, archive_name);

    SoundArchivePlayer* player = manager->archive_player;
    // Both sizes depend on the archive's contents, so it has to be set up before they are asked
    // for. The player's setup gets the same sizes as the allocations.
    u32 work_size = snd_archive_player_required_size(player, archive);
    u32 stream_size = snd_archive_player_stream_size(player, archive);
    manager->player_buffer = heap_a_alloc(work_size);
    manager->stream_buffer = heap_b_alloc(stream_size);
    if (!snd_archive_player_setup(player, archive, manager->player_buffer, work_size, manager->stream_buffer,
                                  stream_size))
        OSPanic(kSourceFile, 228, kNoPlayer);
    manager->sound_heap_memory = heap_b_alloc(kSoundHeapSize);
    if (!snd_heap_create(manager->sound_heap, manager->sound_heap_memory, kSoundHeapSize))
        OSPanic(kSourceFile, 234, kNoPlayer);
    // Needs both the player and the sound heap ready, since the group's data is loaded into that
    // heap.
    snd_archive_player_load_group(player, kResidentGroup, manager->sound_heap, 0);
}
