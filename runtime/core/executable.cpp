#include "executable.h"

#include "files.h"
#include "log.h"

#include <algorithm>
#include <cstring>

namespace {

struct DolHeader {
    be_u32 offset[18];  // 7 of text, 11 of data
    be_u32 address[18];
    be_u32 size[18];
    be_u32 bss_address, bss_size, entry_point;
    u8 unused[28];
};
static_assert(sizeof(DolHeader) == 0x100);

constexpr Address kInitialisers = 0x80230320, kInitialisersEnd = 0x802304C0;

// No copy runs without these functions, so a right one is never refused. The first two stand among the initialisers,
// the third in a virtual table. Other editions of the game have the functions or the data elsewhere.
constexpr Address kListSoundFiles = 0x8000DDA0, kOpenArchives = 0x800A8030, kRunTasks = 0x800BA4F0;
constexpr Constant<u32> kTaskListSlot{0x8029ED3C};

// The last that the program reads of each further stretch of the game's data.
constexpr Address kLastData[] = {0x802319B0, 0x802CCD40, 0x80399450, 0x8039D2EC};

constexpr u32 kFirstStackSize = 256 << 10;
Address program_end;

bool is_right_edition() {
    auto table = static_initialisers();
    auto holds = [&](Address function) { return std::find(table.begin(), table.end(), function) != table.end(); };
    return holds(kListSoundFiles) && holds(kOpenArchives) && kTaskListSlot == kRunTasks;
}

}  // namespace

void executable_load(const std::string& path) {
    std::string image = read_host_file(path);
    if (image.size() < sizeof(DolHeader))
        fail(kStartFailure, "[setup] %s is too short for a game executable", path.c_str());
    DolHeader header;
    std::memcpy(&header, image.data(), sizeof header);

    Address bss_end = header.bss_address + header.bss_size;
    if (header.bss_size &&
        (!memory_contains(header.bss_address, header.bss_size) || bss_end > kFirstStack - kFirstStackSize))
        fail(kStartFailure, "[setup] %s is damaged: its bss section lies outside memory", path.c_str());
    if (header.bss_size) std::memset(at(header.bss_address), 0, header.bss_size);
    program_end = std::max(bss_end, kMem1 + 0x4000);

    for (int i = 0; i < 18; ++i) {
        u64 offset = header.offset[i], size = header.size[i];
        Address address = header.address[i];
        if (!size) continue;
        if (offset + size > image.size())
            fail(kStartFailure, "[setup] %s is damaged: section %d ends beyond the file", path.c_str(), i);
        if (address < kMem1 || address + size > kFirstStack - kFirstStackSize)
            fail(kStartFailure, "[setup] %s is damaged: section %d lies outside memory", path.c_str(), i);
        std::memcpy(at(address), image.data() + offset, size);
        program_end = std::max(program_end, Address(address + size));
    }

    if (!is_right_edition())
        fail(kStartFailure, "[setup] %s is from another edition of the game, or damaged: this program can't play it",
             path.c_str());
    for (Address place : kLastData) {
        bool held = false;
        for (int i = 0; i < 18; ++i) held |= place - header.address[i] < header.size[i];
        if (!held) fail(kStartFailure, "[setup] %s is damaged: it lacks the game's data at %08X", path.c_str(), place);
    }
}

std::span<const be_u32> static_initialisers() {
    auto *first = at<be_u32>(kInitialisers), *end = at<be_u32>(kInitialisersEnd);
    return {first, std::find(first, end, 0u)};  // 0 ends them, or the data that follows
}

Arena arena_mem1() { return {(program_end + 31) & ~31u, kFirstStack - kFirstStackSize}; }
Arena arena_mem2() { return {kMem2, kMem2 + kMem2Size}; }
