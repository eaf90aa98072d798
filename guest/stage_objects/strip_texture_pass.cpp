/*
 * Renders a column of animated light models into the texture of kLayerSlotA, once for all owners.
 * Construction enters the owner in a list that the passes share, run() draws only while its own
 * owner is at the front, and destroy() takes the owner out again. When the oldest one goes, the
 * next in line takes over at its next run.
 */
#include "guest/stage_objects/strip_texture_pass.h"

#include "guest/app/render_passes.h"
#include "guest/display/model_instance.h"
#include "guest/kernel/runtime_library.h"
#include "guest/kernel/vector.h"

namespace {

constexpr Constant<f32> kUnit{0x8039BCE4}, kModelScale{0x8039BCF0};

constexpr Global<GuestVector<Ptr<RenderPassObject>>> pass_owners{0x802D6B9C};  // the oldest one first

constexpr u32 kBufferSize = 4096;
constexpr s32 kLightAnimation = 197, kDrawKey = 16;

void render_pass_static_init() {
    pair_static_init<0x8039A6B0, 0x8039BD08, 0x8039BCE0>();
    pass_owners->construct();
    __register_global_object(&pass_owners);
}

}  // namespace

void StripTexturePass::construct(RenderPassObject* owner_) {
    TaskNode::construct(kTable);
    owner = owner_;
    models = make_parallel_list(0);
    buffer = create<DrawCommandBuffer>(kBufferSize);
    // Eight models, at y = 32, 96 and so on up to 480. Each is given the address of the buffer
    // field, not the buffer itself.
    for (s32 y = 32; y < 512; y += 64) {
        auto* model = create<ModelInstance>(3u, &buffer);
        model->play(kLightAnimation, kLoop, 0, kUnit);
        model->set_key(kDrawKey);
        model->set_scale(kModelScale);
        model->set_position(Vec2i{160, y});
        models->append(model);
    }
    pass_owners->push_back(owner);
}

GUEST_FUNCTION(80034800, StripTexturePass::destroy)
void* StripTexturePass::destroy(s32 flag) {
    for (u32 i : times(pass_owners->size())) {
        // Erasing moves the later entries down while the loop's bound stays as it was, so the loop
        // has to end at the first match.
        if (pass_owners.get()[i] != owner) continue;
        pass_owners->erase(i);
        break;
    }
    buffer->destroy(1);
    delete_node(models);
    return TaskNode::destroy(flag);
}

// In the middle of the update: the frame's own drawing comes later, on the screen that this leaves empty.
GUEST_FUNCTION(80034780, StripTexturePass::run)
void StripTexturePass::run() {
    if (pass_owners->front() != owner) return;
    buffer->reset();
    models->tick();
    render_pass_with_copy(video_system, buffer, &video_system->texture_slots[kLayerSlotA]);
}

GUEST_FUNCTION(80034BB0, render_pass_static_init)
GUEST_FUNCTION(80034DF0, GuestVector<Ptr<RenderPassObject>>::destroy)
