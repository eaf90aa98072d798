/*
 * Shows a light that swells from nothing, flickers and fades, with a sound and a shake of the
 * stage at its start. Everything needed from the vent is read in the constructor and no pointer to
 * it is kept. The timing lies in a list of tweens that write to scale and brightness; each update
 * ticks the list and draws from both values, and an empty list ends the object.
 */
#include "guest/stage_objects/burst_afterglow.h"

#include "guest/display/interpolation.h"
#include "guest/display/model_instance_b.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/effect_burst_enemy.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kZero{0x8039C908}, kUnit{0x8039C930};
constexpr Constant<f32> kFullScale{0x8039C934}, kGrowExponent{0x8039C950}, kFadeExponent{0x8039C94C};
constexpr Constant<f32> kShake{0x8039C944}, kShakeDecay{0x8039C948};
constexpr Constant<f32> kDrift{0x8039C968};
constexpr Constant<f32> kLeastScale{0x8039C96C}, kLeastBrightness{0x8039C974}, kFullBrightness{0x8039C970};

constexpr ImageRect kImage{2, 0, 128, 128, 128, 64, 64, 1 << kBlendShift};
constexpr s32 kDrawKey = 5;

}  // namespace

void BurstAfterglow::construct(EffectBurstEnemy* vent) {
    FrameworkObject::construct();
    vtable = kTable;
    sound_interface->play_sound(kSoundAfterglow);
    position = vent->centre();
    model = create<ModelInstanceB>(kImage);
    model->set_position(vent->get_position());
    model->set_key(kDrawKey);
    model->set_scale(kZero);
    children.append(model);
    vent->owner->start_shake(kShake, kShakeDecay);

    scale = kZero;
    brightness = kUnit;
    changes = make_parallel_list(0);
    // Both changes end together: the growth takes 90 frames, the fade waits 30 and then takes 60.
    changes->append(make_tween(&scale, kFullScale, 90, kGrowExponent));
    changes->append(sequence({wait(30), make_tween(&brightness, kZero, 60, kFadeExponent)}));
}

GUEST_FUNCTION(80066700, BurstAfterglow::destroy)
void* BurstAfterglow::destroy(s32 flag) {
    // The tweens hold the addresses of scale and brightness, so the list must not outlive this
    // object. It is not among the children and is deleted here.
    delete_node(changes);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80066570, BurstAfterglow::update)
void BurstAfterglow::update() {
    if (changes->empty()) return finish();
    changes->tick();
    position.x += kDrift;
    model->set_position(position);
    // The flicker goes into the shown value only. Stored in scale, it would pile up from frame to
    // frame.
    model->set_scale(scale * random_generator->next_float(kLeastScale, kUnit));
    f32 flicker = random_generator->next_float(kLeastBrightness, kUnit);
    u8 shade = u8(std::min(to_u32(brightness * flicker * kFullBrightness), 255u));
    model->set_colour({shade, shade, shade, 255});
}
