#pragma once

#include "guest/stage_objects/unbuilt.h"

struct HomingEnemy : Unbuilt<224, 0x80030890, const Vec2&, s32, const PlacementRecord*> {};
