#pragma once

#include "guest/stage_objects/unbuilt.h"

struct AssemblyLargeEnemy : Unbuilt<348, 0x80058A20, const Vec2&> {};
