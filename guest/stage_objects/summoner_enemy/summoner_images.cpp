/*
 * Fills the guest-memory tables that the summoner's code reads its pictures and fragment offsets
 * from. Entries are found by position, so the order here and the values of SummonerImage must
 * change together.
 */
#include "guest/stage_objects/summoner_enemy/summoner_images.h"

#include <algorithm>

static void summoner_file_static_init() {
    // The first group fills indices 0 to 6, with the three bodies at 1, 2 and 3. The second group
    // begins at kFragmentImage, 7, and its 15 entries run to index 21.
    constexpr ImageRect kImages[] = {
        {4, 104, 48, 32, 32, 16, 122, 0}, {4, 0, 104, 96, 152, 48, 76, 0}, {5, 0, 0, 96, 152, 48, 84, 0},
        {5, 96, 0, 96, 152, 48, 92, 0},   {5, 0, 72, 32, 32, 16, 68, 0},   {4, 104, 48, 32, 32, 16, 16, 0},
        {7, 104, 0, 40, 64, 20, 64, 0},

        {4, 0, 48, 32, 24, 16, 12, 0},    {4, 64, 32, 24, 32, 12, 16, 0},  {4, 40, 32, 24, 24, 12, 12, 0},
        {4, 88, 40, 16, 24, 8, 12, 0},    {4, 0, 24, 24, 24, 12, 12, 0},   {4, 0, 0, 24, 24, 12, 12, 0},
        {4, 24, 16, 24, 16, 12, 8, 0},    {4, 48, 8, 24, 24, 12, 12, 0},   {4, 64, 64, 16, 24, 8, 12, 0},
        {4, 72, 8, 24, 24, 12, 12, 0},    {4, 104, 24, 23, 23, 12, 12, 0}, {4, 96, 8, 24, 16, 12, 8, 0},
        {4, 24, 32, 16, 16, 8, 8, 0},     {4, 32, 56, 16, 16, 8, 8, 0},    {4, 80, 64, 24, 32, 12, 16, 0},
    };
    // One offset for each fragment kind, 15 as in kFragments.
    constexpr Vec2i kOffsets[] = {
        {-16, 48}, {48, 16}, {16, 32}, {-16, 32}, {-16, 16}, {0, 0},   {0, -16},   {16, -16},
        {48, -32}, {32, 0},  {64, 0},  {48, 0},   {32, 16},  {32, 64}, {-32, -32},
    };
    std::copy(std::begin(kImages), std::end(kImages), at<ImageRect>(kSummonerImages.address));
    std::copy(std::begin(kOffsets), std::end(kOffsets), at<Vec2i>(kFragmentOffsets.address));
    *at<ImageRect>(0x802D78D8) = {6, 0, 104, 16, 16, 8, 8, 0};  // a LaunchedPart's
}
GUEST_FUNCTION(800580B0, summoner_file_static_init)
