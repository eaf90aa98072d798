#include "guest/stage_objects/child_bearer_enemy.h"
#include "guest/stage_objects/bearer_child.h"
#include "tests/support/stage.h"

namespace {

class ChildBearers : public StageTest {
protected:
    ChildBearerEnemy* add_bearer() {
        auto* bearer = create<ChildBearerEnemy>(stage, Vec2{640, 100});
        stage->add_object(bearer);
        return bearer;
    }
    std::vector<BearerChild*> children() { return nodes_of<BearerChild>(stage->objects); }
    void await_children() {
        for (u32 frame = 0; frame < 200 && children().empty(); ++frame) run_frames(1);
    }
};

}  // namespace

TEST_F(ChildBearers, TakeTheirCourse) {
    add_bearer();
    EXPECT_EQ(course(800), 4137739669u);
}

TEST_F(ChildBearers, KeepInFrontOfThePlayerAndLeaveAfterAWhile) {
    auto* bearer = add_bearer();
    run_frames(300);
    EXPECT_NEAR(bearer->position.x, 320, 4);
    EXPECT_NEAR(bearer->position.y, 240, 4);
    player->position = {300, 100};
    run_frames(200);
    EXPECT_NEAR(bearer->position.x, 500, 4);
    EXPECT_NEAR(bearer->position.y, 100, 4);
    run_frames(400);
    EXPECT_TRUE(nodes_of<ChildBearerEnemy>(stage->objects).empty());
}

TEST_F(ChildBearers, LetMoreChildrenOutInHarderGames) {
    struct Case {
        s32 rank;
        std::size_t least;
    };
    for (Case c : {Case{0, 3}, {6, 4}, {32, 8}}) {
        auto* bearer = add_bearer();
        bearer->rank_level = c.rank;
        await_children();
        EXPECT_GE(children().size(), c.least);
        EXPECT_LE(children().size(), c.least + 1);
        stage->objects->clear();
    }
}

TEST_F(ChildBearers, AreLostButTheirChildrenAreNot) {
    auto* bearer = add_bearer();
    await_children();
    bearer->hit_points = bearer->hit_strength = 1;
    for (BearerChild* child : children()) child->hit_strength = 1;
    run_frames(1);
    EXPECT_EQ(stage->score, 500);
    run_frames(45);
    EXPECT_TRUE(nodes_of<ChildBearerEnemy>(stage->objects).empty());
    EXPECT_GE(children().size(), 3u);
    run_frames(400);
    EXPECT_TRUE(stage->objects->empty());
}
