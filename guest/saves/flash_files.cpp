#include "guest/saves/flash_files.h"

#include "guest/kernel/power.h"
#include "guest/platform/nand.h"

#include <cstring>
#include <vector>

namespace {

constexpr Global<Ptr<const char>> banner_name{0x803993F4};
constexpr Text kFileReport{0x8029F030}, kLengthReport{0x8029F050}, kBannerReport{0x8029F070}, kDamageReport{0x8029F084};
constexpr Text kSpaceReport{0x8029F0A0};

constexpr u8 kOwnerOnly = 0x30;

struct NandGuard {
    NandGuard() { nand_lock(); }
    ~NandGuard() { nand_unlock(); }
    static void nand_lock() { OSLockMutex(&nand_mutex); }
    static void nand_unlock() { OSUnlockMutex(&nand_mutex); }
};

u32 blocks_of(const SaveFileRecord& file) { return (file.size + 0x3FFF) >> 14; }

bool is_banner(SaveCatalog* catalog, const SaveFileRecord& file) { return &file == &catalog->files.back(); }

// The banner comes last. A second check finds it there already.
void add_banner(SaveCatalog* catalog) {
    const char* name = banner_name.get();
    if (!catalog->files.empty() && catalog->files.back().name == name) return;
    catalog->files.push_back({name, SaveCatalog::kBannerSize, SaveCatalog::kBannerSize, kWhole, kOwnerOnly});
}

// -> whether the check can go on.
bool check_contents(SaveCatalog* catalog, SaveFileRecord& record, NANDFileInfo* file) {
    std::vector<u8> contents(record.rounded_size);
    catalog->result = nand_lib_read(file, contents.data(), u32(contents.size()));
    if (catalog->result == kNandDamaged) {
        OSReport(kDamageReport);
        record.status = kDamaged;
        return true;
    }
    if (catalog->result != s32(contents.size())) return false;
    if (is_banner(catalog, record) && std::memcmp(contents.data(), catalog->banner, SaveCatalog::kBannerSize) != 0) {
        OSReport(kBannerReport);
        record.status = kDamaged;
    }
    return true;
}

bool check_file(SaveCatalog* catalog, u32 number) {
    SaveFileRecord& record = catalog->files[number];
    record.status = kWhole;
    NANDFileInfo file;
    catalog->result = NANDOpen(record.name.c_str(), &file);
    if (catalog->result == kNandNoFile) return record.status = kMissing, true;
    if (catalog->result != kNandOk) return false;

    u32 length = 0;
    catalog->result = nand_lib_get_length(&file, &length);
    if (catalog->result != kNandOk) return false;
    if (length != record.rounded_size) {
        OSReport(kLengthReport, number);
        record.status = kDamaged;
    } else if (!check_contents(catalog, record, &file)) {
        return false;
    }
    // Nobody sees the banner here, so another one needs no question: it is made anew.
    if (is_banner(catalog, record) && record.status == kDamaged) record.status = kMissing;
    catalog->result = NANDClose(&file);
    return catalog->result == kNandOk;
}

// The new contents take the old ones' place only when all of them are written.
bool replace_contents(SaveCatalog* catalog, SaveFileRecord& record, const void* source, u32 size) {
    std::vector<u8> contents(record.rounded_size);
    std::memcpy(contents.data(), source, size);
    NANDFileInfo file;
    catalog->result = NANDSimpleSafeOpen(record.name.c_str(), &file, kNandWrite);
    if (catalog->result != kNandOk) return false;
    catalog->result = nand_lib_write(&file, contents.data(), u32(contents.size()));
    if (catalog->result != s32(contents.size())) {
        NANDSimpleSafeCancel(&file);
        return false;
    }
    catalog->result = NANDSimpleSafeClose(&file);
    return catalog->result == kNandOk;
}

}  // namespace

GUEST_FUNCTION(800C24D0, NandGuard::nand_lock)
GUEST_FUNCTION(800C2510, NandGuard::nand_unlock)

GUEST_FUNCTION(800BE2E0, nand_read_verify)
u32 nand_read_verify(SaveCatalog* catalog) {
    NandGuard guard;
    add_banner(catalog);
    for (const SaveFileRecord& file : catalog->files) OSReport(kFileReport, file.name, blocks_of(file));
    for (u32 number : times(catalog->files.size()))
        if (!check_file(catalog, number)) return 0;
    return 1;
}

GUEST_FUNCTION(800BEC90, nand_safe_write)
u32 nand_safe_write(SaveCatalog* catalog) {
    NandGuard guard;
    for (SaveFileRecord& record : catalog->files) {
        if (record.status != kMissing) continue;
        catalog->result = nand_lib_create_file(record.name.c_str());
        if (catalog->result != kNandOk) return 0;
        u32 size = is_banner(catalog, record) ? SaveCatalog::kBannerSize : 0;  // the others begin as zeros
        if (!replace_contents(catalog, record, catalog->banner, size)) return 0;
        record.status = kWhole;
    }
    return 1;
}

GUEST_FUNCTION(800BEF70, nand_read_file)
u32 nand_read_file(SaveCatalog* catalog, u32 number, void* target) {
    NandGuard guard;
    SaveFileRecord& record = catalog->files[number];
    std::vector<u8> contents(record.rounded_size);
    NANDFileInfo file;
    catalog->result = NANDSimpleSafeOpen(record.name.c_str(), &file, kNandRead);
    if (catalog->result != kNandOk) return 0;
    catalog->result = nand_lib_read(&file, contents.data(), u32(contents.size()));
    if (catalog->result != s32(contents.size())) {
        NANDSimpleSafeCancel(&file);
        if (catalog->result != kNandDamaged) return 0;
        record.status = kDamaged;
        return 1;
    }
    std::memcpy(target, contents.data(), record.size);
    catalog->result = NANDSimpleSafeClose(&file);
    return catalog->result == kNandOk;
}

GUEST_FUNCTION(800BF190, nand_write_file)
u32 nand_write_file(SaveCatalog* catalog, u32 number, const void* source) {
    NandGuard guard;
    SaveFileRecord& record = catalog->files[number];
    if (record.status == kTakenInPart) {
        catalog->result = nand_lib_keep(record.name.c_str());
        if (catalog->result != kNandOk && catalog->result != kNandNoFile) return 0;
        record.status = kWhole;
    }
    if (!replace_contents(catalog, record, source, record.size)) return 0;
    record.unsaved = 0;
    return 1;
}

u32 nand_delete_damaged(SaveCatalog* catalog) {
    NandGuard guard;
    for (SaveFileRecord& record : catalog->files) {
        if (record.status != kDamaged) continue;
        catalog->result = nand_lib_delete(record.name.c_str());
        if (catalog->result != kNandOk) return 0;
        record.status = kMissing;
    }
    return 1;
}

GUEST_FUNCTION(800BEB40, nand_free_space_check)
u32 nand_free_space_check(SaveCatalog* catalog, SpaceNeeded* space) {
    NandGuard guard;
    space->blocks = space->files = 0;
    u32 free_blocks = 0, free_files = 0;
    catalog->result = nand_lib_check_space(&free_blocks, &free_files);
    if (catalog->result != kNandOk) return 0;
    for (const SaveFileRecord& record : catalog->files) {
        if (record.status != kMissing) continue;
        space->blocks += blocks_of(record);
        ++space->files;
    }
    OSReport(kSpaceReport, u32(space->blocks), u32(space->files));
    space->lacking_blocks = free_blocks < space->blocks ? space->blocks - free_blocks : 0;
    space->lacking_files = free_files < space->files ? space->files - free_files : 0;
    return 1;
}
