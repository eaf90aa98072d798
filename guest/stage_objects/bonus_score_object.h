#pragma once

#include "guest/stage_objects/unbuilt.h"

struct BonusScoreObject : Unbuilt<192, 0x80062760, const Vec2&, const PlacementRecord*> {};
