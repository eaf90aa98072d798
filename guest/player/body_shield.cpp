/*
 * Keeps a shield centred on the player until it has taken three hits. Each update copies the
 * player's position, runs the current state and then places the two models and adds the hit boxes;
 * a state that returns 0 finishes the shield instead. state_enter runs once and hands over to
 * state_guard within the same update.
 */
#include "guest/player/body_shield.h"

#include "guest/data/palette_manager.h"
#include "guest/player/player_data.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kWeight{0x8039BA58}, kModelScale{0x8039BA58};
constexpr Constant<f32> kWidthAfterOne{0x8039BAF0}, kHeightAfterOne{0x8039BAF4};
constexpr Constant<f32> kWidthAfterTwo{0x8039BAF8}, kHeightAfterTwo{0x8039BAFC};

constexpr Constant<Member> kEnter{0x8023E844}, kGuard{0x8023E850};

constexpr s32 kAnimation = 40;
constexpr s32 kKeys[] = {20, 27}, kLeavingKeys[] = {4, 6};  // in front of the player and behind it
constexpr Rgba kHalfSeen = 0xFFFFFF80;
constexpr s32 kHits = 3;

}  // namespace

GUEST_FUNCTION(80027980, BodyShield::construct)
void BodyShield::construct(PlayerSharedState*, PlayStage*, PlayerObject* player_) {
    PlayerShield::construct(kTable, player_);
    hits_left = kHits;
    ship_kind = player->ship_kind;
    owner->add_rank_points(kRankPoints);
    state_function = kEnter;
}

GUEST_FUNCTION(80027B30, BodyShield::update)
void BodyShield::update() {
    position = player->position;
    // Leaving here means that a used-up shield adds no more hit boxes.
    if (!state_function.call<u32>(this)) return finish();
    for (u32 i : times(2u)) {
        models[i]->set_position(position + shield_offset);
        models[i]->set_key(shared_state->is_leaving ? kLeavingKeys[i] : kKeys[i]);
    }
    // Each lost hit takes 2 off both extents: 28 and 14, then 26 and 12, then 24 and 10. The max
    // keeps the box from growing if hits_left were ever above 3.
    s32 lost = std::max(kHits - hits_left, 0);
    add_hit_boxes(Rect::around(floored(position), 28 - 2 * lost, 14 - 2 * lost));
}

GUEST_FUNCTION(80027E60, BodyShield::state_enter)
u32 BodyShield::state_enter() {
    for (u32 i : times(2u)) show_model(i, kAnimation, kKeys[i]);
    models[0]->set_colour(kHalfSeen);
    set_weight(kWeight);
    state_function = kGuard;
    // Guarding starts in this very update. The result can be dropped: one call takes off at most
    // one of the three hits, so it can't return 0 here.
    state_function.call<u32>(this);
    return 1;
}

GUEST_FUNCTION(80027FB0, BodyShield::state_guard)
u32 BodyShield::state_guard() {
    // The ground is not tested while the pause counts down.
    if (ground_pause != 0) --ground_pause;
    else if (touches_ground()) scrape(ground_pause);
    if (!take_hit()) return 1;
    if (--hits_left == 0) {
        use_up();
        return 0;
    }
    shrink();
    return 1;
}

bool BodyShield::touches_ground() {
    for (f32 y : {-10, 10}) {
        for (f32 x : {-16, 0, 16})
            if (owner->stage_map()->hit_test(floored(player->position + Vec2{x, y}), 1)) return true;
    }
    return false;
}

void BodyShield::shrink() {
    for (ModelInstance* model : models) {
        // Called after the count has dropped, so 2 means the first hit and 1 the second. The
        // scales are set outright and not multiplied onto the last ones.
        if (hits_left == 2) {
            model->set_scale({kWidthAfterOne * kModelScale, kHeightAfterOne * kModelScale});
        } else if (hits_left == 1) {
            model->set_scale({kWidthAfterTwo * kModelScale, kHeightAfterTwo * kModelScale});
            model->set_palette(palette_manager->convert(kWornPalette));
        }
    }
}
