#include "guest/player_shots/projectile_images.h"

#include <algorithm>

static void write_table(const Table<ImageRect>& table, std::initializer_list<ImageRect> images) {
    std::copy(images.begin(), images.end(), at<ImageRect>(table.address));
}

GUEST_FUNCTION(8002C470, player_side_file_static_init)
void player_side_file_static_init() {
    pair_static_init<0x8039A690, 0x8039BB64, 0x8039BB18>();
    constexpr ImageRect kMissile{0, 0, 88, 16, 16, 8, 8, 0}, kOtherMissile{0, 352, 264, 16, 16, 8, 8, 0};
    write_table(kPlayerSideCells, {kMissile, kMissile, kMissile, kOtherMissile, kMissile});
}

GUEST_FUNCTION(800306D0, player_shot_file_static_init)
void player_shot_file_static_init() {
    pair_static_init<0x8039A698, 0x8039BBDC, 0x8039BB9C>();
    write_table(kPlayerShotCells, {{0, 110, 155, 1, 2, 0, 0, 0},
                                   {0, 136, 152, 16, 8, 0, 4, 0},
                                   {0, 464, 0, 16, 32, 8, 16, 0},
                                   {0, 24, 304, 16, 40, 8, 20, 0}});
}
