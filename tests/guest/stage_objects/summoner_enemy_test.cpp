/*
 * Plays through the fight with a large enemy that fires, opens its core, bounces about, summons
 * turrets and piles up blocks. The Summoner tests mostly wait for a condition on the enemy, such
 * as the scale of its core, and then look at the hit list, the object lists or the ground list.
 * The Mosaic tests reuse that fixture but build the layer of pieces on its own, with openings
 * written straight into a guest table.
 */
#include "guest/app/video_system.h"
#include "guest/display/model_instance_b.h"
#include "guest/stage_objects/dual_state_solid_enemy.h"
#include "guest/stage_objects/launched_part.h"
#include "guest/stage_objects/summoner_enemy/falling_block_part.h"
#include "guest/stage_objects/summoner_enemy/mosaic_cell.h"
#include "guest/stage_objects/summoner_enemy/mosaic_layer.h"
#include "guest/stage_objects/summoner_enemy/mosaic_piece.h"
#include "guest/stage_objects/summoner_enemy/summoner_images.h"
#include "guest/stage_objects/summoner_enemy/summoner_large_enemy.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <string>

namespace {

class Summoner : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        call_address<void>(0x800580B0);                                           // the file's pictures
        video_system = static_cast<VideoSystem*>(game_new(sizeof(VideoSystem)));  // without textures nothing is drawn
    }

    SummonerLargeEnemy* add_summoner() {
        auto* summoner = create<SummonerLargeEnemy>(stage, Vec2{});
        stage->add_object(summoner, PlayStage::kEarly);
        return summoner;
    }

    // -> after how many frames
    template<class F> u32 run_until(F happened, u32 most = 3000) {
        // The condition is tested before the first frame, so one that already holds gives 0.
        // Reaching the limit fails the test but still returns, and that includes a condition that
        // comes true on the very last frame allowed.
        u32 frames = 0;
        for (; !happened() && frames < most; ++frames) run_frames(1);
        EXPECT_LT(frames, most);
        return frames;
    }
    bool is_gone() { return nodes_of<SummonerLargeEnemy>(stage->early_objects).empty(); }

    // One whose core can be hit.
    SummonerLargeEnemy* add_open_summoner() {
        SummonerLargeEnemy* summoner = add_summoner();
        // The core does not exist at first, so the pointer is tested before its scale is read.
        run_until([&] { return summoner->core && summoner->core->get_scale().x >= 2; });
        return summoner;
    }

    static u32 boxes_of(SimpleObject* object) {
        // Counts the object's records in the current hit list. None means that nothing can hit it
        // in this frame.
        u32 boxes = 0;
        for (const HitRecord& hit : each<HitRecord>(hit_list->records, hit_list->count)) boxes += hit.object == object;
        return boxes;
    }
};

}  // namespace

TEST_F(Summoner, FightsAndGivesUp) {
    add_summoner();
    EXPECT_EQ(course(12000), 2395213651u);
    EXPECT_TRUE(is_gone());
    EXPECT_EQ(stage->score, 0u);
    EXPECT_EQ(stage->event_word, 0);
    EXPECT_EQ(stage->map->speed, 1);
}

TEST_F(Summoner, CanOnlyBeHitWhileItsCoreIsOut) {
    SummonerLargeEnemy* summoner = add_summoner();
    EXPECT_EQ(stage->event_word, PlayStage::kSummonerLives);
    u32 shots = 0;
    run_until([&] {
        // Adds up the shots alive in each frame, so one shot counts many times; the test only
        // needs the sum to be above zero.
        shots += u32(nodes_of<LaunchedPart>(stage->objects).size());
        EXPECT_EQ(boxes_of(summoner), 0u);
        return summoner->core && summoner->core->get_scale().x >= 1.9f;
    });
    EXPECT_GT(shots, 0u);
    run_frames(10);
    EXPECT_EQ(boxes_of(summoner), 2u);

    f32 most = summoner->hit_points;
    const struct {
        f32 damage;
        s32 picture;  // of the body
    } hits[] = {{0.39f, 1}, {0.01f, 2}, {0.29f, 2}, {0.01f, 3}};
    // The damage adds up: 39% lost shows picture 1, 40% shows 2, 69% still 2, and 70% shows 3. The
    // cases thus sit on both sides of each change.
    for (auto [damage, picture] : hits) {
        summoner->note_hit_strength(damage * most);
        run_frames(6);
        EXPECT_EQ(summoner->body->command.texture, kSummonerImages[u32(picture)].texture) << damage;
        EXPECT_EQ(summoner->body->command.source.x, kSummonerImages[u32(picture)].x) << damage;
    }
    // Far more than the 30% that is left. The score must come at once and only once, so it is
    // compared again after the closing show.
    summoner->note_hit_strength(most);
    run_frames(1);
    EXPECT_EQ(stage->score, 5000u);
    EXPECT_EQ(boxes_of(summoner), 0u);
    EXPECT_GT(run_until([&] { return is_gone(); }), 300u);  // it ends with a show
    EXPECT_EQ(stage->score, 5000u);
    EXPECT_EQ(stage->map->speed, 1);  // the stage goes on
    run_frames(2);
    EXPECT_EQ(ground_list->count, 0u);
}

TEST_F(Summoner, FiresStraightThenAllAround) {
    SummonerLargeEnemy* summoner = add_summoner();
    std::vector<f32> speeds;
    u32 known = 0;
    run_until([&] {
        // Looks only at the newest shot and only in its first frame, so a frame that launches
        // several at once adds a single speed.
        auto shots = nodes_of<LaunchedPart>(stage->objects);
        if (summoner->shot_speed > 0 && !shots.empty() && shots.back()->frame == 1 && ++known)
            speeds.push_back(length(shots.back()->velocity));
        return summoner->core && summoner->core->get_scale().x > 1;
    });
    ASSERT_EQ(speeds.size(), 45u);
    // The first 15 shots speed up from 3 by 0.1 each, to 4.4 for the last; the 30 entries after
    // them all have speed 4.
    for (u32 i = 0; i < 15; ++i) EXPECT_NEAR(speeds[i], 3 + 0.1f * f32(i), 1e-4f);
    for (u32 i = 15; i < 45; ++i) EXPECT_NEAR(speeds[i], 4, 1e-4f);
}

TEST_F(Summoner, SummonsTurretsWhereItBounces) {
    SummonerLargeEnemy* summoner = add_open_summoner();
    std::vector<Vec2> places;
    run_until([&] {
        for (auto* turret : nodes_of<DualStateSolidEnemy>(stage->early_objects)) {
            places.push_back(turret->position);
            EXPECT_EQ(turret->scale.y, turret->position.y < 240 ? -1 : 1);
            // A turret is finished as soon as its place is noted, so that it is not counted again
            // in later frames.
            turret->finish();
        }
        return summoner->flights == 1;
    });
    ASSERT_EQ(places.size(), 6u);
    for (Vec2 place : places) {
        // The two heights are -96 and 576, above and below the 480 lines of the screen, so the
        // turrets start out of sight.
        EXPECT_TRUE(place.y == 32 - 128 || place.y == 448 + 128) << place.y;
        EXPECT_GT(place.x, 0);
        EXPECT_LT(place.x, 640);
    }
}

TEST_F(Summoner, BouncesOffTheEdges) {
    SummonerLargeEnemy* summoner = add_open_summoner();
    struct Case {
        Vec2 place;
        f32 heading, speed;
        u32 bounces;
        f32 new_heading;
    };
    // Heading 0 points up and 90 to the right. The result is a set of bits: 1 for a side edge,
    // which negates the heading (225 becomes -225, or 135), and 2 for the top or bottom, which
    // takes it from 180 (45 becomes 135). In the corner both bits are set, but the heading follows
    // the second rule alone. Without speed there is no bounce, even beyond an edge.
    for (Case c : {Case{{320, 240}, 45, 4, 0, 45},
                   {{590, 240}, 45, 4, 1, -45},
                   {{50, 240}, 225, 4, 1, 135},
                   {{320, 20}, 45, 4, 2, 135},
                   {{320, 460}, 135, 4, 2, 45},
                   {{590, 20}, 45, 4, 3, 135},
                   {{590, 20}, 45, 0, 0, 45},
                   {{320, 40}, 0, 10, 2, 180}}) {
        summoner->position = c.place;
        summoner->heading = c.heading;
        summoner->speed = c.speed;
        EXPECT_EQ(summoner->move_bounce(), c.bounces) << c.place.x << ' ' << c.place.y;
        EXPECT_NEAR(summoner->heading, c.new_heading, 1e-3f) << c.place.x << ' ' << c.place.y;
        EXPECT_NEAR(length(summoner->position - c.place), c.speed, 1e-3f);
    }
}

TEST_F(Summoner, ItsBlocksPileUp) {
    add_summoner();
    run_frames(500);
    std::string rows;
    // Samples eight heights, 1 to 449, at three places across. Each row must read "#.#": blocks at
    // both sides and a free middle.
    for (s32 y = 1; y < 480; y += 64)
        for (s32 x : {20, 320, 620}) rows += ground_list->query({x, y}, nullptr) ? '#' : '.';
    EXPECT_EQ(rows, "#.##.##.##.##.##.##.##.#");
}

namespace {

class Mosaic : public Summoner {
protected:
    void open(u32 rows) {
        // Gives all 30 rows of the table the same mask of open columns. The highest bit is the
        // leftmost column, and 0 leaves no opening.
        for (u32 row = 0; row < 30; ++row) *at<be_u32>(0x80230A18 + 4 * row) = rows;
    }
    MosaicLayer* add_mosaic() {
        auto* mosaic = create<MosaicLayer>(stage);
        stage->early_objects->append(mosaic);
        return mosaic;
    }
};

}  // namespace

TEST_F(Mosaic, ComesTogetherPieceByPiece) {
    open(0);
    MosaicLayer* mosaic = add_mosaic();
    run_frames(1);
    EXPECT_EQ(mosaic->pieces.size(), 35u * 15);
    EXPECT_EQ(mosaic->buffer->count, 0u);  // none of them has set out
    u32 frames = run_until([&] { return mosaic->landed == 35 * 15; });
    EXPECT_GT(frames, 120u);
    EXPECT_LE(frames, 120u + 110);
    EXPECT_EQ(mosaic->buffer->count, 35u * 15);
    // By now the list holds a second set of 525 behind the first. The second set is the one
    // checked: in order of its keys, exactly at home and at scale 2.
    ASSERT_EQ(mosaic->pieces.size(), 2 * 35u * 15);
    for (u32 i = 0; i < 35 * 15; ++i) {
        MosaicPiece* piece = mosaic->pieces[35 * 15 + i];
        EXPECT_EQ(piece->get_key(), s32(i));
        EXPECT_EQ(length(piece->get_position() - piece->home), 0);
        EXPECT_EQ(piece->get_scale().x, 2);
    }

    // Taken beforehand, because sending the piece away removes it from the list. It then shrinks
    // to nothing at the middle of the screen, {320, 240}.
    MosaicPiece* last = mosaic->pieces.back();
    mosaic->send_piece_away();
    EXPECT_EQ(mosaic->pieces.size(), 2 * 35u * 15 - 1);
    run_frames(120);
    EXPECT_EQ(length(last->get_position() - Vec2{320, 240}), 0);
    EXPECT_EQ(last->get_scale().x, 0);
}

// Each piece that is left out saves a random number.
TEST_F(Mosaic, LeavesItsOpeningsFree) {
    struct Case {
        u32 columns;
        f32 left, right;
    };
    for (Case c : {Case{0, 0, 0}, {0xFFFFFFFF, 41, 568}, {0x80000000, 41, 72}, {1, 552, 568}}) {
        open(c.columns);
        // Throws away the earlier count, so that the sum below covers only the building of this
        // mosaic.
        draws();
        MosaicLayer* mosaic = add_mosaic();
        u32 drawn = 0;
        for (TaskNode* cell : nodes(*mosaic->cells)) {
            static_cast<MosaicCell*>(cell)->build_pieces();
            drawn += draws();
        }
        // 525 numbers are drawn whatever is left out, and one more for each piece built: 1050 when
        // there is no opening.
        EXPECT_EQ(drawn, 35 * 15 + mosaic->pieces.size());
        u32 inside = 0;
        for (MosaicPiece* piece : mosaic->pieces)
            inside += piece->home.x >= c.left && piece->home.x < c.right && piece->home.y < 472 && piece->home.y > -24;
        EXPECT_EQ(inside, 0u) << c.columns;
        EXPECT_EQ(mosaic->pieces.size() < 35 * 15, c.columns != 0);
        mosaic->finish();
        run_frames(1);
    }
}
