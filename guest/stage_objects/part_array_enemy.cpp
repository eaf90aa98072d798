#include "guest/stage_objects/part_array_enemy.h"

#include "guest/display/interpolation.h"
#include "guest/display/model_instance.h"
#include "guest/kernel/runtime_library.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/particle_emitter.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<Member> kWait{0x80241158}, kEnter{0x80241164}, kBuild{0x80241170}, kMove{0x8024117C};
constexpr Constant<Member> kDying{0x8024119C};

constexpr Constant<f32> kZero{0x8039C6D0}, kUnit{0x8039C6E0}, kHitPoints{0x8039C6D4}, kModelScale{0x8039C718};
constexpr Constant<f32> kMiddleY{0x8039C6D8}, kUpwards{0x8039C6DC}, kDownwards{0x8039C6E0}, kDepth{0x8039C6E4};
constexpr Constant<f32> kWeight{0x8039C714};

// When it comes out
constexpr Table<be_f32> kTriggers{0x80230C28};  // by variant
constexpr Constant<f32> kNearPlayer{0x8039C6E8}, kBehindPlayer{0x8039C70C}, kReach{0x8039C710};

// How it rises, and how it turns then
constexpr Constant<f32> kDownHeading{0x8039C700};
constexpr Constant<f32> kFirstRise{0x8039C71C}, kFirstExponent{0x8039C720};
constexpr Constant<f32> kSecondRise{0x8039C6E4}, kSecondExponent{0x8039C718};
constexpr Constant<f32> kSpeed{0x8039C724}, kHeadings[] = {{0x8039C72C}, {0x8039C728}, {0x8039C700}, {0x8039C6D0}};
constexpr s32 kTurningVariants = 4;

// Its body
constexpr Constant<f32> kFirstPlace{0x8039C70C}, kPartLength{0x8039C6F8};
constexpr Constant<f32> kFirstSpacing{0x8039C738}, kSpacing{0x8039C734}, kLastSpacing{0x8039C73C};
constexpr Constant<f32> kLeftEnd{0x8039C730}, kHeadMargin{0x8039C6E4}, kPartMargin{0x8039C70C};

constexpr u32 kImages = 2;
constexpr s32 kHeadAnimation = 146, kPartAnimation = 147, kLastPartAnimation = 148, kKey = 16;
constexpr s32 kPalette = 160;
constexpr u32 kPoints = 1500;
constexpr s32 kHalfSize = 24;

}  // namespace

GUEST_FUNCTION(8005E020, PartArrayEnemy::construct)
void PartArrayEnemy::construct(PlayStage* owner_, const Vec2& place, s32 part_count_, s32 variant_,
                               const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    head = nullptr;
    palette = nullptr;
    variant = variant_;
    heading = speed = kZero;
    part_count = u32(part_count_);
    wait_frames = 0;
    fall_phase = kWhole;
    hit_points = kHitPoints;
    leave_ground();
    trail = __construct_new_array<Vec2>(kTrailLength);
    newest = 0;
    std::fill_n(&*trail, kTrailLength, position);
    movements = create<LockedList>(0);
    switch (record->param_a) {
    case 0: trigger = kTriggers[variant]; break;
    case 1: trigger = kNearPlayer; break;
    case 2: trigger = f32(record->param_b); break;
    default: trigger = kZero; break;
    }
    state_function = kWait;
}

// It waits inside the ground, at the edge that is nearer.
void PartArrayEnemy::leave_ground() {
    StageMap* map = owner->stage_map();
    position.y = position.y > kMiddleY ? f32(map->height * StageMap::kCellSize - 24) : 24.0f;
    f32 step = position.y > kMiddleY ? kUpwards : kDownwards;
    for (u32 steps = 0; steps < 128 && map->hit_test(floored(position), 1); ++steps, irq_check()) position.y += step;
    position.y -= kDepth * step;
}

GUEST_FUNCTION(8005E3F0, PartArrayEnemy::destroy)
void* PartArrayEnemy::destroy(s32 flag) {
    delete_node(movements);
    __destroy_new_array(&*trail);
    parts.destroy(-1);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(8005E4D0, PartArrayEnemy::update)
void PartArrayEnemy::update() {
    update_base();
    movements->tick();
    owner->apply_scroll(position);
    for (Vec2& place : each(&*trail, kTrailLength)) owner->apply_scroll(place);
    for (Part& part : parts) owner->apply_scroll(part.position);
    state_function.call(this);
    if (head) place_models();
}

// Parts look to where the one before them ends.
void PartArrayEnemy::place_models() {
    const be_u16* colours = palette ? palette->current_palette() : nullptr;
    head->set_position(position);
    head->set_rotation(heading);
    if (palette) head->set_palette(colours);
    Vec2 last = position;
    f32 angle = heading;
    for (Part& part : parts) {
        part.model->set_position(part.position);
        Vec2 distance = last + turned({kZero, kPartLength}, angle) - part.position;
        if (part.follows && (distance.x != kZero || distance.y != kZero)) {
            angle = angle_of(distance);
            part.model->set_rotation(angle);
        }
        last = part.position;
        if (palette) part.model->set_palette(colours);
    }
}

GUEST_FUNCTION(8005E960, PartArrayEnemy::state_wait)
void PartArrayEnemy::state_wait() {
    bool comes = trigger == kNearPlayer ? std::abs(owner->player()->centre().x + kBehindPlayer - position.x) <= kReach
                                        : position.x <= trigger;
    if (!comes) return;
    set_weight(kWeight);
    state_function = kEnter;
}

GUEST_FUNCTION(8005EA50, PartArrayEnemy::state_enter)
void PartArrayEnemy::state_enter() {
    if (wait_frames != 0) {
        --wait_frames;
        return;
    }
    auto rise = [this](f32 by, s32 frames, f32 exponent, u8 two_sided) {
        f32 y = position.y + turned({kZero, by}, heading).y;
        movements->append(make_tween(&position.y, y, frames, exponent, 0, two_sided));
    };
    switch (phase) {
    case kLookingOut:
        heading = variant == 1 || variant == 3 || variant == 5 ? kDownHeading : kZero;
        head = add_model({kImages, kHeadAnimation, kLoop, kUnit, kModelScale, kKey});
        rise(kFirstRise, 20, kFirstExponent, 0);
        children.append(create<ParticleEmitter>(owner, position, 10, 8u));
        sound_interface->play_sound(kSoundEmerge);
        wait_frames = 60;
        phase = kComingOut;
        return;
    case kComingOut:
        wait_frames = 30;
        rise(kSecondRise, 30, kSecondExponent, 1);
        phase = kIsOut;
        return;
    case kIsOut:
        phase = kWhole;
        state_function = kBuild;
        return;
    }
}

GUEST_FUNCTION(8005EFC0, PartArrayEnemy::state_build)
void PartArrayEnemy::state_build() {
    parts.resize(part_count);
    for (u32 i : times(parts.size())) {
        s32 animation = i + 1 == parts.size() ? kLastPartAnimation : kPartAnimation;
        Part& part = parts[i];
        part.follows = 1;
        part.model = add_model({kImages, animation, kLoop, kUnit, kModelScale, kKey});
        u32 frames = animation_set->frame_count(animation);
        part.model->set_frame(s32(frames == 0 ? i : i % frames));
        part.model->set_rotation(heading);
        part.position = get_position() + turned({kZero, kFirstPlace}, heading);
        part.model->set_position(part.position);
    }
    speed = kZero;
    movements->append(make_tween(&speed, kSpeed, 5, kUnit));
    if (u32(variant) < kTurningVariants) movements->append(make_tween(&heading, kHeadings[variant], 55, kUnit, 5));
    children.append(create<ParticleEmitter>(owner, position, 60, 3u));
    sound_interface->play_sound(kSoundBreaksOut);
    sound_interface->play_sound(kSoundWormFlies);
    palette = create<PaletteCycle>(kPalette, kUnit);
    children.append(palette);
    state_function = kMove;
}

GUEST_FUNCTION(8005FB10, PartArrayEnemy::state_move)
void PartArrayEnemy::state_move() {
    if (position.x < kLeftEnd) return finish();
    if (has_left()) finish();
    if (take_hit()) {
        sound_interface->play_sound(kSoundWormLost);
        movements->clear();
        owner->add_score(0, kPoints);
        state_function = kDying;
        return;
    }
    velocity = turned({kZero, -speed}, heading);
    position += velocity;
    newest = (newest + 1) % kTrailLength;
    trail[newest] = position;
    place_parts();
    add_hit_boxes(Rect::around(floored(position), kHalfSize, kHalfSize), kUnit);
    for (const Part& part : parts) add_hit_boxes(Rect::around(floored(part.position), kHalfSize, kHalfSize), kUnit);
}

bool PartArrayEnemy::has_left() {
    if (!is_off_field({kHeadMargin, kHeadMargin})) return false;
    for (const Part& part : parts)
        if (!is_point_off_field(part.position, {kPartMargin, kPartMargin})) return false;
    return true;
}

// Each lies on the trail, so far behind the one before it. Where the trail ends or the head has rested, all others
// gather.
void PartArrayEnemy::place_parts() {
    Vec2 last = position;
    u32 age = 0;
    auto place = [this](u32 age) { return trail[(newest - age) % kTrailLength]; };
    for (u32 i : times(parts.size())) {
        f32 spacing = i + 1 == parts.size() ? kLastSpacing : i == 0 ? kFirstSpacing : kSpacing;
        Vec2 way;
        do {
            Vec2 rest = place(age), next = place(age + 1);
            if (age + 1 == kTrailLength || (rest.x == next.x && rest.y == next.y)) {
                while (i < parts.size()) parts[i++].position = rest;
                return;
            }
            way = next - last;
            ++age;
        } while (!(spacing * spacing <= dot(way, way)));
        f32 distance = length(way);
        Part& part = parts[i];
        Vec2 moved = last + Vec2{way.x * spacing / distance, way.y * spacing / distance};
        if (part.follows) part.velocity = moved - part.position;
        part.position = last = moved;
    }
}
