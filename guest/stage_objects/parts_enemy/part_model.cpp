/*
 * Takes a beam through its phases: gather, ignite, flare, burn, thin out, finish. update() counts
 * wait_frames down and calls next_phase() only when none are left, then places the model relative
 * to the parent. A phase set from outside, such as kBreakingOff, therefore takes effect after the
 * current wait has run out.
 */
#include "guest/stage_objects/parts_enemy/part_model.h"

#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<f32> kZero{0x8039B6C0}, kUnit{0x8039B6BC}, kModelScale{0x8039B6B8}, kBackwards{0x8039B6D8};
constexpr Constant<f32> kShift{0x8039B7D4}, kThinningExponent{0x8039B70C};

constexpr u32 kImages = 5;
constexpr s32 kDrawKey = 7;
constexpr s32 kGatherAnimation = 169, kFlareAnimation = 170, kBurnAnimation = 171;
constexpr s32 kThinningFrames = 30;

}  // namespace

GUEST_FUNCTION(80014DE0, PartModel::construct)
void PartModel::construct(SimpleObject* parent_, const Vec2& offset_, s32 gathering_frames_, s32 burning_frames_) {
    SimpleObject::construct(parent_->owner, {kZero, kZero}, {kZero, kZero});
    vtable = kTable;
    parent = parent_;
    gathering_frames = gathering_frames_;
    burning_frames = burning_frames_;
    wait_frames = 0;
    offset = offset_;

    tweens = make_parallel_list(0);
    model = create<ModelInstance>(kImages);
    model->set_scale(kModelScale);
    model->set_key(kDrawKey);
    model->hide();
    children.append_all({tweens, model});
}

GUEST_FUNCTION(80017C70, PartModel::update)
void PartModel::update() {
    // A wait of N takes up the next N updates, and the phase behind it runs in the one after: 30
    // set in update 1 brings the next call in update 32.
    if (wait_frames != 0) --wait_frames;
    else next_phase();
    if (state == kFinished) return;

    Vec2 place = parent->get_position() + offset + Vec2{kShift, kZero};
    model->set_position(place);
    // Tied to the animation, not the phase: kThinning keeps the burn animation and so the full hit
    // box, while the backwards flare of kBreakingOff has none.
    if (model->get_anim() == kBurnAnimation) add_hit_box(kAttack, Rect::around(floored(place), 320, 8), kUnit);
}

void PartModel::next_phase() {
    switch (phase) {
    case kGathering:
        model->show();
        model->play(kGatherAnimation, kLoop, 0, kUnit);
        wait_frames = gathering_frames;
        phase = kIgniting;
        return;
    case kIgniting:
        sound_interface->play_sound(kSoundBeam);
        model->play(kFlareAnimation, kStopAtEnd, 0, kUnit);
        phase = kFlaring;
        [[fallthrough]];
    case kFlaring:
        if (model->is_running()) return;
        model->play(kBurnAnimation, kLoop, 0, kUnit);
        wait_frames = burning_frames;
        phase = kBurning;
        return;
    case kBurning:
        tweens->append(
            make_scale_action(model, model->get_scale(), {kModelScale, kZero}, kThinningFrames, kThinningExponent));
        wait_frames = kThinningFrames;
        phase = kThinning;
        return;
    case kThinning:
        // The wait was as long as the tween; the empty list confirms that the shrinking is over.
        if (tweens->empty()) finish();
        return;

    case kBreakingOff:
        model->play(kFlareAnimation, kStopAtEnd, 0, kBackwards);
        phase = kGoingOut;
        return;
    case kGoingOut:
        if (!model->is_running()) finish();
    }
}
