#include "guest/player_shots/player_shot_f.h"

#include "guest/player_shots/projectile_images.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

constexpr Constant<f32> kZero{0x8039BB9C}, kStrength{0x8039BB98}, kThickness{0x8039BBA0}, kFieldMargin{0x8039BBB0};
constexpr Constant<f32> kScatter{0x8039BBD4}, kSpeed{0x8039BBF4};
constexpr Constant<f32> kHalf{0x8039BBEC};
constexpr Constant<f32> kFirstLength{0x8039BBF0}, kGrowth{0x8039BBD8}, kFullLength{0x8039BBF8};

constexpr s32 kFrames = 136;
constexpr s32 kDrawKey = 26;

GUEST_FUNCTION(8002F7B0, PlayerShotF::construct)
void PlayerShotF::construct(PlayStage* owner_, const Vec2& place, s32 upgraded_) {
    SimpleObject::construct(owner_, place, {kZero, kSpeed});
    vtable = kTable;
    kind = kStrip;
    length = kFirstLength;
    frames_left = kFrames;
    upgraded = u8(upgraded_);
    set_weight(upgraded ? 2 : 1);
}

GUEST_FUNCTION(8002F8A0, PlayerShotF::update)
void PlayerShotF::update() {
    position += velocity;
    if (--frames_left <= 0 || is_off_field({kFieldMargin, kFieldMargin})) return finish();
    if (hit_partner) {
        spark(random_hit_point(), struck_hard());
        hit_partner = nullptr;
    }
    if (upgraded) length = std::min<f32>(length + kGrowth, kFullLength);
    if (touches_ground()) return finish();
    draw();
    s32 half = to_s32(length * kHalf);
    add_attack(floored(position), {-half, 0, half, 8}, kStrength);
}

// All along, also after the first place: each gives sparks.
bool PlayerShotF::touches_ground() {
    Vec2i middle = floored(position);
    s32 half = to_s32(length) / 2;
    bool touches = false;
    for (s32 x = 0; x < half; x += 8) touches |= strikes_ground(middle - Vec2i{x, 0});
    for (s32 x = 1; x < half; x += 8) touches |= strikes_ground(middle + Vec2i{x, 0});
    return touches;
}

// Ground that gives way doesn't count.
bool PlayerShotF::strikes_ground(const Vec2i& point) {
    StageMap* map = owner->stage_map();
    if (!map->hit_test(point, 1) || map->strike_ground_at(point)) return false;
    spark(Vec2(point), true, kScatter);
    return true;
}

void PlayerShotF::draw() {
    u8 light = u8(std::min<s32>(16 * frames_left, 255));
    DrawCommand command;
    build_draw_command(&command, &kPlayerShotCells[kLineCell]);
    command.position = {position.x - length * kHalf, position.y};
    command.scale = {length, kThickness};
    command.colour = tinted({light, light, light, 255}, owner->tint());
    draw_buffer_single->push_command(command, kDrawKey);
}

GUEST_FUNCTION(800305D0, SimpleObject::destroy)
