#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/platform/gx.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "sample/stand_ins/player.h"
#include "sample/stand_ins/scenes.h"

// The sample's first map, with all that waits along the way.
void open_first_map(FrameworkObject* scene) {
    document_values_read();
    for (u32 slot = 0; slot < 7; ++slot) {
        char path[] = "2#sprites0.bmp";
        path[9] = char('0' + slot);
        video_system->load_texture_file(slot, path, kGXTlutRGB5A3);
    }

    auto* stage = create<SampleStage>();
    StageMap* map = stage->map;
    map->objects = static_cast<LockedList*>(game_new(sizeof(LockedList)));
    map->objects->construct_parallel(0);
    stage->members->append(map->objects);
    map->definition_read("2#stage0.txt");

    stage->add_player(create<SampleFighter>(stage, Vec2{120, 200}));
    stage->enemy_spawner = create<EnemySpawner>(stage);
    stage->members->append(stage->enemy_spawner);
    map->update_positions({-420, 0});
    stage->enemy_spawner->spawn_window();
    scene->children.append(stage);
}
