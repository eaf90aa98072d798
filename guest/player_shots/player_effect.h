#pragma once

#include "guest/kernel/vec2.h"

struct PlayStage;

constexpr Constant<f32> kNoScatter{0x8039BB9C};

// The spark where something of the player's strikes. What is too hard to be harmed gives other colours. The point moves
// by up to the radius, in any direction.
void spawn_player_effect(PlayStage* stage, Vec2& point, s32 hard, f32 radius);
