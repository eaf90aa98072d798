#include "guest/platform/sound_places.h"

#include "runtime/core/threads.h"

#include <algorithm>
#include <cstring>

namespace {

// The game's archive answers where a file and its wave data lie, or 0, and opens files outside of it.
constexpr Address kFileAddress = 0x801CC7D0, kWaveDataAddress = 0x801CC880, kOpenFile = 0x801CC990;

constexpr u32 kMostItems = 1 << 16;

// Empty for a place outside.
SoundBytes from(SoundBytes bytes, s64 offset) {
    return offset >= 0 && u64(offset) < bytes.size() ? bytes.subspan(u64(offset)) : SoundBytes();
}

// Empty where the game knows no place.
SoundBytes told_place(SoundArchive* archive, Address question, u32 number) {
    auto* start = call_address<const u8*, SoundArchive*, u32>(question, archive, number);
    return start ? from(image_of(archive), start - image_of(archive).data()) : SoundBytes();
}

// Where the game looks for them. A file may be listed there without its samples, and with them elsewhere.
bool has_waves(SoundArchive* archive, u32 number) {
    SoundPosition position;
    SoundItemInfo item;
    return snd_archive_lookup_c(archive, number, &position) &&
           snd_archive_lookup_b(archive, position.group, position.index, &item) && item.wave_size;
}

}  // namespace

SoundBytes image_of(SoundArchive* archive) { return {+archive->reader->image, archive->reader->image_size}; }

SoundBlock info_of(SoundArchive* archive) {
    const SoundArchiveFile* file = archive->reader;
    if (!file || !file->info) throw Unreadable{"there is no archive"};
    return {{file->info + sizeof(SoundBlockHeader), file->info_size - sizeof(SoundBlockHeader)}};
}

// No text lies at the block's start, where its tables are listed.
const char* path_of(const SoundBlock& info, const SoundReference& reference) {
    if (reference.kind == SoundReference::kNone || reference.offset == 0) return nullptr;
    const char* start = &info.follow<char>(reference);
    if (!std::memchr(start, 0, info.bytes.size() - reference.offset)) throw Unreadable{"a path has no end"};
    return *start ? start : nullptr;
}

const ArchivedFile& ArchivedFiles::find(u32 number) {
    auto [known, is_new] = found.try_emplace(number);
    ArchivedFile& file = known->second;
    if (is_new) file = locate(number);
    if (!file.fault.empty()) throw Unreadable{file.fault};
    return file;
}

// A path may also be that of the file from which an archived one was made.
ArchivedFile ArchivedFiles::locate(u32 number) {
    const char* path = nullptr;
    is_readable([&] {
        SoundBlock info = info_of(archive);
        path = path_of(info, info.entry<ArchiveFile>(info.at<ArchiveInfo>(0).files, number).path);
    });
    if (path && !external_file(path).empty()) return {external_file(path)};
    ArchivedFile file{told_place(archive, kFileAddress, number), told_place(archive, kWaveDataAddress, number)};
    bool has_file = is_sound_file(file.data), names_waves = !has_file || sound_file_names_waves(file.data);
    if (names_waves && !(has_waves(archive, number) && match_waves(file.data, file.waves) != Match::kNo))
        is_readable([&] { search(number, file); });
    if (file.data.empty() || (sound_file_names_waves(file.data) && file.waves.empty()))
        file.fault = path ? std::string("there is no file ") + path
                          : "the archive doesn't hold its file " + std::to_string(number);
    return file;
}

void ArchivedFiles::list_items() {
    is_listed = true;
    SoundBlock info = info_of(archive);
    auto& groups = info.table(info.at<ArchiveInfo>(0).groups);
    for (u32 i = 0; i < groups.count; ++i)
        is_readable([&] {
            auto& group = info.follow<ArchiveGroup>(groups.entries[i]);
            auto& list = info.table(group.items);
            for (u32 k = 0; k < list.count && items.size() < kMostItems; ++k) {
                auto& item = info.follow<ArchiveItem>(list.entries[k]);
                items.insert({item.file, {&group, &item}});
            }
        });
}

// Empty if there is none.
SoundBytes ArchivedFiles::external_file(const char* path) {
    auto known = external.find(path);
    if (known != external.end()) return known->second;
    OnGuestStack<SoundFileStream> buffer;
    auto* stream = call_address<SoundFileStream*, SoundArchive*, void*, u32, const char*, u32, u32>(
        kOpenFile, archive, buffer.get(), sizeof(SoundFileStream), path, 0, ~0u);
    return external[path] = stream ? SoundBytes(+stream->data, u32(stream->length)) : SoundBytes();
}

// Offsets count from the archive's start or from its block of files. A file of its own may begin with the group.
std::vector<s64> ArchivedFiles::bases(const ArchiveGroup& group, SoundBytes whole) const {
    if (whole.data() != image_of(archive).data()) return {0, -s64(group.data_offset)};
    s64 content = sound_block(whole, sound_magic("FILE")).bytes.data() - whole.data();
    return {0, content, content - s64(sizeof(SoundBlockHeader))};
}

// Samples that are listed with their file are believed unless others lie there. Their places may also count from the
// group's, which they must prove. What isn't found stays as it was.
void ArchivedFiles::search(u32 number, ArchivedFile& file) {
    if (!is_listed) list_items();
    ArchivedFile better;
    Match best = Match::kNo;
    if (is_sound_file(file.data)) {
        better = file;
        if (match_waves(file.data, file.waves) == Match::kYes) best = Match::kYes;
    }
    auto try_waves = [&](SoundBytes place, Match least) {
        Match match = better.data.empty() ? Match::kNo : match_waves(better.data, place);
        if (match > best && match >= least) better.waves = place, best = match;
    };
    auto [first, last] = items.equal_range(number);
    for (auto listed = first; listed != last; ++listed) {
        auto& [group, item] = listed->second;
        SoundBytes whole = image_of(archive);
        if (const char* path = path_of(info_of(archive), group->path); path && !external_file(path).empty())
            whole = external_file(path);
        for (s64 base : bases(*group, whole)) {
            SoundBytes data = from(whole, base + group->data_offset + item->data_offset);
            bool is_here = is_sound_file(data) && SoundBlock{data}.at<SoundFileHeader>(0).size <= item->data_size;
            if (is_here && better.data.empty()) better.data = data;
            s64 waves = base + group->wave_offset;
            try_waves(from(whole, waves + item->wave_offset), is_here && item->wave_size ? Match::kMaybe : Match::kYes);
            try_waves(from(whole, waves), Match::kYes);
        }
    }
    if (!better.data.empty()) file = better;
}
