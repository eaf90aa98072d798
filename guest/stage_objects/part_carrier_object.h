#pragma once

#include "guest/stage_objects/unbuilt.h"

struct PartCarrierObject : Unbuilt<208, 0x80047620, const Vec2&, s32, const PlacementRecord*> {};
