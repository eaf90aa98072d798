#include "guest/stage_play/stage_change_task.h"

#include "guest/app/game_main.h"
#include "guest/stage_maps/definition_job.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/stage_script.h"

constexpr Constant<f32> kFadeExponent{0x8039CB74};

constexpr Rgba kWhite = 0xFFFFFFFF, kClearWhite = 0xFFFFFF00, kBlack = 0x000000FF;
constexpr s32 kFadeFrames = 60;

void StageChangeTask::construct(PlayStage* stage_) {
    TaskNode::construct(kTable);
    stage = stage_;
    tasks = make_parallel_list(0);
    map = stage->stage_map();
}

GUEST_FUNCTION(8007BEE0, StageChangeTask::destroy)
void* StageChangeTask::destroy(s32 flag) {
    delete_node(tasks);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(8007B7B0, StageChangeTask::update)
void StageChangeTask::update() {
    if (tasks->empty()) {
        switch (step) {
        case 0: tasks->append(map->make_layer_fade(kWhite, kClearWhite, kFadeFrames, kFadeExponent)); break;
        case 1: load_map(); break;
        case 2: enter_map(); break;
        case 3: show_map(); break;
        default: return finish();
        }
        ++step;
    }
    tasks->tick();
}

void StageChangeTask::drop_fades() {
    for (TaskNode* task : nodes(*tasks))
        if (task->vtable == LockedList::kParallelTable) task->finish();
}

void StageChangeTask::load_map() {
    tasks->append(map->make_definition_job(stage->definition_path().c_str()));
    if (!plays_chosen_definition()) stage->queue_textures(stage->stage);
    stage->early_objects->clear();
    stage->objects->clear();
}

void StageChangeTask::enter_map() {
    stage->set_whole_view(-1);
    stage->enemy_spawner->spawn_window();
    map->set_layer_colour(kBlack);
}

void StageChangeTask::show_map() {
    if (stage->player()) stage->player()->reset_chain_counter();
    stage->script->reload();
    tasks->append(map->make_layer_fade(kClearWhite, kWhite, kFadeFrames, kFadeExponent));
}
