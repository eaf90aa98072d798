#pragma once

#include "guest/kernel/map.h"
#include "guest/platform/sound.h"

// All sound files lie in memory, found by the name under which the sound library asks for them.
struct SoundFileRecord {
    GameString name;
    Ptr<u8> data;
    be_u32 size;
};
static_assert(sizeof(SoundFileRecord) == 20);

using SoundFileMap = GuestMap<GameString, SoundFileRecord>;
static_assert(sizeof(SoundFileMap) == 16);

// The sound library's view of a part of such a file. A read doesn't move the position.
struct PreloadedFileStream : SoundFileStream {
    static constexpr Address kTable = 0x802CCCE0;
    enum Origin { kBegin, kCurrent, kEnd };

    void construct(u8* file, u32 file_size, u32 begin, u32 length);
    void* destroy(s32 flag);

    void close();
    u32 read(void* target, u32 count);
    void seek(s32 offset, s32 origin);
    u32 size() { return length; }
    u32 tell() { return position; }
    void* type_info();
    u32 yes() { return 1; }  // answers to what the stream can do
    u32 no() { return 0; }
};
static_assert(sizeof(PreloadedFileStream) == 32);

// Serves the sound library from the files in memory.
struct PreloadedSoundArchive : SoundArchive {
    static constexpr Address kTable = 0x802CCD40;

    struct vt {
        using destroy = Slot<8, void*(s32 flag)>;
    };

    Ptr<u8> data;
    SoundArchiveFile file_reader;
    SoundFileMap file_map;

    void construct();
    void* destroy(s32 flag);
    void set_file_map(SoundFileMap* files);
    u32 setup(const char* name);  // -> 1, or 0 when there is no such file

    u8* file_address(u32 file);
    u8* wave_data_file_address(u32 file);
    PreloadedFileStream* open_stream(void* buffer, u32 buffer_size, u32 begin, u32 length);
    PreloadedFileStream* open_ext_stream(void* buffer, u32 buffer_size, const char* path, u32 begin, u32 length);
    u32 stream_buffer_size() { return sizeof(PreloadedFileStream); }

private:
    SoundFileRecord* find_file(const char* name);
    u8* locate(u32 file, be_u32 SoundGroupInfo::*group_offset, be_u32 SoundItemInfo::*item_offset);
};
static_assert(sizeof(PreloadedSoundArchive) == 352 && offsetof(PreloadedSoundArchive, file_map) == 336);
