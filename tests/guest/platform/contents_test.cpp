#include "guest/platform/contents.h"
#include "guest/kernel/heap.h"
#include "guest/platform/dvd.h"
#include "runtime/core/game_folder.h"
#include "runtime/core/log.h"
#include "runtime/core/threads.h"
#include "tests/support/child.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <linux/magic.h>
#include <sys/vfs.h>
#include <unistd.h>

namespace {

template<class... T> std::string join(const T&... values) {
    std::string bytes;
    (bytes.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    return bytes;
}

// A game folder whose content 2 is an archive with "readme", "maps/One.bin" and "maps/deep/two".
class Contents : public testing::Test {
protected:
    void SetUp() override {
        game_folder = root.path;
        root.make_folder("content");
        root.write("tmd.bin", metadata());
        root.write("content/000000ab.app", archive());
    }
    void TearDown() override { content_lib_shutdown(); }

    static std::string metadata(u32 size = 0) {
        std::string bytes(0x1E4, 0);
        bytes.replace(0x18C, 8, "\0\1\0\1GAME", 8);
        bytes[0x1DF] = 1;
        return bytes + join(be_u32(0xAB), be_u16(2), be_u16(1), be_u32(0), be_u32(size)) + std::string(20, 0);
    }
    static std::string archive() {
        constexpr u32 kFolder = 1 << 24, kNodes = 0x20, kData = 0x90;
        std::string names("\0readme\0maps\0One.bin\0deep\0two\0", 31);
        std::string nodes = join(be_u32(kFolder), be_u32(0), be_u32(6),       //
                                 be_u32(1), be_u32(kData), be_u32(5),         // readme
                                 be_u32(kFolder | 8), be_u32(0), be_u32(6),   // maps
                                 be_u32(13), be_u32(kData + 5), be_u32(3),    // One.bin
                                 be_u32(kFolder | 21), be_u32(2), be_u32(6),  // deep
                                 be_u32(26), be_u32(kData + 8), be_u32(4));   // two
        std::string bytes =
            join(be_u32(0x55AA382D), be_u32(kNodes), be_u32(u32(nodes.size() + names.size())), be_u32(kData));
        bytes.resize(kNodes);
        bytes += nodes + names;
        bytes.resize(kData);
        return bytes +
               "helloone"
               "two!";
    }

    // The file's bytes as they are read with a rounded length; "" when it isn't there.
    static std::string read(const char* name) {
        ContentArchive archive;
        ContentFile file;
        if (content_open_archive(2, &archive) != 0 || content_file_open(&archive, name, &file) != 0) return "";
        std::string bytes((content_file_get_length(&file) + 31) & ~31u, '?');
        return content_file_read(&file, bytes.data(), u32(bytes.size())) < 0 ? "unreadable" : bytes;
    }
    static std::string padded(std::string text) { return text.resize(32), text; }

    TemporaryFolder root;
};

}  // namespace

TEST_F(Contents, FilesAreFoundByAnySpellingOfTheirName) {
    content_lib_init();
    EXPECT_EQ(title_id(), 0x0001000147414D45u);
    EXPECT_EQ(read("readme"), padded("hello"));
    EXPECT_EQ(read("/maps/one.bin"), padded("one"));
    EXPECT_EQ(read("./MAPS/deep//two"), padded("two!"));
    EXPECT_EQ(read("maps"), "");
    EXPECT_EQ(read("maps/readme"), "");
    EXPECT_EQ(read(""), "");
}

TEST_F(Contents, FilesAreNumberedByIdOrByIndex) {
    root.write("tmd.bin", metadata(u32(archive().size())));
    for (bool by_index : {false, true}) {
        root.write("content/000000ab.app", by_index ? "another content" : archive());
        root.write("content/00000002.app", by_index ? archive() : "another content");
        content_lib_init();
        EXPECT_EQ(read("readme"), padded("hello")) << by_index;
    }
    root.remove("content/000000ab.app");
    content_lib_init();
    EXPECT_EQ(read("readme"), padded("hello"));
}

TEST_F(Contents, AnEmptyFileMayLieBehindTheArchivesEnd) {
    std::string bytes = archive(), nowhere = join(be_u32(u32(bytes.size() + 32)), be_u32(0));
    constexpr std::size_t kLastNode = 0x20 + 5 * 12;
    root.write("content/000000ab.app", bytes.replace(kLastNode + 4, nowhere.size(), nowhere));
    content_lib_init();
    EXPECT_EQ(read("readme"), padded("hello"));
    ContentArchive opened;
    ContentFile file;
    content_open_archive(2, &opened);
    ASSERT_EQ(content_file_open(&opened, "maps/deep/two", &file), 0);
    char byte = '?';
    EXPECT_EQ(content_file_read(&file, &byte, 1), 1);
    EXPECT_EQ(byte, 0);
}

TEST_F(Contents, CopiesOfAnArchiveReadUntilTheLibraryIsShut) {
    content_lib_init();
    ContentArchive archive, copy;
    ContentFile file;
    content_open_archive(2, &archive);
    copy = archive;
    content_close_archive(&archive);
    EXPECT_NE(content_file_open(&archive, "readme", &file), 0);
    EXPECT_EQ(content_file_open(&copy, "readme", &file), 0);
    char buffer[5];
    root.write("content/000000ab.app", "");  // the host can't deliver it any more
    EXPECT_EQ(content_file_read(&file, buffer, sizeof buffer), kContentReadError);
    content_lib_shutdown();
    EXPECT_NE(content_file_open(&copy, "readme", &file), 0);
}

TEST_F(Contents, ADamagedFolderEndsTheStartWithAMessage) {
    auto start = [] { content_lib_init(), read("readme"); };
    root.write("content/000000ab.app", archive().substr(0, 100));
    EXPECT_EXIT(start(), testing::ExitedWithCode(1), "000000ab.app is damaged");
    std::filesystem::remove(root.path + "/content/000000ab.app");
    EXPECT_EXIT(start(), testing::ExitedWithCode(1), "can't read .*000000ab.app, which tmd.bin lists");
    root.write("tmd.bin", metadata().substr(0, 0x1F0));
    EXPECT_EXIT(start(), testing::ExitedWithCode(1), "tmd.bin is damaged");
    root.write("tmd.bin", metadata().replace(0x1E9, 1, "\3"));
    EXPECT_EXIT(start(), testing::ExitedWithCode(1), "tmd.bin lists no content 2");
    EXPECT_EXIT(read("readme"), testing::ExitedWithCode(1), "the list of contents hasn't been read");
}

TEST_F(Contents, OtherThreadsGoOnWhileTheDiskIsSlow) {
    struct statfs system;
    if (::statfs(root.path.c_str(), &system) == 0 && system.f_type == TMPFS_MAGIC)
        GTEST_SKIP() << "temporary files are on no disk here";
    content_lib_init();
    ContentArchive archive;
    content_open_archive(2, &archive);
    int file = ::open((root.path + "/content/000000ab.app").c_str(), O_RDONLY);
    ::fsync(file);

    constexpr u32 kStack = 4096;
    u8* stack = static_cast<u8*>(game_new(kStack));
    bool ran = false;
    thread_create([&] { ran = true; }, 30, address_of(stack + kStack));
    EXPECT_FALSE(ran);
    for (int tries = 0; tries < 20 && !ran; ++tries) {     // now and then the disk answers at once
        ::posix_fadvise(file, 0, 0, POSIX_FADV_DONTNEED);  // the host forgets what it has in memory
        EXPECT_EQ(read("readme"), padded("hello"));
    }
    EXPECT_TRUE(ran);
    ::close(file);
}

// Whatever is wrong with a file, all that can be read is read, or a message ends the start.
TEST_F(Contents, AnyDamageEndsWellOrWithAMessage) {
    struct Message {};
    auto try_with = [&](const char* name, const std::string& bytes, const std::string& damage) {
        for (const char* old : {"damage", name}) root.remove(old);  // faster than writing over it
        root.write("damage", name + damage);
        root.write(name, bytes);
        try {
            content_lib_init();
            for (const char* file : {"readme", "maps/one.bin", "maps/deep/two"}) read(file);
        } catch (Message) {
        }
    };
    int code = exit_code_of([&] {
        show_failure = [](const char*) { throw Message{}; };
        struct Case {
            const char* name;
            std::string whole;
            std::size_t unread;  // bytes at its head that nobody looks at
        };
        for (const auto& [name, whole, unread] :
             {Case{"tmd.bin", metadata(), 0x1DE}, Case{"content/000000ab.app", archive(), 0}}) {
            for (std::size_t size = unread; size < whole.size(); ++size)
                try_with(name, whole.substr(0, size), " cut at " + std::to_string(size));
            for (std::size_t bit = 8 * unread; bit < 8 * whole.size(); ++bit) {
                std::string flipped = whole;
                flipped[bit / 8] ^= char(1 << bit % 8);
                try_with(name, flipped, " with another bit " + std::to_string(bit));
            }
            root.write(name, whole);
        }
    });
    EXPECT_EQ(code, 0) << root.read("damage");
}

TEST_F(Contents, DiscFilesStayInTheirFolder) {
    root.make_folder("files");
    root.make_folder("files/Sound");
    root.write("files/Sound/theme.bin", "notes");
    DVDFileInfo file;
    for (const char* path : {"sound/THEME.bin", "/Sound/theme.bin", "./sound/theme.bin"}) {
        ASSERT_TRUE(DVDOpen(path, &file)) << path;
        char buffer[8];
        EXPECT_EQ(DVDReadPrio(&file, buffer, 8, 2), 8);
        EXPECT_EQ(std::string(buffer, 8), std::string("tes\0\0\0\0\0", 8));
    }
    for (const char* path : {"../tmd.bin", "sound/../../tmd.bin", "sound", "", "missing"})
        EXPECT_FALSE(DVDOpen(path, &file)) << path;
}
