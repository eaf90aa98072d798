#pragma once

#include "guest/data/palette_manager.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_maps/resource_file.h"
#include "tests/support/stage.h"

#include <algorithm>
#include <cmath>

// A stage with a floor at 384 and a ceiling down to 96.
class GroundTest : public StageTest {
protected:
    enum RecordFlags : u16 { kFromLeft = 1, kWithItem = 0x100 };

    void SetUp() override {
        StageTest::SetUp();
        palette_manager = create<PaletteManager>(0);
        for (s32 row = 0; row < 30; ++row)
            if (row < 6 || row >= 24) set_cells(0, row, 40);
    }
    void set_cells(s32 column, s32 row, s32 count, u16 tile = 1) {
        std::fill_n(stage->map->cells + row * 40 + column, count, be_u16(tile));
    }

    template<class Enemy, class... A> Enemy* add(A&&... arguments) {
        auto* enemy = create<Enemy>(stage, std::forward<A>(arguments)...);
        stage->add_object(enemy);
        return enemy;
    }
    template<class Enemy> bool is_there() { return !nodes_of<Enemy>(stage->objects).empty(); }

    // Plays on until somebody shoots -> at which angles.
    std::vector<s32> next_shots(u32 frames = 1000) {
        std::vector<s32> angles;
        while (frames-- > 0 && angles.empty()) {
            auto before = nodes_of<EnemyBullet>(stage->objects);
            run_frames(1);
            for (auto* bullet : nodes_of<EnemyBullet>(stage->objects)) {
                if (std::ranges::find(before, bullet) != before.end()) continue;
                angles.push_back(s32(std::lround(wrap_angle(angle_of(bullet->velocity)))));
            }
        }
        return angles;
    }
};
