#pragma once

#include "guest/stage_objects/unbuilt.h"

struct WaveLauncherEnemy : Unbuilt<220, 0x80018D30, const Vec2&, const PlacementRecord*, f32> {};
