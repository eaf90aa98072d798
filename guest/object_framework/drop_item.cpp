/*
 * Runs an item that scrolls with the stage until the player picks it up or it leaves on the left.
 * The constructor tests four corners around it against the ground and picks the state to start in:
 * buried and hidden, or normal. In the normal state an update first handles the hit left in
 * hit_partner, then enters the item in the hit list again so that the player can touch it. An item
 * with several pickups hides for a while after each but the last.
 */
#include "guest/object_framework/drop_item.h"

#include "guest/data/game_params.h"
#include "guest/kernel/runtime_library.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <algorithm>

constexpr Constant<f32> kZero{0x8039B8E8}, kModelScale{0x8039B8EC}, kUnit{0x8039B8F0}, kLeftEnd{0x8039B8F4};
constexpr Constant<f32> kMirroredScale{0x8039B8F8}, kNearCorner{0x8039B900}, kFarCorner{0x8039B904};
constexpr Constant<Member> kNormal{0x8023E350}, kBuried{0x8023E35C}, kNormalAgain{0x8023E368};
constexpr Table<be_u32> kChainPoints{0x8023E338};

constexpr u32 kCorners = 4, kChainSteps = 6;
constexpr s32 kItemKey = 18, kPointsKey = 5;
constexpr s32 kExtraLifeAnimation = 62, kFirstChainAnimation = 55, kLastChainAnimation = 60;
constexpr s32 kPause = 30;

GUEST_FUNCTION(8001D340, pickup_chain_points)
u32 pickup_chain_points(s32 chain) { return chain == 0 ? 0 : u32(kChainPoints[std::min(u32(chain), kChainSteps) - 1]); }

static s32 item_animation(s32 kind) {
    switch (kind) {
    case DropItem::kScreenWeapon: return 33;
    case DropItem::kExtraLife: return 31;
    case DropItem::kChainBonus: return 32;
    default: return 35;
    }
}

static s32 chain_animation(s32 chain) {
    // Chain 1 gives animation 55, chain 3 gives 57, and from chain 6 on it stays at 60.
    return s32(std::clamp<u32>(kFirstChainAnimation - 1 + chain, kFirstChainAnimation, kLastChainAnimation));
}

// Bit 0 of the index picks the side and bit 1 the height, so 0 to 3 name the four corners.
static Vec2 corner(u32 i) { return {i & 1 ? kFarCorner : kNearCorner, i & 2 ? kFarCorner : kNearCorner}; }

GUEST_FUNCTION(8001D380, DropItem::construct)
void DropItem::construct(PlayStage* owner_, const Vec2& place, s32 kind_, s32 pickups) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    kind = kind_;
    pickups_left = pickups;
    pause_frames = 0;

    model = add_model({0, item_animation(kind), kLoop, kUnit, kModelScale, kItemKey});
    model->set_tint_source(owner);
    set_weight(kUnit);

    state_function = kNormal;
    u32 buried_corners = corners_in_ground();
    // Only an item with all four corners in the ground is buried. One that is partly inside starts
    // in the normal state, and the two kinds named below also clear the ground at their corners.
    if (buried_corners == kCorners) {
        model->hide();
        state_function = kBuried;
    } else if (buried_corners > 0 && (kind == kExtraLife || kind == kChainBonus)) {
        dig_out();
    }
}

GUEST_FUNCTION(8001D650, SimpleObject::destroy)

GUEST_FUNCTION(8001D6B0, DropItem::update)
void DropItem::update() {
    owner->apply_scroll(position);
    if (position.x < kLeftEnd) {
        PlayerObject* player = owner->player();
        // A hidden item, buried or between two pickups, isn't counted as missed.
        if (player && !model->is_hidden()) player->miss_item(kind);
        return finish();
    }
    state_function.call(this);
    model->set_position(position);
}

GUEST_FUNCTION(8001D790, DropItem::state_buried)
void DropItem::state_buried() {
    // One free corner is enough to come out; dig_out then strikes the ground at all four.
    if (corners_in_ground() == kCorners) return;
    dig_out();
    model->show();
    state_function = kNormalAgain;
}

GUEST_FUNCTION(8001D920, DropItem::state_normal)
void DropItem::state_normal() {
    // The test for 0 keeps the counter from running below zero when there is no pause.
    if (pause_frames != 0 && --pause_frames == 0) model->show();
    if (auto* player = cast<PlayerObject>(hit_partner)) {
        collect(player);
        // With 3 pickups the item hides twice and finishes at the third.
        if (--pickups_left <= 0) return finish();
        model->hide();
        pause_frames = kPause;
    }
    // Cleared so that the same touch isn't collected again in the next update.
    hit_partner = nullptr;
    // Without a hit record the item can't be touched during the pause. In the update that ends the
    // pause it is shown above and gets its record at once.
    if (model->is_hidden()) return;
    HitRecord record{this, kEnemySide, kPickup, Rect::around(floored(position), 16, 12), kUnit};
    hit_list->add(record);
}

u32 DropItem::corners_in_ground() {
    u32 count = 0;
    for (u32 i : times(kCorners)) count += owner->stage_map()->hit_test(floored(position + corner(i)), 1) != 0;
    return count;
}

void DropItem::dig_out() {
    for (u32 i : times(kCorners)) owner->stage_map()->strike_ground(position + corner(i));
}

void DropItem::collect(PlayerObject* player) {
    s32 chain = player->collect_item(kind);
    // Other kinds are collected without showing points.
    if (kind != kExtraLife && kind != kChainBonus) return;
    auto* points = create<EffectObject>(owner, 0);
    points->set_position(centre());
    points->set_scale(game_params->mirrored ? kMirroredScale : kModelScale, kModelScale);
    points->set_key(kPointsKey);
    owner->push_effect(points);
    points->play(kind == kExtraLife ? kExtraLifeAnimation : chain_animation(chain), kFinishAtEnd, 0, kUnit);
}

GUEST_FUNCTION(8001DBE0, pair_static_init<0x8039A648, 0x8039B8FC, 0x8039B8E8>)
