#include "guest/object_framework/drop_item.h"
#include "guest/stage_objects/formation_enemy_a.h"
#include "guest/stage_objects/formation_enemy_b.h"
#include "guest/stage_objects/formation_enemy_c.h"
#include "guest/stage_objects/formation_enemy_d.h"
#include "guest/stage_runtime/formation_group.h"
#include "tests/support/stage.h"

namespace {

class Formations : public StageTest {
protected:
    FormationGroup* group = nullptr;

    void SetUp() override {
        StageTest::SetUp();
        stage->loop = 1;
        group = create<FormationGroup>();
        stage->add_object(group);
    }
    template<class Member, class... A> Member* add(A... arguments) {
        auto* member = create<Member>(stage, group, arguments...);
        group->attach(member);
        return member;
    }
    u32 items() { return u32(nodes_of<DropItem>(stage->objects).size()); }
};

}  // namespace

TEST_F(Formations, LinesTurnOffAndAround) {
    for (s32 i = 0; i < 3; ++i) add<FormationEnemyA>(Vec2{640, 100}, i);
    EXPECT_EQ(course(600), 2139460355u);
}

TEST_F(Formations, RowsWind) {
    for (s32 i = 0; i < 3; ++i) add<FormationEnemyB>(Vec2{640, 200}, 10 * i, f32(i - 1), 0.0f, 0.0f);
    EXPECT_EQ(course(400), 28772396u);
}

TEST_F(Formations, ChainsCrossTheFieldThrice) {
    for (s32 i = 0; i < 3; ++i) add<FormationEnemyC>(Vec2{640, 100}, i);
    EXPECT_EQ(course(400), 3459620265u);
}

TEST_F(Formations, RowsOvertakeTheGround) {
    stage->map->speed = 1;
    for (s32 i = 0; i < 3; ++i) add<FormationEnemyD>(Vec2{f32(640 + 40 * i), 100});
    EXPECT_EQ(course(300), 556219039u);
}

TEST_F(Formations, TheLastOneShotLeavesAnItemWhereItWas) {
    FormationEnemyD* members[] = {add<FormationEnemyD>(Vec2{300, 100}), add<FormationEnemyD>(Vec2{400, 100})};
    run_frames(5);
    members[0]->hit_strength = 1;
    run_frames(1);
    EXPECT_EQ(stage->score, 200u);
    EXPECT_EQ(items(), 0u);
    Vec2 place = members[1]->position;
    members[1]->hit_strength = 1;
    run_frames(1);
    ASSERT_EQ(items(), 1u);
    EXPECT_EQ(nodes_of<DropItem>(stage->objects)[0]->position.x, place.x);
}

TEST_F(Formations, AFormationThatOneLeftHasNoItem) {
    add<FormationEnemyD>(Vec2{30, 100});
    auto* last = add<FormationEnemyD>(Vec2{400, 100});
    run_frames(100);
    last->hit_strength = 1;
    run_frames(1);
    EXPECT_EQ(stage->score, 200u);
    EXPECT_EQ(items(), 0u);
}
