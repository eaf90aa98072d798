#pragma once

#include "guest/stage_objects/unbuilt.h"

struct StageEventObject : Unbuilt<216, 0x8005D310, const Vec2&, s32, const PlacementRecord*> {};
