#pragma once

#include "guest/stage_objects/unbuilt.h"

struct ShooterCarrierEnemy : Unbuilt<212, 0x80067E00, const Vec2&, const PlacementRecord*> {};
