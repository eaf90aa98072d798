#pragma once

#include "guest/stage_objects/unbuilt.h"

struct PartArrayEnemy : Unbuilt<264, 0x8005E020, const Vec2&, s32, s32, const PlacementRecord*> {};
