/*
 * Serves a sound archive, and files that belong to it, from memory that already holds them.
 * set_file_map must come first, because setup and open_ext_stream look files up by name in that
 * map. setup then points the archive at its bytes and has the header and info read, on which
 * locate and open_stream rely. Streams are built in a buffer of the caller and merely point at the
 * file's bytes, so both must outlive their use.
 */
#include "guest/sound/sound_archive.h"

#include "guest/platform/os.h"

#include <algorithm>
#include <cstring>
#include <strings.h>

constexpr Text kSourceFile{0x802CCC08};
constexpr Text kNotFound{0x802CCC28};
constexpr Text kNoData{0x802CCC40};
constexpr Text kNotAligned{0x802CCC74};
constexpr Text kWrongOrigin{0x802CCCC8};

void PreloadedFileStream::construct(u8* file, u32 file_size, u32 begin, u32 length_) {
    vtable = kTable;
    flag = 0;
    word_12 = word_16 = 0;
    // begin is limited first so that file_size - begin can't wrap around. In a file of 100 bytes,
    // begin 80 with length 50 leaves 20, and begin 150 gives an empty stream.
    begin = std::min(begin, file_size);
    data = file + begin;
    length = std::min(length_, file_size - begin);
    position = 0;
}

GUEST_FUNCTION(801CCCA4, PreloadedFileStream::destroy)
GUEST_FUNCTION(801CCCE4, PreloadedFileStream::destroy)
GUEST_FUNCTION(801CCE54, PreloadedFileStream::destroy)
void* PreloadedFileStream::destroy(s32 flag) {
    // Only a positive flag gives back the memory. A stream from stream_in lies in the caller's
    // buffer, which isn't this function's to free.
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(801CCD24, PreloadedFileStream::close)
void PreloadedFileStream::close() {
    data = nullptr;
    // With a length of 0, read returns before it touches the null data.
    length = position = 0;
}

GUEST_FUNCTION(801CCD38, PreloadedFileStream::read)
u32 PreloadedFileStream::read(void* target, u32 count) {
    // seek sets no upper limit, so the position may lie past the end; the subtraction below would
    // then wrap around. At position 90 of 100, a request for 32 bytes gives 10.
    if (position >= length) return 0;
    count = std::min<u32>(count, length - position);
    std::memcpy(target, data + position, count);
    return count;
}

GUEST_FUNCTION(801CCD90, PreloadedFileStream::seek)
void PreloadedFileStream::seek(s32 offset, s32 origin) {
    switch (origin) {
    case kBegin: position = offset; break;
    case kCurrent: position += offset; break;
    // The offset counts back from the end: with length 100, an offset of 10 leads to 90.
    case kEnd: position = length - offset; break;
    default: OSPanic(kSourceFile, 263, kWrongOrigin);
    }
}

GUEST_FUNCTION(801CCE1C, PreloadedFileStream::size)
GUEST_FUNCTION(801CCE24, PreloadedFileStream::tell)

GUEST_FUNCTION(801CCE14, PreloadedFileStream::type_info)
void* PreloadedFileStream::type_info() { return at(0x8039B488); }

GUEST_FUNCTION(801CCDFC, PreloadedFileStream::yes)
GUEST_FUNCTION(801CCE04, PreloadedFileStream::yes)
GUEST_FUNCTION(801CCE0C, PreloadedFileStream::yes)
GUEST_FUNCTION(801CCE34, PreloadedFileStream::yes)
GUEST_FUNCTION(801CCE44, PreloadedFileStream::yes)
GUEST_FUNCTION(801CCE4C, PreloadedFileStream::yes)
GUEST_FUNCTION(801CCE2C, PreloadedFileStream::no)
GUEST_FUNCTION(801CCE3C, PreloadedFileStream::no)

GUEST_FUNCTION(801CBA38, PreloadedSoundArchive::construct)
void PreloadedSoundArchive::construct() {
    snd_archive_construct(this);
    data = nullptr;
    vtable = kTable;
    snd_archive_file_construct(&file_reader);
    file_map.construct();
}

GUEST_FUNCTION(801CBA9C, PreloadedSoundArchive::destroy)
void* PreloadedSoundArchive::destroy(s32 flag) {
    data = nullptr;
    snd_archive_reset(this);
    // The map is a member and goes with the archive's own memory, so -1 keeps it from being freed
    // by itself.
    file_map.destroy(-1);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(801CBE7C, PreloadedSoundArchive::set_file_map)
void PreloadedSoundArchive::set_file_map(SoundFileMap* files) {
    // Without this, names from an earlier map would remain and could still be found.
    file_map.clear();
    for (auto& [name, file] : *files) file_map[name] = file;
}

static const char* last_part(const char* path) {
    const char* slash = std::strrchr(path, '/');
    return slash ? slash + 1 : path;
}

// A path may stand in the map with the root before it, or in another folder if only one file has that name.
SoundFileRecord* PreloadedSoundArchive::find_file(const char* name) {
    // The exact path goes first, so that it wins over files of the same name in other folders.
    SoundFileRecord* file = file_map.find(name);
    if (!file) file = file_map.find(GameString(external_root) + name);
    if (file) return file;
    u32 count = 0;
    for (auto& [path, other] : file_map)
        if (strcasecmp(last_part(path.c_str()), last_part(name)) == 0) file = &other, ++count;
    // Folder and case are ignored in this last search, so "a/X.bin" fits "b/x.bin". With two such
    // files the choice would be a guess, and the result is null.
    if (count == 1) return file;
    OSReport(kNotFound, name);
    return nullptr;
}

GUEST_FUNCTION(801CC498, PreloadedSoundArchive::setup)
u32 PreloadedSoundArchive::setup(const char* name) {
    SoundFileRecord* file = find_file(name);
    if (!file) return 0;
    // An unknown name just returns 0, but a known file without data or off a 4-byte boundary stops
    // the program.
    if (!file->data) OSPanic(kSourceFile, 91, kNoData);
    if (file->data.address % 4) OSPanic(kSourceFile, 92, kNotAligned);
    data = file->data;
    // The header has to be read first: it supplies the info_offset and info_size that the last
    // call needs.
    snd_archive_file_read_header(&file_reader, file->name.c_str(), data, file->size);
    snd_archive_attach_reader(this, &file_reader);
    snd_archive_file_load_info(&file_reader, data + file_reader.info_offset, file_reader.info_size);
    return 1;
}

// Null for a file that the archive doesn't know, keeps elsewhere, or places outside of itself.
u8* PreloadedSoundArchive::locate(u32 file, be_u32 SoundGroupInfo::*group_offset, be_u32 SoundItemInfo::*item_offset) {
    SoundPosition position;
    SoundGroupInfo group;
    SoundItemInfo item;
    // Each lookup needs what the one before filled in: the file gives group and index, and these
    // give the item. The order must stay.
    if (!snd_archive_lookup_c(this, file, &position) || !snd_archive_lookup_a(this, position.group, &group) ||
        !snd_archive_lookup_b(this, position.group, position.index, &item) || group.external_path)
        return nullptr;
    // Added in 64 bits, because 0xFFFFFFF0 + 0x20 would wrap to 0x10 in 32 bits and pass the check
    // below.
    u64 offset = u64(group.*group_offset) + item.*item_offset;
    return offset < file_reader.image_size ? data + offset : nullptr;
}

GUEST_FUNCTION(801CC7D0, PreloadedSoundArchive::file_address)
u8* PreloadedSoundArchive::file_address(u32 file) {
    return locate(file, &SoundGroupInfo::data_offset, &SoundItemInfo::data_offset);
}

GUEST_FUNCTION(801CC880, PreloadedSoundArchive::wave_data_file_address)
u8* PreloadedSoundArchive::wave_data_file_address(u32 file) {
    return locate(file, &SoundGroupInfo::wave_offset, &SoundItemInfo::wave_offset);
}

static PreloadedFileStream* stream_in(void* buffer, u32 buffer_size, u8* file, u32 file_size, u32 begin, u32 length) {
    // The stream is built inside the buffer, so one that is missing or too small gives null.
    if (!buffer || buffer_size < sizeof(PreloadedFileStream)) return nullptr;
    auto* stream = static_cast<PreloadedFileStream*>(buffer);
    stream->construct(file, file_size, begin, length);
    return stream;
}

GUEST_FUNCTION(801CC930, PreloadedSoundArchive::open_stream)
PreloadedFileStream* PreloadedSoundArchive::open_stream(void* buffer, u32 buffer_size, u32 begin, u32 length) {
    // Until setup has succeeded data is null, and so is the result.
    return data ? stream_in(buffer, buffer_size, data, file_reader.image_size, begin, length) : nullptr;
}

GUEST_FUNCTION(801CC990, PreloadedSoundArchive::open_ext_stream)
PreloadedFileStream* PreloadedSoundArchive::open_ext_stream(void* buffer, u32 buffer_size, const char* path, u32 begin,
                                                            u32 length) {
    // The path is searched as in setup, so a file in another folder may serve if its name is
    // unique.
    SoundFileRecord* file = find_file(path);
    return file ? stream_in(buffer, buffer_size, file->data, file->size, begin, length) : nullptr;
}

GUEST_FUNCTION(801CCC9C, PreloadedSoundArchive::stream_buffer_size)
