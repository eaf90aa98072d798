/*
 * Checks which placement records a spawner turns into objects as the map scrolls. Each test places
 * a row of x values, moves the scroll and compares a string naming what came by record index and
 * screen x. A record is due when the whole part of the scroll plus 720 reaches its x. The spawner
 * carries next_index and last_scroll from call to call, so the order of the calls matters.
 */
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/object_framework/drop_item.h"
#include "guest/stage_maps/resource_file.h"
#include "sample/stages/placed_types.h"
#include "tests/support/stage.h"

#include <cmath>
#include <string>

namespace {

// Places extra lives: they need nothing but their position.
class EnemySpawners : public StageTest {
protected:
    void place(std::vector<s32> xs) {
        stage->map->record_count = s32(xs.size());
        stage->map->records = static_cast<PlacementRecord*>(game_new(u32(xs.size() * sizeof(PlacementRecord))));
        // The index goes into y, which lets created() tell records with the same x apart.
        for (u32 i = 0; i < xs.size(); ++i) stage->map->records[i] = {kExtraLife, xs[i], s32(i), 0, 1};
    }
    // The scroll has to be set first, as the spawner starts from the one it finds.
    EnemySpawner* spawner_at(f32 scroll) {
        stage->map->scroll = {scroll, 0};
        return create<EnemySpawner>(stage);
    }
    // The index and place of what came since the last call.
    std::string created() {
        std::string items;
        for (auto* item : nodes_of<DropItem>(stage->objects))
            items += std::to_string(s32(item->position.y)) + "@" + std::to_string(s32(item->position.x)) + " ";
        stage->objects->clear();
        return items;
    }
    std::string update_at(EnemySpawner* spawner, f32 scroll) {
        stage->map->scroll = {scroll, 0};
        spawner->update();
        return created();
    }
};

}  // namespace

TEST_F(EnemySpawners, RecordsComeOnceWhenTheFieldReachesThem) {
    place({820, 821, 822, 823, 900, 900, 901});
    EnemySpawner* spawner = spawner_at(100.9f);
    EXPECT_EQ(update_at(spawner, 100.2f), "");
    spawner->next_index = 1;
    // The edge moves from 820 to 822. Record 1 also appears at 720, not at 821 - 102 = 719.
    EXPECT_EQ(update_at(spawner, 102.2f), "1@720 2@720 ");
    EXPECT_EQ(update_at(spawner, 102.9f), "");
    EXPECT_EQ(update_at(spawner, 103), "3@720 ");
    EXPECT_EQ(update_at(spawner, 90), "");
    spawner->suppressed = 1;
    // Records passed while suppressed are used up: 180 + 720 takes both 900s, and only 901 is left
    // for the step to 300.
    EXPECT_EQ(update_at(spawner, 180), "");
    spawner->suppressed = 0;
    EXPECT_EQ(update_at(spawner, 300), "6@720 ");
    EXPECT_EQ(update_at(spawner, 400), "");
}

TEST_F(EnemySpawners, AfterAJumpTheFieldFillsWithoutGapsOrRepeats) {
    place({1479, 1480, 1719, 1720, 1721});
    EnemySpawner* spawner = spawner_at(0);
    stage->map->scroll = {1000.25f, 0};
    spawner->spawn_window();
    // The window holds 480 up to, but not including, 720: 1479 is too far left, and 1720 is left
    // to the next update.
    EXPECT_EQ(created(), "1@479 2@718 ");
    EXPECT_EQ(update_at(spawner, 1000.25f), "3@720 ");
    EXPECT_EQ(update_at(spawner, 1001), "4@720 ");

    spawner->seek({1000, 0});
    // seek counts 1720 = 1000 + 720 as passed, unlike spawn_window.
    EXPECT_EQ(update_at(spawner, 1000), "");
    EXPECT_EQ(update_at(spawner, 1001), "4@720 ");
}

TEST_F(EnemySpawners, OddListsEnd) {
    place({720, 721, 722});
    EnemySpawner* spawner = spawner_at(0);
    EXPECT_EQ(update_at(spawner, 1000), "");  // the first is behind the window for ever
    spawner->seek({-10, 0});
    update_at(spawner, -5);
    EXPECT_EQ(update_at(spawner, 1000), "0@720 1@720 2@720 ");  // all in one step

    spawner->last_scroll = {0, 0};
    spawner->next_index = 17;  // of a longer list
    place({800});
    // An index past the end of the list starts over at 0.
    EXPECT_EQ(update_at(spawner, 100), "0@720 ");
    for (s32 count : {0, -1}) {
        stage->map->record_count = count;
        spawner->spawn_window();
        spawner->seek({0, 0});
        update_at(spawner, 50);
        EXPECT_EQ(update_at(spawner, 100), "");
    }
    stage->map->record_count = 1;
    // The results aren't compared; these calls only have to return.
    for (f32 scroll : {3e9f, -3e9f, NAN}) update_at(spawner, scroll);
    spawner->seek({0x7FFFFFFF, 0});
    EXPECT_EQ(spawner->next_index, 0);
}
