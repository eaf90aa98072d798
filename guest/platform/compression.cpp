/*
 * Unpacks the console's LZ and Huffman blocks and packs LZ ones. Unpacking goes through unpack,
 * which reads the header into a Block, narrows the Output to the stated size and runs one of the
 * two codings; these check what is left of the input before they read and end when the Output is
 * full. Packing goes the other way: Matcher finds earlier copies, put_copy writes them in the form
 * that copy_item reads, and lz_compress puts eight items under each flag byte.
 */
#include "guest/platform/compression.h"

#include "runtime/core/memory.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace {

// The header: the type in the first byte, then the unpacked size; where that is 0, in the next word.
struct Block {
    u8 type = 0;
    u32 unpacked = 0;
    const u8 *next, *end;  // what follows the header; next is null when there is no whole header

    // The bytes 11 00 01 00 give type 0x11 and size 256. A size of 0 there makes the header eight
    // bytes long. Whether the header was whole shows in next alone, since type and unpacked may be
    // set even when it wasn't.
    Block(const void* block, u32 size) : next(static_cast<const u8*>(block)), end(next + size) {
        if (size >= 4) {
            type = next[0];
            unpacked = little_endian(next) >> 8;
            u32 header = unpacked ? 4 : 8;
            if (header == 8 && size >= 8) unpacked = little_endian(next + 4);
            if (size >= header) {
                next += header;
                return;
            }
        }
        next = nullptr;
    }

    u32 left() const { return u32(end - next); }
};

// What is left of the target, filled from the front.
struct Output {
    u8 *start, *next, *end;

    Output(void* target, u32 size) : start(static_cast<u8*>(target)), next(start), end(start + size) {}
    bool full() const { return next == end; }
};

// The LZ items: a literal byte, or a copy of what stands `distance` bytes before. A copy has 2 to 4 bytes, of which the
// low twelve bits are the distance; the first half byte says how long it is.
constexpr u32 kShortest = 3, kFarthest = 0x1000, kLongest = 0xFFFF + 273;

// Where the type's low half is 0, each copy has two bytes and a length of 3 to 18. Otherwise the
// first half byte chooses: 2 to 15 mean lengths 3 to 16, 0 means 17 to 272, and 1 means 273 and
// more. So 20 05 is a copy of 3 bytes from 6 back.
bool copy_item(Block& in, Output& out) {
    u32 kind = in.next == in.end ? 0 : *in.next >> 4, bytes = 2, base = 1;
    if (!(in.type & 0xF)) base = 3;
    else if (kind == 0) bytes = 3, base = 17;
    else if (kind == 1) bytes = 4, base = 273;
    if (in.left() < bytes) return false;

    u32 item = 0;
    for (const u8* end = in.next + bytes; in.next < end; ++in.next) item = item << 8 | *in.next;
    u32 length = bytes == 4 ? (item >> 12 & 0xFFFF) + base : (item >> 12) + base;
    u32 distance = (item & 0xFFF) + 1;
    // A copy from before the target's first byte can't be right.
    if (distance > u32(out.next - out.start)) return false;
    // This has to go byte by byte from the front, because a copy may read what it has just
    // written: distance 1 and length 5 repeat the last byte five times. A length beyond the stated
    // size is cut.
    for (u8* end = out.next + std::min(length, u32(out.end - out.next)); out.next < end; ++out.next)
        *out.next = out.next[-s32(distance)];
    return true;
}

// The highest flag bit belongs to the first item. Flags left over when the output is full are
// ignored.
bool unpack_lz(Block& in, Output& out) {
    for (u32 flags = 0, items = 0; !out.full(); flags <<= 1, --items) {
        if (items == 0) {
            if (in.next == in.end) return false;
            flags = *in.next++, items = 8;
        }
        if (flags & 0x80) {
            if (!copy_item(in, out)) return false;
        } else {
            if (in.next == in.end) return false;
            *out.next++ = *in.next++;
        }
    }
    return true;
}

// The tree follows the header, its size first. A node holds the distance to its two children and says of each whether
// it is a symbol. The bits that choose between them stand in little-endian words, the highest first.
bool unpack_huffman(Block& in, Output& out) {
    u32 symbol_bits = in.type & 0xF;
    if ((symbol_bits != 4 && symbol_bits != 8) || in.next == in.end) return false;
    const u8* tree = in.next;
    // The first byte counts pairs, less one and with itself: 3 means a tree of 8 bytes, with the
    // root at 1 and the first children at 2 and 3.
    u32 tree_size = 2 * (tree[0] + 1);
    if (in.left() < tree_size) return false;
    in.next += tree_size;

    u32 node = 1, word = 0, bits = 0, byte = 0, filled = 0;
    while (!out.full()) {
        if (bits == 0) {
            if (in.left() < 4) return false;
            word = little_endian(in.next), in.next += 4, bits = 32;
        }
        u32 right = word >> 31;
        word <<= 1, --bits;
        // Children stand in pairs at even places: node 5 with a distance of 1 has them at 4 + 2 +
        // 2 = 8 and 9. The check that follows also covers the read of tree[node] in the next
        // round.
        u32 child = (node & ~1u) + 2 * (tree[node] & 0x3F) + 2 + right;
        if (child >= tree_size) return false;
        bool is_symbol = tree[node] & (right ? 0x40 : 0x80);
        node = is_symbol ? 1 : child;
        if (!is_symbol) continue;
        // Of two four-bit symbols the first is the low half: 0xA and then 0x3 make 0x3A.
        byte |= tree[child] << filled;
        filled += symbol_bits;
        if (filled == 8) *out.next++ = u8(byte), byte = filled = 0;
    }
    return true;
}

// A block that doesn't fit leaves the whole target zero. One that breaks off keeps what was
// unpacked and gets zeros up to target_size. After success, the bytes behind the unpacked size are
// left as they were.
bool unpack(bool (*coding)(Block&, Output&), const void* block, u32 size, void* target, u32 target_size) {
    Block in(block, size);
    bool fits = in.next && in.unpacked <= target_size;
    Output out(target, fits ? in.unpacked : target_size);
    if (fits && coding(in, out)) return true;
    std::memset(out.next, 0, target_size - u32(out.next - out.start));
    return false;
}

// Finds earlier places that begin with the same three bytes, the nearest first.
class Matcher {
public:
    // The places start as 0xFFFFFFFF, which isn't below any position and so ends a search at once.
    Matcher(const u8* source, u32 size_) : bytes(source), size(size_) { std::memset(newest, 0xFF, sizeof newest); }

    struct Match {
        u32 length = 0, distance = 0;
    };

    // Follows the chain of places with the same hash. It must run before add(at): the slot of a
    // place 4096 back is the one that add(at) overwrites.
    Match longest(u32 at) const {
        Match best;
        if (size - at < kShortest) return best;
        u32 most = std::min(size - at, kLongest);
        u32 tries = kTries;
        for (u32 from = newest[hash(at)]; from < at && at - from <= kFarthest && tries;
             from = older[from % kFarthest], --tries) {
            // A place can only beat the best so far if it also agrees in the byte just behind that
            // length, so most others are dropped without a full comparison.
            if (bytes[from + best.length] != bytes[at + best.length]) continue;
            u32 length = common_length(from, at, most);
            if (length > best.length) best = {length, at - from};
            if (length == most) break;
        }
        // Different bytes can share a hash, so a match may turn out shorter than a copy can
        // express.
        return best.length < kShortest ? Match{} : best;
    }

    void add(u32 at) {
        if (size - at < kShortest) return;
        u32& place = newest[hash(at)];
        older[at % kFarthest] = place;
        place = at;
    }

private:
    static constexpr u32 kTries = 16;

    u32 hash(u32 at) const { return (u32(bytes[at]) << 16 | bytes[at + 1] << 8 | bytes[at + 2]) * 2654435761u >> 20; }

    u32 common_length(u32 a, u32 b, u32 most) const {
        u32 length = 0;
        for (u64 x, y; length + 8 <= most; length += 8) {
            std::memcpy(&x, bytes + a + length, 8);
            std::memcpy(&y, bytes + b + length, 8);
            // The lowest differing bit lies in the first differing byte, as the host's words are
            // little-endian: 16 to 23 zero bits mean two equal bytes.
            if (x != y) return length + u32(std::countr_zero(x ^ y)) / 8;
        }
        while (length < most && bytes[a + length] == bytes[b + length]) ++length;
        return length;
    }

    const u8* bytes;
    u32 size;
    u32 newest[4096], older[kFarthest];
};

// Length 20 from 6 back becomes 00 30 05. Two-byte codes begin at 2, which leaves a first half
// byte of 0 or 1 to mark the longer forms.
void put_copy(u8*& out, u32 length, u32 distance) {
    u32 bytes = length <= 16 ? 2 : length < 273 ? 3 : 4;
    u32 code = bytes == 2 ? length - 1 : bytes == 3 ? length - 17 : (length - 273) | 0x10000;
    u32 item = code << 12 | (distance - 1);
    while (bytes--) *out++ = u8(item >> 8 * bytes);
}

}  // namespace

// Turns down sizes beyond MEM2, and those that the block couldn't reach even if each of its bytes
// gave the longest copy.
u32 compressed_size_from_header(const void* block, u32 size) {
    Block in(block, size);
    bool possible = in.next && in.unpacked <= kMem2Size && in.unpacked / kLongest <= size;
    return possible ? in.unpacked : 0;
}

bool lz_uncompress(const void* block, u32 size, void* target, u32 target_size) {
    return unpack(unpack_lz, block, size, target, target_size);
}

bool huffman_uncompress(const void* block, u32 size, void* target, u32 target_size) {
    return unpack(unpack_huffman, block, size, target, target_size);
}

u32 lz_compress(const void* source, u32 size, void* target) {
    constexpr u32 kMostForItem = 5;  // with a new flag byte
    const u8* in = static_cast<const u8*>(source);
    u8 *start = static_cast<u8*>(target), *out = start, *flags = nullptr;
    auto put_word = [&](u32 word) {
        for (u32 shift = 0; shift < 32; shift += 8) *out++ = u8(word >> shift);
    };
    if (size < 4) return 0;
    // The first word has 24 bits for the size; from 16 MiB on it goes into a second word.
    bool small = size < 1 << 24;
    put_word(small ? size << 8 | 0x11 : 0x11);
    if (!small) put_word(size);

    Matcher matcher(in, size);
    for (u32 at = 0, item = 0; at < size; ++item) {
        // Asked before each item, so that neither the target's size bytes are overrun nor a block
        // returned that saves nothing.
        if (u32(out - start) + kMostForItem >= size) return 0;
        if (item % 8 == 0) flags = out++, *flags = 0;
        auto [length, distance] = matcher.longest(at);
        if (length) {
            *flags |= 0x80 >> item % 8;
            put_copy(out, length, distance);
        } else {
            *out++ = in[at], length = 1;
        }
        // Places inside a copy are added too, so that later matches can begin there.
        for (u32 end = at + length; at < end; ++at) matcher.add(at);
    }
    return u32(out - start);
}
