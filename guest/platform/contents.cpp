/*
 * Serves the files within the game's content archives from the host's game folder.
 * content_lib_init reads tmd.bin and gives each content index a host path; content_open_archive
 * opens that path on first use and lets ArchiveReader list its files; content_file_open looks a
 * name up in this list, and content_file_read reads at the place found. The list and the host
 * files are shared and last until content_lib_shutdown, so closing an archive or a file changes
 * just the caller's struct. Init has to come before an archive is opened.
 */
#include "guest/platform/contents.h"

#include "runtime/core/files.h"
#include "runtime/core/game_folder.h"
#include "runtime/core/log.h"
#include "runtime/core/threads.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <map>
#include <sys/uio.h>
#include <unistd.h>
#include <unordered_map>

namespace {

// tmd.bin.
struct Metadata {
    u8 unused_a[0x18C];
    be_u32 title[2];
    u8 unused_b[0x1DE - 0x194];
    be_u16 count;
    be_u16 unused_c[2];
};
struct MetadataContent {
    be_u32 id;
    be_u16 index, type;
    be_u32 size[2];
    u8 hash[20];
};
// These structs are laid straight over the bytes of tmd.bin, so their layout has to match it
// exactly.
static_assert(sizeof(Metadata) == 0x1E4 && offsetof(Metadata, count) == 0x1DE && sizeof(MetadataContent) == 36);

// An archive begins with this; then come the nodes, the root first, and their names.
struct ArchiveHeader {
    be_u32 magic;
    be_u32 nodes, nodes_size;  // with the names
    be_u32 data;
};
struct ArchiveNode {
    be_u32 kind_and_name;  // 1 in the first byte for a folder; the name's offset
    be_u32 place;          // of a file's data
    be_u32 size;           // of a file; for a folder the node after its last
};
constexpr u32 kArchive = 0x55AA382D;

struct Place {
    u32 offset, length;
};

// One host file serves all archives opened with the same index. It is -1 until the first of them,
// and files is filled right after it opens.
struct Content {
    std::string path;
    int file = -1;
    std::unordered_map<std::string, Place> files;  // by their whole names
};

u64 title;
std::map<u32, Content> contents;
bool is_list_read;

// The files are numbered by id, in some copies by index. Where both exist, the listed size tells which is meant.
std::string path_of(const MetadataContent& record) {
    auto numbered = [](u32 number) {
        char name[24];
        std::snprintf(name, sizeof name, "/content/%08x.app", number);
        return game_folder + name;
    };
    std::string by_id = numbered(record.id), by_index = numbered(record.index);
    std::error_code no_id, no_index;
    u64 size = u64(record.size[0]) << 32 | record.size[1];
    u64 id_size = std::filesystem::file_size(by_id, no_id), index_size = std::filesystem::file_size(by_index, no_index);
    // The index wins only if its file exists and the id's is missing or has the wrong size while
    // its own is right. With 100 listed, 80 by id and 100 by index it is the index; with 80 and 90
    // it stays the id. When neither exists, the id's path is the one a later error names.
    bool index_is_meant = !no_index && (no_id || (id_size != size && index_size == size));
    return index_is_meant ? by_index : by_id;
}

// One spelling for all ways to write a name: folders parted by '/', small letters.
std::string plain_name(std::string_view name) {
    std::string plain;
    while (!name.empty()) {
        std::string_view part = name.substr(0, name.find('/'));
        // The last part has no '/' behind it, so the step is limited to what is left.
        name.remove_prefix(std::min(part.size() + 1, name.size()));
        // "/Stage//./A.arc" becomes "stage/a.arc". A part ".." gets no special treatment.
        if (part.empty() || part == ".") continue;
        if (!plain.empty()) plain += '/';
        for (char c : part) plain += c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c;
    }
    return plain;
}

// pread may return less than was asked or be interrupted, hence the loop. It takes its offset with
// each call, so threads that share the file don't move each other's position.
bool read_at(int file, u32 offset, void* buffer, u32 length) {
    for (u8* next = static_cast<u8*>(buffer); length;) {
        ssize_t got = ::pread(file, next, length, offset);
        if (got < 0 && errno == EINTR) continue;
        if (got == 0) errno = ENODATA;  // the file ends before its time
        if (got <= 0) return false;
        next += got, offset += u32(got), length -= u32(got);
    }
    return true;
}

// What the host has in its memory comes at once. While it waits for the disk, other guest threads go on.
bool read_file_data(int file, u32 offset, u8* buffer, u32 length) {
    iovec place{buffer, length};
    // RWF_NOWAIT gives only what needs no waiting. That may be a part, or an error, which counts
    // as 0 bytes; of 8192 bytes with 4096 there, the work below reads just the second half.
    u32 got = u32(std::max<ssize_t>(::preadv2(file, &place, 1, offset, RWF_NOWAIT), 0));
    if (got == length) return true;
    int error = 0;
    host_work([&] {
        if (!read_at(file, offset + got, buffer + got, length - got)) error = errno;
    });
    // errno is carried over in a local, since whatever host_work does after the read could change
    // it before the caller reports it.
    errno = error;
    return error == 0;
}

// Turns an archive's nodes into Content::files. Offsets and counts come from the file, so each is
// held against the file's or the table's size before it is used.
class ArchiveReader {
public:
    explicit ArchiveReader(Content& content_) : content(content_) {}

    bool read() {
        off_t end = ::lseek(content.file, 0, SEEK_END);
        ArchiveHeader header;
        if (end > 0xFFFFFFFF || !read_at(content.file, 0, &header, sizeof header) || header.magic != kArchive)
            return false;
        file_size = u32(end);
        // Added in 64 bits, as the sum of two 32-bit numbers could wrap round and pass.
        if (u64(header.nodes) + header.nodes_size > file_size) return false;
        table.resize(header.nodes_size);
        if (!read_at(content.file, header.nodes, table.data(), header.nodes_size)) return false;
        if (table.size() < sizeof(ArchiveNode) || node(0).size > table.size() / sizeof(ArchiveNode)) return false;
        // The root's size is the number of all nodes: with 10 of them, 12 bytes each, the names
        // begin at 120. The view points into table, which must not change from here on.
        names = std::string_view(table).substr(node(0).size * sizeof(ArchiveNode));
        return read_folder("", 0, node(0).size) == node(0).size;
    }

private:
    const ArchiveNode& node(u32 i) const { return reinterpret_cast<const ArchiveNode*>(table.data())[i]; }

    // -> the node after the folder's last, or 0 when something is wrong
    u32 read_folder(const std::string& path, u32 folder, u32 most) {
        // The nodes of a folder follow it directly: folder 1 with size 4 holds 2 and 3, and its
        // parent goes on at 4. As end is at least folder + 1, each call moves forward; as it is at
        // most the parent's, folders stay nested. The limit on the path also limits the recursion,
        // because each level adds a '/'.
        u32 end = node(folder).size, i = folder + 1;
        if (end < i || end > most || path.size() > kLongestPath) return 0;
        while (i < end) {
            const ArchiveNode& entry = node(i);
            // Without this limit, substr would throw for an offset behind the names.
            std::size_t offset = std::min<std::size_t>(entry.kind_and_name & 0xFFFFFF, names.size());
            std::string_view name = names.substr(offset, kLongestPath);
            // The name is read as a C string below, so its null has to lie within the view.
            if (name.find('\0') == name.npos) return 0;
            std::string whole = path + name.data() + '/';
            if (entry.kind_and_name >> 24) {
                i = read_folder(whole, i, end);
                if (i == 0) return 0;
            } else {
                // An empty file may lie anywhere, even behind the archive's end.
                if (entry.size && u64(entry.place) + entry.size > file_size) return 0;
                // plain_name drops the '/' at the end. Of two files whose names come out the same,
                // the later one stays.
                content.files[plain_name(whole)] = {entry.place, entry.size};
                ++i;
            }
        }
        return end;
    }

    static constexpr std::size_t kLongestPath = 256;

    Content& content;
    std::string table;
    std::string_view names;
    u32 file_size = 0;
};

}  // namespace

void content_lib_init() {
    // A second init thus closes the old host files and starts from an empty list.
    content_lib_shutdown();
    std::string path = game_folder + "/tmd.bin", bytes = read_host_file(path);
    auto* metadata = reinterpret_cast<const Metadata*>(bytes.data());
    // The count may only be read once the first comparison has shown that the whole Metadata is
    // there.
    if (bytes.size() < sizeof(Metadata) || bytes.size() < sizeof(Metadata) + metadata->count * sizeof(MetadataContent))
        fail(kStartFailure, "[setup] %s is damaged: it ends too early", path.c_str());
    title = u64(metadata->title[0]) << 32 | metadata->title[1];
    auto* first = reinterpret_cast<const MetadataContent*>(metadata + 1);
    for (auto* record = first; record < first + metadata->count; ++record)
        contents[record->index].path = path_of(*record);
    is_list_read = true;
}

// Archives that the game still holds open find no content after this, so content_file_open returns
// -1 for them.
void content_lib_shutdown() {
    for (auto& [index, content] : contents)
        if (content.file >= 0) ::close(content.file);
    contents.clear();
    is_list_read = false;
}

u64 title_id() { return title; }

s32 content_open_archive(u32 index, ContentArchive* archive) {
    if (!is_list_read)
        fail(kStartFailure, "[contents] content %u can't be opened: the list of contents hasn't been read", index);
    auto found = contents.find(index);
    if (found == contents.end())
        fail(kStartFailure, "[setup] %s/tmd.bin lists no content %u", game_folder.c_str(), index);
    Content& content = found->second;
    // Later calls for the same index skip all this and use the open file and its list again.
    if (content.file < 0) {
        content.file = ::open(content.path.c_str(), O_RDONLY | O_CLOEXEC);
        if (content.file < 0)
            fail(kStartFailure, "[setup] can't read %s, which tmd.bin lists as content %u: %s", content.path.c_str(),
                 index, std::strerror(errno));
        if (!ArchiveReader(content).read())
            fail(kStartFailure, "[setup] %s is damaged, or tmd.bin, which lists it as content %u", content.path.c_str(),
                 index);
    }
    *archive = {.index = index, .unused = {}, .open = 1};
    return 0;
}

void content_close_archive(ContentArchive* archive) { archive->open = 0; }

// A closed archive or an unlisted content gives -1 silently; a missing name is logged as well.
s32 content_file_open(const ContentArchive* archive, const char* name, ContentFile* file) {
    auto content = contents.find(archive->index);
    if (!archive->open || content == contents.end()) return -1;
    auto found = content->second.files.find(plain_name(name));
    if (found == content->second.files.end()) {
        log_line("[contents] %s has no file %s", content->second.path.c_str(), name);
        return -1;
    }
    *file = {archive->index, found->second.offset, found->second.length};
    return 0;
}

u32 content_file_get_length(const ContentFile* file) { return file->length; }

// Each call reads from the file's beginning. What is asked beyond its length becomes zeros and
// still counts: 100 bytes of a 60-byte file are 60 read and 40 zeros, and 100 is returned.
s32 content_file_read(const ContentFile* file, void* buffer, u32 length) {
    u8* data = static_cast<u8*>(buffer);
    u32 there = std::min(length, file->length);
    std::memset(data + there, 0, length - there);
    auto content = contents.find(file->content);
    if (content != contents.end() && read_file_data(content->second.file, file->offset, data, there))
        return s32(length);
    log_line("[contents] can't read content %u: %s", file->content, std::strerror(errno));
    return kContentReadError;
}

void content_file_close(ContentFile* file) { *file = {}; }
