#include "guest/stage_objects/solid_block_object.h"

#include "guest/display/interpolation.h"
#include "guest/display/model_instance_b.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kWait{0x8023FDB8}, kSolid{0x8023FDC4};

constexpr Constant<f32> kZero{0x8039C1A8}, kModelScale{0x8039C1B8};
constexpr Constant<f32> kEndLift{0x8039C1AC}, kMiddleLift{0x8039C1B0}, kPlace{0x8039C1A8}, kExponent{0x8039C1B4};
constexpr Constant<f32> kLeftEnd{0x8039C1BC};

constexpr s32 kSlideFrames = 60, kDrawKey = 16;
constexpr ImageRect kEndImage{4, 88, 32, 8, 40, 0, 20, 0}, kMiddleImage{4, 120, 32, 8, 40, 0, 20, 0};

}  // namespace

GUEST_FUNCTION(80044390, SolidBlockObject::construct)
void SolidBlockObject::construct(PlayStage* owner_, const Vec2& place, u8 is_end_, u8 leads_, f32 release_x_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    model = nullptr;
    release_x = release_x_;
    leads = leads_;
    is_end = is_end_;
    slides = make_parallel_list(0);
    state_function = kWait;
    owner->request_halt();
}

GUEST_FUNCTION(800444D0, SolidBlockObject::destroy)
void* SolidBlockObject::destroy(s32 flag) {
    delete_node(slides);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(80044570, SolidBlockObject::update)
void SolidBlockObject::update() {
    owner->apply_scroll(position);
    state_function.call(this);
    slides->tick();
    if (model) model->set_position(position);
}

GUEST_FUNCTION(80044610, SolidBlockObject::wait_state)
void SolidBlockObject::wait_state() {
    if (!(position.x < release_x)) return;
    if (leads) sound_interface->play_sound(kSoundBlocksMove);
    f32 from = position.y + (is_end ? kEndLift : kMiddleLift), to = position.y + kPlace;
    slides->append(create<ValueInterpAction>(&position.y, ValueInterp(from, to, kSlideFrames, kExponent), 0));

    model = create<ModelInstanceB>(is_end ? kEndImage : kMiddleImage);
    model->set_scale(kModelScale);
    model->set_key(kDrawKey);
    children.append(model);
    state_function = kSolid;
}

GUEST_FUNCTION(800447C0, SolidBlockObject::solid_state)
void SolidBlockObject::solid_state() {
    if (position.x < kLeftEnd) return finish();
    ground_list->add(Rect{0, -32, 16, 32} + floored(position), kSolidObject, nullptr);
}

GUEST_FUNCTION(80044880, pair_static_init<0x8039A740, 0x8039C1C0, 0x8039C1A8>)
