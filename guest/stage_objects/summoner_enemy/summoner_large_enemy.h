#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SummonerLargeEnemy : Unbuilt<296, 0x80053060, const Vec2&> {};
