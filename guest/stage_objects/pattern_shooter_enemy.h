#pragma once

#include "guest/stage_objects/unbuilt.h"

struct PatternShooterEnemy : Unbuilt<232, 0x80038510, const Vec2&, s32, const PlacementRecord*, f32> {};
