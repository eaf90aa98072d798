#include "guest/object_framework/death_shot_emitter.h"
#include "guest/object_framework/drop_item.h"
#include "guest/sound/sound_interface.h"
#include "tests/support/stage.h"

#include <string>

namespace {

class PlayObjects : public StageTest {
protected:
    StageObject* add_object(const Vec2& position) {
        auto* object = create<StageObject>(stage, position, Vec2{});
        stage->add_object(object);
        return object;
    }

    // What an object that dies at (200, 100) leaves behind.
    std::string remains(const Death& death) {
        EffectObject* explosion = add_object({200, 100})->die(death);
        std::string found;
        if (explosion) found += "explosion at " + place(explosion->position) + " ";
        EXPECT_EQ(stage->effects->head, explosion);
        for (auto* item : nodes_of<DropItem>(stage->objects)) found += "item at " + place(item->position) + " ";
        for (auto* emitter : nodes_of<DeathShotEmitter>(stage->objects))
            found += "shots at " + place(emitter->position) + " ";
        stage->objects->clear();
        stage->effects->clear();
        return found + "score " + std::to_string(stage->score);
    }
    static std::string place(const Vec2& at) { return std::to_string(s32(at.x)) + "," + std::to_string(s32(at.y)); }
};

}  // namespace

TEST_F(PlayObjects, TheStageForgetsWhoIsGone) {
    u32 registered = stage->registry.size();
    StageObject* first = add_object({});
    StageObject* second = add_object({});
    EXPECT_EQ(stage->registry.size(), registered + 2);
    for (f32 weight : {3.0f, 1.0f, 2.0f}) first->set_weight(weight);
    second->set_weight(8);
    EXPECT_EQ(stage->weight, 10);
    first->finish();
    run_frames(1);
    EXPECT_EQ(stage->weight, 8);
    ASSERT_EQ(stage->registry.size(), registered + 1);
    EXPECT_EQ(stage->registry.back(), second);
}

TEST_F(PlayObjects, AHitProtectsForFiveFrames) {
    StageObject* object = add_object({});
    object->hit_points = 3;
    std::string frames;
    for (int frame = 0; frame < 20; ++frame) {
        object->note_hit_strength(1);
        object->note_hit_strength(0.5f);
        object->update_base();
        bool hit = object->was_hit();
        bool destroyed = hit && object->take_damage(object->hit_strength);
        object->hit_strength = 0;
        frames += destroyed ? 'X' : hit ? 'h' : '.';
        if (destroyed) break;
    }
    EXPECT_EQ(frames, "h.....h.....X");
}

TEST_F(PlayObjects, TheFieldIsAsHighAsTheMapUnlessItWraps) {
    StageObject* object = add_object({});
    auto is_off = [&](f32 x, f32 y) { return object->is_point_off_field({x, y}, {16, 8}); };
    struct Case {
        f32 x, y;
        bool fixed, wrapping;
    };
    constexpr f32 kNan = __builtin_nanf("");
    for (Case c : {Case{-16, 0, false, true},
                   {-16.01f, 0, true, true},
                   {656, 488, false, true},
                   {656.1f, 300, true, true},
                   {0, -8.01f, true, true},
                   {0, 488.01f, true, true},
                   {0, 992, true, false},
                   {0, 1488, true, false},
                   {0, 1488.1f, true, true},
                   {kNan, 480, false, true},
                   {kNan, kNan, false, false}}) {
        stage->map->wraps = 0;
        EXPECT_EQ(is_off(c.x, c.y), c.fixed) << c.x << " " << c.y;
        stage->map->wraps = 1;
        stage->map->scroll.y = 1000;
        EXPECT_EQ(is_off(c.x, c.y), c.wrapping) << c.x << " " << c.y;
    }
}

TEST_F(PlayObjects, OnlyWhoWasInsideCanLeave) {
    StageObject* object = add_object({-100, 100});
    std::string told;
    for (f32 x : {-100.0f, 100.0f, 700.0f, 600.0f, -33.0f}) {
        object->position.x = x;
        told += object->has_left_field() ? 'L' : '.';
    }
    EXPECT_EQ(told, "..L.L");
    object->position = {100, 2000};
    EXPECT_TRUE(object->has_left_field());
    EXPECT_FALSE(object->has_left_field_sides());
}

TEST_F(PlayObjects, GroundIsFeltBelowTheFlooredPosition) {
    stage->map->cells[2 * 40 + 1] = 1;  // x 16 to 31, y 32 to 47
    StageObject* object = add_object({16.9f, 31.9f});
    EXPECT_FALSE(object->terrain_hit({0, 0}));
    EXPECT_TRUE(object->terrain_hit({0, 1}));
    EXPECT_FALSE(object->terrain_hit({-1, 1}));
}

TEST_F(PlayObjects, TheDeadLeaveAnExplosionAndAnItemOrShots) {
    Vec2 offset{5, -10};
    EXPECT_EQ(remains({.points = 200, .offset = offset}), "explosion at 205,90 score 200");
    stage->loop = 1;
    EXPECT_EQ(remains({.points = 10, .offset = offset}), "explosion at 205,90 shots at 205,90 score 210");
    EXPECT_EQ(remains({.points = 10, .offset = offset, .explosion = kNoExplosion}), "score 220");
    EXPECT_EQ(remains({.points = 10, .offset = offset, .drops_item = true}),
              "explosion at 205,90 item at 200,100 score 230");
    EXPECT_EQ(remains({.points = 10, .shoots = false}), "explosion at 200,100 score 240");
    EXPECT_EQ(stage->kills, 2);  // an item or silence keeps a kill out of the count

    files.put("colours", std::string(2 * 1024, '\0'));
    palette_manager->load("colours");
    EXPECT_EQ(add_object({})->die({.points = 0, .palette = 1})->palette, palette_manager->convert(1));
}
