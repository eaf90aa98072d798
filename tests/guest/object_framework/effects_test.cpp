#include "guest/data/palette_manager.h"
#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/object_framework/effect_burst.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/object_framework/screen_flash.h"
#include "tests/support/cached_files.h"
#include "tests/support/stage.h"

#include <cmath>
#include <string>

using Effects = StageTest;

TEST_F(Effects, KeepTheirPlaceInTheStageUntilTheirAnimationEnds) {
    stage->map->speed = 2;
    stage->push_effect(make_explosion(stage, {300, 100}));
    run_frames(9);
    auto effects = nodes_of<EffectObject>(stage->effects);
    ASSERT_EQ(effects.size(), 1u);
    EXPECT_EQ(effects[0]->position.x, 282);
    run_frames(1);
    EXPECT_TRUE(stage->effects->empty());
}

TEST_F(Effects, ABurstSetsOffPuffsAllAroundItsPoint) {
    EffectBurst* burst = make_effect_burst(stage, {300, 100});
    std::string puffs;
    while (burst->state == kRunning) {
        burst->update();
        auto effects = nodes_of<EffectObject>(stage->effects);
        puffs += effects.empty() ? '.' : char('0' + effects[0]->animation - kFirstPuff);
        for (EffectObject* puff : effects)
            EXPECT_NEAR(std::hypot(puff->position.x - 300, puff->position.y - 100), 32, 0.01);
        stage->effects->clear();
    }
    EXPECT_EQ(puffs, "0..2..1..0..2..1..0..2..1..0..2..1..0..2..1..");
    EXPECT_EQ(draws(), 15);
}

TEST_F(Effects, ARandomPuffMovesThePoint) {
    Vec2 point{300, 100};
    make_puff(player, 1, point, 0);
    EXPECT_EQ(draws(), 0);
    EXPECT_EQ(point.x, 300);
    EffectObject* puff = make_puff(player, 1, point, 10);
    EXPECT_EQ(draws(), 1);
    EXPECT_NEAR(std::hypot(point.x - 300, point.y - 100), 10, 0.01);
    EXPECT_EQ(puff->position.x, point.x);
}

TEST_F(Effects, ASequenceStartsOneExplosionAfterTheOther) {
    LockedList* group = scatter_explosions(stage, {300, 100}, 3, 10, nullptr);
    EXPECT_EQ(draws(), 6);
    std::string started;
    for (int frame = 0; !group->empty(); ++frame) {
        group->tick();
        for (auto* explosion : nodes_of<EffectObject>(group))
            if (explosion->frame == 0 && explosion->frame_time == 10) started += std::to_string(frame) + " ";
    }
    EXPECT_EQ(started, "0 10 20 ");
    EXPECT_TRUE(scatter_explosions(stage, {300, 100}, -1, 10, nullptr)->empty());
}

TEST_F(Effects, PalettesRunUpAndDown) {
    files.put("colours", std::string(40 * 1024, '\0'));
    palette_manager = create<PaletteManager>(0);
    palette_manager->load("colours");
    auto* cycle = create<PaletteCycle>(8, 1.0f);
    std::string tables;
    for (int frame = 0; frame <= 66; ++frame) {
        if (frame % 11 == 0 || frame == 31 || frame == 32 || frame == 63 || frame == 64)
            tables += std::to_string((cycle->current_palette() - palette_manager->convert(0)) / 256) + " ";
        cycle->advance();
    }
    EXPECT_EQ(tables, "8 19 30 39 39 38 27 16 8 8 10 ");
    cycle->step = 130;
    cycle->advance();
    EXPECT_LT(cycle->phase, 64);
    cycle->base = -1;
    EXPECT_EQ(cycle->current_palette(), nullptr);
}

TEST_F(Effects, TheScreenFlashesForSixFrames) {
    auto* flash = create<ScreenFlash>(5);
    std::string frames;
    while (flash->state == kRunning) {
        draw_buffer_single->reset();
        flash->tick();
        frames += draw_buffer_single->count > 0 ? '*' : '.';
    }
    EXPECT_EQ(frames, "*.*.**");
    flash->destroy(1);
}
