/*
 * Holds what both shields share: they join the player's counted state when built, report each hit
 * once, and free the gauge for a new choice when used up. A scrape along the ground adds to
 * hit_strength, so take_hit() finds it like any other hit.
 */
#include "guest/player/player_shield.h"

#include "guest/data/game_params.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<f32> kZero{0x8039BA48};
constexpr Constant<f32> kModelSpeed{0x8039BA54}, kModelScale{0x8039BA58}, kHitStrength{0x8039BA54};

constexpr s32 kGroundPause = 3;  // frames in which the ground does no further harm

}  // namespace

void PlayerShield::construct(Address table, PlayerObject* player_) {
    SimpleObject::construct(player_->owner, {kZero, kZero}, {kZero, kZero});
    vtable = table;
    player = player_;
    shared_state = player->shared_state;
    ++shared_state->holders;
}

GUEST_FUNCTION(80026970, PlayerShield::destroy)
GUEST_FUNCTION(80027AA0, PlayerShield::destroy)
void* PlayerShield::destroy(s32 flag) {
    owner->add_rank_points(-kRankPoints);
    shared_state->release();
    return SimpleObject::destroy(flag);
}

void PlayerShield::show_model(u32 i, s32 animation, s32 key) {
    models[i] = add_model({0, animation, kLoop, kModelSpeed, kModelScale, key});
    models[i]->set_tint_source(owner);
}

bool PlayerShield::take_hit() {
    if (!hit_partner && !was_hit()) return false;
    // Both sources are cleared, so that one hit is reported once.
    hit_partner = nullptr;
    hit_strength = kZero;
    sound_interface->play_sound(kSoundShieldHit);
    return true;
}

void PlayerShield::scrape(be_s32& pause) {
    pause = kGroundPause;
    hit_strength += kHitStrength;
}

// It harms what flies against it, and stops it.
void PlayerShield::add_hit_boxes(const Rect& box) {
    // One box goes in twice, first as the attacker, then as the target, since the shield both
    // harms and is hit.
    HitRecord hit{this, kPlayerSide, kAttack, box, kHitStrength};
    hit_list->add(hit);
    hit.role = kTarget;
    hit_list->add(hit);
}

void PlayerShield::use_up() {
    owner->gauge_row->unlock_item(kFrontShieldItem);
    owner->gauge_row->unlock_item(kBodyShieldItem);
    // The ship gets its own hull box back from here on.
    player->shield_active = 0;
    finish();
}
