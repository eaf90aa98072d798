#pragma once

#include "guest/object_framework/stage_object.h"

struct ModelInstanceB;
struct PaletteCycle;
struct PlacementRecord;

// A vent in the ground or in the ceiling that spouts dust, grey or red. Which kind is lost first decides how the stage
// looks from then on.
struct EffectBurstEnemy : StageObject {
    static constexpr Address kTable = 0x802416D8;

    Member state_function;
    Ptr<ModelInstanceB> model;
    Ptr<PaletteCycle> palette;
    be_s32 explosion_delay;
    u8 hangs;
    u8 is_red;
    u8 unused_214[30];
    Ptr<LockedList> particles;
    u8 has_requested_textures;
    u8 was_lost_first;
    u8 shows_particles;

    void construct(PlayStage* owner, const Vec2& position, s32 hangs, const PlacementRecord* record);

    void update();
    void state_setup();
    void state_active();
    void state_destroyed();
    Vec2 centre();

private:
    s32 event_bit();
    void spout();
    void lose();
    void request_textures();
    void change_layers();
    void add_explosion();
};
static_assert(sizeof(EffectBurstEnemy) == 252 && offsetof(EffectBurstEnemy, particles) == 244);
