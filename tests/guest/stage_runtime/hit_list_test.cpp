/*
 * Tests the two box lists of a stage: HitList, which pairs boxes of different sides and tells
 * their objects about the hit, and HitList24, which finds the box around a point. The main test
 * fills a HitList at random, runs a plain loop over all pairs and then collide() from the same
 * starting state, and compares the bytes of the objects and the order in which they were asked for
 * their hit kind. The others pin down clipping, capacity, edges and debug drawing.
 */
#include "guest/stage_runtime/hit_list.h"
#include "guest/app/draw_commands.h"
#include "guest/kernel/heap.h"
#include "runtime/core/loops.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

// Both passes append here, so run() clears it before each and hands back a copy.
std::vector<SimpleObject*> asked;  // for their hit kind, in order

// Stands in for the virtual hit_kind. The phase differs for each object, 100 to 139, so an answer
// from the wrong object shows up in the attacker's state.
u32 answer_hit_kind(SimpleObject* object) {
    asked.push_back(object);
    return object->phase;
}

class HitLists : public testing::Test {
protected:
    static constexpr Address kTable = 0x80003000;

    HitList* list = create<HitList>(HitList::kCapacity);
    std::vector<SimpleObject*> objects;

    void SetUp() override {
        // The table consists of 4-byte entries, hence the offset divided by 4. The entry must be
        // the address under which GUEST_FUNCTION registers answer_hit_kind below.
        at<be_u32>(kTable)[SimpleObject::vt::hit_kind::offset / 4] = 0xF1015000;
        for (u32 i = 0; i < 40; ++i) {
            objects.push_back(static_cast<SimpleObject*>(game_new(sizeof(SimpleObject))));
            objects[i]->vtable = kTable;
            objects[i]->phase = s32(100 + i);
        }
    }
    void TearDown() override { list->destroy(1); }

    // All these boxes span 0 to 10 vertically, so left and right alone decide the outcome.
    HitRecord box(s32 role, s32 left, s32 right) { return {objects[0], kEnemySide, role, {left, 0, right, 10}, 1}; }
};

// What the pass must amount to, written down as plainly as possible.
void collide_plainly(HitList* list) {
    for (u32 i = 0; i < list->count; ++i) {
        // Each pair is visited once, the lower index first. This order is part of the result,
        // because asked is compared as a sequence.
        for (u32 j = i + 1; j < list->count; ++j) {
            const HitRecord &a = list->records[i], &b = list->records[j];
            if (a.side == b.side) continue;
            // Boxes that merely touch do meet: right 20 against left 20 passes on to the roles.
            if (a.box.left > b.box.right || a.box.right < b.box.left || a.box.top > b.box.bottom ||
                a.box.bottom < b.box.top)
                continue;
            // Tries the pair both ways round, since either record may be the active one; the
            // callback gets the active one first.
            auto meet = [&](s32 active_role, s32 passive_role, auto&& act) {
                if (a.role == active_role && b.role == passive_role) act(a, b);
                if (b.role == active_role && a.role == passive_role) act(b, a);
            };
            meet(kAttack, kTarget, [&](const HitRecord& attack, const HitRecord& target) {
                SimpleObject *attacker = attack.object, *struck = target.object;
                Rect overlap{std::max<s32>(a.box.left, b.box.left), std::max<s32>(a.box.top, b.box.top),
                             std::min<s32>(a.box.right, b.box.right), std::min<s32>(a.box.bottom, b.box.bottom)};
                // Only this call needs both objects. A target is told the strength even if the
                // attack has no object.
                if (attacker && struck) attacker->set_hit(struck, answer_hit_kind(struck), overlap);
                if (struck) struck->note_hit_strength(attack.strength);
            });
            meet(kPickup, kCollector, [&](const HitRecord& pickup, const HitRecord& collector) {
                // An item is told of its collector even when that is null, with hit kind 0 and an
                // empty overlap.
                if (SimpleObject* item = pickup.object) item->set_hit(collector.object, 0, Rect{});
            });
        }
    }
}

}  // namespace

GUEST_FUNCTION(F1015000, answer_hit_kind)

TEST_F(HitLists, ThePassEqualsThePlainOne) {
    std::mt19937 random(1);
    auto below = [&](u32 n) { return s32(random() % n); };
    u32 meetings = 0;
    for (u32 frame = 0; frame < 300; ++frame) {
        list->clear();
        // Every third frame packs the boxes into a small field for many meetings, and every tenth
        // fills the list to its capacity of 1024.
        u32 field = frame % 3 == 0 ? 60 : 600, boxes = frame % 10 == 0 ? 1024 : random() % 200;
        for (u32 i = 0; i < boxes; ++i) {
            s32 x = below(field) - 20, y = below(field) - 20;
            SimpleObject* object = below(20) ? objects[random() % objects.size()] : nullptr;
            Rect box{x, y, x + below(30), y + below(30)};
            // Sides run from 0 to 2 and roles from -1 to 5, so roles that meet nothing are mixed
            // in. About one object in 20 is null.
            list->add_unclipped({object, u32(below(3)), below(7) - 1, box, f32(below(9))});
        }
        list->forget(objects[random() % objects.size()]);

        using State = std::vector<std::vector<u8>>;
        auto run = [&](auto pass) {
            asked.clear();
            State state;
            for (SimpleObject* object : objects) {
                // Wipes what the previous pass left; otherwise collide() could match by leaving
                // the results of the plain loop in place.
                object->set_hit(nullptr, 0, Rect{});
                object->hit_strength = 0;
            }
            pass();
            for (SimpleObject* object : objects) {
                auto* bytes = reinterpret_cast<u8*>(object);
                // Whole objects are compared, so a write to any other field of theirs is noticed
                // as well.
                state.emplace_back(bytes, bytes + sizeof(SimpleObject));
            }
            return std::pair{state, asked};
        };
        auto expected = run([&] { collide_plainly(list); });
        // Counts attacks on targets where both objects are present. The check at the end makes
        // sure that the frames weren't equal just because nothing met.
        meetings += u32(asked.size());
        ASSERT_TRUE(run([&] { list->collide(); }) == expected) << "frame " << frame;
    }
    EXPECT_GT(meetings, 10000u);
}

TEST_F(HitLists, OnlyTargetsReachBeyondTheField) {
    struct Case {
        s32 role, left, right;
        u32 added;
        s32 clipped;
    };
    // Boxes other than targets are cut at 640 and dropped if they start there. On the left nothing
    // is cut: -90 to -80 goes in as it is.
    for (const Case& c : std::initializer_list<Case>{{kAttack, 639, 700, 1, 640},
                                                     {kAttack, 600, 640, 1, 640},
                                                     {kAttack, -90, -80, 1, -80},
                                                     {kPickup, 640, 700, 0, 700},
                                                     {kTarget, 640, 700, 1, 700}}) {
        list->clear();
        HitRecord record = box(c.role, c.left, c.right);
        list->add(record);
        EXPECT_EQ(list->count, c.added) << c.left;
        // add writes the cut edge back into the caller's record; a dropped record keeps its 700.
        EXPECT_EQ(record.box.right, c.clipped) << c.left;
        if (c.added) {
            EXPECT_EQ(list->records[0].box.right, c.clipped) << c.left;
        }
    }
}

TEST_F(HitLists, FullListsDropTheRest) {
    auto* ground = create<HitList24>(HitList24::kCapacity);
    for (u32 i = 0; i < 1100; ++i) {
        list->add_unclipped(box(kTarget, s32(i), s32(i)));
        // Box i covers just the point i and has the value i + 1, because 0 is the answer for no
        // box.
        ground->add({s32(i), 0, s32(i) + 1, 1}, i + 1, nullptr);
    }
    EXPECT_EQ(list->count, 1024u);
    EXPECT_EQ(list->records[1023].box.left, 1023);
    // The last box that fitted is number 1023, with the value 1024. The point 1024 belongs to the
    // first one dropped.
    EXPECT_EQ(ground->query({1023, 0}, nullptr), 1024u);
    EXPECT_EQ(ground->query({1024, 0}, nullptr), 0u);
    ground->destroy(1);
}

TEST_F(HitLists, GroundIsTheFirstBoxAroundAPoint) {
    auto* ground = create<HitList24>(HitList24::kCapacity);
    OnGuestStack<Ptr<SimpleObject>> object(objects[5]);
    EXPECT_EQ(ground->query({10, 10}, object), 0u);
    ground->add({10, 10, 20, 20}, 2, objects[1]);
    ground->add({15, 10, 30, 20}, 4, objects[2]);
    EXPECT_EQ(ground->query({9, 10}, object), 0u);
    // Left and top belong to a ground box, right and bottom don't, unlike the boxes of a HitList.
    EXPECT_EQ(ground->query({10, 20}, object), 0u);
    // A miss leaves the caller's object alone.
    EXPECT_EQ(*object, objects[5]);
    EXPECT_EQ(ground->query({10, 10}, object), 2u);
    EXPECT_EQ(*object, objects[1]);
    // Both boxes hold this point and the one added first wins. At x = 20 the first has ended, so
    // the second answers.
    EXPECT_EQ(ground->query({19, 19}, nullptr), 2u);
    EXPECT_EQ(ground->query({20, 19}, object), 4u);
    EXPECT_EQ(*object, objects[2]);
    ground->clear();
    EXPECT_EQ(ground->query({10, 10}, object), 0u);
    ground->destroy(1);
}

TEST_F(HitLists, ShowsItsBoxesByRole) {
    auto* buffer = create<DrawCommandBuffer>(0x1000);
    draw_buffer_single = buffer;
    list->debug_draw = 1;
    list->collide();
    EXPECT_EQ(buffer->count, 0u);
    list->add_unclipped({objects[0], kEnemySide, kTarget, {10, 20, 30, 25}, 0});
    list->add_unclipped({objects[1], kEnemySide, kAttack, {10, 20, 30, 25}, 0});
    // Forgetting an object keeps its box in the list, so two boxes are still drawn.
    list->forget(objects[1]);
    list->collide();
    ASSERT_EQ(buffer->count, 2u);
    // The rectangle follows directly after the record's header.
    auto* rect = reinterpret_cast<FillRect*>(buffer->index[0].record + 1);
    EXPECT_EQ(buffer->index[0].key, -100);
    EXPECT_EQ(f32(rect->position.x), 10);
    EXPECT_EQ(f32(rect->position.y), 20);
    // The size is the difference of the edges: 30 - 10 and 25 - 20.
    EXPECT_EQ(f32(rect->size.x), 20);
    EXPECT_EQ(f32(rect->size.y), 5);
    EXPECT_EQ(u32(rect->colour), 0x0000FF80u);
    EXPECT_EQ(u32(reinterpret_cast<FillRect*>(buffer->index[1].record + 1)->colour), 0xFFFFFF80u);
    buffer->destroy(1);
}
