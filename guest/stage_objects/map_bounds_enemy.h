#pragma once

#include "guest/stage_objects/unbuilt.h"

struct MapBoundsEnemy : Unbuilt<248, 0x800481D0, const Vec2&, const Vec2&, s32, f32, f32> {};
