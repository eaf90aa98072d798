#pragma once

#include "guest/stage_objects/unbuilt.h"

struct AimedShooterEnemy : Unbuilt<244, 0x800311A0, const Vec2&, s32, s32, const PlacementRecord*> {};
