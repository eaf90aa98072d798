#pragma once

#include "guest/app/draw_commands.h"

// Pictures of the segment enemy that aren't animated. All of them fly about when it bursts.
enum SegmentImage : u32 { kArmHeadImage = 4, kArmSegmentImage = 5, kStripImage = 17 };  // the last of three frames
constexpr Table<ImageRect> kSegmentImages{0x802D7320};
