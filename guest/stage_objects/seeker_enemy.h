#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SeekerEnemy : Unbuilt<248, 0x8003DD50, const Vec2&, const PlacementRecord*> {};
