#include "guest/app/system_manager.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/formation_group.h"
#include "sample/placements.h"
#include "sample/stand_ins/player.h"
#include "tests/support/scripts.h"

namespace {

// The state of everything on the play field, as one number.
struct Digest {
    u32 value = 2166136261;

    template<class... T> void add(const T&... fields) { (add_bytes(&fields, sizeof fields), ...); }

    void add_stage(PlayStage* stage) {
        for (LockedList* list : {stage->early_objects, stage->players, stage->objects}) add_objects(list);
        for (TaskNode* effect : nodes(*stage->effects)) add(effect->vtable);
        add(stage->score, stage->weight, stage->map->scroll, stage->random->left, random_generator->left);
    }

    void add_objects(LockedList* list) {
        for (TaskNode* node : nodes(*list)) {
            add(node->vtable, node->state);
            if (node->vtable == FormationGroup::kTable) {
                add_objects(static_cast<FormationGroup*>(node)->members);
            } else {
                auto* object = static_cast<SimpleObject*>(node);
                add(object->position, object->velocity, object->phase, object->hit_strength);
            }
        }
    }

private:
    void add_bytes(const void* bytes, std::size_t size) {
        for (std::size_t i = 0; i < size; ++i) value = (value ^ static_cast<const u8*>(bytes)[i]) * 16777619;
    }
};

class Replays : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        home_channel = static_cast<RemoteChannel*>(game_new(sizeof(RemoteChannel)));
        stage->loop = 1;
        player->finish();
        stage->add_player(create<SampleFighter>(stage, Vec2{120, 200}));
        stage->script = start_text(kScript);
        stage->members->append(stage->script);
        place_enemies();
    }

    void place_enemies() {
        constexpr Placement kPlaced[] = {{kLine, 760, 200}, {kSeeker, 800, 300}, {kTwoWaves, 900, 220, 60},
                                         {kWaveShooter, 1000, 150}, {kChainItem, 1050, 240, 3}, {kLoops, 1150, 260}};
        StageMap* map = stage->map;
        map->records = static_cast<PlacementRecord*>(game_new(std::size(kPlaced) * sizeof(PlacementRecord)));
        for (const Placement& p : kPlaced)
            map->records[map->record_count++] = {p.type, p.x, p.y, 0, p.param_a, p.param_b, 0, 0, 0, 0, p.min_level};
        map->speed = 1.5f;
        stage->enemy_spawner = create<EnemySpawner>(stage);
        stage->members->append(stage->enemy_spawner);
    }

    static constexpr char kScript[] = R"(
        seed 5
        model 0 0 5
        move 0 640 100 0
        move 0 100 300 200 2.5
        create 1 500 400 200
        wait_scroll 200
        loop 3
            create 2 800 20 60
            move_by 0 40 -20 30 -1.7
            wait 60
        end_loop
        end)";
};

}  // namespace

// Recorded plays hold nothing but buttons: the same ones must lead to the same play for ever, whatever is optimised. Who
// changes the rules of the play on purpose, or what the sample's objects do, stores the new numbers.
TEST_F(Replays, TakeTheSameCourse) {
    constexpr u32 kButtons[] = {kFireButton | kDownButton, kFireButton | kRightButton, kFireButton | kUpButton, 0,
                                kFireButton | kLeftButton | kDownButton, kFireButton, kFireButton | kRightButton};
    constexpr u32 kExpected[] = {0x5E1A061B, 0x284747EA, 0xD622BDE9, 0x823D6D79, 0x7155596F, 0xF2EB67DB};  // every hundred frames
    Digest digest;
    u32 bullets = 0, items = 0;
    for (u32 frame = 1; frame <= 100 * std::size(kExpected); ++frame) {
        home_channel->held = kButtons[frame / 25 % std::size(kButtons)];
        run_frames(1);
        digest.add_stage(stage);
        digest.add(static_cast<DrawObject*>(stage->script->slots[0])->position);
        bullets += u32(nodes_of<EnemyBullet>(stage->objects).size());
        items += u32(nodes_of<DropItem>(stage->objects).size());
        if (frame % 100 != 0) continue;
        EXPECT_EQ(digest.value, kExpected[frame / 100 - 1]) << "at frame " << frame;
    }
    EXPECT_GT(bullets, 0);
    EXPECT_GT(items, 0);
}
