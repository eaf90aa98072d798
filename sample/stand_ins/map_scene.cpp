#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/platform/gx.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/stage_script.h"
#include "sample/stand_ins/pilot.h"
#include "sample/stand_ins/scenes.h"

// A stage with its map and a ship that flies through it.
static SampleStage* open_map(FrameworkObject* scene, const char* definition) {
    document_values_read();
    for (u32 slot = 0; slot < 7; ++slot) {
        char path[] = "2#sprites0.bmp";
        path[9] = char('0' + slot);
        video_system->load_texture_file(slot, path, kGXTlutRGB5A3);
    }

    video_system->load_texture_file_b(15, "2#sky.bmp");
    auto* stage = create<SampleStage>();
    StageMap* map = stage->map;
    map->definition_read(definition);
    map->update_positions({-420, 0});
    add_flown_player(stage, Vec2{120, 200});
    scene->children.append(stage);
    return stage;
}

// The sample's first map, with its script and all that waits along the way.
void open_first_map(FrameworkObject* scene) {
    SampleStage* stage = open_map(scene, "2#stage0.txt");
    stage->script = static_cast<StageScript*>(game_new(sizeof(StageScript)));
    stage->script->construct_for_stage(stage);
    stage->members->append(stage->script);
    stage->enemy_spawner = create<EnemySpawner>(stage);
    stage->members->append(stage->enemy_spawner);
    stage->enemy_spawner->spawn_window();
}

void open_plants(FrameworkObject* scene) { open_map(scene, "2#stage1.txt"); }
void open_walls(FrameworkObject* scene) { open_map(scene, "2#stage6.txt"); }
