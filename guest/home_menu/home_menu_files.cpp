#include "guest/data/loaded_file.h"
#include "guest/home_menu/home_menu.h"
#include "guest/kernel/heap.h"
#include "guest/platform/compression.h"
#include "guest/platform/os.h"
#include "guest/platform/sc.h"

#include <cstring>
#include <string>

namespace {

constexpr Text kSourceFile{0x8023C874};
constexpr Text kAllocating{0x8023C1EC}, kReleasing{0x8023C1A8};
constexpr Text kCantOpen{0x80398620}, kCantRead{0x8023CA90};

constexpr Text kFolder{0x802305C0};  // of those files that lie in the archives, and of one more
constexpr Text kTexture{0x8023C8DC}, kFrenchSuffix{0x8023C8F0}, kSpanishSuffix{0x8023C904};
constexpr Text kSound{0x8023C918};
constexpr Text kPackedFile{0x8023CAC4}, kLooseFile{0x8023CAD8}, kSecondLooseFile{0x8023CAE8}, kPlainFile{0x8023CAFC};

struct LanguageFiles {
    char layout[24], second_layout[28];
};
constexpr Table<LanguageFiles> kLanguageFiles{0x8023C958};  // English first, which also serves the unknown languages

enum Language : u8 { kGerman = 2, kFrench = 3, kSpanish = 4, kDutch = 6 };

constexpr u32 kWorkSize = 0x80000, kSoundWorkSize = 0x18700;
constexpr Address kSoundCallback = 0x80010260;
constexpr Constant<f32> kFactor{0x8039B64C}, kUnit{0x8039B650};

s32 home_menu_sound_callback() { return 0; }

// A file of the menu, in memory that the menu keeps.
struct File {
    std::string name;
    u8* data;
    u32 size;
};

u8* allocate(u32 size) {
    OSReport(kAllocating);
    auto* block = static_cast<u8*>(heap_b_alloc((size + 31) & ~31u));
    if (!block) OSPanic(kSourceFile, __LINE__, "no memory for the HOME menu");
    return block;
}

void release(void* block) {
    OSReport(kReleasing);
    heap_b_free(block);
}

// Null where the folder lacks the file, as most do with those outside of the archives. LoadedFile reports it.
File load(std::string name) {
    LoadedFile file(name.c_str());
    if (!file.data()) return {std::move(name), nullptr, 0};
    u8* data = allocate(file.size());
    std::memcpy(data, file.data(), file.size());
    return {std::move(name), data, file.size()};
}

// A folder whose archives lack one of theirs isn't whole: the game stops.
File load(const ContentArchive& archive, std::string name) {
    ContentFile file;
    if (content_file_open(&archive, name.c_str(), &file) != 0) OSPanic(kSourceFile, 589, "%s %s", kCantOpen, name);
    u32 size = content_file_get_length(&file);
    u8* data = allocate(size);
    if (content_file_read(&file, data, size) < 0) OSPanic(kSourceFile, 602, "%s %s", kCantRead, name);
    content_file_close(&file);
    return {std::move(name), data, size};
}

// Nothing shows these files, so a damaged one is no reason to stop.
u8* unpack(const File& packed, decltype(lz_uncompress) uncompress) {
    if (!packed.data) return nullptr;
    u32 size = compressed_size_from_header(packed.data, packed.size);
    u8* data = size ? allocate(size) : nullptr;
    if (!data || !uncompress(packed.data, packed.size, data, size)) OSReport("%s is damaged", packed.name);
    release(packed.data);
    return data;
}

std::string in_folder(const char* name) { return std::string(kFolder) + name; }

}  // namespace

GUEST_FUNCTION(80010260, home_menu_sound_callback)

void HomeMenu::load_texture() {
    std::string name(kTexture);
    u8 language = u8(SCGetLanguage());
    if (language == kFrench) name += kFrenchSuffix;
    if (language == kSpanish) name += kSpanishSuffix;
    File file = load(name);
    if (!file.data) return;
    texture_file = reinterpret_cast<TplFile*>(file.data);
    texture_descriptor = tpl_bind(texture_file, file.size) ? tpl_get_descriptor(texture_file, 0) : nullptr;
    if (!texture_descriptor) return OSReport("%s is damaged", name);
    const TplImage& image = *texture_descriptor->image;
    texture_width = image.width, texture_height = image.height;
    texture_format = image.format, texture_image = image.texels;
}

void HomeMenu::load_sound() {
    sound_data = unpack(load(std::string(kSound)), huffman_uncompress);
    sound_work = allocate(kSoundWorkSize);
}

GUEST_FUNCTION(8000FC20, HomeMenu::load_resources)
void HomeMenu::load_resources(HomeMenuData* data, HomeMenuSubLayout* second_layout) {
    data->language = SCGetLanguage();
    u8 language = u8(data->language);
    const LanguageFiles& names = kLanguageFiles[language >= kGerman && language <= kDutch ? language - 1u : 0u];
    data->files[0] = unpack(load(archive_3, in_folder(names.layout)), lz_uncompress);
    second_layout->files[0] = unpack(load(archive_5, in_folder(names.second_layout)), lz_uncompress);
    data->files[1] = unpack(load(archive_3, in_folder(kPackedFile)), huffman_uncompress);
    data->files[2] = load(in_folder(kLooseFile)).data;
    second_layout->files[1] = load(std::string(kSecondLooseFile)).data;
    File plain = load(archive_3, in_folder(kPlainFile));
    data->files[3] = plain.data;
    data->last_file_size = plain.size;
    data->sound_callback = kSoundCallback;
    data->factors[1] = kFactor;
    data->factors[0] = data->factors[2] = kUnit;
    data->work = allocate(kWorkSize);
    data->work_size = kWorkSize;
}

void HomeMenu::release_files() {
    for (u8* block :
         {+sound_work, +data.work, +data.files[0], +data.files[1], +data.files[2], +data.files[3],
          +second_layout.files[0], +second_layout.files[1], reinterpret_cast<u8*>(+texture_file), +sound_data})
        release(block);
}
