#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SelfSpawningEnemy : Unbuilt<204, 0x8004A840, const Vec2&, const PlacementRecord*> {};
