/*
 * Runs a hatch that opens again and again to send out children until it is shot or leaves the
 * field. state_init builds the model, state_main handles damage, leaving and the opening cycle,
 * and state_wreck shows the remains until they are off the field. In the cycle, run_phase hands
 * the record to release() once the hatch is open and closes it when generators is empty. variant
 * picks the looks, the hit box and the kind of child.
 */
#include "guest/stage_objects/spawner_enemy_a.h"

#include "guest/data/palette_manager.h"
#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/spawned_enemy_a.h"
#include "guest/stage_objects/spawned_enemy_b.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kInit{0x8023FC28}, kMain{0x8023FC34}, kWreck{0x8023FC40};

constexpr Constant<f32> kZero{0x8039C150}, kUnit{0x8039C178};
constexpr Constant<f32> kModelScale{0x8039C17C}, kWeight{0x8039C184};
constexpr Constant<f32> kCeiling{0x8039C180};  // what stands higher hangs from it
constexpr Constant<f32> kWeak{0x8039C178};     // hit points
constexpr Constant<f32> kClosingSpeed{0x8039C19C}, kChildDirection{0x8039C19C};
constexpr Constant<f32> kLowest{0x8039C188}, kHighest{0x8039C18C}, kLeftmost{0x8039C190}, kRightmost{0x8039C158};
constexpr Constant<f32> kFieldMargin{0x8039C190};

struct Look {
    u32 image_base;
    s32 open_animation, wreck_animation;
    u32 palette, weak_palette;
};
constexpr Look kLooks[] = {{1, 20, 21, 0, 32}, {2, 154, 155, 160, 192}};
constexpr s32 kDrawKey = 14, kWreckKey = 28;

constexpr u32 kExplosions = 4, kExplosionImages = 6;
constexpr s32 kExplosionKey = 5;

}  // namespace

GUEST_FUNCTION(80041910, SpawnerEnemyA::construct)
void SpawnerEnemyA::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record_) {
    start(owner_, place);
    vtable = kTable;
    record = *record_;
    palette_step = 0;
    wait_frames = 0;
    // The comparison gives 0 or 1, which is also the row in kLooks: stage 4 takes animations 154
    // and 155, other stages 20 and 21.
    variant = owner->stage == 4;
    state_function = kInit;
    generators = add_generators();
}

GUEST_FUNCTION(80041CF0, SpawnerEnemyA::state_init)
void SpawnerEnemyA::state_init() {
    const Look& look = kLooks[variant];
    model = add_model({look.image_base, look.open_animation, kStopAtEnd, kUnit, kModelScale, kDrawKey});
    // The opening animation is loaded but held still, so the hatch stays shut until run_phase
    // gives it speed.
    model->set_speed(kZero);
    if (position.y < kCeiling) hang_up(model);
    set_weight(kWeight);
    state_function = kMain;
}

GUEST_FUNCTION(80041E20, SpawnerEnemyA::state_main)
void SpawnerEnemyA::state_main() {
    // Damage comes first, so a hatch destroyed in the very frame in which it leaves the field
    // still gives its score.
    if (take_hit()) return fall_apart();
    if (has_left_field()) return finish();
    run_phase();
    // In variant 1 the top of the box sinks as the animation advances: -60 at frame 0, -40 at
    // frame 10. Variant 0 keeps -48.
    add_hit_boxes({-32, variant == 0 ? -48 : 2 * model->get_frame() - 60, 32, 0});
    const Look& look = kLooks[variant];
    u32 palette = hit_points <= kWeak ? look.weak_palette : look.palette;
    model->set_palette(palette_manager->convert(palette + next_palette_step(palette_step)));
}

void SpawnerEnemyA::run_phase() {
    if (phase == kClosed && has_waited(wait_frames)) {
        // Each rank level adds 5 to the start value: rank 10 gives -174, rank 20 gives -124.
        wait_frames = 5 * rank_level - 224;
        model->set_speed(kUnit);
        phase = kOpening;
    } else if (phase == kOpening && !model->is_running()) {
        release(generators, record);
        phase = kReleasing;
    } else if (phase == kReleasing && generators->empty()) {
        model->set_speed(kClosingSpeed);
        // The phase is kClosed as soon as closing begins, so the next wait overlaps the closing
        // animation.
        phase = kClosed;
    }
}

GUEST_FUNCTION(80042C90, SpawnerEnemyA::spawn_child)
void SpawnerEnemyA::spawn_child(s32 index, s32 count) {
    f32 angle = model->get_rotation();
    if (variant == 0) return owner->add_object(create<SpawnedEnemyA>(owner, centre(), s32(variant), angle));
    Vec2 direction = turned({kZero, kChildDirection}, angle);
    owner->add_object(create<SpawnedEnemyB>(owner, centre(), direction, index, count));
}

void SpawnerEnemyA::fall_apart() {
    sound_interface->play_sound(kSoundSolidLost);
    Vec2 middle = centre();
    auto* explosions = make_parallel_list(1);
    for (u32 i : times(kExplosions)) {
        auto* explosion = create<EffectObject>(owner, kExplosionImages);
        f32 dy = random_generator->next_float(kLowest, kHighest);
        f32 dx = random_generator->next_float(kLeftmost, kRightmost);
        explosion->set_position(middle + Vec2{dx, dy});
        explosion->set_key(kExplosionKey);
        explosion->set_scale(kModelScale);
        explosions->append(explosion);
        // The explosions start 4 frames apart, after 0, 4, 8 and 12 frames.
        explosions->append(sequence({wait(4 * i), make_play_anim_action(explosion, kExplosion, kFinishAtEnd, kUnit)}));
    }
    owner->push_effect(explosions);
    owner->add_score(0, 1000);
    state_function = kWreck;
    model->play(kLooks[variant].wreck_animation, kStopAtEnd, 0, kUnit);
    model->set_key(kWreckKey);
    // Emptied here because state_wreck doesn't look at it any more: a release under way ends with
    // the hatch.
    generators->clear();
}

GUEST_FUNCTION(80042BF0, SpawnerEnemyA::state_wreck)
void SpawnerEnemyA::state_wreck() {
    model->set_palette(palette_manager->convert(kLooks[variant].weak_palette));
    if (is_off_field({kFieldMargin, kFieldMargin})) finish();
}
