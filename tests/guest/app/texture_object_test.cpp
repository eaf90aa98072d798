#include "guest/app/video_system.h"
#include "guest/data/file_cache.h"
#include "guest/data/palette_manager.h"
#include "guest/kernel/heap.h"
#include "guest/platform/tpl.h"

#include <gtest/gtest.h>

#include <random>

namespace {

using File = std::vector<u8>;

SourceColour colour_of(u32 number) { return {u8(number * 7 + 0x12), u8(number * 5 + 0x34), u8(number * 3 + 0x56)}; }

void put_little_endian(File& file, std::size_t at, u32 value) {
    for (int i = 0; i < 4; ++i) file[at + i] = u8(value >> 8 * i);
}

u32 number_at(u32 x, u32 y, u32 colours) { return (x + 3 * y) % colours; }

// A bitmap file whose pixel at (x, y), counted from the top, has the colour number_at(x, y). 0 colours means all.
File bitmap(u32 width, u32 height, u32 bits, u32 colours = 0) {
    File file(54);
    put_little_endian(file, 18, width);
    put_little_endian(file, 22, height);
    put_little_endian(file, 28, bits);
    put_little_endian(file, 46, colours);
    u32 count = colours ? colours : bits == 4 ? 16 : 256;
    for (u32 i = 0; i < count && bits != 24; ++i) {
        SourceColour c = colour_of(i);
        file.insert(file.end(), {c.blue, c.green, c.red, 0});
    }
    for (u32 y = height; y-- > 0;) {
        for (u32 x = 0; x < width; ++x) {
            u32 number = number_at(x, y, count);
            SourceColour c = colour_of(number);
            if (bits == 24) file.insert(file.end(), {c.blue, c.green, c.red});
            else if (bits == 8 || x % 2 == 0) file.push_back(u8(bits == 8 ? number : number << 4));
            else file.back() |= number;
        }
    }
    return file;
}

class TextureObjects : public testing::Test {
protected:
    void SetUp() override {
        before = video_system;
        video = static_cast<VideoSystem*>(game_new(sizeof(VideoSystem)));
        video_system = video;
    }
    void TearDown() override {
        for (TextureSlot& slot : video->texture_slots) slot.clear();
        EXPECT_EQ(video->tlut_regions_in_use, 0);
        game_delete(video);
        video_system = before;
    }

    // The file ends where mapped memory ends, so that reading past it can't go unseen.
    static u8* guest_copy(const File& file) {
        u8* copy = at<u8>(Address(kLockedCache + kLockedCacheSize - file.size()));
        std::copy(file.begin(), file.end(), copy);
        return copy;
    }
    TextureSlot& load(const File& file, u32 tlut_format) {
        video->load_texture_data(3, guest_copy(file), tlut_format);
        return video->texture_slots[3];
    }

    VideoSystem* before;
    VideoSystem* video;
};

std::vector<u32> decoded(TextureObject* texture) {
    std::vector<u32> texels(texture->width * texture->height);
    decode_texture(texture->tex_obj.format, texture->width, texture->height, texture->pixels, texels.data());
    return texels;
}

}  // namespace

TEST_F(TextureObjects, BitmapsBecomeTexturesThatShowTheSamePicture) {
    struct Case {
        u32 width, height, bits, colours, expand;
        u32 format;
    };
    for (Case c : {Case{16, 8, 4, 0, 0, kGXC4}, Case{24, 16, 4, 5, 0, kGXC4}, Case{16, 12, 4, 0, 0, kGXC4},
                   Case{32, 12, 8, 0, 0, kGXC8}, Case{8, 4, 8, 100, 0, kGXC8}, Case{8, 6, 8, 0, 0, kGXC8},
                   Case{12, 8, 24, 0, 0, kGXRGB565}, Case{12, 5, 24, 0, 1, kGXRGB565}, Case{20, 4, 4, 0, 1, kGXRGBA8},
                   Case{4, 13, 8, 9, 1, kGXRGBA8}}) {
        SCOPED_TRACE(testing::Message() << c.width << " x " << c.height << ", " << c.bits << " bits, " << c.expand);
        File file = bitmap(c.width, c.height, c.bits, c.colours);
        auto* texture = static_cast<TextureObject*>(game_new(sizeof(TextureObject)));
        texture->construct_empty()->decode_bmp(guest_copy(file), u32(file.size()), kGXTlutRGB5A3, c.expand);
        ASSERT_TRUE(texture->pixels);
        ASSERT_EQ(texture->tex_obj.format, c.format);
        EXPECT_EQ(texture->tex_obj.wrap_s, (c.width & (c.width - 1)) == 0 ? kGXRepeat : kGXClamp);
        std::vector<u32> texels = decoded(texture);
        for (u32 i = 0; i < texels.size(); ++i) {
            u32 number = number_at(i % c.width, i / c.width, c.colours ? c.colours : c.bits == 4 ? 16 : 256);
            SourceColour colour = colour_of(number);
            u32 direct = 0xFF000000 | colour.blue << 16 | colour.green << 8 | colour.red;
            if (c.format == kGXRGB565) ASSERT_EQ(texels[i] & 0xF8FCF8, direct & 0xF8FCF8) << i;
            else ASSERT_EQ(texels[i], c.format == kGXRGBA8 ? direct : number) << i;
        }
        texture->destroy(1);
    }
}

TEST_F(TextureObjects, PalettesFollowTheirFormat) {
    File file = bitmap(8, 4, 8, 4);
    SourceColour colours[] = {{0x12, 0x34, 0x56}, {0x12, 0x34, 0x56}, {255, 255, 255}, {0, 0, 0}};
    std::copy_n(&colours[0].blue, sizeof colours, file.begin() + 54);
    struct Case {
        u32 format;
        std::vector<u16> entries;
    };
    for (const Case& c : {Case{kGXTlutIA8, {0, 0x3AFF, 0xFFFF, 0x00FF, 0}},
                          {kGXTlutRGB565, {0x51A2, 0x51A2, 0xFFFF, 0, 0}},
                          {kGXTlutRGB5A3, {0, 0xA8C2, 0xFFFF, 0x8000, 0}}}) {
        TextureObject* texture = load(file, c.format).texture;
        ASSERT_TRUE(texture);
        for (u32 i = 0; i < 5; ++i) EXPECT_EQ(texture->palette[i], c.entries[i]) << c.format << ": " << i;
    }
}

TEST_F(TextureObjects, APaletteIsLoadedWhenItsAddressChanges) {
    TextureObject* texture = load(bitmap(8, 4, 8), kGXTlutRGB5A3).texture;
    u16 own = texture->palette[5];
    auto* glow = static_cast<be_u16*>(game_new_array(512));
    glow[5] = 0x8001;
    EXPECT_EQ(texture->select_palette(glow), 1);
    EXPECT_EQ(texture->palette[5], 0x8001);
    glow[5] = 0x8002;
    texture->select_palette(glow);
    EXPECT_EQ(texture->palette[5], 0x8001);
    texture->select_palette(nullptr);
    EXPECT_EQ(texture->palette[5], own);
    texture->select_palette(glow);
    EXPECT_EQ(texture->palette[5], 0x8002);
    game_delete_array(glow);

    video->create_texture_target(4, {640, 480}, kGXRGBA8);
    EXPECT_EQ(video->texture_slots[4].texture->select_palette(nullptr), 0);
}

TEST_F(TextureObjects, ASlotThatCannotBeLoadedIsEmpty) {
    load(bitmap(8, 4, 8), 0);
    EXPECT_EQ(video->tlut_regions_in_use, 1);
    TextureSlot& slot = load(bitmap(8, 4, 16), 0);
    EXPECT_FALSE(slot.texture);
    EXPECT_FALSE(slot.tex_obj);
    EXPECT_EQ(video->tlut_regions_in_use, 0);
    video->load_texture_data(32, guest_copy(bitmap(8, 4, 8)), 0);  // there is no such slot
    video->create_texture_target(0xFFFFFFFF, {640, 480}, kGXRGBA8);
}

// Each file is a sound one with some of its bytes changed or its end cut off.
TEST_F(TextureObjects, DamagedBitmapsHarmNothing) {
    std::mt19937 random(1);
    const File sound[] = {bitmap(16, 16, 4), bitmap(16, 16, 8), bitmap(16, 16, 24), bitmap(16, 16, 8, 7)};
    const u32 values[] = {0, 1, 4, 7, 8, 16, 24, 32, 257, 1024, 1032, 0x10000, 0x7FFFFFF8, 0x80000000, 0xFFFFFFF8};
    auto* neighbour = static_cast<u8*>(game_new_array(64));
    int accepted = 0;
    for (int i = 0; i < 20000; ++i) {
        File file = sound[random() % std::size(sound)];
        for (u32 field : {18, 22, 28, 46})
            if (random() % 4 == 0) put_little_endian(file, field, values[random() % std::size(values)]);
        if (random() % 4 == 0) file.resize(random() % file.size());
        auto* texture = static_cast<TextureObject*>(game_new(sizeof(TextureObject)));
        texture->construct_empty()->decode_bmp(guest_copy(file), u32(file.size()), random() % 4, random() % 2);
        if (texture->pixels) {
            ++accepted;
            EXPECT_TRUE(texture->width <= 1024 && texture->height <= 1024);
            decoded(texture);
        }
        texture->destroy(1);
    }
    EXPECT_GT(accepted, 1000);
    for (u32 i = 0; i < 64; ++i) EXPECT_EQ(neighbour[i], 0);
    game_delete_array(neighbour);
}

// Two images of 8 x 4 texels, the second with a palette.
TEST_F(TextureObjects, TextureFilesAreBoundOrRefused) {
    struct File {
        TplFile head;
        TplDescriptor descriptors[2];
        TplImage images[2];
        TplPalette palette;
        u8 texels[2][32];
        be_u16 colours[4];
    };
    auto* file = static_cast<File*>(game_new_array(sizeof(File)));
    auto offset = [&](auto& part) { return u32(reinterpret_cast<u8*>(&part) - reinterpret_cast<u8*>(file)); };
    auto restore = [&] {
        file->head.version = 2142000, file->head.count = 2;
        file->head.descriptors.address = offset(file->descriptors);
        for (u32 i = 0; i < 2; ++i) {
            file->descriptors[i].image.address = offset(file->images[i]);
            file->images[i] = {4, 8, i ? kGXC8 : kGXI8};
            file->images[i].texels.address = offset(file->texels[i]);
        }
        file->descriptors[1].palette.address = offset(file->palette);
        file->palette = {4, kGXTlutRGB565};
        file->palette.colors.address = offset(file->colours);
        file->texels[1][9] = 77;
    };
    file_cache = create<FileCache>();
    FileCache::File& cached = file_cache->files["some.tpl"];
    cached.data = reinterpret_cast<u8*>(file);
    auto load = [&](u32 size, u32 index) {
        cached.size = size;
        video->load_tpl_texture(3, "some.tpl", index);
        return &*video->texture_slots[3].texture;
    };

    restore();
    TextureObject* texture = load(sizeof(File), 3);  // counts on from the start
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->width, 8);
    EXPECT_EQ(static_cast<const u8*>(+texture->tex_obj.texels)[9], 77);

    std::mt19937 random(1);
    const u32 values[] = {0, 1, 3, 40, 0x1000, 0x00040008, 0x04000400, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 0xFFFFFFE0};
    u32 accepted = 0;
    for (int i = 0; i < 4000; ++i) {
        restore();
        auto* words = reinterpret_cast<be_u32*>(file);
        for (int changes = random() % 3; changes >= 0; --changes) {
            words[random() % (offset(file->texels) / 4)] = values[random() % std::size(values)];
        }
        if (!load(random() % 4 ? sizeof(File) : random() % sizeof(File), random() % 3)) continue;
        ++accepted;
        const GXTexObj& object = video->texture_slots[3].texture->tex_obj;
        Address pixels = address_of(video->texture_slots[3].texture->pixels), texels = address_of(object.texels);
        ASSERT_GE(texels, pixels);
        ASSERT_LE(texels + texture_bytes(object.format, object.width, object.height), pixels + sizeof(File));
    }
    EXPECT_GT(accepted, 100u);
    file_cache = nullptr;
}
