/*
 * Opens a numbered stage: loads the pictures, reads the map's definition, and gives the stage a
 * player, a script and an enemy spawner before the scene takes it over. The functions at the end
 * differ only in the number they pass on.
 */
#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/platform/gx.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/stage_script.h"
#include "sample/stand_ins/pilot.h"
#include "sample/stand_ins/scenes.h"

// One of the sample's stages with its script and all that waits on the way, and a ship that flies through it.
static void open_stage(FrameworkObject* scene, s32 number) {
    document_values_read();
    for (u32 slot = 0; slot < 7; ++slot) {
        char path[] = "2#sprites0.bmp";
        // Index 9 is the digit in the name, so this works for single-digit slots only. The path is
        // a local array because it is written to.
        path[9] = char('0' + slot);
        video_system->load_texture_file(slot, path, kGXTlutRGB5A3);
    }
    video_system->load_texture_file_b(15, "2#sky.bmp");

    auto* stage = create<SampleStage>();
    stage->stage = u32(number);
    stage->map->definition_read(stage->stage_file_name(number).c_str());
    // A scroll of -420 puts the map's left edge at 420 on the screen.
    stage->map->update_positions({-420, 0});
    add_flown_player(stage, Vec2{120, 200});
    // Allocated and constructed in two steps, since the script is set up by construct_for_stage().
    stage->script = static_cast<StageScript*>(game_new(sizeof(StageScript)));
    stage->script->construct_for_stage(stage);
    stage->members->append(stage->script);
    stage->enemy_spawner = create<EnemySpawner>(stage);
    stage->members->append(stage->enemy_spawner);
    stage->enemy_spawner->spawn_window();
    scene->children.append(stage);
}

void open_stage_1(FrameworkObject* scene) { open_stage(scene, 1); }
void open_stage_2(FrameworkObject* scene) { open_stage(scene, 2); }
void open_stage_3(FrameworkObject* scene) { open_stage(scene, 3); }
void open_stage_4(FrameworkObject* scene) { open_stage(scene, 4); }
void open_stage_5(FrameworkObject* scene) { open_stage(scene, 5); }
void open_extra_stage(FrameworkObject* scene) { open_stage(scene, 6); }
