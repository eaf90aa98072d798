#pragma once

#include "guest/app/draw_commands.h"

// Pictures of the segment enemy that aren't animated. Its debris can be any of them.
enum SegmentImage : u32 { kArmHeadImage = 4, kArmSegmentImage = 5, kStripImage = 17 };  // the first of three frames
constexpr Table<ImageRect> kSegmentImages{0x802D7320};
