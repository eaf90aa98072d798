#pragma once

#include "guest/stage_objects/unbuilt.h"

struct DualStateSolidEnemy : Unbuilt<252, 0x80044970, const Vec2&, s32, const Vec2&, TaskNode*, s32, f32> {};
