#include "guest/stage_objects/breakable_part.h"
#include "guest/display/model_instance_b.h"
#include "guest/stage_objects/part_debris.h"
#include "tests/support/ground.h"

namespace {

class BreakableParts : public GroundTest {
protected:
    void SetUp() override {
        GroundTest::SetUp();
        call_address<void>(0x800694A0);  // where the pieces are
    }
    std::vector<BreakablePart*> add_arch(const Vec2& scale = {1, 1}) {
        create_breakable_parts(stage, {300, 200}, scale);
        run_frames(2);
        return nodes_of<BreakablePart>(stage->objects);
    }
    std::vector<PartDebris*> debris() { return nodes_of<PartDebris>(stage->objects); }
    void break_piece(BreakablePart* piece) {
        piece->hit_strength = 1;
        run_frames(1);
    }
};

}  // namespace

TEST_F(BreakableParts, TakeTheirCourse) {
    stage->difficulty = kEasyGame;
    stage->map->speed = 0.5;
    for (BreakablePart* piece : add_arch()) piece->hit_strength = 1;
    add_arch({-1, -1});
    EXPECT_EQ(course(300), 2019937512u);
}

TEST_F(BreakableParts, AreMirroredAsAWhole) {
    auto pieces = add_arch({-1, -1});
    ASSERT_EQ(pieces.size(), 12);
    EXPECT_EQ(pieces[11]->position.x, 300 - 192);
    EXPECT_EQ(pieces[11]->position.y, 200 - 48);
    EXPECT_EQ(pieces[11]->model->scale.x, -2);
}

TEST_F(BreakableParts, ThrowDebrisInHarderGames) {
    struct Case {
        u32 difficulty;
        s32 rank;
        std::size_t debris;
        bool breaks;
    };
    for (Case c : {Case{kEasiestGame, 32, 0, true},
                   {kEasyGame, 7, 3, true},
                   {kEasyGame, 32, 7, true},
                   {kNormalGame, 0, 3, false}}) {
        stage->difficulty = c.difficulty;
        stage->score = 0;
        auto* piece = add_arch()[3];
        piece->rank_level = c.rank;
        break_piece(piece);
        EXPECT_EQ(stage->score, 100);
        ASSERT_EQ(debris().size(), c.debris) << c.difficulty;
        if (!debris().empty()) {
            debris()[0]->hit_strength = 1;
            run_frames(1);
            EXPECT_EQ(debris().size(), c.debris - c.breaks) << c.difficulty;
        }
        run_frames(300);
        EXPECT_TRUE(debris().empty());
        stage->objects->clear();
    }
}
