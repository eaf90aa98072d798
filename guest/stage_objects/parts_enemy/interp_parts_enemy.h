#pragma once

#include "guest/stage_objects/unbuilt.h"

struct InterpPartsEnemy : Unbuilt<264, 0x80012A80, const Vec2&, s32> {};
