#pragma once

#include "guest/app/draw_commands.h"

// Pictures of the summoner and of all that belongs to it.
enum SummonerImage : u32 {
    kCoreImage,
    kBodyImage,  // three of them: the more it is damaged, the later
    kSocketImage = 4,
    kSparkImage,
    kBlockImage,
    kFragmentImage,  // 15 kinds of them
};
constexpr Table<ImageRect> kSummonerImages{0x802D75A0};

constexpr u32 kFragments = 15;
constexpr Table<Vec2i> kFragmentOffsets{0x802D7860};  // from the corner of their cell, on the screen
