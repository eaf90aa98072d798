#pragma once

#include "guest/platform/sound.h"
#include "guest/platform/sound_files.h"

#include <map>
#include <vector>

// Where the files of a sound archive lie.

SoundBytes image_of(SoundArchive* archive);
SoundBlock info_of(SoundArchive* archive);
const char* path_of(const SoundBlock& info, const SoundReference& reference);  // null: there is none

// Both parts go on to the end of what holds them.
struct ArchivedFile {
    SoundBytes data;
    SoundBytes waves;   // the samples that the data name, or an archive of them
    std::string fault;  // why there is no such file
};

// The game says where a file lies. Where nothing like it is found there, all that the archive says about it is tried.
class ArchivedFiles {
public:
    explicit ArchivedFiles(SoundArchive* archive) : archive(archive) {}
    const ArchivedFile& find(u32 number);  // throws Unreadable if there is none

private:
    struct Listed {
        const ArchiveGroup* group;
        const ArchiveItem* item;
    };

    ArchivedFile locate(u32 number);
    void list_items();
    void search(u32 number, ArchivedFile& file);
    std::vector<s64> bases(const ArchiveGroup& group, SoundBytes whole) const;
    SoundBytes external_file(const char* path);

    SoundArchive* archive;
    std::map<u32, ArchivedFile> found;
    std::map<std::string, SoundBytes> external;
    std::multimap<u32, Listed> items;  // by their file
    bool is_listed = false;
};
