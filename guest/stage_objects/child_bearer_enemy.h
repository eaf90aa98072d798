#pragma once

#include "guest/stage_objects/unbuilt.h"

struct ChildBearerEnemy : Unbuilt<236, 0x80066C40, const Vec2&> {};
