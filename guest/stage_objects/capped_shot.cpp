/*
 * Flies a shot straight on until it leaves the field, meets terrain or is shot down. A global
 * count goes up in construct and down in destroy, so it holds however the shot ends, as long as
 * the two stay paired. In flight a hit is looked at before anything else; it leads to the last
 * state, which puts out no boxes and waits for the burst animation to end.
 */
#include "guest/stage_objects/capped_shot.h"

#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kInit{0x8023FF38}, kFly{0x8023FF50}, kVanish{0x8023FF5C};

constexpr Constant<f32> kUnit{0x8039C208}, kWeight{0x8039C208};
constexpr Constant<f32> kModelScale{0x8039C218}, kFieldMargin{0x8039C220};

constexpr s32 kFlyAnimation = 115, kBurstAnimation = 116, kDrawKey = 15;

}  // namespace

void CappedShot::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    grace_frames = 4;
    ++capped_shot_count.get();
    state_function = kInit;
}

GUEST_FUNCTION(8004A190, CappedShot::destroy)
void* CappedShot::destroy(s32 flag) {
    --capped_shot_count.get();
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(8004A200, CappedShot::update)
void CappedShot::update() {
    state_function.call(this);
    model->set_position(position);
}

GUEST_FUNCTION(8004A260, CappedShot::init)
void CappedShot::init() {
    model = add_model({2, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    set_weight(kWeight);
    state_function = kFly;
}

GUEST_FUNCTION(8004A320, CappedShot::fly)
void CappedShot::fly() {
    if (was_hit()) {
        sound_interface->play_sound(kSoundShotLost);
        model->play(kBurstAnimation, kStopAtEnd, 0, kUnit);
        owner->add_score(0, owner->plays_by_current_rules() ? 50 : 10);
        state_function = kVanish;
        return;
    }
    // From 4, the first four frames of flight only count down; the fifth is the first to test
    // field and terrain.
    if (grace_frames != 0) --grace_frames;
    else if (is_off_field({kFieldMargin, kFieldMargin}) || terrain_hit({0, 0})) return finish();
    position += velocity;
    // The target box is larger than the attack box, 16 against 12, so the shot is easier to hit
    // than to be hit by.
    add_hit_box(kTarget, Rect::around(floored(position), 16, 16), kUnit);
    add_hit_box(kAttack, Rect::around(floored(position), 12, 12), kUnit);
}

GUEST_FUNCTION(8004A6B0, CappedShot::vanish)
void CappedShot::vanish() {
    // The burst no longer flies by its velocity but drifts along with the stage.
    owner->apply_scroll(position);
    if (!model->is_running()) finish();
}

GUEST_FUNCTION(8004A7F0, pair_static_init<0x8039A748, 0x8039C278, 0x8039C1C8>)
