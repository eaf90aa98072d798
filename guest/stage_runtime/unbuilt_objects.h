#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/vec2.h"
#include "runtime/core/threads.h"

// Objects of the stage that are created before their classes are built. Whoever builds one takes it out here.

struct FormationGroup;
struct PlacementRecord;
struct PlayStage;
struct StageRecord;

// How an argument reaches a guest address: points by the address of a copy.
template<class T> struct GuestArgument {
    T value;
    operator T() const { return value; }
};
template<> struct GuestArgument<const Vec2&> : OnGuestStack<Vec2> {
    GuestArgument(const Vec2& point) : OnGuestStack(point) {}
};

template<u32 size, Address constructor, class... A> struct Unbuilt : TaskNode {
    u8 unused[size - sizeof(TaskNode)];

    void construct(PlayStage* owner, A... arguments) {
        call_address<void, TaskNode*, PlayStage*, A...>(constructor, this, owner, GuestArgument<A>{arguments}...);
    }
};

// stage_objects_i
struct WaveLauncherEnemy : Unbuilt<220, 0x80018D30, const Vec2&, const PlacementRecord*, f32> {};
struct CurvedStripObject : Unbuilt<232, 0x8001A150, const Vec2&, const PlacementRecord*> {};
struct DecorModelObject : Unbuilt<184, 0x8001A9F0> {};
struct StringSpriteObject : Unbuilt<204, 0x8001AE50> {};
struct InterpPartsEnemy : Unbuilt<264, 0x80012A80, const Vec2&, s32> {};
struct CurvedStripObject_2 : Unbuilt<232, 0x8001A240, s32, s32, s32> {};  // the same class, with another constructor

// stage_objects_ii
struct HomingEnemy : Unbuilt<224, 0x80030890, const Vec2&, s32, const PlacementRecord*> {};
struct AimedShooterEnemy : Unbuilt<244, 0x800311A0, const Vec2&, s32, s32, const PlacementRecord*> {};
struct RenderPassObject : Unbuilt<240, 0x80032D90, const Vec2&, const PlacementRecord*> {};
struct RenderPassObject_2 : Unbuilt<240, 0x80032FA0, const Vec2&, s32, const StageRecord*> {};  // likewise
struct TerrainAimedShooter : Unbuilt<248, 0x80034E70, const Vec2&, s32, const PlacementRecord*> {};
struct TerrainRandomShooter : Unbuilt<252, 0x80035F80, const Vec2&, s32, const PlacementRecord*> {};
struct PatternShooterEnemy : Unbuilt<232, 0x80038510, const Vec2&, s32, const PlacementRecord*, f32> {};
struct TerrainCannonEnemy : Unbuilt<252, 0x8003A5E0, const Vec2&, s32, const PlacementRecord*> {};

// stage_objects_iii
struct WaveShooterEnemy : Unbuilt<248, 0x8003B770, const Vec2&, const PlacementRecord*> {};
struct FormationEnemyA : Unbuilt<244, 0x8003BD80, FormationGroup*, const Vec2&, s32> {};
struct FormationEnemyB : Unbuilt<256, 0x8003C7F0, FormationGroup*, const Vec2&, s32, f32, f32, f32> {};
struct FormationEnemyC : Unbuilt<244, 0x8003CE50, FormationGroup*, const Vec2&, s32> {};
struct FormationEnemyD : Unbuilt<236, 0x8003D780, FormationGroup*, const Vec2&> {};
struct SeekerEnemy : Unbuilt<248, 0x8003DD50, const Vec2&, const PlacementRecord*> {};
struct PhasedShooterEnemy : Unbuilt<236, 0x8003EB00, const Vec2&, const PlacementRecord*> {};
struct SineHomingEnemy : Unbuilt<224, 0x80040F40, const Vec2&, const PlacementRecord*> {};
struct SpawnerEnemyA : Unbuilt<248, 0x80041910, const Vec2&, const PlacementRecord*> {};
struct SpawnerEnemyB : Unbuilt<256, 0x80043110, const Vec2&, s32, const PlacementRecord*> {};
struct SolidBlockObject : Unbuilt<216, 0x80044390, const Vec2&, s32, s32, f32> {};

// stage_objects_iv
struct DualStateSolidEnemy : Unbuilt<252, 0x80044970, const Vec2&, s32, const Vec2&, TaskNode*, s32, f32> {};
struct MapBoundsEnemy : Unbuilt<248, 0x800481D0, const Vec2&, const Vec2&, s32, f32, f32> {};
struct PartCarrierObject : Unbuilt<208, 0x80047620, const Vec2&, s32, const PlacementRecord*> {};
struct SelfSpawningEnemy : Unbuilt<204, 0x8004A840, const Vec2&, const PlacementRecord*> {};

// stage_objects_v
struct SegmentLargeEnemy : Unbuilt<272, 0x8004B700, const Vec2&> {};

// stage_objects_vi
struct SummonerLargeEnemy : Unbuilt<296, 0x80053060, const Vec2&> {};
struct AssemblyLargeEnemy : Unbuilt<348, 0x80058A20, const Vec2&> {};

// stage_objects_vii
struct StageEventObject : Unbuilt<216, 0x8005D310, const Vec2&, s32, const PlacementRecord*> {};
struct WaveEnemy : Unbuilt<212, 0x8005D660, const Vec2&> {};
struct PartArrayEnemy : Unbuilt<264, 0x8005E020, const Vec2&, s32, s32, const PlacementRecord*> {};
struct ChildLauncherEnemy : Unbuilt<256, 0x80061400, const Vec2&, s32, s32> {};
struct BonusScoreObject : Unbuilt<192, 0x80062760, const Vec2&, const PlacementRecord*> {};

// stage_objects_viii
struct SolidPartEnemy : Unbuilt<236, 0x80062C00, const Vec2&> {};
struct FixedTargetEnemy : Unbuilt<216, 0x800637C0, const Vec2&, s32> {};
struct DebrisThrowerEnemy : Unbuilt<180, 0x80064620, const Vec2&, const PlacementRecord*> {};
struct EffectBurstEnemy : Unbuilt<252, 0x80065380, const Vec2&, s32, const PlacementRecord*> {};
struct ChildBearerEnemy : Unbuilt<236, 0x80066C40, const Vec2&> {};
struct ShooterCarrierEnemy : Unbuilt<212, 0x80067E00, const Vec2&, const PlacementRecord*> {};

inline void create_breakable_parts(PlayStage* owner, const Vec2& position, const Vec2& scale) {
    OnGuestStack<Vec2> at(position), by(scale);
    call_address<void, PlayStage*, const Vec2&, const Vec2&>(0x80068350, owner, at, by);
}
