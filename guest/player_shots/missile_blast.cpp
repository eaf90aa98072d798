/*
 * A blast sits out its delay, then shows its animation and attacks around itself in each frame
 * until that has ended. Each update scrolls the position with the stage first and then calls the
 * state function, wait or burn, so model and attack use the scrolled place.
 */
#include "guest/player_shots/missile_blast.h"

#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kZero{0x8039BB18}, kUnit{0x8039BB28}, kModelScale{0x8039BB54}, kStrength{0x8039BB30};
constexpr Constant<Member> kWait{0x8023EA74}, kBurn{0x8023EA80};

constexpr s32 kAnimation = 39;

void MissileBlast::construct(PlayStage* owner_, const Vec2& place, s32 delay_) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    model = nullptr;
    delay = delay_;
    state_function = kWait;
}

GUEST_FUNCTION(8002BA80, MissileBlast::update)
void MissileBlast::update() {
    owner->apply_scroll(position);
    state_function.call(this);
    if (model) model->set_position(position);
}

GUEST_FUNCTION(8002BB00, MissileBlast::wait)
void MissileBlast::wait() {
    // With a delay of 10, ten updates count down and the eleventh creates the model; the first
    // attack comes one update later, from burn.
    if (delay != 0) {
        --delay;
        return;
    }
    model = add_animation(kAnimation, kStopAtEnd, kUnit, kModelScale);
    state_function = kBurn;
}

GUEST_FUNCTION(8002BBF0, MissileBlast::burn)
void MissileBlast::burn() {
    if (!model->is_running()) return finish();
    add_attack(truncated(position), {-30, -30, 30, 30}, kStrength);
}

GUEST_FUNCTION(8002C3B0, SimpleObject::destroy)
