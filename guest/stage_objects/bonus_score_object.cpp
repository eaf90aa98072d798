/*
 * Awards points once, when the player crosses the object's x within a vertical reach. While it
 * waits, the object compares the player's side in this frame with that in the last one. After the
 * award it either ends at once and leaves an effect behind, or stays as a number that scrolls with
 * the stage until it has left the field.
 */
#include "guest/stage_objects/bonus_score_object.h"

#include "guest/data/game_params.h"
#include "guest/display/text_object.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039C7F0}, kEffectSpeed{0x8039C808}, kTextScale{0x8039C808}, kHalf{0x8039C80C};
constexpr Constant<f32> kMirroredScale{0x8039C800}, kEffectScale{0x8039C804};
constexpr Text kAtFirst{0x80398A58};

constexpr s32 kShownByEffect = 5000;
constexpr s32 kPointsAnimation = 61, kEffectKey = 5, kTextKey = 1;

}  // namespace

GUEST_FUNCTION(80062760, BonusScoreObject::construct)
void BonusScoreObject::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    text = nullptr;
    last_player = owner->player()->get_position();
    // The record holds the whole height, and the test uses half of it each way: 64 reaches 32 up
    // and 32 down.
    reach = f32(record->param_b / 2);
    // A param_a of 500 gives 5000, the one amount that the effect shows; negative values give 0.
    points = std::max(record->param_a * 10, 0);
}

GUEST_FUNCTION(80062850, BonusScoreObject::update)
void BonusScoreObject::update() {
    owner->apply_scroll(position);
    if (has_left_field()) return finish();
    if (phase == kWaiting) {
        Vec2 player = owner->player()->get_position();
        if (is_passed(player)) give_points();
        if (state != kRunning) return;
        last_player = player;
    }
    if (text) text->set_position(position - text->layout() * kHalf);
}

bool BonusScoreObject::is_passed(const Vec2& player) {
    // The object has already scrolled in this frame, so the player's old place is shifted too.
    // With the object now at 98, the player at 100 in both frames and a step of 4, 98 <= 96 fails
    // and 98 <= 100 holds: passed. Unshifted, both would hold and the pass would be missed.
    bool was_behind = position.x <= last_player.x - f32(owner->scroll_step.x), is_behind = position.x <= player.x;
    return was_behind != is_behind && std::abs(player.y - position.y) <= reach;
}

void BonusScoreObject::give_points() {
    owner->add_score(0, u32(points));
    if (points == kShownByEffect) {
        auto* effect = create<EffectObject>(owner, 0u);
        effect->set_position(centre());
        effect->set_scale(Vec2{game_params->mirrored ? kMirroredScale : kEffectScale, kEffectScale});
        effect->set_key(kEffectKey);
        effect->play(kPointsAnimation, kFinishAtEnd, 0, kEffectSpeed);
        owner->push_effect(effect);
        sound_interface->play_sound(kSoundBonusScore);
        return finish();
    }
    text = create<TextObject>(kAtFirst, kSmallFont);
    text->set_key(kTextKey);
    text->set_scale(kTextScale);
    text->set_number(points, 1, 0);
    children.append(text);
    phase = kShowingPoints;
}

GUEST_FUNCTION(80062BA0, SimpleObject::destroy)
