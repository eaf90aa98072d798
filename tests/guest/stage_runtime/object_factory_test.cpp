/*
 * Feeds single placement records to create_stage_object and counts what appears in stage->objects.
 * The stage's loop, difficulty and number of items taken are set beforehand, as they decide
 * whether a record yields anything and how large a formation becomes. The last test leaves the
 * factory aside and follows a FormationGroup from its first lost member to its removal.
 */
#include "guest/stage_runtime/object_factory.h"
#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/stage_object.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/formation_group.h"
#include "sample/stages/placed_types.h"
#include "tests/support/stage.h"

namespace {

class ObjectFactory : public StageTest {
protected:
    EnemySpawner* spawner = nullptr;
    // Kept in the fixture because the factory may move it, which the row test reads back.
    Vec2* position = static_cast<Vec2*>(game_new(sizeof(Vec2)));

    void SetUp() override {
        StageTest::SetUp();
        spawner = create<EnemySpawner>(stage);
    }
    u32 create_from(const PlacementRecord& record) {
        // Emptied first, so that the count covers this record alone. The objects stay afterwards
        // for the test to look at.
        stage->objects->clear();
        *position = {720, 100};
        auto* stored = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
        *stored = record;
        create_stage_object(spawner, stored, position, kEntersField);
        u32 count = 0;
        for ([[maybe_unused]] TaskNode* object : nodes(*stage->objects)) ++count;
        return count;
    }
    // Members of each formation.
    std::vector<s32> formations(const PlacementRecord& record) {
        create_from(record);
        std::vector<s32> sizes;
        // live is the number of members the group still counts, here straight after creation.
        for (auto* group : nodes_of<FormationGroup>(stage->objects)) sizes.push_back(group->live);
        return sizes;
    }
};

using Sizes = std::vector<s32>;

}  // namespace

TEST_F(ObjectFactory, FormationsGrowWithTheLoop) {
    struct Case {
        s32 loop, line, loops;
    };
    // A line has 6 + loop members up to 10, loops have 8 + loop up to 14: loop 5 gives 10 and 13.
    // Two waves stay at 6 each.
    for (Case c : {Case{0, 6, 8}, {3, 9, 11}, {5, 10, 13}, {40, 10, 14}}) {
        stage->loop = c.loop;
        EXPECT_EQ(formations({kLine}), Sizes{c.line}) << c.loop;
        EXPECT_EQ(formations({kLoops}), Sizes{c.loops}) << c.loop;
        EXPECT_EQ(formations({kTwoWaves}), (Sizes{6, 6})) << c.loop;
    }
}

TEST_F(ObjectFactory, ARowIsAsLongAsItsRecordSays) {
    EXPECT_EQ(formations({kRow, 0, 0, 0, 3, 40}), Sizes{3});
    // The position has moved on past the row: 720 + 3 * 40 = 840, one step beyond the last member
    // at 800.
    EXPECT_EQ(f32(position->x), 840);
    std::vector<f32> xs;
    for (TaskNode* member : nodes(*nodes_of<FormationGroup>(stage->objects)[0]->members))
        xs.push_back(static_cast<SimpleObject*>(member)->position.x);
    EXPECT_EQ(xs, (std::vector<f32>{720, 760, 800}));
    // A length of zero or less still makes a group, but one without members.
    EXPECT_EQ(formations({kRow, 0, 0, 0, 0, 40}), Sizes{0});
    EXPECT_EQ(formations({kRow, 0, 0, 0, -1, 40}), Sizes{0});
    EXPECT_EQ(formations({kRow, 0, 0, 0, 32767, 0}), Sizes{512});  // more would fill the memory
}

TEST_F(ObjectFactory, RecordsWaitForTheirLevel) {
    stage->loop = 1;  // level 10
    PlacementRecord record{kExtraLife};
    struct Case {
        s16 level;
        u32 objects;
    };
    // The level of the record may equal that of the stage. -1 creates nothing, although it is
    // below 10.
    for (Case c : {Case{0, 1}, {10, 1}, {11, 0}, {-1, 0}}) {
        record.min_level = c.level;
        EXPECT_EQ(create_from(record), c.objects) << c.level;
    }
}

TEST_F(ObjectFactory, UnknownTypesCreateNothing) {
    // The last two would be negative as signed numbers, so a lookup has to refuse them as well as
    // the gaps between known types.
    for (u32 type : {67u, 72u, 73u, 0x80000000u, ~0u}) EXPECT_EQ(create_from({type}), 0u) << type;
}

TEST_F(ObjectFactory, SpareItemsComeOnEasyStagesWhileFewWereTaken) {
    struct Case {
        u32 difficulty;
        s32 taken;
        s16 limit;
        u32 objects;
    };
    // An item needs a difficulty below 2 and fewer items taken than the limit; 3 taken of 3 is
    // already too many.
    for (Case c : {Case{0, 2, 3, 1}, {1, 2, 3, 1}, {2, 2, 3, 0}, {1, 3, 3, 0}}) {
        stage->difficulty = c.difficulty;
        stage->items = c.taken;
        EXPECT_EQ(create_from({kSpareItem, 0, 0, 0, c.limit}), c.objects) << c.difficulty << " " << c.taken;
    }
}

TEST_F(ObjectFactory, TheLastMemberShotEndsAFormation) {
    auto* group = create<FormationGroup>();
    stage->add_object(group);
    std::vector<StageObject*> members;
    for (int i = 0; i < 3; ++i) {
        members.push_back(create<StageObject>(stage, Vec2{}, Vec2{}));
        group->attach(members.back());
    }
    EXPECT_EQ(group->member_gone(), 0);
    EXPECT_EQ(group->member_gone(), 0);
    // Only the call that brings the count to zero returns 1. A further call returns 0, so the end
    // is reported once.
    EXPECT_EQ(group->member_gone(), 1);
    EXPECT_EQ(group->member_gone(), 0);

    members[0]->finish();
    members[1]->finish();
    run_frames(2);
    // The count ran out above, yet the group stays as long as one member is unfinished.
    EXPECT_EQ(nodes_of<FormationGroup>(stage->objects).size(), 1u);
    members[2]->finish();
    run_frames(2);
    EXPECT_EQ(nodes_of<FormationGroup>(stage->objects).size(), 0u);
}
