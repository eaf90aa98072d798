#pragma once

#include "runtime/core/call.h"

// What the gauge can offer. Of what comes in several degrees this is the first; the next numbers are the others.
enum GaugeItem : u32 {
    kSpeedItem = 1,
    kMissileItem = 7,
    kSpreadItem = 17,
    kBeamItem = 26,
    kOptionItem = 36,
    kFrontShieldItem,
    kBodyShieldItem,
    kGaugeItemCount = 40
};

// The tunable values of the game's play, read from a definition file each time the play scene is set up.
struct GameParams {
    be_s32 drop_interval;  // one drop item in so many is of the other kind
    be_s32 unused_4;
    be_s32 option_limit;  // length of the option chain of ship kind 3
    u8 snapped_angles;
    u8 fixed_palettes;     // models and sprites ignore palette changes
    be_s32 slowdown_load;  // what the screen may hold before the game slows down; 0 turns that off
    be_f32 slowdown_rate;
    u8 mirrored;  // left and right change places
    be_f32 unused_28;
    be_s32 unused_32;
    be_s32 fade_frames;
    be_s32 unlock_frames;                      // play time after which the menus offer more; minutes in the file
    be_s32 falling_limit, falling_limit_step;  // falling objects alive at once, and how many more in each later loop
    be_s32 unused_52;
    be_s32 bullet_limit;  // enemy bullets alive at once
    be_s32 unused_60;
    be_f32 aim_away_distance;   // squared, like the next: closer than this, enemy shots turn away from the player
    be_f32 hold_fire_distance;  // closer than this, enemies hold their fire
    be_f32 bullet_speed;
    be_f32 capped_shot_step, capped_shot_base;  // capped shots alive at once: base, and a step for each rank level
    be_f32 unused_84;
    be_s32 unused_88[3];     // the file can set them
    u8 rotated_projectiles;  // else they show direction frames
    be_f32 shot_animation_speed, appear_animation_speed;
    be_f32 missile_speed, bomb_speed;
    be_s32 gauge_items[7];  // up to six, ended by a zero
    be_s32 unused_148[9];
    be_s32 ship_kind;
    be_s32 unused_188[3];
    u8 survive_hits;
};
static_assert(sizeof(GameParams) == 204 && offsetof(GameParams, fade_frames) == 36 &&
              offsetof(GameParams, gauge_items) == 120 && offsetof(GameParams, ship_kind) == 184);

constexpr Global<GameParams> game_params{0x802E8E38};

void load_game_params();  // the defaults, then what the file says
