#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SineHomingEnemy : Unbuilt<224, 0x80040F40, const Vec2&, const PlacementRecord*> {};
