#include "guest/stage_objects/assembly_enemy/assembly_block.h"

#include "guest/stage_objects/assembly_enemy/assembly_body.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Table<Member> kStart{0x80240AC0};  // by number
constexpr Constant<Member> kStand{0x80240BAC};
constexpr Constant<f32> kZero{0x8039C588}, kModelScale{0x8039C5CC};
constexpr s32 kKey = 13;

}  // namespace

void AssemblyBlock::construct(PlayStage* owner_, const Vec2& place, s32 number_) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    number = number_;
    state_function = kStart[number];
    tweens = make_parallel_list(0);
}

GUEST_FUNCTION(8005CAC0, AssemblyBlock::destroy)
void* AssemblyBlock::destroy(s32 flag) {
    delete_node(tweens);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(8005CB50, AssemblyBlock::update)
void AssemblyBlock::update() {
    owner->apply_scroll(position);
    tweens->tick();
    state_function.call(this);
    model->set_position(position);
    const ImageRect& image = assembly_images[kFirstBlockImage + number];
    ground_list->add(Rect{0, 0, 2 * image.width, 2 * image.height} + floored(position), kSolidObject, nullptr);
}

GUEST_FUNCTION(8005CC90, AssemblyBlock::state_start)
void AssemblyBlock::state_start() {
    model = create<ModelInstanceB>(assembly_images[kFirstBlockImage + number]);
    model->set_scale(kModelScale);
    model->set_key(kKey);
    children.append(model);
    state_function = kStand;
}
