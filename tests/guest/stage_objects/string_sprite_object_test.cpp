/*
 * Takes a piece of scenery through its whole collapse: the map darkens, a layer fades out, the
 * solid cells go, and the pieces fly off until the object removes itself. The stage's tint and its
 * count of large objects have to be back at their normal values afterwards.
 */
#include "guest/stage_objects/string_sprite_object.h"
#include "guest/display/model_instance_b.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/texture_request_queue.h"
#include "tests/support/stage.h"

namespace {

class StringSprites : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        stage->texture_requests->pause();
        call_address<void>(0x8001C5E0);  // where the pieces are
        for (s32 i = 0; i < 2; ++i) {
            auto* layer = create<TileLayer>(stage->map, 7u, 0u, u8(255), Vec2{1, 1}, u8(0));
            stage->map->layers.push_back(layer);
        }
    }
};

}  // namespace

TEST_F(StringSprites, TheSceneryFliesApart) {
    stage->map->cells[100] = 1;
    stage->event_word = PlayStage::kRedVentLost;  // the larger set
    // Scrolls 30 units past the first line's place, which is why the first piece is later expected
    // at 48 - 30 = 18.
    stage->map->scroll.x = at<StringLine>(0x8023DFA0)->place.x + 30;
    auto* scenery = create<StringSpriteObject>(stage);
    stage->add_object(scenery);
    EXPECT_EQ(scenery->pieces.size(), 25u + 26 + 32 + 32);
    EXPECT_EQ(stage->large_objects, 1u);
    *at<be_s32>(0x80230680) = 1;  // layers that vanish first; the map has no eighth
    *at<be_s32>(0x80230684) = 7;
    *at<be_s32>(0x80230688) = -1;

    run_frames(75);
    EXPECT_EQ(u32(stage->map->layers[0]->colour), 0x000000FFu);
    EXPECT_EQ(u32(stage->tint()), 0x000000FFu);
    run_frames(85);
    EXPECT_EQ(stage->map->layers[0]->colour.alpha, 255);
    EXPECT_LT(stage->map->layers[1]->colour.alpha, 10);
    EXPECT_EQ(stage->map->cells[100], 1);

    // Drops the count so far, so that the next call covers only the pieces' start: two draws for
    // each of the 115, 230 in all.
    draws();
    while (scenery->layer_fade) run_frames(1);
    EXPECT_EQ(draws(), 2 * scenery->pieces.size());
    EXPECT_EQ(stage->map->cells[100], 0);
    auto pieces = nodes_of<ModelInstanceB>(&scenery->children);
    ASSERT_EQ(pieces.size(), scenery->pieces.size());
    EXPECT_EQ(pieces[0]->position.x, 48 - 30);
    EXPECT_EQ(pieces[0]->position.y, 16);

    u32 frames = 0;
    while (!stage->objects->empty() && frames < 1000) run_frames(1), ++frames;
    // The flight has an upper limit of 284 frames; the loop's own limit of 1000 only keeps a
    // failure from hanging.
    EXPECT_LT(frames, 64 + 180 + 40);
    EXPECT_EQ(stage->large_objects, 0u);
    EXPECT_EQ(u32(stage->tint()), 0xFFFFFFFFu);
}
