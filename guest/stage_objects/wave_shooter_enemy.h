#pragma once

#include "guest/stage_objects/unbuilt.h"

struct WaveShooterEnemy : Unbuilt<248, 0x8003B770, const Vec2&, const PlacementRecord*> {};
