/*
 * Gives the sample a ship that can be steered or flies by itself, its shots, and the functions
 * called when items are collected or options released. SampleFighter::update() chooses between
 * steer() and fly(), then handles hits, fires, tends the options and enters its hit records. The
 * shots it adds to the stage move on their own and dig into the ground. Hits found by the stage's
 * collision are read one update later, by ship and shots alike.
 */
#include "sample/stand_ins/player.h"

#include "guest/app/system_manager.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/tree_object.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_runtime/hit_list.h"

#include <algorithm>

namespace {

constexpr s32 kShotAnimation = 48, kHitAnimation = 45;
constexpr s32 kOptions = 3;
constexpr u32 kPlayButtons = kUpButton | kDownButton | kLeftButton | kRightButton | kFireButton;
constexpr s32 kPatience = 180;

// Digs into the ground where it ends.
struct SampleShot : SimpleObject {
    static constexpr Address kTable = 0x803BF200;

    Ptr<ModelInstance> model;

    void construct(PlayStage* owner, const Vec2& position) {
        SimpleObject::construct(owner, position, {12, 0});
        vtable = kTable;
        model = create<ModelInstance>(0);
        model->play(kShotAnimation, kLoop, 0, 1);
        model->set_scale(2);
        model->set_key(8);
        model->set_position(position);
        children.append(model);
    }

    void update() {
        position += velocity;
        model->set_position(position);
        // hit_partner comes from an earlier collision, so the shot ends here before it can enter
        // another record.
        if (hit_partner || position.x > 660) return finish();
        if (terrain_hit({0, 0}) == 1) {
            dig();
            owner->spawn_effect(0, kHitAnimation, position);
            return finish();
        }
        HitRecord hit{this, kPlayerSide, kAttack, Rect::around(floored(position), 14, 6), 1};
        hit_list->add(hit);
    }

    // Call this only where terrain_hit() has found ground, since the cell index is not tested
    // here. place_point() adds the horizontal scroll itself; the other branch has to add it. With
    // cells of 16 and a width of 160, the place {200, 420} is row 26, column 12, index 4172.
    void dig() {
        StageMap* map = owner->stage_map();
        if (map->cell_object) {
            for (f32 y : {-16, 0, 16}) map->place_point(position + Vec2{0, y});
        } else {
            Vec2i place = floored(position + map->scroll);
            map->cells[place.y / StageMap::kCellSize * map->width + place.x / StageMap::kCellSize] = 0;
        }
    }
};

// What the game's player does for others.

s32 collect_item(PlayerObject* player, s32 kind) {
    constexpr u32 kSounds[] = {kSoundGaugeItem, kSoundScreenWeapon, kSoundExtraLife, kSoundChainBonus};
    // The mask keeps the index within the four sounds.
    sound_interface->play_sound(kSounds[kind & 3]);
    if (kind != DropItem::kChainBonus) return 0;
    // Counted up first, so with two already collected the points are those for 3, and 3 is
    // returned.
    player->owner->add_score(0, pickup_chain_points(++player->chain_counter));
    return player->chain_counter;
}

void on_item_kind(PlayerObject* player, s32 kind) {
    // Starts the count over, so the next bonus collected counts as 1.
    if (kind == DropItem::kChainBonus) player->chain_counter = 0;
}

void release_node(PlayerObject* player) {
    if (player->option_chain) player->option_chain->finish_tree();
    // Cleared so that update() no longer touches the old options and add_options() can begin a new
    // chain.
    player->option_chain = nullptr;
}

void construct_player(SampleFighter* player, s32, PlayStage* owner, u32) { player->construct(owner, {160, 240}); }

void fire(PlayStage* stage, ShotList*, const Vec2* place, SimpleObject*) {
    stage->add_object(create<SampleShot>(stage, *place));
}

}  // namespace

GUEST_FUNCTION(F0FF0030, SampleShot::update)
GUEST_FUNCTION(80023650, construct_player)
GUEST_FUNCTION(800262D0, collect_item)
GUEST_FUNCTION(80026430, on_item_kind)
GUEST_FUNCTION(80023F60, release_node)
GUEST_FUNCTION(80024E40, fire)

void SampleFighter::construct(PlayStage* owner, const Vec2& position) {
    SamplePlayer::construct(owner, position);
    // SamplePlayer::construct() sets its own table, so this has to come after it.
    vtable = kTable;
}

GUEST_FUNCTION(F0FF0034, SampleFighter::update)
void SampleFighter::update() {
    ++phase;
    RemoteChannel* channel = owner->controls ? owner->controls : home_channel;
    u32 buttons = channel->held & kPlayButtons;
    // A field of its own would make the type larger than PlayerObject, which the assertion in
    // player.h forbids.
    be_u32& steered_frames = unused_360;  // for which it still leaves the flying to the player
    // Each frame with a button held starts the wait again. It is counted down in that same frame,
    // so after release the ship stays with the player for 179 more frames, then fly() takes over.
    if (buttons) steered_frames = kPatience;
    if (steered_frames != 0) {
        --steered_frames;
        steer(buttons);
    } else {
        fly();
        buttons = kFireButton;
    }
    body->set_position(position);
    if (hit_strength > 0) {
        owner->spawn_effect(0, kHitAnimation, position);
        owner->player_lost = 1;
        // Reset so that one hit costs the player only once.
        hit_strength = 0;
    }
    if (buttons & kFireButton && phase % 8 == 0) fire(owner, shot_list, position, this);
    if (phase % 200 == 1) add_options();
    if (option_chain) {
        option_chain->update_chain(position);
        if (phase % 16 == 0) option_chain->mark_chain_a();
    }

    Vec2i centre = floored(position);
    // From here on this record hides the member body used above. Its area is smaller than that of
    // the collector below, so items are picked up from further away than the ship is hit.
    HitRecord body{this, kPlayerSide, kTarget, Rect::around(centre, 8, 4), 0};
    hit_list->add(body);
    HitRecord reach{this, kPlayerSide, kCollector, Rect::around(centre, 24, 16), 0};
    hit_list->add(reach);
}

void SampleFighter::steer(u32 buttons) {
    constexpr f32 kSpeed = 4;
    // Opposite buttons cancel out. A diagonal moves the full 4 along both axes.
    Vec2 way{f32(!!(buttons & kRightButton)) - f32(!!(buttons & kLeftButton)),
             f32(!!(buttons & kDownButton)) - f32(!!(buttons & kUpButton))};
    position += way * kSpeed;
    position.x = std::clamp<f32>(position.x, 20, 620);
    position.y = std::clamp<f32>(position.y, 20, 460);
}

// Towards the nearest item, above the ground.
void SampleFighter::fly() {
    Vec2 goal{160, 200};
    // Greater than any distance on the screen, so the first item that qualifies is taken.
    f32 nearest = 1000;
    for (TaskNode* node : nodes(*owner->objects)) {
        // The table serves as the type test; it lets through exact DropItems only.
        if (node->vtable != DropItem::kTable) continue;
        auto* item = static_cast<DropItem*>(node);
        f32 distance = length(item->position - position);
        if (item->model->is_hidden() || distance > nearest || item->position.x > 500) continue;
        nearest = distance;
        goal = item->position;
    }
    // Looks ahead and below; where ground is near, climbing comes before the item's height.
    if (terrain_hit({24, 24})) goal.y = position.y - 40;
    Vec2 way = goal - position;
    // At most 4 per frame: for a way of {30, 40}, length 50, the step is {2.4, 3.2}. Nearer than
    // that the ship rests, which also avoids a division by zero.
    if (length(way) > 4) position += way * (4 / length(way));
}

void SampleFighter::add_options() {
    // The first call makes the head of the chain, and later ones let it build on until it has
    // kOptions.
    if (option_chain && option_chain->chain_length() >= kOptions) return;
    if (option_chain) {
        option_chain->build();
        return;
    }
    option_chain = create<TreeObject>(owner, position, nullptr);
    children.append(option_chain);
}
