#pragma once

#include "guest/stage_objects/unbuilt.h"

struct WaveEnemy : Unbuilt<212, 0x8005D660, const Vec2&> {};
