#include "sample/files.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <utility>

namespace {

constexpr int kFirstContent = 2, kLastContent = 6;
constexpr u32 kFirstId = 0x20;  // content 2 lies in 00000022.app: a title's ids differ from its indexes
constexpr u64 kTitleId = 0x0001000153414D50;

void align(Bytes& bytes, std::size_t step) { bytes.resize((bytes.size() + step - 1) / step * step); }

Bytes packed_header(u8 type, std::size_t size) {
    if (size == 0 || size >> 24) fail("no packed block holds " + std::to_string(size) + " bytes");
    Bytes out;
    put(out, u32(size << 8 | type));
    return out;
}

}  // namespace

// Tries only the last place that began with the same three bytes.
Bytes pack_lz(const Bytes& in) {
    constexpr std::size_t kLongest = 0xFFFF + 273, kFarthest = 0x1000;
    Bytes out = packed_header(0x11, in.size());
    std::vector<std::size_t> places(1 << 15, in.size());
    auto last_place = [&](std::size_t at) {
        if (at + 3 > in.size()) return in.size();
        u32 hash = (in[at] << 16 | in[at + 1] << 8 | in[at + 2]) * 2654435761u >> 17;
        return std::exchange(places[hash], at);
    };
    std::size_t flags = 0;
    for (std::size_t at = 0, item = 0; at < in.size(); ++item) {
        if (item % 8 == 0) flags = out.size(), out.push_back(0);
        std::size_t from = last_place(at), length = 0, most = std::min(in.size() - at, kLongest);
        if (from < at && at - from <= kFarthest) {
            while (length < most && in[from + length] == in[at + length]) ++length;
        }
        if (length < 3) {
            out.push_back(in[at++]);
            continue;
        }
        out[flags] |= 0x80 >> item % 8;
        u32 distance = u32(at - from - 1);
        if (length <= 16) put(out, be_u16(u16((length - 1) << 12 | distance)));
        else if (length < 273) put(out, u8((length - 17) >> 4), be_u16(u16((length - 17) << 12 | distance)));
        else put(out, be_u32(u32(1u << 28 | (length - 273) << 12 | distance)));
        for (std::size_t end = at++ + length; at < end; ++at) last_place(at);
    }
    return out;
}

// A full tree, in which every half byte stays four bits long: nothing gets smaller, but readers see a true block.
Bytes pack_huffman(const Bytes& in) {
    Bytes out = packed_header(0x24, in.size());
    out.push_back(15);  // the tree's size
    for (u32 node = 1; node < 16; ++node) out.push_back(u8((node - node / 2 - 1) | (node < 8 ? 0 : 0xC0)));
    for (u8 symbol = 0; symbol < 16; ++symbol) out.push_back(symbol);
    for (std::size_t at = 0; at < in.size(); at += 4) {
        u32 word = 0;
        for (std::size_t i = at; i < at + 4; ++i) {
            u8 byte = i < in.size() ? in[i] : 0;
            word = word << 8 | u8(byte << 4 | byte >> 4);
        }
        put(out, word);
    }
    return out;
}

namespace {

struct ArchiveNode {
    be_u32 kind_and_name;  // 1 in the first byte for a folder; the name's offset
    be_u32 place;          // a file's data, a folder's parent
    be_u32 size;           // of the file; for a folder, the node after its last
};

class Archive {
public:
    explicit Archive(const std::map<std::string, Bytes>& files) : next(files.begin()) {
        add_folder("", "", 0, files.end());
        u32 tables = u32(nodes.size() * sizeof(ArchiveNode) + names.size());
        u32 start = (0x20 + tables + 31) & ~31u;
        for (ArchiveNode& node : nodes) {
            if (!(node.kind_and_name >> 24)) node.place += start;
        }
        put(bytes, be_u32(0x55AA382D), be_u32(0x20), be_u32(tables), be_u32(start));
        align(bytes, 32);
        for (ArchiveNode& node : nodes) put(bytes, node);
        bytes.insert(bytes.end(), names.begin(), names.end());
        align(bytes, 32);
        bytes.insert(bytes.end(), data.begin(), data.end());
    }

    Bytes bytes;

private:
    using Files = std::map<std::string, Bytes>;

    std::size_t add_node(u32 kind, const std::string& name, std::size_t place, std::size_t size) {
        nodes.push_back({u32(kind << 24 | names.size()), u32(place), u32(size)});
        names += name + '\0';
        return nodes.size() - 1;
    }

    // Takes the files whose path begins with the folder's; sorted as they are, they stand together.
    void add_folder(const std::string& name, const std::string& path, std::size_t parent, Files::const_iterator end) {
        std::size_t folder = add_node(1, name, parent, 0);
        while (next != end && next->first.starts_with(path)) {
            std::size_t slash = next->first.find('/', path.size());
            if (slash != std::string::npos) {
                std::string inner = next->first.substr(0, slash + 1);
                add_folder(inner.substr(path.size(), slash - path.size()), inner, folder, end);
                continue;
            }
            add_node(0, next->first.substr(path.size()), data.size(), next->second.size());
            data.insert(data.end(), next->second.begin(), next->second.end());
            align(data, 32);
            ++next;
        }
        nodes[folder].size = u32(nodes.size());
    }

    Files::const_iterator next;
    std::vector<ArchiveNode> nodes;
    std::string names;
    Bytes data;
};

Bytes title_metadata(const std::map<int, Bytes>& archives) {
    Bytes bytes(0x1E4);
    auto set = [&](std::size_t at, auto value) { std::memcpy(&bytes[at], &value, sizeof value); };
    set(0x18C, be_u64(kTitleId));
    set(0x1DE, be_u16(u16(archives.size())));
    for (auto& [index, archive] : archives) {
        put(bytes, be_u32(kFirstId + index), be_u16(u16(index)), be_u16(1), be_u64(archive.size()));
        bytes.resize(bytes.size() + 20);  // a hash, which only an installer looks at
    }
    return bytes;
}

}  // namespace

void GameFiles::add(int content, const std::string& name, Bytes bytes, Packing packing) {
    if (content < kFirstContent || content > kLastContent) fail(name + " has no content");
    bool plain = name.starts_with(kPlainPrefixes[0]) || name.starts_with(kPlainPrefixes[1]);
    if (packing == Packing::kHuffman) bytes = pack_huffman(bytes);
    else if (packing == Packing::kByName && !plain) bytes = pack_lz(bytes);
    if (!contents[content].emplace(name, std::move(bytes)).second) fail(name + " is made twice");
}

void GameFiles::add_disc(const std::string& path, Bytes bytes) {
    if (!disc.emplace(path, std::move(bytes)).second) fail(path + " is made twice");
}

void GameFiles::data(const std::string& name, Bytes bytes) {
    if (!made.emplace(name, std::move(bytes)).second) fail(name + " is made twice");
}

void GameFiles::write(const std::string& source, const std::string& output) const {
    std::filesystem::path folder = output;
    std::filesystem::remove_all(folder / "content");
    std::filesystem::remove_all(folder / "files");
    std::map<int, Bytes> archives;
    for (int index = kFirstContent; index <= kLastContent; ++index) {
        auto files = contents.find(index);
        archives[index] = Archive(files == contents.end() ? std::map<std::string, Bytes>{} : files->second).bytes;
        char name[16];
        std::snprintf(name, sizeof name, "%08x.app", kFirstId + index);
        write_file(folder / "content" / name, archives[index]);
    }
    for (auto& [path, bytes] : disc) write_file(folder / "files" / path, bytes);
    write_file(folder / "tmd.bin", title_metadata(archives));
    build_executable(source + "/executable", made, output + "/main.dol");
}

Bytes text_bytes(const std::string& text) { return Bytes(text.begin(), text.end()); }

Bytes line_bytes(const std::string& text) {
    Bytes bytes;
    for (char c : text) {
        if (c == '\n') bytes.push_back('\r');
        bytes.push_back(u8(c));
    }
    return bytes;
}
