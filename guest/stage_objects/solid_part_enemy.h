#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SolidPartEnemy : Unbuilt<236, 0x80062C00, const Vec2&> {};
