/*
 * Writes class records into guest memory and casts between the parts of an object by them, then
 * builds and destroys guest arrays. A vtable starts with the address of its class record and the
 * offset back to the whole object. A record holds a name and a list of bases, each a record and an
 * offset, ended by 0. SetUp must write them before the first cast.
 */
#include "guest/kernel/runtime_library.h"

#include <gtest/gtest.h>

namespace {

// Records as the executable holds them, in its free space.
constexpr Address kPlayer = 0x80003000, kTrail = 0x80003010, kPlay = 0x80003020, kPlayAgain = 0x80003030;
constexpr Address kNames = 0x80003100, kBases = 0x80003200, kTables = 0x80003300;

struct PlayPart : Object {
    static constexpr Address kType = kPlay;
};
struct SamePlayPart : Object {
    static constexpr Address kType = kPlayAgain;
};
struct Trail : Object {
    static constexpr Address kType = kTrail;
};
struct Player : PlayPart {
    static constexpr Address kType = kPlayer;
    be_u32 fields[3];
    Trail trail;
};

class Cast : public testing::Test {
protected:
    void SetUp() override {
        record(kPlay, "play", {});
        record(kPlayAgain, "play", {});
        record(kTrail, "trail", {});
        record(kPlayer, "player", {kPlay, 0, kTrail, 16});
        words(kTables, {kPlayer, 0});
        // trail lies 16 bytes into Player, behind the vtable and three words, so -16 leads back to
        // the player.
        words(kTables + 8, {kPlayer, u32(-16)});
        words(kTables + 16, {kPlay, 0});
        player->vtable = kTables;
        player->trail.vtable = kTables + 8;
        play->vtable = kTables + 16;
    }
    static void words(Address address, std::initializer_list<u32> values) {
        for (u32 value : values) *at<be_u32>(address) = value, address += 4;
    }
    static void record(Address type, const char* name, std::initializer_list<u32> bases) {
        // Records are 16 bytes apart, which leaves each 16 bytes for its name and 64 for its list:
        // those of kTrail land at kNames + 16 and kBases + 64.
        Address text = kNames + (type - kPlayer), list = kBases + 4 * (type - kPlayer);
        std::strcpy(at<char>(text), name);
        words(list, bases);
        words(list + 4 * u32(bases.size()), {0});
        words(type, {text, bases.size() ? list : 0});
    }

    OnGuestStack<Player> player;
    OnGuestStack<PlayPart> play;
};

}  // namespace

TEST_F(Cast, FindsEveryPartOfTheObject) {
    EXPECT_EQ(cast<Player>(static_cast<PlayPart*>(player)), player.get());
    EXPECT_EQ(cast<Player>(&player->trail), player.get());
    EXPECT_EQ(cast<Trail>(player.get()), &player->trail);
    EXPECT_EQ(cast<Player>(play.get()), nullptr);
    EXPECT_EQ(cast<Trail>(play.get()), nullptr);
    EXPECT_EQ(cast<Player>(nullptr), nullptr);
    // The two records differ in address but share a name, which is enough for a match.
    EXPECT_EQ(static_cast<void*>(cast<SamePlayPart>(player.get())), player.get()) << "the class has two records";
}

TEST_F(Cast, EndsWithDamagedRecords) {
    words(kBases, {kPlayer, 0, kPlayer, 0, kPlayer, 0, 0x12345678, 0, kTrail, 16});  // its own base, many times over
    // The entry for trail is there, behind the bad ones; the search must give up before it and not
    // recurse without end.
    EXPECT_EQ(cast<Trail>(player.get()), nullptr);
    words(kPlayer, {0x7FFFFFFC, 0xDEADBEEF});
    EXPECT_EQ(cast<Trail>(player.get()), nullptr);
    player->vtable = 0x10;
    EXPECT_EQ(cast<Player>(player.get()), nullptr);
}

TEST(GuestArray, ConstructsAndDestroysEachElement) {
    static std::string events;
    struct Element {
        be_u32 value;
        void construct() { value = 7, events += 'c'; }
        void* destroy(s32 flag) {
            events += flag > 0 ? 'D' : 'd';
            return this;
        }
    };
    auto* first = __construct_new_array<Element>(3);
    EXPECT_EQ(first[2].value, 7u);
    __destroy_new_array(first);
    __destroy_new_array<Element>(nullptr);
    EXPECT_EQ(events, "cccddd");
    // The block begins kArrayHead bytes before the first element, and that is the address to free.
    game_delete_array(reinterpret_cast<u8*>(__construct_new_array<be_u32>(5)) - kArrayHead);
}
