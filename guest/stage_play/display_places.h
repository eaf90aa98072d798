#pragma once

#include "guest/kernel/vec2.h"

// Where the displays over the play field stand, counted from the corner that all of them share.
constexpr Global<Vec2> score_label_place{0x8039A800}, score_place{0x8039A808};
constexpr Global<Vec2> high_score_label_place{0x8039A810}, high_score_place{0x8039A818};
constexpr Global<Vec2> stage_label_place{0x8039A820}, lives_place{0x8039A830};
