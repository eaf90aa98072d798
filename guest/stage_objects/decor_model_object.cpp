/*
 * Requests a picture, waits a little, and then builds the whole show as one list of timed actions.
 * After that no code here steers the lights: their sequences show them, change their animation and
 * end them, and the object finishes behind them.
 */
#include "guest/stage_objects/decor_model_object.h"

#include "guest/display/draw_actions.h"
#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039B830}, kUnit{0x8039B83C}, kX{0x8039B838}, kHighest{0x8039B888}, kLowest{0x8039B88C};
constexpr Constant<f32> kSmallest{0x8039B848}, kLargest{0x8039B890};
constexpr Constant<Member> kText{0x8023D708}, kInit{0x8023D714};
constexpr Text kTexture{0x8023D720};

constexpr u32 kImages = 5, kLights = 4;
constexpr s32 kGatherAnimation = 169, kFlareAnimation = 170;
constexpr s32 kDrawKey = 16;
constexpr s32 kLoadingFrames = 10, kGatheringFrames = 60;

}  // namespace

GUEST_FUNCTION(8001A9F0, DecorModelObject::construct)
void DecorModelObject::construct(PlayStage* owner_) {
    SimpleObject::construct(owner_, {kZero, kZero}, {kZero, kZero});
    vtable = kTable;
    state_function = kText;
}

GUEST_FUNCTION(8001AA90, DecorModelObject::update)

GUEST_FUNCTION(8001AAC0, DecorModelObject::state_text)
void DecorModelObject::state_text() {
    owner->request_texture(kImages, kTexture);
    // Gives the request time before init makes models from these images. The wait goes into the
    // same list that init fills later.
    actions.append(wait(kLoadingFrames));
    state_function = kInit;
}

GUEST_FUNCTION(8001AB60, DecorModelObject::init)
void DecorModelObject::init() {
    // The lights and their sequences run side by side in this list; the order within one sequence
    // is what times a light.
    LockedList* lights = together({});
    s32 delay = 10;
    for ([[maybe_unused]] u32 i : times(kLights)) {
        f32 y = random_generator->next_float(kHighest, kLowest);
        f32 scale = random_generator->next_float(kSmallest, kLargest);
        auto* light = create<ModelInstance>(kImages);
        light->set_position(Vec2{kX, y});
        light->set_scale(scale);
        light->set_key(kDrawKey);
        light->play(kGatherAnimation, kLoop, 0, kUnit);
        // It already plays its gathering animation but stays unseen until its sequence enables it.
        light->hide();
        lights->append(light);
        lights->append(sequence({wait(delay), make_enable_action(light), wait(kGatheringFrames),
                                 make_play_anim_action(light, kFlareAnimation, kFinishAtEnd, kUnit)}));
        // 20 to 34 frames more for the next light. The first waits 10, the second 30 to 44, and
        // the fourth 70 to 112, so they overlap while they gather for 60.
        delay += s32(random_generator->next_u32() % 15) + 20;
    }
    // finish_later stands behind the lights, so that the object isn't finished before they are
    // done.
    actions.append_all({lights, finish_later(this)});
}

GUEST_FUNCTION(8001C4E0, SimpleObject::destroy)
GUEST_FUNCTION(8001C540, SimpleObject::destroy)
