#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SegmentLargeEnemy : Unbuilt<272, 0x8004B700, const Vec2&> {};
