/*
 * Runs a pot that releases children from under a separate lid model until it is destroyed or
 * leaves the field. update() calls the base first, then moves the lid along and registers the
 * solid ground. run_phase drives the lid, the waits and the releases, with generators telling when
 * a batch is out; fall_apart stops this and hands over to state_wreck. phase is shared by both
 * states, under a different enum in each.
 */
#include "guest/stage_objects/spawner_enemy_b.h"

#include "guest/data/palette_manager.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/spawned_enemy_c.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kInit{0x8023FC4C}, kMain{0x8023FC58}, kWreck{0x8023FC64};

constexpr Constant<f32> kUnit{0x8039C178};
constexpr Constant<f32> kModelScale{0x8039C17C}, kWeight{0x8039C184};
constexpr Constant<f32> kWeak{0x8039C178};  // hit points
constexpr Constant<f32> kLeftEnd{0x8039C1A0};

constexpr s32 kPotAnimation = 95, kWreckAnimation = 96, kPotKey = 15;
constexpr s32 kOpenAnimation = 97, kOpenedAnimation = 98, kCloseAnimation = 99, kLidKey = 14;
constexpr u32 kWeakPalette = 128;

}  // namespace

GUEST_FUNCTION(80043110, SpawnerEnemyB::construct)
void SpawnerEnemyB::construct(PlayStage* owner_, const Vec2& place, u8 hangs_, const PlacementRecord* record_) {
    start(owner_, place);
    vtable = kTable;
    // Must be null before the first update(), as update, open_lid and fall_apart test it to tell
    // whether a lid exists yet.
    lid = nullptr;
    hangs = hangs_;
    record = *record_;
    wait_frames = 0;
    state_function = kInit;
    generators = add_generators();
}

GUEST_FUNCTION(80043410, SpawnerEnemyB::update)
void SpawnerEnemyB::update() {
    SpawnerEnemy::update();
    if (lid) lid->set_position(position);
    ground_list->add(Rect::around(floored(position), 36, 16), kSolidObject, nullptr);
}

GUEST_FUNCTION(800435A0, SpawnerEnemyB::state_init)
void SpawnerEnemyB::state_init() {
    model = add_model({2, kPotAnimation, kStopAtEnd, kUnit, kModelScale, kPotKey});
    if (hangs) hang_up(model);
    set_weight(kWeight);
    state_function = kMain;
}

GUEST_FUNCTION(800436A0, SpawnerEnemyB::state_main)
void SpawnerEnemyB::state_main() {
    // Kept so that the weak palette is converted only in a frame with a hit, not in each frame.
    bool hit = was_hit();
    if (take_hit()) return fall_apart();
    if (hit && hit_points <= kWeak) model->set_palette(palette_manager->convert(kWeakPalette));
    if (has_left_field()) return finish();
    run_phase();
    add_hit_boxes({-32, -48, 32, 0});
}

// The lid's animations last as long as they like: it is the pot's that is waited for, which has long ended.
void SpawnerEnemyB::run_phase() {
    if (phase == kClosed && has_waited(wait_frames)) {
        // Each rank level adds 4: rank 10 gives -184, rank 20 gives -144.
        wait_frames = 4 * rank_level - 224;
        open_lid();
        phase = kOpening;
    } else if (phase == kOpening && !model->is_running()) {
        lid->play(kOpenedAnimation, kLoop, 0, kUnit);
        release(generators, record);
        phase = kReleasing;
    } else if (phase == kReleasing && generators->empty()) {
        lid->set_mode(kStopAtEnd);
        phase = kClosing;
    } else if (phase == kClosing && !model->is_running()) {
        lid->play(kCloseAnimation, kStopAtEnd, 0, kUnit);
        phase = kClosed;
    }
}

// A new one each time.
void SpawnerEnemyB::open_lid() {
    // The last lid stays in the stage after closing, so it is finished before its pointer is
    // overwritten.
    if (lid) lid->finish();
    lid = add_model({2, kOpenAnimation, kStopAtEnd, kUnit, kModelScale, kLidKey});
    if (hangs) hang_up(lid);
}

GUEST_FUNCTION(80043F80, SpawnerEnemyB::spawn_child)
void SpawnerEnemyB::spawn_child(s32, s32) {
    owner->add_object(create<SpawnedEnemyC>(owner, centre(), model->get_rotation()));
}

void SpawnerEnemyB::fall_apart() {
    sound_interface->play_sound(kSoundSolidLost);
    be_u16* palette = palette_manager->convert(kExplosionPalette);
    owner->push_effect(scatter_explosions(owner, position, 10, 4, palette));
    // Hidden, not finished, because update() goes on moving it through the pointer.
    if (lid) lid->hide();
    owner->add_score(0, 1000);
    generators->clear();
    state_function = kWreck;
    // Needed because the phase is now read as a WreckPhase: kReleasing and kFallenIn are both 2,
    // so a pot destroyed while releasing would otherwise never fall in.
    phase = kHit;
    wreck_frames = 0;
}

// A moment later it has fallen in.
GUEST_FUNCTION(80043EC0, SpawnerEnemyB::state_wreck)
void SpawnerEnemyB::state_wreck() {
    if (position.x < kLeftEnd) return finish();
    // Call 1 sets 15, calls 2 to 16 count it down, and call 17 plays the wreck animation.
    if (wreck_frames != 0) {
        --wreck_frames;
    } else if (phase == kHit) {
        wreck_frames = 15;
        phase = kFallingIn;
    } else if (phase == kFallingIn) {
        model->play(kWreckAnimation, kLoop, 0, kUnit);
        model->set_palette(nullptr);
        phase = kFallenIn;
    }
}
