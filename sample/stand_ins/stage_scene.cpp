#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/data/palette_manager.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/effect_burst.h"
#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/object_framework/stage_helper_object.h"
#include "guest/platform/gx.h"
#include "sample/stand_ins/pilot.h"
#include "sample/stand_ins/scenes.h"

#include <cmath>

namespace {

// Flies by in a wave and shoots. The red ones carry an item.
struct SampleEnemy : StageObject {
    static constexpr Address kTable = 0x803BF140;
    static constexpr s32 kFly = 9;

    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    FireTimer fire_timer;
    u8 carries_item;

    void construct(PlayStage* owner, const Vec2& position) {
        StageObject::construct(owner, position, {-2.5f, 0});
        vtable = kTable;
        set_weight(1);
        fire_timer.init(90, 60, 0);

        model = create<ModelInstance>(1);
        model->play(kFly, kLoop, 0, 1);
        model->set_scale(2);
        children.append(model);
        carries_item = owner->random->next_u32() % 4 == 0;
        palette = create<PaletteCycle>(carries_item ? 32 : 0, 1.0f);
        children.append(palette);
    }

    void update() {
        update_base();
        velocity.y = 3 * std::sin(position.x / 40);
        position += velocity;
        if (was_hit()) {
            die_with_sound({.points = 200, .drops_item = carries_item != 0});
            return finish();
        }
        if (has_left_field()) return finish();
        fire_timer.tick(this, 0);
        add_hit_boxes(Rect::around(floored(position), 12, 12), 1);
        model->set_position(position);
        model->set_palette(palette->current_palette());
    }
};

// Sends enemies, and now and then something large goes up.
struct SampleWaves : TaskNode {
    static constexpr Address kTable = 0x803BF180;

    Ptr<PlayStage> stage;
    be_u32 frame;

    void construct(PlayStage* stage_) {
        TaskNode::construct(kTable);
        stage = stage_;
    }

    void update() {
        ++frame;
        if (frame % 40 == 1) {
            f32 y = f32(100 + stage->random->next_u32() % 200);
            stage->add_object(create<SampleEnemy>(stage, Vec2{660, y}));
        }
        if (frame % 240 == 100) stage->push_effect(make_effect_burst(stage, {420, 150}));
        if (frame % 240 == 200) {
            stage->push_effect(spawn_model_sequence(stage, {480, 330}, 10, 4, nullptr));
            stage->push_effect(create<StageHelperObject>(5));
        }
    }
};

}  // namespace

GUEST_FUNCTION(F0FF0020, SampleEnemy::update)
GUEST_FUNCTION(F0FF0024, SampleWaves::update)

void open_waves(FrameworkObject* scene) {
    document_values_read();
    if (!palette_manager->source_tables) palette_manager->load("2#colours.bin");
    video_system->load_texture_file(0, "2#sprites0.bmp", kGXTlutRGB5A3);
    video_system->load_texture_file(1, "2#sprites1.bmp", kGXTlutRGB5A3);
    video_system->load_texture_file(6, "2#sprites6.bmp", kGXTlutRGB5A3);

    add_sky(scene);
    auto* stage = create<SampleStage>();
    stage->loop = 1;
    stage->map->speed = 1;
    add_flown_player(stage, Vec2{100, 240});
    stage->members->append(create<SampleWaves>(stage));
    scene->children.append(stage);
}
