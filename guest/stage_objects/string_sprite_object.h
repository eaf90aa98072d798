#pragma once

#include "guest/stage_objects/unbuilt.h"

struct StringSpriteObject : Unbuilt<204, 0x8001AE50> {};
