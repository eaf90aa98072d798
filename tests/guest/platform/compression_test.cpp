#include "guest/platform/compression.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>
#include <string>
#include <sys/mman.h>

namespace {

std::mt19937 generator(1);

// Bytes that end where no memory follows: one step further ends the program.
class Fenced {
public:
    explicit Fenced(std::size_t size_) : size(size_) {
        pages =
            static_cast<u8*>(mmap(nullptr, room() + kPage, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0));
        mprotect(pages + room(), kPage, PROT_NONE);
    }
    explicit Fenced(const std::string& bytes) : Fenced(bytes.size()) { std::memcpy(data(), bytes.data(), size); }
    ~Fenced() { munmap(pages, room() + kPage); }
    Fenced(const Fenced&) = delete;

    u8* data() { return pages + room() - size; }
    std::string text() { return {reinterpret_cast<char*>(data()), size}; }

    const std::size_t size;

private:
    static constexpr std::size_t kPage = 4096;
    std::size_t room() const { return (size + kPage - 1) / kPage * kPage; }
    u8* pages;
};

std::string recorded_play(u32 frames) {  // buttons are held for a while
    std::string bytes;
    while (bytes.size() < frames) bytes.append(generator() % 30 + 1, char(1 << generator() % 6));
    return bytes.substr(0, frames);
}

std::string noise(u32 size) {
    std::string bytes(size, 0);
    for (char& c : bytes) c = char(generator());
    return bytes;
}

std::string pack(const std::string& bytes) {
    Fenced source(bytes), target(bytes.size());
    u32 size = lz_compress(source.data(), u32(source.size), target.data());
    return target.text().substr(0, size);
}

using Unpacker = bool (*)(const void*, u32, void*, u32);

std::string unpack(Unpacker unpacker, const std::string& block) {
    Fenced source(block), target(compressed_size_from_header(block.data(), u32(block.size())));
    bool good = unpacker(source.data(), u32(source.size), target.data(), u32(target.size));
    return good ? target.text() : "damaged";
}

std::string block(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

// clang-format off
const std::string kHuffmanBlock = block({
    0x28, 5, 0, 0,                 // "abaca": five symbols of eight bits
    2, 0x80, 'a', 0xC0, 'b', 'c',  // a is 0, b is 10, c is 11
    0, 0, 0, 0b01001100,
});
// clang-format on

}  // namespace

TEST(Compression, ReadsEveryFormOfACopy) {
    EXPECT_EQ(unpack(lz_uncompress, block({0x10, 7, 0, 0, 0x20, 'a', 'b', 0x20, 1})), "abababa");
    EXPECT_EQ(unpack(lz_uncompress, block({0x11, 6, 0, 0, 0x40, 'a', 0x40, 0})), "aaaaaa");
    EXPECT_EQ(unpack(lz_uncompress, block({0x11, 21, 0, 0, 0x40, 'a', 0x00, 0x30, 0})), std::string(21, 'a'));
    EXPECT_EQ(unpack(lz_uncompress, block({0x11, 0x15, 1, 0, 0x40, 'a', 0x10, 0x00, 0x30, 0})), std::string(277, 'a'));
    EXPECT_EQ(unpack(lz_uncompress, block({0x11, 0, 0, 0, 3, 0, 0, 0, 0x40, 'a', 0xF0, 0})), "aaa")
        << "a long header, a cut copy";
}

TEST(Compression, ReadsHuffmanBlocks) {
    EXPECT_EQ(unpack(huffman_uncompress, kHuffmanBlock), "abaca");
    EXPECT_EQ(unpack(huffman_uncompress, block({0x24, 2, 0, 0, 1, 0xC0, 1, 6, 0, 0, 0, 0b01100000})), "\x61\x16");
}

TEST(Compression, PacksWhatItUnpacks) {
    std::string text;
    while (text.size() < 50000) text += "stage " + std::to_string(generator() % 50) + " = boss, \"music\"\r\n";
    for (const std::string& bytes :
         {std::string(16, 'a'), std::string(100000, 'a'), std::string("abcabcabcabcabcabcabcabcabcabc"), text,
          recorded_play(200000), noise(3000) + std::string(70000, 0) + noise(3000), std::string(17 << 20, 'x')}) {
        std::string packed = pack(bytes);
        EXPECT_LT(packed.size(), bytes.size());
        ASSERT_EQ(unpack(lz_uncompress, packed), bytes);
    }
    for (const std::string& bytes : {std::string(), std::string("aaaa"), noise(5000)}) EXPECT_EQ(pack(bytes), "");
}

// Each damaged block either unpacks to something or is refused; nothing outside the two buffers is touched.
TEST(Compression, DamagedBlocksDoNoHarm) {
    std::string packed = pack(recorded_play(3000) + noise(100) + std::string(500, 'x'));
    struct Case {
        Unpacker unpacker;
        std::string block;
    };
    for (const auto& [unpacker, whole] : {Case{lz_uncompress, packed}, Case{huffman_uncompress, kHuffmanBlock}}) {
        for (std::size_t size = 0; size < whole.size(); ++size)
            EXPECT_EQ(unpack(unpacker, whole.substr(0, size)), "damaged") << size;
        for (std::size_t bit = 0; bit < 8 * whole.size(); ++bit) {
            std::string flipped = whole;
            flipped[bit / 8] ^= char(1 << bit % 8);
            unpack(unpacker, flipped);
        }
        for (int i = 0; i < 3000; ++i) unpack(unpacker, whole.substr(0, 4) + noise(generator() % 300));
    }
}

TEST(Compression, FillsWhatADamagedBlockLeavesOut) {
    std::string cut = block({0x11, 6, 0, 0, 0x40, 'a'});
    Fenced target(std::string(6, '?'));
    EXPECT_FALSE(lz_uncompress(cut.data(), u32(cut.size()), target.data(), 6));
    EXPECT_EQ(target.text(), std::string("a\0\0\0\0\0", 6));
    EXPECT_EQ(compressed_size_from_header("\x11\xFF\xFF\xFF", 4), 0u) << "no four bytes hold that much";
}
