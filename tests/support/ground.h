#pragma once

#include "guest/data/palette_manager.h"
#include "guest/stage_maps/resource_file.h"
#include "tests/support/stage.h"

// A stage with a floor at 384 and a ceiling that ends at 96.
class GroundTest : public StageTest {
protected:
    static constexpr u16 kHasItem = 0x100, kFromLeft = 1;  // flags of placement records

    void SetUp() override {
        StageTest::SetUp();
        palette_manager = create<PaletteManager>(0);
        for (s32 row : {0, 1, 2, 3, 4, 5, 24, 25, 26, 27, 28, 29}) set_cells(0, row, 40);
    }
    void set_cells(s32 column, s32 row, s32 count, u16 tile = 1) {
        while (count-- > 0) stage->map->cells[row * 40 + column++] = tile;
    }
    template<class T> T* add(T* object) {
        stage->add_object(object);
        return object;
    }
    void shoot(SimpleObject* object) {
        object->note_hit_strength(1);
        run_frames(1);
    }
};
