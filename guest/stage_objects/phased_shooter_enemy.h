#pragma once

#include "guest/stage_objects/unbuilt.h"

struct PhasedShooterEnemy : Unbuilt<236, 0x8003EB00, const Vec2&, const PlacementRecord*> {};
