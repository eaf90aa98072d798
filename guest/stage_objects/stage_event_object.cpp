/*
 * Waits at a place in the stage, moving with the scroll, and acts when it gets far enough left.
 * construct picks the state from the record's type: the exit reports its centre as the target
 * point on each update and doesn't finish by itself, while other types carry out one action and
 * finish.
 */
#include "guest/stage_objects/stage_event_object.h"

#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kTrigger{0x80241068}, kFollow{0x80241074};
constexpr Constant<f32> kZero{0x8039C688};
constexpr Constant<f32> kLatePlace{0x8039C688}, kEarlyPlace{0x8039C68C};

}  // namespace

GUEST_FUNCTION(8005D310, StageEventObject::construct)
void StageEventObject::construct(PlayStage* owner_, const Vec2& place, s32 index, const PlacementRecord* record_) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    record = *record_;
    record_index = u32(index);
    state_function = record.type == PlacementRecord::kExit ? kFollow : kTrigger;
}

GUEST_FUNCTION(8005D420, StageEventObject::update)
void StageEventObject::update() {
    // Scrolled first so that the state tests this frame's position.
    owner->apply_scroll(position);
    state_function.call(this);
}

GUEST_FUNCTION(8005D470, StageEventObject::state_trigger)
void StageEventObject::state_trigger() {
    using enum PlacementRecord::Type;
    const s32 a = record.param_a, b = record.param_b, c = record.param_c;
    if (position.x <= kEarlyPlace && (record.type == kMusic || record.type == kLayerFade)) {
        if (record.type == kMusic) owner->change_music(a);
        else owner->fade_map_layer(u32(a), u8(b), std::max(c, 0));
        finish();
    }
    if (position.x <= kLatePlace) {
        // The restart point comes from the record, since position has been changed by scrolling.
        // Types without an action here are finished too.
        if (record.type == kRestartPoint) owner->set_restart_point({f32(record.x), f32(record.y)}, a, b);
        else if (record.type == kView) owner->request_view(a, b, c);
        finish();
    }
}

GUEST_FUNCTION(8005D5B0, StageEventObject::state_follow)
void StageEventObject::state_follow() { owner->set_target_point(centre()); }

GUEST_FUNCTION(8005D600, SimpleObject::destroy)
