#pragma once

#include "guest/stage_objects/unbuilt.h"

struct EffectBurstEnemy : Unbuilt<252, 0x80065380, const Vec2&, s32, const PlacementRecord*> {};
