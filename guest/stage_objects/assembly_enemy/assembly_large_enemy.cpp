#include "guest/stage_objects/assembly_enemy/assembly_large_enemy.h"

#include "guest/display/draw_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_objects/assembly_enemy/assembly_block.h"
#include "guest/stage_objects/assembly_enemy/assembly_segment.h"
#include "guest/stage_objects/assembly_enemy/assembly_turret.h"
#include "guest/stage_objects/display_cluster.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kStart{0x80240AF0}, kMain{0x80240AFC}, kFinishEncounter{0x80240B08};
constexpr Table<AssemblyRectEntry> kGround{0x80230A90};
constexpr Text kEndTexture{0x80240B14};

constexpr Constant<f32> kZero{0x8039C588}, kUnit{0x8039C590}, kWeight{0x8039C598};
constexpr Constant<f32> kColumnX{0x8039C59C}, kColumnY{0x8039C5A0}, kDisplayX{0x8039C5A4};
constexpr Constant<f32> kSegmentHeight{0x8039C5A4}, kTurretX{0x8039C5A8}, kLidX{0x8039C5C8};
constexpr Constant<f32> kLeftBlockX{0x8039C5B0}, kRightBlockX{0x8039C5B8};
constexpr Constant<f32> kLowBlockY{0x8039C5B4}, kLastBlockY{0x8039C5BC};
constexpr Constant<f32> kTipScale{0x8039C5CC}, kTurnedOver{0x8039C5D0};
constexpr Constant<f64> kColumnHeight{0x8039C650};
constexpr Constant<f32> kColumnBottom{0x8039C658}, kRound{0x8039C65C}, kColumnTop{0x8039C660};
constexpr Constant<f32> kEmitterY{0x8039C5D4};
constexpr Constant<f32> kSprayTop{0x8039C678}, kSprayBottom{0x8039C67C}, kSprayLeft{0x8039C660},
    kSprayRight{0x8039C680};

constexpr s32 kLayers = 2;
constexpr s32 kAnimation = 190, kKey = 9, kLidKey = 8, kTipKey = 5;
constexpr u32 kEffectImages = 6, kEndTextureSlot = 5;
constexpr u32 kTransparentToShots = 16;
constexpr s32 kEndFrames = 203, kStageMusic = 5;

// Small explosions along the column, until somebody ends it.
struct AssemblyEffectEmitter : FrameworkObject {
    static constexpr Address kTable = 0x80240C78;

    Ptr<PlayStage> stage;
    Vec2 place;

    void construct(PlayStage* stage_, const Vec2& place_) {
        FrameworkObject::construct();
        vtable = kTable;
        stage = stage_;
        place = place_;
    }

    void update() {
        u32 puffs = random_generator->next_u32();
        for (u32 i : times(3u)) {
            if (!(puffs >> i & 1)) continue;
            f32 dy = random_generator->next_float(kSprayTop, kSprayBottom);
            f32 dx = random_generator->next_float(kSprayLeft, kSprayRight);
            stage->spawn_effect(kEffectImages, kFirstPuff + s32(i), place + Vec2{dx, dy});
        }
    }
};
static_assert(sizeof(AssemblyEffectEmitter) == 124);

}  // namespace

GUEST_FUNCTION(8005CD50, AssemblyEffectEmitter::update)
GUEST_FUNCTION(8005CF20, FrameworkObject::destroy)

GUEST_FUNCTION(80058A20, AssemblyLargeEnemy::construct)
void AssemblyLargeEnemy::construct(PlayStage* owner_, const Vec2& place) {
    AssemblyBody::construct(owner_, place, kLayers);
    vtable = kTable;
    column = {kColumnX, kColumnY};
    display_offset = {kDisplayX, kZero};
    unused_260 = wraps = ending = 0;
    wait_frames = cycle_timer = frames = 0;
    cycles = 0;
    segments_left = kSegments;
    tweens = make_parallel_list(0);
    parts = make_parallel_list(0);
    children.append(parts);
    for (u32 i : times(kSegments)) {
        s32 row = s32(i) - s32(kMiddle);
        segments[i] = create<AssemblySegment>(this, Vec2{kZero, kSegmentHeight * f32(-row)}, u8(i == kMiddle));
        turrets[i] = create<AssemblyTurret>(this, Vec2{kTurretX, f32(128 * row - 64)});
        parts->append_all({segments[i], turrets[i]});
    }
    const Vec2 places[kBlocks] = {{place.x + kLeftBlockX, kLowBlockY},
                                  {place.x + kLeftBlockX, kZero},
                                  {place.x + kRightBlockX, kLowBlockY},
                                  {place.x + kRightBlockX, kLastBlockY}};
    for (u32 i : times(kBlocks)) {
        blocks[i] = create<AssemblyBlock>(owner, places[i], s32(i));
        owner->add_object(blocks[i], PlayStage::kEarly);
    }
    column_flags = kTransparentToShots;
    state_function = kStart;
}

GUEST_FUNCTION(80059430, AssemblyLargeEnemy::destroy)
void* AssemblyLargeEnemy::destroy(s32 flag) {
    delete_node(tweens);
    --owner->large_objects;
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(80059770, AssemblyLargeEnemy::state_start)
void AssemblyLargeEnemy::state_start() {
    add_models(kAnimation, kKey, kLidKey);
    for (u32 i : times(2u)) {
        arm_tips[i] = create<ModelInstance>(kEffectImages);
        arm_tips[i]->set_scale(Vec2{kTipScale, i == 0 ? kTurnedOver : kTipScale});
        arm_tips[i]->set_key(kTipKey);
        arm_tips[i]->hide();
        children.append(arm_tips[i]);
    }
    set_weight(kWeight);
    state_function = kMain;
}

GUEST_FUNCTION(800594D0, AssemblyLargeEnemy::update)
void AssemblyLargeEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    tweens->tick();
    state_function.call(this);
    check_lid();
    Vec2 place = position + display_offset;
    model->set_position(place);
    lid->set_position(place - Vec2{kLidX, kZero});
    if (model->is_hidden()) return;
    for (const AssemblyRectEntry* part = kGround.begin(); part->size.x != 0; ++part, irq_check()) part->add(place);
}

Vec2 AssemblyLargeEnemy::place_in_column(const Vec2& offset) {
    Vec2 place = offset + (column + position);
    if (!wraps) return place;
    place.y = f32(std::fmod(f64(place.y), kColumnHeight.get()));
    if (place.y >= kColumnBottom) place.y -= kRound;
    if (place.y < kColumnTop) place.y += kRound;
    return place;
}

// It rests while the explosions go on, and then lets the stage go on.
GUEST_FUNCTION(800599B0, AssemblyLargeEnemy::start_ending_sequence)
void AssemblyLargeEnemy::start_ending_sequence() {
    ending = 1;
    tweens->clear();
    unused_260 = 1;
    owner->request_texture(kEndTextureSlot, kEndTexture);
    for (ModelInstance* tip : arm_tips) tip->hide();
    LockedList* show = make_parallel_list(0);
    children.append(show);
    show->append(build_display_cluster(this, centre()));
    auto* emitter = create<AssemblyEffectEmitter>(owner, Vec2{position.x + column.x, kEmitterY});
    LockedList* end = sequence({wait(kEndFrames), finish_later(emitter), clear_later(parts), make_disable_action(model),
                                make_disable_action(lid)});
    children.append_all({build_display_cluster(this, position), emitter, end});
    actions.append(wait_until_empty(show));
    state_function = kFinishEncounter;
}

GUEST_FUNCTION(8005B430, AssemblyLargeEnemy::finish_encounter)
void AssemblyLargeEnemy::finish_encounter() {
    owner->stage_map()->set_speed(0, kUnit);
    owner->change_music(kStageMusic);
    finish();
}
