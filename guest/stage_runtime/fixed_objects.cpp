/*
 * Creates the object that a record of the stage script asks for. The first parameter is the kind,
 * which the handler table turns into one of the cases; what the other three mean depends on that
 * case. Kinds that need more than one object, or random places, have helpers of their own.
 */
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/eruption.h"
#include "guest/stage_objects/child_launcher_enemy.h"
#include "guest/stage_objects/curved_strip_object.h"
#include "guest/stage_objects/decor_model_object.h"
#include "guest/stage_objects/fixed_target_enemy.h"
#include "guest/stage_objects/homing_enemy.h"
#include "guest/stage_objects/map_bounds_enemy.h"
#include "guest/stage_objects/parts_enemy/interp_parts_enemy.h"
#include "guest/stage_objects/string_sprite_object.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/stage_script.h"

namespace {

constexpr Table<be_u32> kHandlers{0x80242168};  // by kind: which of the cases below creates it
// Kinds from 14 on are not looked up, since the table ends there.
constexpr u32 kKinds = 14;
constexpr u32 kFixedTarget = 0x8006E8DC;  // also all other kinds

constexpr Constant<f32> kForward{0x8039CAB8}, kMirrored{0x8039CB04}, kNone{0x8039CABC};
constexpr Constant<f32> kHighest{0x8039CAE8}, kLowest{0x8039CAEC}, kLeftmost{0x8039CAF0}, kRightmost{0x8039CAF4};
constexpr Constant<f32> kLauncherDistance{0x8039CAF8}, kLauncherX{0x8039CAFC};
constexpr Constant<f32> kFullTurn{0x8039CB00}, kMiddleX{0x8039CAD0}, kMiddleY{0x8039CB08};
constexpr u32 kLauncherDelay = 120;  // the longest
constexpr u32 kLargestRing = 360;

void create_homing_enemy(PlayStage* stage) {
    // y is drawn before x. Swapping the two would give other places from the same random sequence.
    f32 y = stage->random->next_float(kHighest, kLowest);
    f32 x = stage->random->next_float(kLeftmost, kRightmost);
    stage->add_object(create<HomingEnemy>(stage, Vec2{x, y}, stage->stage != 2, nullptr));
}

void create_launchers(PlayStage* stage, f32 y) {
    // Drawn once, from 0 to 119 frames, so that both launchers share the same delay.
    s32 delay = s32(random_generator->next_u32() % kLauncherDelay);
    for (f32 place : {y - kLauncherDistance, y + kLauncherDistance})
        stage->add_object(create<ChildLauncherEnemy>(stage, Vec2{kLauncherX, place}, 1, delay));
}

// They circle the middle of the screen.
void create_ring(PlayStage* stage, u32 count, s32 speed, s32 delay) {
    // A negative number in the record arrives here as a huge unsigned one and is turned away too.
    if (count > kLargestRing) return;
    // 8 objects stand an eighth of kFullTurn apart, so the one with index 3 starts at three
    // eighths. With a count of 0 the loop creates nothing and the step is not used.
    f32 step = kFullTurn / f32(count);
    // The sign of the speed chooses the way the objects face as well as the way they move.
    f32 side = f32(speed) < kNone ? kForward : kMirrored;
    for (u32 i : times(count))
        stage->add_object(create<MapBoundsEnemy>(stage, Vec2{kMiddleX, kMiddleY}, Vec2{kForward, side}, delay,
                                                 step * f32(i), f32(speed)),
                          PlayStage::kEarly);
}

}  // namespace

GUEST_FUNCTION(8006E4E0, create_fixed_object)
void create_fixed_object(StageScript* script, const StageRecord* record) {
    PlayStage* stage = script->owner;
    const u32 kind = record->param1;
    const s32 a = record->param2, b = record->param3, c = record->param4;
    // Turns a place in the stage into one in the field: x 1500 with scroll 1000 gives 500. Only
    // the cases that take a and b as a place call it.
    auto place = [&] { return Vec2{f32(a), f32(b)} - stage->stage_map()->scroll; };

    // The table holds addresses, which serve here as plain case labels. Several kinds can share
    // one, so the cases for eruptions and fixed targets look at kind again.
    switch (kind < kKinds ? u32(kHandlers[kind]) : kFixedTarget) {
    case 0x8006E56C: return stage->add_object(create<Eruption>(stage, place(), c, kind == 2));
    case 0x8006E62C: return stage->add_object(create<DecorModelObject>(stage));
    case 0x8006E65C: return stage->add_object(create<StringSpriteObject>(stage));
    case 0x8006E68C:
        // Goes into the early list, like the rings, and not where add_object puts things by
        // default.
        return stage->add_object(create<InterpPartsEnemy>(stage, Vec2{kNone, kNone}, 0), PlayStage::kEarly);
    case 0x8006E6E0:
        return stage->add_object(create<InterpPartsEnemy>(stage, Vec2{kNone, kNone}, 1), PlayStage::kEarly);
    case 0x8006E734: return create_homing_enemy(stage);
    case 0x8006E7D0: return create_launchers(stage, f32(a));
    case 0x8006E998: return create_ring(stage, u32(a), b, c);
    case 0x8006EA8C: return stage->add_object(create<CurvedStripObject>(stage, 255, a, b));
    case kFixedTarget: return stage->add_object(create<FixedTargetEnemy>(stage, place(), kind == 10));
    }
}
