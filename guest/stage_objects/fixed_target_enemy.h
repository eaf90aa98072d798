#pragma once

#include "guest/stage_objects/unbuilt.h"

struct FixedTargetEnemy : Unbuilt<216, 0x800637C0, const Vec2&, s32> {};
