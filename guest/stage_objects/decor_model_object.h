#pragma once

#include "guest/stage_objects/unbuilt.h"

struct DecorModelObject : Unbuilt<184, 0x8001A9F0> {};
