/*
 * Fills the shared map from sound name to file with copies of the archive and of each file in a
 * table that a null path ends, then sets the sound manager up from that map. The map must have
 * been constructed before sound_load_data runs. The copies have to stay where they are, because
 * the archive serves the sound library straight from this memory.
 */
#include "guest/data/loaded_file.h"
#include "guest/kernel/runtime_library.h"
#include "guest/platform/os.h"
#include "guest/sound/sound_archive.h"
#include "guest/sound/sound_interface.h"
#include "guest/sound/sound_manager.h"

#include <cstring>

constexpr Text kArchivePath{0x8023C690};
constexpr Text kArchiveName{0x8023C6A8};

struct SoundFileEntry {
    Ptr<const char> path;  // null ends the table
    Ptr<const char> name;
};
constexpr Table<SoundFileEntry> kSoundFiles{0x8023C5F8};

constexpr Global<SoundFileMap> sound_file_map{0x802D62E8};

GUEST_FUNCTION(8000DDA0, sound_file_map_static_init)
void sound_file_map_static_init() {
    sound_file_map->construct();
    __register_global_object(&sound_file_map);
}

// Copies the file into the second memory, where it stays. Without it the sounds that need it are missing.
static void keep_file(const char* path, const char* name) {
    LoadedFile file(path);
    // The name is looked up before anything is allocated, so a second entry under the same name
    // keeps the first copy and costs no memory.
    if (!file.data() || sound_file_map->find(name)) return;
    void* copy = heap_b_alloc(file.size());
    if (!copy) return OSReport("no memory for the sound file %s", path);
    std::memcpy(copy, file.data(), file.size());
    // Entered only once the copy is complete, so this function never adds a record without data.
    sound_file_map.get()[name] = {name, static_cast<u8*>(copy), file.size()};
}

GUEST_FUNCTION(8000C740, sound_load_data)
s32 sound_load_data(SoundInterface* sound) {
    keep_file(kArchivePath, kArchiveName);
    for (const SoundFileEntry* file = kSoundFiles.begin(); file->path; ++file) keep_file(file->path, file->name);
    sound_manager_setup(sound->manager, &sound_file_map, kArchiveName);
    return 1;
}
