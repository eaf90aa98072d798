#include "guest/stage_objects/curved_strip_object.h"
#include "tests/support/stage.h"

namespace {

class CurvedStrip : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        call_address<void>(0x8001C5E0);  // the file's pictures
    }

    u32 frames_until_gone(u32 limit) {
        u32 frames = 0;
        while (!stage->objects->empty() && frames < limit) run_frames(1), ++frames;
        return frames;
    }
};

}  // namespace

TEST_F(CurvedStrip, FadesInAndOutWithItsStage) {
    PlacementRecord record{};
    auto* strip = create<CurvedStripObject>(
        stage, Vec2{0, 0},
        at<PlacementRecord>(address_of(std::memcpy(game_new(sizeof record), &record, sizeof record))));
    stage->add_object(strip);
    u32 frames = 0;
    while (strip->phase == CurvedStripObject::kFadingIn) run_frames(1), ++frames;
    EXPECT_EQ(frames, 43u);
    EXPECT_EQ(strip->alpha, 255);
    run_frames(100);
    EXPECT_EQ(strip->phase, CurvedStripObject::kWaiting);
    ++stage->stage;
    EXPECT_EQ(frames_until_gone(100), 44u);
}

TEST_F(CurvedStrip, EndsWhereTheMapSays) {
    struct Case {
        s32 length;
        u32 frames;
    };
    for (Case c : {Case{40, 40}, {0, 1}, {-5, 1}}) {  // a negative length would last for years
        stage->map->scroll.x = 0;
        stage->map->speed = 4;
        auto* strip = create<CurvedStripObject>(stage, 255, 840, c.length);  // at 400
        stage->add_object(strip);
        while (strip->phase != CurvedStripObject::kTweeningOut) run_frames(1);
        EXPECT_EQ(stage->map->scroll.x, 400);
        EXPECT_EQ(frames_until_gone(100), c.frames);
    }
}

TEST_F(CurvedStrip, DrawsTwoCurvedBandsAndARowOfTiles) {
    stage->add_object(create<CurvedStripObject>(stage, 255, 0, 0));
    stage->map->speed = 6;
    run_frames(6);
    DrawCommandBuffer* buffer = current_draw_buffer_large;
    ASSERT_EQ(buffer->count, 53u + 53 + 11 + 1);
    auto command = [&](u32 i) { return *reinterpret_cast<DrawCommand*>(buffer->index[i].record + 1); };
    struct Case {
        u32 number;
        f32 y, source_y, scale;
    };
    for (Case c : {Case{0, 432, 207, 3}, {52, 328, 155, 2}, {53, 46, 32, 3}, {105, 150, 84, 2}}) {
        EXPECT_EQ(command(c.number).position.y, c.y) << c.number;
        EXPECT_EQ(command(c.number).source.y, c.source_y) << c.number;
        EXPECT_EQ(command(c.number).scale.x, c.scale) << c.number;
        EXPECT_EQ(command(c.number).source.x, 15) << c.number;
    }
    EXPECT_EQ(command(106).position.x, -30);
    EXPECT_EQ(command(107).position.x, 34);
}
