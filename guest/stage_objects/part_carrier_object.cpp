#include "guest/stage_objects/part_carrier_object.h"

#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/dual_state_solid_enemy.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kCarry{0x8023FEDC}, kWreck{0x8023FE94};

constexpr Constant<f32> kZero{0x8039C1C8}, kUnit{0x8039C208};
constexpr Constant<f32> kSpin{0x8039C204}, kSpinStep{0x8039C244};
constexpr Constant<f32> kLeftEnd{0x8039C23C};
constexpr Constant<f32> kShiftX{0x8039C238}, kScale{0x8039C218};  // of its picture

// Where it explodes: in the directions of its parts, along them and a little aside
constexpr Constant<f32> kFullCircle{0x8039C240}, kQuarterTurn{0x8039C1E0};
constexpr Constant<f32> kFarthest{0x8039C230}, kLeft{0x8039C1D8}, kRight{0x8039C220};

constexpr u32 kArm = 2;  // of the kinds of DualStateSolidEnemy
constexpr ImageRect kHub{2, 164, 76, 40, 40, 20, 20, 0};
constexpr s32 kHubKey = 14;

}  // namespace

GUEST_FUNCTION(80047620, PartCarrierObject::construct)
void PartCarrierObject::construct(PlayStage* owner_, const Vec2& place, u32 part_count, const PlacementRecord* record) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    bool mirrored = record->flags & 1;
    angle = kZero;
    spin = mirrored ? -kSpin : f32(kSpin);
    parts.construct();
    parts_lost = 0;
    Vec2 scale{mirrored ? -kUnit : f32(kUnit), kUnit};
    for (u32 i : times(part_count)) {
        f32 direction = f32(360 * i / part_count);
        auto* part = create<DualStateSolidEnemy>(owner, Vec2{kZero, kZero}, kArm, scale, this, 0, direction);
        owner->add_object(part, PlayStage::kEarly);
        parts.push_back(part);
    }
    state_function = kCarry;
}

GUEST_FUNCTION(8004A760, PartCarrierObject::destroy)
void* PartCarrierObject::destroy(s32 flag) {
    parts.destroy(-1);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(80047AD0, PartCarrierObject::update)
void PartCarrierObject::update() {
    owner->apply_scroll(position);
    angle -= spin;
    if (!state_function.call<s32>(this)) return;
    draw();
    if (parts_lost < parts.size()) ground_list->add(Rect::around(floored(position), 32, 32), kSolidObject, nullptr);
}

void PartCarrierObject::draw() {
    DrawCommand command;
    build_draw_command(&command, &kHub);
    command.position = position + Vec2{kShiftX, kZero};
    command.scale = {kScale, kScale};
    command.rotation = angle;
    draw_buffer_single->push_command(command, kHubKey);
}

// Its parts go with it, also those that were shot.
GUEST_FUNCTION(80047CB0, PartCarrierObject::carry_state)
s32 PartCarrierObject::carry_state() {
    if (!(position.x < kLeftEnd)) return 1;
    for (DualStateSolidEnemy* part : parts) part->finish();
    finish();
    return 0;
}

// After the last one it has a second left.
void PartCarrierObject::lose_part() {
    if (++parts_lost < parts.size()) return;
    auto* ends = make_parallel_list(1);
    for (DualStateSolidEnemy* part : parts) ends->append(finish_later(part));
    ends->append(finish_later(this));
    children.append(sequence({wait(60), ends}));
    if (owner->plays_by_current_rules()) owner->add_score(0, 1500);
    state_function = kWreck;
}

GUEST_FUNCTION(80047D10, PartCarrierObject::wreck_state)
s32 PartCarrierObject::wreck_state() {
    for (u32 i : times(parts.size())) {
        f32 direction = angle + kFullCircle * f32(i) / f32(parts.size());
        if ((random_generator->next_u32() & 3) == 0) add_explosion(direction);
    }
    approach_float(spin, kZero, kSpinStep);
    return 1;
}

void PartCarrierObject::add_explosion(f32 direction) {
    f32 distance = random_generator->next_float(kZero, kFarthest);
    f32 aside = random_generator->next_float(kLeft, kRight);
    Vec2 place = position + turned({kZero, distance}, direction);
    place += turned({kZero, aside}, direction + kQuarterTurn);
    owner->push_effect(make_explosion(owner, place, kExplosion, kUnit, kScale));
}
