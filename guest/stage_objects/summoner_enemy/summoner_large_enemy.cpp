/*
 * Runs the summoner's arrival and its end, and the work common to every frame of its life. The
 * states follow each other through state_function: setup builds sprites, blocks and mosaic, burst
 * reveals the core, and the fight takes over until state_destroyed plays the collapse. The enemy's
 * position belongs to the core alone, while body and socket stay at the middle of the screen plus
 * a shake. Timed changes run in action lists, and the states read their results, such as the
 * body's scale.
 */
#include "guest/stage_objects/summoner_enemy/summoner_large_enemy.h"

#include "guest/data/palette_manager.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance_b.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/screen_flash.h"
#include "guest/sound/sound_actions.h"
#include "guest/stage_objects/summoner_enemy/falling_block_part.h"
#include "guest/stage_objects/summoner_enemy/mosaic_layer.h"
#include "guest/stage_objects/summoner_enemy/summoner_images.h"
#include "guest/stage_objects/summoner_enemy/summoner_intro_object.h"
#include "guest/stage_play/map_speed_action.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kSetup{0x80240550}, kBurst{0x80240574}, kFight{0x80240580};
constexpr Constant<Member> kLeftBlast{0x8024055C}, kRightBlast{0x80240568};

constexpr Constant<f32> kZero{0x8039C468}, kUnit{0x8039C4C4}, kModelScale{0x8039C494};
constexpr Constant<f32> kHitPoints{0x8039C4B0}, kWeight{0x8039C4E0};

constexpr u32 kImages = 4;
constexpr s32 kGlowAnimation = 128;
constexpr s32 kFirstWait = 150;

// How it comes
constexpr Constant<f32> kFieldWidth{0x8039C4B4}, kFieldHeight{0x8039C4B8}, kHalf{0x8039C4BC}, kHeadHeight{0x8039C4C0};
constexpr Constant<f32> kLeftBlocks{0x8039C4C8}, kRightBlocks{0x8039C4D0}, kAboveField{0x8039C4CC};
constexpr Constant<f32> kFloor{0x8039C4B8};
constexpr Constant<f32> kGrowthExponent{0x8039C4D4}, kRoarShake{0x8039C4D8}, kRoarShakeDecay{0x8039C4DC};
constexpr s32 kBlocksHigh = 4, kBlockHeight = 128;

constexpr Constant<f32> kMiddleX{0x8039C46C}, kMiddleY{0x8039C470};
constexpr Constant<f32> kCoreOut{0x8039C494};  // the scale from which on it can be hit
constexpr Constant<f32> kCoreRadius{0x8039C4E8};
constexpr Constant<f32> kSparkleDistance{0x8039C4E4};
constexpr Constant<f32> kBodyTop{0x8039C4F8}, kBodyBottom{0x8039C4FC}, kBodyLeft{0x8039C4F0}, kBodyRight{0x8039C4F4};

// How it ends
constexpr Constant<f32> kShrinkExponent{0x8039C534}, kSpin{0x8039C538}, kSpinStep{0x8039C53C};
constexpr Constant<f32> kExplosionScale{0x8039C540};
constexpr Constant<f32> kCoreFirst{0x8039C544}, kCoreLast{0x8039C548};  // explosions around it, both ways
constexpr Constant<f32> kLongestHop{0x8039C504};
constexpr u32 kExplosionImages = 6;
constexpr s32 kShrinkFrames = 300, kFlashKey = 5;

}  // namespace

// Leaves the sprites to state_setup, which runs as the first state. The full hit points are kept a
// second time in first_hit_points, so that later damage can be measured against them.
GUEST_FUNCTION(80053060, SummonerLargeEnemy::construct)
void SummonerLargeEnemy::construct(PlayStage* owner_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    shake = {kZero, kZero};
    steps_left = wait_frames = 0;
    colour_delay = unused_276 = flights = 0;
    untouchable = 0;
    hit_points = first_hit_points = hit_point_factor(owner) * kHitPoints;
    actions.append(wait(kFirstWait));
    owner->event_word = PlayStage::kSummonerLives;
    moves = make_parallel_list(0);
    shakes = create<LockedList>(u8(0));
    state_function = kSetup;
}

// moves and shakes are not among the children, so they are deleted here, just as update() has to
// tick them itself. The event word set by construct() is cleared as well.
GUEST_FUNCTION(80053250, SummonerLargeEnemy::destroy)
void* SummonerLargeEnemy::destroy(s32 flag) {
    owner->event_word = 0;
    delete_node(moves);
    delete_node(shakes);
    blocks.destroy(-1);
    return StageObject::destroy(flag);
}

// The lists tick before the state runs, and the sprites are placed after it, so a position changed
// by the state shows in the same frame. The first call relies on this order too: state_setup makes
// the core, body and socket used below it.
GUEST_FUNCTION(800544B0, SummonerLargeEnemy::update)
void SummonerLargeEnemy::update() {
    update_base();
    moves->tick();
    shakes->tick();
    state_function.call(this);
    core->set_position(position);
    for (ModelInstanceB* sprite : {body, socket}) sprite->set_position(shake + Vec2{kMiddleX, kMiddleY});
    if (!untouchable) add_core_boxes();
    cycle_colours();
}

void SummonerLargeEnemy::add_core_boxes() {
    Vec2 scale = core->get_scale();
    // While the core is smaller than kCoreOut it gets no boxes. Beyond that, the box grows with
    // the scale.
    if (!(scale.x >= kCoreOut)) return;
    Vec2i radius = floored(scale * kCoreRadius);
    add_hit_boxes(Rect::around(floored(position), radius.x, radius.y), kUnit);
}

// Seen when the table is converted the next time.
void SummonerLargeEnemy::cycle_colours() {
    // The delay alternates between 1 and 0, so the colours move on every second call.
    if (colour_delay != 0) {
        --colour_delay;
        return;
    }
    colour_delay = 1;
    // Entries 10 to 15 shift down by one and the old entry 10 becomes entry 15. Without a source
    // table the step is skipped.
    if (SourceColour* colours = palette_manager->source_table(kCoreColours))
        std::rotate(colours + 10, colours + 11, colours + 16);
}

// Builds everything that belongs to the arrival. The position has to be set first, because home
// and add_sprite() are derived from it.
GUEST_FUNCTION(80053340, SummonerLargeEnemy::state_setup)
void SummonerLargeEnemy::state_setup() {
    owner->stage_map()->set_speed(0, kZero);
    position = {kFieldWidth * kHalf, kFieldHeight * kHalf};
    home = position - Vec2{kZero, kHeadHeight};

    glow = add_model({kImages, kGlowAnimation, kLoop, kUnit, kModelScale, 0});
    glow->hide();
    glow->set_position(home);
    // Core and body start at scale zero for make_growth() to enlarge. The socket has its full size
    // at once, but stays hidden until state_burst.
    core = add_sprite(kCoreImage, kZero, 31);
    core->hide();
    body = add_sprite(kBodyImage, kZero, 32);
    socket = add_sprite(kSocketImage, kModelScale, 30);
    socket->hide();
    add_blocks();
    LockedList* growth = make_growth();
    mosaic = create<MosaicLayer>(owner);
    children.append_all({growth, mosaic});

    set_weight(kWeight);
    // The shake and the roar are queued behind the wait for the growth list, so they come once
    // core and body are full-grown; the sparks' show is last.
    actions.append_all({wait_until_empty(growth), owner->make_shake_action(kRoarShake, kRoarShakeDecay),
                        sound_interface->make_play_sound_action(kSoundRoar), finish_later(growth),
                        create<SummonerIntroObject>()});
    state_function = kBurst;
}

// Whatever the picture's record says, its texture is the first.
ModelInstanceB* SummonerLargeEnemy::add_sprite(u32 image, f32 scale, s32 key) {
    auto* sprite = create<ModelInstanceB>(kSummonerImages[image]);
    sprite->set_scale(scale);
    sprite->set_key(key);
    // Replaces the texture named by the picture's record, which matters where that isn't kImages.
    sprite->set_texture(kImages);
    sprite->set_position(position);
    children.append(sprite);
    return sprite;
}

// One by one, first on the right.
void SummonerLargeEnemy::add_blocks() {
    for (s32 i = 0; i < kBlocksHigh; ++i) {
        for (bool left : {true, false}) {
            Vec2 place{left ? kLeftBlocks : kRightBlocks, kAboveField};
            auto* block =
                create<FallingBlockPart>(owner, place, kFloor - f32(kBlockHeight * i), left ? kLeftBlast : kRightBlast);
            // The right column starts at 0, 20, 40 and 60 frames, the left one at 35, 55, 75 and
            // 95. Block i stops 128 * i above the floor, so the lowest has to set out first.
            s32 delay = 20 * i + (left ? 35 : 0);
            if (delay != 0) block->actions.append(wait(delay));
            // Kept a second time beside the children, so that start_end() can make every block
            // crumble.
            blocks.push_back(block);
            children.append(block);
        }
    }
}

LockedList* SummonerLargeEnemy::make_growth() {
    auto* growth = create<LockedList>(u8(0));
    auto grow = [](ModelInstanceB* sprite, f32 scale) {
        return make_scale_action(sprite, {kZero, kZero}, {scale, scale}, 90, kGrowthExponent);
    };
    // After 160 frames both grow side by side for 90, so the list runs empty after about 250.
    growth->append_all({wait(160), together({grow(core, kUnit), grow(body, kModelScale)})});
    return growth;
}

GUEST_FUNCTION(800540E0, SummonerLargeEnemy::state_burst)
void SummonerLargeEnemy::state_burst() {
    spawn_sparkles();
    core->show();
    socket->show();
    state_function = kFight;
}

// Around the head, one after the other.
GUEST_FUNCTION(80055620, SummonerLargeEnemy::spawn_sparkles)
void SummonerLargeEnemy::spawn_sparkles() {
    // All four places are drawn now, but the sparkles start 0, 4, 8 and 12 frames later. They are
    // handed to the stage as effects and don't hang on this object's children.
    for (s32 i = 0; i < 4; ++i) {
        f32 heading = f32(random_generator->next_u32() % 360);
        f32 distance = random_generator->next_float(kZero, kSparkleDistance);
        ModelInstance* sparkle = make_light(kSparkle, home + turned({kZero, distance}, heading));
        owner->push_effect(sequence({wait(4 * i), sparkle}));
    }
}

// The model plays its animation once and then finishes. It is not added to any list here; the
// caller must do that.
ModelInstance* SummonerLargeEnemy::make_light(const Light& light, const Vec2& place) {
    auto* model = create<ModelInstance>(kImages);
    model->set_scale(kModelScale);
    model->set_key(light.key);
    model->play(light.animation, kFinishAtEnd, 0, kUnit);
    model->set_position(place);
    return model;
}

Vec2 SummonerLargeEnemy::random_place_on_body() {
    // y is drawn before x. Swapping the two lines would give different places for the same random
    // sequence.
    f32 y = random_generator->next_float(kBodyTop, kBodyBottom);
    f32 x = random_generator->next_float(kBodyLeft, kBodyRight);
    return {x, y};
}

// Expects phase to be kStarting on the first call. That case falls through, so the first step of
// the shrinking happens in the same frame. At the end the map gets back the speed that state_setup
// took away.
GUEST_FUNCTION(800559B0, SummonerLargeEnemy::state_destroyed)
void SummonerLargeEnemy::state_destroyed() {
    switch (phase) {
    case kStarting: start_end(); [[fallthrough]];
    case kShrinking: return shrink();
    case kGone: actions.append_all({create<MapSpeedAction>(owner->stage_map(), kUnit), finish_later(this)});
    }
}

void SummonerLargeEnemy::start_end() {
    sound_interface->play_sound(kSoundFallsApart);
    // This action alone makes the body smaller, over 300 frames. shrink() only reads the scale to
    // learn when it is over.
    children.append(
        make_scale_action(body, {kModelScale, kModelScale}, {kZero, kZero}, kShrinkFrames, kShrinkExponent));
    for (FallingBlockPart* block : blocks) block->crumble();
    spin = kZero;
    phase = kShrinking;
}

void SummonerLargeEnemy::shrink() {
    approach_float(spin, kSpin, kSpinStep);
    body->set_rotation(body->get_rotation() + spin);
    for ([[maybe_unused]] u32 i : times(3u)) mosaic->send_piece_away();
    Vec2 scale = body->get_scale();
    // The scale is the clock of the collapse: explosions go on while anything of the body is left,
    // and zero ends the show.
    if (scale.x > kZero) explode(scale);
    else end_show();
}

void SummonerLargeEnemy::explode(const Vec2& scale) {
    // One random word decides six explosions: bits 0 to 2 for the body, bits 3 to 5 for the core.
    // With 13, binary 001101, the body gets numbers 0 and 2, and the core may get number 0.
    u32 chances = random_generator->next_u32();
    for (s32 i : {0, 1, 2}) {
        if (!(chances >> i & 1)) continue;
        Vec2 offset = random_place_on_body();
        // Scaled first and turned afterwards, as the body's picture is, so the explosions stay on
        // it while it shrinks and spins.
        offset = turned({offset.x * scale.x, offset.y * scale.y}, body->get_rotation());
        EffectObject* explosion = owner->spawn_effect(kExplosionImages, kFirstPuff + i, body->get_position() + offset);
        explosion->set_scale(scale * kExplosionScale);
    }
    for (s32 i : {0, 1, 2}) {
        // A core explosion also needs a one-in-four draw, which makes it one in eight. That draw
        // is made only when the bit is set, so the number of draws varies.
        if (!(chances >> (i + 3) & 1) || random_generator->next_u32() % 4 != 0) continue;
        f32 y = random_generator->next_float(kCoreFirst, kCoreLast);
        f32 x = random_generator->next_float(kCoreFirst, kCoreLast);
        owner->spawn_effect(kExplosionImages, kFirstPuff + i, position + Vec2{x, y});
    }
    if (random_generator->next_u32() % 6 == 0) sound_interface->play_sound(kSoundCrackle);
    // The core hops in a random direction from wherever it is now, so the hops add up to an
    // aimless walk. update() moves its sprite there in the same frame.
    f32 heading = f32(random_generator->next_u32() % 360);
    f32 distance = random_generator->next_float(kZero, kLongestHop);
    position += turned({kZero, distance}, heading);
}

void SummonerLargeEnemy::end_show() {
    sound_interface->play_sound(kSoundPartLost);
    core->hide();
    mosaic->finish();
    actions.append(create<ScreenFlash>(kFlashKey));
    // Leaves the shrinking phase, so sound and flash are started only once.
    phase = kGone;
}
