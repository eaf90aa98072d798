#pragma once

#include "guest/stage_objects/unbuilt.h"

struct DebrisThrowerEnemy : Unbuilt<180, 0x80064620, const Vec2&, const PlacementRecord*> {};
