/*
 * Answers the questions that objects put to the stage during play and keeps its running counts.
 * Scores feed the displays and the extra lives, while kills and drops are counted to decide what
 * comes next. loop_level joins the loop and the difficulty into one number, on which rank_level
 * builds together with the rank points and the player's weapons. The free functions at the end
 * turn rank, angles and the player's strength into numbers for the enemies and their bullets.
 */
#include "guest/data/game_params.h"
#include "guest/kernel/runtime_library.h"
#include "guest/object_framework/effect_object.h"
#include "guest/object_framework/tree_object.h"
#include "guest/play_scene/number_display.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/texture_request_queue.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<f32> kAngleShift{0x8039CB48}, kAngleStep{0x8039CB4C}, kLevelsToUnit{0x8039CB50};
constexpr Constant<f32> kEffectScale{0x8039CB60}, kEffectSpeed{0x8039CB74};
constexpr Constant<f32> kOnePlayer{0x8039CB74}, kLeastFactor{0x8039CB8C};
constexpr Constant<f32> kPlainShots{0x8039CB7C}, kStrongShots{0x8039CB80}, kMediumShots{0x8039CB84},
    kLargeShots{0x8039CB88};

constexpr s32 kEffectKey = 5;
constexpr u32 kMostPoints = 99'999'990, kMostLives = 255;
constexpr u32 kMostBaseRank = 20, kMostRank = 32;

// When the player gets lives for points.
struct ExtendRule {
    u8 enabled;
    be_u32 first, interval;
};
constexpr Table<ExtendRule> kExtendRules{0x80231980};
constexpr u32 kExtendRuleCount = 4;

// How much the player's shots and missiles add to the rank, by their types. The executable holds it as the cases of two
// switches: each entry leads to the instruction that adds the bonus, or past them all when there is none.
constexpr Table<be_u32> kShotBonus{0x80242D78}, kMissileBonus{0x80242D4C};
constexpr u32 kLargestBonus = 4;
constexpr u32 kAddImmediate = 14;  // in the highest six bits; the lowest 16 are the number

// Reads the bonus out of the instruction itself: 0x38630002 has 14 in its highest six bits and 2
// in its lowest 16, so the bonus is 2. An entry that leads to another instruction, or to a number
// above kLargestBonus, gives 0.
u32 rank_bonus(const Table<be_u32>& cases, u32 type) {
    Address place = cases[type];
    if (!memory_contains(place, sizeof(be_u32))) return 0;
    u32 instruction = *at<be_u32>(place), number = instruction & 0xFFFF;
    return instruction >> 26 == kAddImmediate && number <= kLargestBonus ? number : 0;
}

// Counts the thresholds passed between two scores. With first 20000 and interval 50000, going from
// 60000 to 130000 passes 70000 and 120000: 110000 / 50000 - 40000 / 50000 = 2 - 0 lives. An
// interval of 0 leaves only the first life, and equal scores give none.
u32 lives_for(const ExtendRule& rule, u32 before, u32 after) {
    if (!rule.enabled || after < rule.first) return 0;
    if (before < rule.first) return 1;  // however far above it the score jumps
    return rule.interval == 0 ? 0 : (after - rule.first) / rule.interval - (before - rule.first) / rule.interval;
}

}  // namespace

GUEST_FUNCTION(8007A060, PlayStage::player)
GUEST_FUNCTION(8007A310, PlayStage::stage_map)
GUEST_FUNCTION(8007A070, PlayStage::add_object)
GUEST_FUNCTION(8007A0A0, PlayStage::push_effect)
GUEST_FUNCTION(800750E0, PlayStage::object_registry_add)
GUEST_FUNCTION(8007A4C0, PlayStage::apply_scroll)
GUEST_FUNCTION(8007B0A0, PlayStage::has_no_scroll_bounds)
GUEST_FUNCTION(8007A300, PlayStage::add_weight)
GUEST_FUNCTION(8007A4A0, PlayStage::add_rank_points)
GUEST_FUNCTION(800744B0, PlayStage::plays_by_current_rules)
GUEST_FUNCTION(8007A030, PlayStage::request_halt)
GUEST_FUNCTION(8007A040, PlayStage::halt_requested)
GUEST_FUNCTION(8007AC50, PlayStage::set_target_point)

GUEST_FUNCTION(800765C0, PlayStage::tint)
Rgba PlayStage::tint() { return overlay->get_colour(); }

GUEST_FUNCTION(8007A0B0, PlayStage::spawn_effect)
EffectObject* PlayStage::spawn_effect(u32 image_base, s32 animation, const Vec2& place) {
    auto* effect = create<EffectObject>(this, image_base);
    effect->set_key(kEffectKey);
    effect->set_scale(kEffectScale);
    effect->play(animation, kFinishAtEnd, 0, kEffectSpeed);
    effect->set_position(place);
    push_effect(effect);
    return effect;
}

GUEST_FUNCTION(800753C0, PlayStage::object_registry_remove)
void PlayStage::object_registry_remove(SimpleObject* object) {
    // Takes out the first match and leaves the loop at once, since erasing shifts the entries
    // behind it. An object that is not registered changes nothing.
    for (u32 i : times(registry.size()))
        if (registry[i] == object) return registry.erase(i);
}

GUEST_FUNCTION(8007A190, PlayStage::add_score)
void PlayStage::add_score(s32 slot, u32 points) {
    if (slot != 0) return;
    u32 before = score;
    // Points in multiples of ten leave the last digit alone, which holds the number of continues.
    score = std::min(before + points, kMostPoints);
    if (score_display) {
        score_display->set_value(score);
        // Only the display follows the score here; high_score itself stays as it was.
        if (score > high_score) high_score_display->set_value(score);
    }
    u32 rule = std::min<u32>(extend_rule, kExtendRuleCount - 1);
    for ([[maybe_unused]] u32 i : times(lives_for(kExtendRules[rule], before, score))) {
        sound_interface->play_sound(kSoundExtraLife);
        // At the limit the sound still plays, but the count stays.
        if (lives < kMostLives) ++lives;
    }
}

// One step above kNormalGame counts like one more loop. The test keeps easier games from wrapping
// below zero.
GUEST_FUNCTION(80077610, PlayStage::loop_level)
s32 PlayStage::loop_level() { return s32(loop + (difficulty > kNormalGame ? difficulty - kNormalGame : 0)); }

GUEST_FUNCTION(8007A380, PlayStage::rank_level)
s32 PlayStage::rank_level() {
    // Each loop level is worth 10 up to 20 in all. With 5 points, level 3, a shot bonus of 2 and a
    // missile bonus of 1 the rank is 5 + 20 + 2 + 1 = 28.
    u32 rank = u32(rank_points) + std::min(10 * u32(loop_level()), kMostBaseRank);
    if (auto* player = cast<PlayerObject>(current_player)) {
        u32 shots = player->shot_type(), missiles = player->missile_type();
        // A shot type beyond the table adds 1, whereas such a missile type adds nothing.
        rank += shots < ShotKind::kTypes ? rank_bonus(kShotBonus, shots) : 1;
        if (missiles < MissileKind::kTypes) rank += rank_bonus(kMissileBonus, missiles);
    }
    return s32(std::min(rank, kMostRank));
}

GUEST_FUNCTION(8007A320, PlayStage::count_kill)
u32 PlayStage::count_kill(u32 count) {
    // Kills at level 0 are not even counted, so they do not shift which later ones are odd.
    if (loop_level() == 0) return 0;
    u32 odd = 0;
    // Tells how many of these kills have an odd number: after 4 kills, 3 more are the 5th, 6th and
    // 7th, which gives 2.
    for ([[maybe_unused]] u32 i : times(count)) odd += ++kills & 1;
    return odd;
}

// Gives 0 for most drops and 1 for the one that completes the interval: with an interval of 15,
// for the 15th. inverted_drops swaps the two answers but leaves the counting as it is.
GUEST_FUNCTION(8007B000, PlayStage::next_drop_kind)
s32 PlayStage::next_drop_kind() {
    bool other = ++drop_count >= u32(game_params->drop_interval);
    if (other) drop_count = 0;
    return other != (inverted_drops != 0);
}

void PlayStage::request_texture(u32 slot, const char* path) { texture_requests->add(slot, path); }

GUEST_FUNCTION(80073AA0, bullet_speed_scaled)
f32 bullet_speed_scaled(u32 rank_level) { return game_params->bullet_speed + f32(rank_level) / kLevelsToUnit; }

// Gives a whole multiple of kAngleStep. With a step of 10 and a shift of 5, 17 would become 20 and
// 14 would become 10; floor also rounds down below zero, so -6 would become -10.
GUEST_FUNCTION(80073A60, snapped_angle)
f32 snapped_angle(f32 angle) { return kAngleStep * std::floor((angle + kAngleShift) / kAngleStep); }

GUEST_FUNCTION(80074C50, hit_point_factor)
f32 hit_point_factor(PlayStage* stage) {
    PlayerObject* player = stage->player();
    if (!player) return kOnePlayer;
    // The player counts as one firer and its chain adds its length: a chain of 2 makes 3 firers,
    // and the result is kLeastFactor + 3 * each.
    f32 firers = player->option_chain ? kOnePlayer + f32(u32(player->option_chain->chain_length())) : f32(kOnePlayer);
    // Shot types that the switch does not name keep this value.
    f32 each = kPlainShots;
    switch (player->shot_type()) {
    case ShotKind::kWave:
    case ShotKind::kStrongWave:
    case ShotKind::kBall:
    case ShotKind::kBeam: each = kMediumShots; break;
    case ShotKind::kLargeBall:
    case ShotKind::kWideBeam: each = kLargeShots; break;
    case ShotKind::kWall:
    case ShotKind::kHighWall:
    case ShotKind::kStrip:
    case ShotKind::kGrowingStrip: each = kStrongShots; break;
    }
    return kLeastFactor + each * firers;
}
