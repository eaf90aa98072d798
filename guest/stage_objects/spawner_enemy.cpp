#include "guest/stage_objects/spawner_enemy.h"

#include "guest/object_framework/angles.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/spawn_generator.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039C150}, kUnit{0x8039C178};
constexpr Constant<f32> kHitPoints{0x8039C154}, kExitHeight{0x8039C158};
constexpr Constant<f32> kUpsideDown{0x8039C160};
constexpr Constant<f32> kWindowLeft{0x8039C198}, kWindowRight{0x8039C194};

}  // namespace

void SpawnerEnemy::start(PlayStage* owner_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    hit_points = kHitPoints;
    model = nullptr;
}

LockedList* SpawnerEnemy::add_generators() {
    auto* generators = make_parallel_list(0);
    children.append(generators);
    return generators;
}

GUEST_FUNCTION(80041C10, SpawnerEnemy::update)
void SpawnerEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    state_function.call(this);
    if (model) model->set_position(position);
}

GUEST_FUNCTION(80041A80, SpawnerEnemy::centre)
GUEST_FUNCTION(80043280, SpawnerEnemy::centre)
Vec2 SpawnerEnemy::centre() {
    return model ? position + turned({kZero, kExitHeight}, model->get_rotation()) : position;
}

bool SpawnerEnemy::has_waited(be_s32& frames) {
    bool in_window = kWindowLeft < position.x && position.x < kWindowRight;
    return in_window && ++frames >= 200 - 4 * rank_level;
}

void SpawnerEnemy::release(LockedList* generators, const PlacementRecord& record) {
    generators->append(create<SpawnGenerator>(this, record.param_a, record.param_b));
}

void SpawnerEnemy::add_hit_boxes(const Rect& box) {
    StageObject::add_hit_boxes(turned_box(box, model->get_rotation()) + floored(position), kUnit);
}

void hang_up(ModelInstance* model) {
    model->set_rotation(kUpsideDown);
    model->set_flip(1);
}

GUEST_FUNCTION(80044220, SimpleObject::always_one)
GUEST_FUNCTION(80044230, SimpleObject::destroy)
GUEST_FUNCTION(80044290, SimpleObject::destroy)
GUEST_FUNCTION(80044370, pair_static_init<0x8039A738, 0x8039C1A4, 0x8039C150>)
