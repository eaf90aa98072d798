/*
 * Turns one placement record of the stage's map into running objects. create_stage_object first
 * weighs the record's level against the stage's rank, then looks its type up in a table of
 * addresses and uses the entry as the label of the case to run. A case may create one object, or
 * call a helper that builds a group, a row or several parts, for the stage to run. Types that
 * share a case are told apart by comparing or subtracting type numbers. Of all cases, only the row
 * of enemies moves the caller's position.
 */
#include "guest/stage_runtime/object_factory.h"

#include "guest/object_framework/drop_item.h"
#include "guest/stage_objects/aimed_shooter_enemy.h"
#include "guest/stage_objects/assembly_enemy/assembly_large_enemy.h"
#include "guest/stage_objects/bonus_score_object.h"
#include "guest/stage_objects/breakable_part.h"
#include "guest/stage_objects/child_bearer_enemy.h"
#include "guest/stage_objects/child_launcher_enemy.h"
#include "guest/stage_objects/curved_strip_object.h"
#include "guest/stage_objects/debris_thrower_enemy.h"
#include "guest/stage_objects/dual_state_solid_enemy.h"
#include "guest/stage_objects/effect_burst_enemy.h"
#include "guest/stage_objects/formation_enemy_a.h"
#include "guest/stage_objects/formation_enemy_b.h"
#include "guest/stage_objects/formation_enemy_c.h"
#include "guest/stage_objects/formation_enemy_d.h"
#include "guest/stage_objects/homing_enemy.h"
#include "guest/stage_objects/part_array_enemy.h"
#include "guest/stage_objects/part_carrier_object.h"
#include "guest/stage_objects/pattern_shooter_enemy.h"
#include "guest/stage_objects/phased_shooter_enemy.h"
#include "guest/stage_objects/render_pass_object.h"
#include "guest/stage_objects/seeker_enemy.h"
#include "guest/stage_objects/segment_enemy/segment_large_enemy.h"
#include "guest/stage_objects/self_spawning_enemy.h"
#include "guest/stage_objects/shooter_carrier_enemy.h"
#include "guest/stage_objects/sine_homing_enemy.h"
#include "guest/stage_objects/solid_block_object.h"
#include "guest/stage_objects/solid_part_enemy.h"
#include "guest/stage_objects/spawner_enemy_a.h"
#include "guest/stage_objects/spawner_enemy_b.h"
#include "guest/stage_objects/stage_event_object.h"
#include "guest/stage_objects/stage_script_target.h"
#include "guest/stage_objects/summoner_enemy/summoner_large_enemy.h"
#include "guest/stage_objects/terrain_aimed_shooter.h"
#include "guest/stage_objects/terrain_cannon_enemy.h"
#include "guest/stage_objects/terrain_random_shooter.h"
#include "guest/stage_objects/wave_enemy.h"
#include "guest/stage_objects/wave_launcher_enemy.h"
#include "guest/stage_objects/wave_shooter_enemy.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/formation_group.h"

#include <algorithm>

namespace {

constexpr u32 kLastType = 72;
constexpr Table<be_u32> kHandlers{0x80241E3C};  // by type: which of the cases below creates it
constexpr Text kUnknownType{0x80241E30};

constexpr Constant<f32> kForward{0x8039CA88}, kMirrored{0x8039CA8C};   // directions
constexpr Constant<f32> kOnCeiling{0x8039CA90}, kUpright{0x8039CA94};  // angles
constexpr Constant<f32> kNone{0x8039CA94};
constexpr Constant<f32> kCarrierShift{0x8039CA98}, kAssemblyShift{0x8039CAA8}, kTargetShift{0x8039CAAC};
constexpr Constant<f32> kPartsShift{0x8039CA98}, kPartsHeight{0x8039CA9C}, kPartsWidth{0x8039CAA0};
constexpr Constant<f32> kBlockDistance{0x8039CAA4};

constexpr s32 kLongestRow = 512;

// The members differ in their number alone.
template<class Member> void create_formation(PlayStage* stage, const Vec2& position, u32 size) {
    // The group comes first because its members take it when they are created; it goes to the
    // stage once they are attached.
    auto* group = create<FormationGroup>();
    for (u32 i : times(size)) group->attach(create<Member>(stage, group, position, s32(i)));
    stage->add_object(group);
}

u32 loop_level(PlayStage* stage, u32 smallest, u32 largest) {
    // With 6 and 10, a loop level of 0 gives 6 and one of 7 gives 10. The lower bound of 1 keeps
    // the formation from being empty, as an empty group finishes at its first update.
    return std::clamp<u32>(u32(stage->loop_level()) + smallest, 1, largest);
}

void create_two_rows(PlayStage* stage, const Vec2& position, const PlacementRecord& record) {
    // Each direction has a group of its own, so the last member shot is counted for each six
    // apart, not for all twelve.
    for (f32 side : {f32(kMirrored), f32(kForward)}) {
        auto* group = create<FormationGroup>();
        for (u32 i : times(6u))
            group->attach(create<FormationEnemyB>(stage, group, position, s32(10 * i), side, f32(record.param_a),
                                                  f32(record.param_b)));
        stage->add_object(group);
    }
}

void create_row(PlayStage* stage, Vec2& position, const PlacementRecord& record) {
    auto* group = create<FormationGroup>();
    for ([[maybe_unused]] u32 i : times(std::min(s32(record.param_a), kLongestRow))) {
        group->attach(create<FormationEnemyD>(stage, group, position));
        // The step follows the last member too: from x 700 with a param_b of 32, three members
        // stand at 700, 732 and 764, and the caller's position is left at 796.
        position.x += f32(record.param_b);
    }
    stage->add_object(group);
}

void create_blocks(PlayStage* stage, const Vec2& position, const PlacementRecord& record) {
    constexpr u32 kBlocks = 4;
    for (u32 i : times(kBlocks)) {
        Vec2 place = position + Vec2{kBlockDistance * f32(i), kNone};
        bool first = i == 0, last = i == kBlocks - 1;
        // Each block's value is 16 more than the one before: a param_a of 100 gives 100, 116, 132
        // and 148.
        f32 release_x = f32(u32(record.param_a) + 16 * i);
        stage->add_object(create<SolidBlockObject>(stage, place, first || last, first, release_x), PlayStage::kEarly);
    }
}

Vec2 direction(const PlacementRecord& record, u32 forward_type) {
    // Bit 0 of the flags decides the horizontal direction; the type decides the vertical one,
    // where all types but forward_type are mirrored.
    return {record.flags & 1 ? kMirrored : kForward, record.type == forward_type ? kForward : kMirrored};
}

void create_parts(PlayStage* stage, const Vec2& position, const PlacementRecord& record) {
    Vec2 scale = direction(record, PlacementRecord::kArch);
    // These offsets change sign with the directions that the parts get; kPartsShift is added
    // afterwards and keeps its sign either way.
    Vec2 corner = position + Vec2{kPartsWidth * scale.x, kPartsHeight * scale.y};
    create_breakable_parts(stage, corner + Vec2{kPartsShift, kNone}, scale);
}

}  // namespace

GUEST_FUNCTION(8006A4C0, create_stage_object)
void create_stage_object(EnemySpawner* spawner, const PlacementRecord* record, Vec2* position, SpawnMode mode) {
    PlayStage* stage = spawner->owner;
    // A rank equal to min_level is enough. A record refused here also leaves the position where it
    // was, even if it names a row.
    if (u32(stage->rank_level()) < u32(record->min_level)) return;  // never, when that is negative

    const Vec2 place = *position;
    auto shifted = [&](f32 x) { return Vec2{place.x + x, place.y}; };
    auto add = [&](TaskNode* object) { stage->add_object(object); };
    auto add_early = [&](TaskNode* object) { stage->add_object(object, PlayStage::kEarly); };
    const u32 type = record->type;
    using enum PlacementRecord::Type;

    // The test keeps the lookup within the table's entries for types 0 to 72. A type beyond gives
    // 0, which matches no case and so ends at the report below.
    switch (type <= kLastType ? u32(kHandlers[type]) : 0) {
    case 0x8006A540: return create_formation<FormationEnemyA>(stage, place, loop_level(stage, 6, 10));
    case 0x8006A5F4: return create_two_rows(stage, place, *record);
    case 0x8006A7CC: return create_formation<FormationEnemyC>(stage, place, loop_level(stage, 8, 14));
    // Takes the caller's position itself, since the copy in place would lose the movement.
    case 0x8006A720: return create_row(stage, *position, *record);

    case 0x8006A6D8: return add(create<SineHomingEnemy>(stage, place, record));
    case 0x8006A880: return add(create<SeekerEnemy>(stage, place, record));
    case 0x8006A8C8: return add(create<WaveShooterEnemy>(stage, place, record));
    // The comparison is false for the type it names and true for others led here by the table, so
    // a type newly mapped to this case would act as the second kind.
    case 0x8006A910: return add(create<AimedShooterEnemy>(stage, place, type != kWalker, 0, record));
    case 0x8006A970: return add(create<AimedShooterEnemy>(stage, place, type != kMarcher, 1, record));
    case 0x8006A9D0:
        return add(create<PatternShooterEnemy>(stage, place, 0, record, type == kTurret ? kUpright : kOnCeiling));
    case 0x8006AA38:
        return add(create<PatternShooterEnemy>(stage, place, 1, record, type == kStrongTurret ? kUpright : kOnCeiling));
    case 0x8006AAA0: return add_early(create<SolidPartEnemy>(stage, place));
    case 0x8006AAE4: return add(create<TerrainCannonEnemy>(stage, place, type != kCannon, record));
    case 0x8006AB40: return add(create<TerrainAimedShooter>(stage, place, type != kHopper, record));
    case 0x8006AB9C: return add(create<TerrainRandomShooter>(stage, place, type != kJumper, record));
    case 0x8006ABF8: return add(create<PhasedShooterEnemy>(stage, place, record));
    case 0x8006AC40: return add(create<SpawnerEnemyA>(stage, place, record));
    case 0x8006AC88: return add(create<EffectBurstEnemy>(stage, place, type != kVent, record));
    case 0x8006ACE4: return add_early(create<SpawnerEnemyB>(stage, place, type != kLid, record));
    case 0x8006AD40: return add(create<HomingEnemy>(stage, place, stage->stage != 2, record));
    case 0x8006AD9C: return add(create<SelfSpawningEnemy>(stage, place, record));
    case 0x8006ADE4: return add(create<DebrisThrowerEnemy>(stage, place, record));
    case 0x8006AE2C: return add_early(create<SegmentLargeEnemy>(stage, place));
    case 0x8006AE70: return add_early(create<SummonerLargeEnemy>(stage, place));
    case 0x8006AEB4:
        return add_early(create<DualStateSolidEnemy>(stage, place, 0, direction(*record, kArm), nullptr, 0, kUpright));
    case 0x8006AF58:
        return add_early(
            create<DualStateSolidEnemy>(stage, place, 1, direction(*record, kStrongArm), nullptr, 0, kUpright));
    case 0x8006AFFC:
        // The variant is the distance from kCarrier: kCarrier + 1 gives 1, so renumbering the
        // types changes what is created.
        return add_early(create<PartCarrierObject>(stage, shifted(kCarrierShift), s32(type - kCarrier), record));
    case 0x8006B074: return add(create<ChildBearerEnemy>(stage, place));
    case 0x8006B0B8: return add(create<WaveEnemy>(stage, place));
    case 0x8006B0FC: return add(create<PartArrayEnemy>(stage, place, 8, s32(type - kPartChain), record));
    case 0x8006B150: return add(create<ChildLauncherEnemy>(stage, place, 0, 0));
    case 0x8006B19C: return create_parts(stage, place, *record);
    case 0x8006B274: return add_early(create<ShooterCarrierEnemy>(stage, place, record));
    // The value grows by 90 with each type after kLauncher: the first gives 0, kLauncher + 2 gives
    // 180.
    case 0x8006B2BC: return add(create<WaveLauncherEnemy>(stage, place, record, f32(90 * (type - kLauncher))));
    case 0x8006B3F4: return add(create<RenderPassObject>(stage, place, record));
    case 0x8006B6C8: return add_early(create<AssemblyLargeEnemy>(stage, shifted(kAssemblyShift)));
    case 0x8006B734: return add_early(create<StageScriptTarget>(stage, shifted(kTargetShift)));

    case 0x8006B31C:
        if (mode == kEntersField) create_blocks(stage, place, *record);
        return;
    case 0x8006B43C:
        // With a param_a of 3 the item appears while items is at most 2. The comparison is
        // unsigned, so a negative param_a acts as a very high limit.
        if (stage->difficulty >= kNormalGame || u32(stage->items) >= u32(record->param_a)) return;
        return add(create<DropItem>(stage, place, DropItem::kGaugeStep, 1));
    case 0x8006B4A8:
        return add(create<DropItem>(stage, place, type == kChainItem ? DropItem::kChainBonus : DropItem::kExtraLife,
                                    record->param_a));
    case 0x8006B554:
        // Creates the same object as the next case, but only for records that enter the field.
        if (mode != kEntersField) return;
        [[fallthrough]];
    case 0x8006B508: return add(create<StageEventObject>(stage, place, spawner->next_index, record));
    case 0x8006B5A8: return add_early(create<StageEventObject>(stage, place, spawner->next_index, record));
    case 0x8006B5F4:
        if (mode == kEntersField) return add(create<CurvedStripObject>(stage, place, record));
        // A strip already in the field gets no position and no record, only two of the record's
        // parameters.
        return add(create<CurvedStripObject>(stage, 255, record->param_b, record->param_c));
    case 0x8006B680: return add(create<BonusScoreObject>(stage, place, record));
    }
    OSReport(kUnknownType, type);
}
