#include "guest/stage_objects/solid_shooter.h"

#include "guest/data/game_params.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/capped_shot.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039C1C8}, kUnit{0x8039C208};
constexpr Constant<f32> kClosingSpeed{0x8039C1F4};  // backwards
constexpr Constant<f32> kLeastError{0x8039C224}, kMostError{0x8039C228};
constexpr Constant<f32> kShotSpeed{0x8039C1CC}, kSpeedPerLevel{0x8039C1FC};
constexpr Constant<f32> kLeftEnd{0x8039C1D8};  // no shots beyond it

// Whether the next shot may fly, too.
bool is_shot_free(f32 level) {
    return capped_shot_count < to_u32(level * game_params->capped_shot_step + game_params->capped_shot_base);
}

}  // namespace

void SolidShooter::add_blocks(const Block* blocks, u32 count, const Vec2& place, const Vec2& scale, f32 angle,
                              Stretch stretch) {
    for (const Block& block : each(blocks, count)) {
        s32 half_width = block.width / 2, half_height = block.height / 2;
        Vec2 centre{f32(block.x + half_width), f32(block.y + half_height)};
        centre = turned(scaled(centre, scale), angle);
        Vec2 middle{centre.x * stretch.factor + place.x + stretch.shift, centre.y + place.y};
        ground_list->add(Rect::around(floored(middle), half_width, half_height), kSolidObject, nullptr);
    }
}

bool is_in_lane(const Vec2& place, const Vec2& start, const Vec2& direction, f32 half_width) {
    Vec2 distance = place - start;
    f32 aside = direction.x * distance.y - direction.y * distance.x;
    return std::abs(aside) < half_width && dot(direction, distance) > kZero;
}

void SolidShooter::run_volley(const Volley& volley, s32 opening_animation, const Vec2& muzzle) {
    u32 level = rank_level;
    switch (phase) {
    case kOpen:
        model->play(opening_animation, kStopAtEnd, 0, kUnit);
        phase = kOpening;
        [[fallthrough]];
    case kOpening:
        if (model->is_running()) return;
        volley.wait_frames = 15;
        volley.shots_left = level == 0 ? 2 : level / 5 + 3;
        volley.open = 1;
        phase = kFire;
        return;
    case kFire:
        fire(muzzle);
        if (--volley.shots_left != 0) {
            volley.wait_frames = 10 - level / 5;
        } else {
            volley.wait_frames = 15;
            phase = kClose;
        }
        return;
    case kClose:
        model->set_speed(kClosingSpeed);
        phase = kClosing;
        return;
    case kClosing:
        if (model->is_running()) return;
        volley.open = 0;
        volley.wait_frames = 10;
        phase = kWatch;
        return;
    }
}

void SolidShooter::fire(const Vec2& muzzle) {
    f32 level = f32(u32(rank_level));
    if (!is_shot_free(level)) return;
    f32 error = random_generator->next_float(kLeastError, kMostError);
    f32 angle = snapped_angle(angle_to(owner->player())) + error;
    if (!(muzzle.x > kLeftEnd)) return;
    f32 speed = kSpeedPerLevel * level + kShotSpeed;
    owner->add_object(create<CappedShot>(owner, muzzle, turned({kZero, -speed}, angle)));
}

void SolidShooter::add_target(const Vec2& muzzle) {
    add_hit_box(kTarget, Rect::around(floored(muzzle), 16, 16), kUnit);
}

bool SolidShooter::is_destroyed() {
    if (!take_hit()) return false;
    die_with_sound({.points = 500, .shoots = false, .explosion = kNoExplosion});
    sound_interface->play_sound(kSoundPartLost);
    return true;
}
