#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/lists.h"

struct PlayStage;

// Throws sand up from the floor, or down from the ceiling, where something breaks out.
struct ParticleEmitter : TaskNode {
    static constexpr Address kTable = 0x802411A8;

    Ptr<PlayStage> owner;
    Vec2 position;
    be_s32 frames_left;
    be_u32 particles;  // in a frame

    void construct(PlayStage* owner, const Vec2& position, s32 frames, u32 particles);
    void update();

private:
    void throw_particle(f32 direction);
};
static_assert(sizeof(ParticleEmitter) == 36);

// A grain of it. It falls to the nearer of floor and ceiling.
struct ColourParticle : TaskNode {
    static constexpr Address kTable = 0x802411DC;

    Ptr<PlayStage> owner;
    FillRect rect;
    Vec2 position, velocity;
    be_s32 frames_left;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity);
    void update();
};
static_assert(sizeof(ColourParticle) == 60);
