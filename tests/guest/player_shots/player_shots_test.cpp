#include "guest/data/palette_manager.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/player_shots/player_shot_a.h"
#include "guest/player_shots/player_shot_b.h"
#include "guest/player_shots/player_shot_c.h"
#include "guest/player_shots/player_shot_d.h"
#include "guest/player_shots/player_shot_e.h"
#include "guest/player_shots/player_shot_f.h"
#include "guest/player_shots/player_shot_g.h"
#include "guest/player_shots/projectile_images.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <functional>
#include <string>

namespace {

class PlayerShots : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        player_shot_file_static_init();
        palette_manager = create<PaletteManager>(0);
        game_params->shot_animation_speed = 1;
        stage->controls = create<RemoteChannel>();
        stage->difficulty = kEasyGame;  // bullets can be shot
    }

    PlayerShotA* bullet(s32 kind, Vec2 velocity) {
        return create<PlayerShotA>(stage, player, start, velocity, kind, Vec2{0, 0});
    }
    PlayerShotB* beam(s32 width) { return create<PlayerShotB>(stage, player, width); }

    template<class T> T* add(T* shot) {
        stage->add_object(shot);
        return shot;
    }

    void build_wall(s32 x) {
        for (s32 y = 0; y < 30; ++y) stage->map->cells[y * 40 + x / 16] = 1;
    }
    void clear_field() {
        stage->objects->clear();
        stage->effects->clear();
        std::fill_n(&stage->map->cells[0], 40 * 30, be_u16(0));
    }
    u32 sparks() { return u32(nodes_of<EffectObject>(stage->effects).size()); }

    // What becomes of a shot that hits something, of one in the ground, and of one outside: - when it ends, > when it
    // flies on, and a * for each spark.
    std::string fates(const std::function<SimpleObject*()>& fire) {
        std::string fates;
        for (int fate = 0; fate < 3; ++fate) {
            clear_field();
            SimpleObject* shot = add(fire());
            run_frames(1);
            if (fate == 0) shot->set_hit(player, 0, {290, 190, 310, 210});
            if (fate == 1) std::fill_n(&stage->map->cells[0], 40 * 30, be_u16(1));
            if (fate == 2) shot->position = {700, 200};
            run_frames(2);
            fates += stage->objects->empty() ? " -" : " >";
            fates.append(sparks(), '*');
        }
        return fates;
    }

    const Vec2 start{120, 200};
};

}  // namespace

TEST_F(PlayerShots, EndOrFlyOn) {
    EXPECT_EQ(fates([&] { return bullet(PlayerShotA::kForward, {16, 0}); }), " -* -* -");
    EXPECT_EQ(fates([&] { return create<PlayerShotC>(stage, start, Vec2{16, 0}, 0); }), " -* -* -");
    EXPECT_EQ(fates([&] { return create<PlayerShotD>(stage, start, Vec2{16, 0}, 0); }), " -* -* -");
    EXPECT_EQ(fates([&] { return create<PlayerShotE>(stage, start, Vec2{16, 0}, 0); }), " >* > -");
    EXPECT_EQ(fates([&] { return create<PlayerShotF>(stage, start, 0); }), " >* -****** -");
}

// Through two bullets that hang in the air to a wall.
TEST_F(PlayerShots, KeepTheirCourse) {
    stage->controls->held = kFireButton;
    const struct {
        const char* name;
        std::function<SimpleObject*()> fire;
        u32 course;
        // clang-format off
    } cases[] = {
        {"forward", [&] { return bullet(PlayerShotA::kForward, {16, 0}); }, 4029051300},
        {"diagonal", [&] { return bullet(PlayerShotA::kDiagonal, {12, -3}); }, 427151420},
        {"beam", [&] { return beam(PlayerShotB::kThin); }, 3196125358},
        {"wave", [&] { return create<PlayerShotC>(stage, start, Vec2{16, 0}, 1); }, 916078415},
        {"ball", [&] { return create<PlayerShotD>(stage, start, Vec2{16, 0}, 1); }, 2192664104},
        {"wall of light", [&] { return create<PlayerShotE>(stage, start, Vec2{16, 0}, 1); }, 1036141595},
        {"strip", [&] { return create<PlayerShotF>(stage, Vec2{240, 240}, 1); }, 3370846124},
    };
    // clang-format on
    for (auto& c : cases) {
        clear_field();
        build_wall(480);
        random_generator->seed(1);
        player->position = start;
        for (f32 x : {240, 300}) add(create<EnemyBullet>(stage, Vec2{x, 190}, 0, 90.0f, 0.0f));
        add(c.fire());
        EXPECT_EQ(course(60), c.course) << c.name;
    }
}

TEST_F(PlayerShots, FindGroundBetweenTwoPlaces) {
    build_wall(224);
    PlayerShotA* shot = add(bullet(PlayerShotA::kForward, {80, 0}));
    run_frames(1);
    EXPECT_EQ(shot->position.x, 104);  // it starts further back, and waits a frame
    run_frames(1);
    EXPECT_EQ(shot->position.x, 184);
    run_frames(1);
    EXPECT_TRUE(nodes_of<PlayerShotA>(stage->objects).empty());
    ASSERT_EQ(sparks(), 1u);
    EXPECT_EQ(nodes_of<EffectObject>(stage->effects)[0]->position.x, 264);
}

TEST_F(PlayerShots, ABeamGrowsAsLongAsFireIsHeld) {
    player->position = start;
    stage->controls->held = kFireButton;
    PlayerShotB* shot = add(beam(PlayerShotB::kWide));
    for (s32 frame = 1; frame <= 16; ++frame) {
        run_frames(1);
        EXPECT_EQ(shot->length, 32 * frame);
        EXPECT_EQ(shot->released, frame == 16);
    }
    EXPECT_EQ(shot->position.x, 120);
    run_frames(1);
    EXPECT_EQ(shot->position.x, 152);
    EXPECT_EQ(shot->length, 512);

    stage->objects->clear();
    stage->controls->held = 0;
    shot = add(beam(PlayerShotB::kThin));
    run_frames(1);
    EXPECT_EQ(shot->released, 1);
}

TEST_F(PlayerShots, ABeamEndsAtAWall) {
    player->position = start;
    build_wall(208);
    stage->controls->held = kFireButton;
    PlayerShotB* shot = add(beam(PlayerShotB::kThin));
    run_frames(10);
    EXPECT_EQ(shot->length, 86);
    EXPECT_EQ(sparks(), 2u);  // every fourth contact

    shot->length = 38;  // its way is clear for 50 pixels
    stage->controls->held = 0;
    shot->released = 1;
    run_frames(1);
    EXPECT_EQ(shot->length, 20);
    run_frames(1);
    EXPECT_FALSE(shot->actions.empty());  // used up
    EXPECT_EQ(hit_list->count, 0u);
    run_frames(10);
    EXPECT_TRUE(stage->objects->empty());
}

TEST_F(PlayerShots, TheStrikeHitsTheWholeScreenOnce) {
    for (u8 wide : {0, 1}) {
        auto* shown = add(create<EnemyBullet>(stage, Vec2{600, 400}, 0, 90.0f, 0.0f));
        auto* hidden = add(create<EnemyBullet>(stage, Vec2{650, -10}, 0, 90.0f, 0.0f));
        add(create<PlayerShotG>(stage, wide));
        run_frames(1);
        EXPECT_EQ(shown->hit_strength, wide ? 100 : 1);
        EXPECT_EQ(hidden->hit_strength, wide ? 100 : 0);
        run_frames(1);
        EXPECT_TRUE(nodes_of<PlayerShotG>(stage->objects).empty());
        stage->objects->clear();
    }
}
