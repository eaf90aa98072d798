#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SolidBlockObject : Unbuilt<216, 0x80044390, const Vec2&, s32, s32, f32> {};
