/*
 * Applies what the player picks up and what it chooses from the gauge. collect_item handles the
 * pickup itself, giving score, lives or a step of the gauge, while activate_gauge_item spends a
 * slot: it looks up the upgrade, changes or locks the slot, and then switches on speed, missiles,
 * shots, an option or a shield. Options form a chain whose first member the player creates and
 * keeps in option_chain; later ones are built from it.
 */
#include "guest/data/game_params.h"
#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/object_framework/drop_item.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/player/body_shield.h"
#include "guest/player/front_shield.h"
#include "guest/player/player_data.h"
#include "guest/player_shots/player_shot_g.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kModelSpeed{0x8039BA54};

// What the slot of an item holds once that has been used, and the type of weapon that it gives.
struct Upgrade {
    be_u32 item;       // kGaugeItemCount ends the table
    be_s32 next_item;  // 0 or -1: nothing more
    be_u32 weapon;
};
constexpr Table<Upgrade> kUpgrades{0x802315B8};

constexpr s32 kSpeedUpAnimation = 43, kFlashAnimation = 46, kRearAnimation = 49;
constexpr u32 kSpeedLevels = 6;
constexpr u32 kMostLives = 255;

// Each option has lists, models and shots of its own; files could ask for more than there is room for.
constexpr s32 kOptions = 4, kMostOptions = 16;

Upgrade upgrade_of(u32 item) {
    for (const Upgrade* upgrade = kUpgrades.begin(); upgrade->item != kGaugeItemCount; ++upgrade, irq_check())
        if (upgrade->item == item) return *upgrade;
    // An item that isn't in the table gets 0 as its next item, so activate_gauge_item locks its
    // slot, and 0 as its weapon.
    return {item, 0, 0};
}

}  // namespace

GUEST_FUNCTION(800262D0, PlayerObject::collect_item)
s32 PlayerObject::collect_item(s32 kind) {
    // Stays 0 for all kinds but the chain bonus, whose place in the chain is returned.
    s32 chain = 0;
    u32 points = 0;
    switch (kind) {
    case DropItem::kGaugeStep:
        play_player_sound(owner, kSoundGaugeItem);
        points = owner->gauge_row->select_next() ? 1000 : 100;
        break;
    case DropItem::kScreenWeapon:
        sound_interface->play_sound(kSoundScreenWeapon);
        children.append(create<PlayerShotG>(owner, 0));
        points = 100;
        break;
    case DropItem::kExtraLife:
        sound_interface->play_sound(kSoundExtraLife);
        // At 255 the count stays put, though the sound plays and the item is still counted below.
        if (owner->lives < kMostLives) ++owner->lives;
        break;
    case DropItem::kChainBonus:
        sound_interface->play_sound(kSoundChainBonus);
        // Raised before use, so the first of a chain counts as 1. miss_item starts the chain over
        // when a bonus item is missed.
        chain = ++chain_counter;
        points = pickup_chain_points(chain);
        break;
    }
    owner->add_score(score_slot, points);
    ++owner->items;
    return chain;
}

GUEST_FUNCTION(80026430, PlayerObject::miss_item)
void PlayerObject::miss_item(s32 kind) {
    if (kind == DropItem::kChainBonus) reset_chain_counter();
}

GUEST_FUNCTION(80026470, PlayerObject::reset_chain_counter)

GUEST_FUNCTION(80026480, PlayerObject::activate_gauge_item)
void PlayerObject::activate_gauge_item(u32 item) {
    play_player_sound(owner, kSoundGaugeUsed);
    flash_model->show();
    flash_model->play(kFlashAnimation, kHideAtEnd, 0, kModelSpeed);

    GaugeRow* gauge = owner->gauge_row;
    Upgrade upgrade = upgrade_of(item);
    // The slot is changed before the effect is applied, but the switch below goes by the item that
    // was used and not by the one that now fills the slot.
    if (upgrade.next_item == 0 || upgrade.next_item == -1) gauge->lock_item(item);
    else gauge->set_item(item, u32(upgrade.next_item));

    switch (gauge_record_value(item)) {
    case GaugeRow::kSpeed: speed_up(); break;
    case GaugeRow::kMissiles:
        set_missiles(upgrade.weapon);
        play_player_sound(owner, kSoundMissilesOn);
        break;
    case GaugeRow::kSpread:
        set_shots(upgrade.weapon);
        // Spread and beam both go through set_shots, so each replaces the other. Taking one
        // therefore unlocks the other, which may have been locked when it was used.
        gauge->unlock_kind(GaugeRow::kBeam);
        play_player_sound(owner, kSoundSpreadOn);
        break;
    case GaugeRow::kBeam:
        set_shots(upgrade.weapon);
        gauge->unlock_kind(GaugeRow::kSpread);
        play_player_sound(owner, kSoundBeamOn);
        break;
    case GaugeRow::kOption:
        add_option();
        // add_option has just run, so option_chain isn't null here.
        if (option_chain->chain_length() >= option_limit()) gauge->lock_item(item);
        play_player_sound(owner, kSoundOptionOn);
        break;
    case GaugeRow::kShield: add_shield(item); break;
    }
}

// After the highest speed comes the lowest, without a sound.
void PlayerObject::speed_up() {
    // Levels run from 0 to 5; from 5, (5 + 1) % 6 leads back to 0.
    speed_level = (speed_level + 1) % kSpeedLevels;
    if (speed_level != 0) play_player_sound(owner, kSoundSpeedUp);
    rear_model->play(kSpeedUpAnimation, kStopAtEnd, 0, kModelSpeed);
    // Drops what an earlier speed-up still has waiting, which could otherwise cut this animation
    // short by starting the loop. The new sequence waits for the animation to end and then loops
    // the rear one.
    action_list->clear();
    action_list->append(sequence(
        {make_wait_anim_action(rear_model), make_play_anim_action(rear_model, kRearAnimation, kLoop, kModelSpeed)}));
}

GUEST_FUNCTION(80029290, PlayerObject::add_all_options)
u32 PlayerObject::add_all_options() {
    u32 added = 0;
    // Each round adds one option until the limit is reached, and a full chain returns 0. The gauge
    // is locked by the round that reaches the limit, unless that round began the chain.
    while (!option_chain || option_chain->chain_length() < option_limit()) {
        bool is_first = !option_chain;
        add_option();
        ++added;
        if (!is_first && option_chain->chain_length() >= option_limit()) owner->gauge_row->lock_kind(GaugeRow::kOption);
    }
    return added;
}

void PlayerObject::add_option() {
    TreeObject* option;
    if (option_chain) {
        option = option_chain->build();
    } else {
        // The first option starts at the player's place plus option_offset and becomes the
        // player's child.
        option = option_chain = create<TreeObject>(owner, position + option_offset, nullptr);
        children.append(option);
    }
    // A new option is given the player's present weapons, so that it matches from the start.
    option->set_shots(shot_type());
    option->set_missiles(missile_type());
}

s32 PlayerObject::option_limit() {
    // Ship kind 3 takes its limit from the parameters, cut to 16: 20 gives 16, while 3 stays 3.
    // Other ships have 4.
    return ship_kind == 3 ? std::min<s32>(game_params->option_limit, kMostOptions) : kOptions;
}

void PlayerObject::add_shield(u32 item) {
    // Any shield item other than the front one gives a body shield, and that branch alone sets
    // shield_active.
    if (item == kFrontShieldItem) {
        play_player_sound(owner, kSoundFrontShieldOn);
        side_list->append(create<FrontShield>(this));
    } else {
        play_player_sound(owner, kSoundBodyShieldOn);
        side_list->append(create<BodyShield>(shared_state, owner, this));
        shield_active = 1;
    }
}
