/*
 * Copies the enemy's 20 still pictures into the table that the arms and the debris read, so it has
 * to run before any of them is built.
 */
#include "guest/stage_objects/segment_enemy/segment_images.h"

#include <algorithm>

static void segment_file_static_init() {
    constexpr u32 kAddedLight = 1 << kBlendShift;
    constexpr ImageRect kImages[] = {
        {4, 136, 0, 120, 192, 0, 96, 0},
        {4, 0, 0, 32, 32, 16, 16, 0},
        {4, 96, 0, 16, 16, 16, 16, kAddedLight},
        {4, 112, 0, 16, 16, 16, 16, kAddedLight},
        {4, 0, 64, 48, 24, 40, 12, 0},
        {4, 48, 64, 16, 16, 8, 8, 0},
        {3, 144, 0, 16, 16, 8, 8, 0},
        {4, 0, 0, 32, 32, 16, 16, 0},
        {4, 0, 64, 48, 24, 24, 12, 0},
        {4, 96, 64, 32, 40, 16, 20, 0},
        {4, 48, 64, 16, 16, 8, 8, 0},
        {4, 64, 64, 32, 16, 16, 8, 0},
        {4, 96, 48, 16, 16, 8, 8, 0},
        {4, 112, 32, 24, 24, 12, 12, 0},
        {4, 96, 16, 16, 16, 8, 8, 0},
        {4, 116, 16, 24, 16, 12, 8, 0},
        {4, 96, 32, 16, 16, 8, 8, 0},
        {3, 0, 0, 320, 128, 0, 64, 0},
        {3, 0, 136, 320, 128, 0, 64, 0},
        {3, 0, 272, 320, 128, 0, 64, 0},
    };
    // A picture's index is its place in this list, and SegmentImage relies on it: 4 is the arm's
    // head, 5 its segment, 17 the first strip frame. A row put in between would shift those that
    // follow.
    std::copy(std::begin(kImages), std::end(kImages), at<ImageRect>(kSegmentImages.address));
}
GUEST_FUNCTION(80051520, segment_file_static_init)
