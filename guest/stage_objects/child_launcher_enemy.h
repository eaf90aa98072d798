#pragma once

#include "guest/stage_objects/unbuilt.h"

struct ChildLauncherEnemy : Unbuilt<256, 0x80061400, const Vec2&, s32, s32> {};
