/*
 * Spouts coloured dust from a vent until it is shot, then covers it with explosions until it has
 * scrolled out at the left. The vents influence each other through the owner's event_word: the
 * first one lost enters its colour there and requests that colour's textures, and the map layers
 * change when a destroyed vent of the entered colour leaves. Setup fills the particle list before
 * the vent is first placed, and creates the model and palette that update() uses right after the
 * state call.
 */
#include "guest/stage_objects/effect_burst_enemy.h"

#include "guest/display/model_instance_b.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_objects/burst_afterglow.h"
#include "guest/stage_objects/burst_particle.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kSetup{0x80241578}, kActive{0x80241584}, kDestroyed{0x80241590};

constexpr Constant<f32> kZero{0x8039C908}, kUnit{0x8039C930}, kHitPoints{0x8039C90C}, kWeight{0x8039C934};
constexpr Constant<f32> kModelScale{0x8039C920}, kMirroredScale{0x8039C92C};
constexpr Constant<f32> kHangingCentre{0x8039C910}, kStandingCentre{0x8039C914};
constexpr Constant<f32> kLeftEnd{0x8039C940};
constexpr Constant<f32> kExplosionDistance{0x8039C910}, kFullCircle{0x8039C954};

constexpr ImageRect kGreyImage{2, 0, 48, 24, 24, 12, 24, 0}, kRedImage{2, 24, 48, 24, 24, 12, 24, 0};
constexpr s32 kDrawKey = 16;
constexpr s32 kFirstPalette = 64;
constexpr u32 kFramesBefore = 128;  // it has spouted for so long when it appears

// What the map's layers change to, one after the other
constexpr u32 kFirstSlot = 12;
constexpr Text kGreyTextures[] = {{0x802415D8}, {0x802415EC}, {0x80241600}};
constexpr Text kRedTextures[] = {{0x8024159C}, {0x802415B0}, {0x802415C4}};
constexpr u32 kLayerSlots[] = {12, 12, 12, 13, 13, 14};
constexpr u32 kFadeFrames = 60;

}  // namespace

GUEST_FUNCTION(80065380, EffectBurstEnemy::construct)
void EffectBurstEnemy::construct(PlayStage* owner_, const Vec2& place, s32 hangs_, const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    explosion_delay = 0;
    hangs = u8(hangs_);
    // The shift binds before the mask, so this is bit 8: flags of 0x100 give 1, 0x200 gives 0.
    is_red = record->flags >> 8 & 1;
    has_requested_textures = was_lost_first = shows_particles = 0;
    hit_points = kHitPoints;
    state_function = kSetup;
}

GUEST_FUNCTION(80065450, EffectBurstEnemy::centre)
Vec2 EffectBurstEnemy::centre() { return position + Vec2{kZero, hangs ? kHangingCentre : kStandingCentre}; }

s32 EffectBurstEnemy::event_bit() { return is_red ? PlayStage::kRedVentLost : PlayStage::kGreyVentLost; }

GUEST_FUNCTION(800654D0, EffectBurstEnemy::update)
void EffectBurstEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    state_function.call(this);
    model->set_position(position);
    model->set_palette(palette->current_palette());
}

GUEST_FUNCTION(80065560, EffectBurstEnemy::state_setup)
void EffectBurstEnemy::state_setup() {
    particles = make_parallel_list(0);
    children.append(particles);
    // All 128 rounds run within one frame, so the vent appears with its cloud already in the air.
    // With one particle in four rounds, that makes about 32 of them.
    for ([[maybe_unused]] u32 i : times(kFramesBefore)) {
        spout();
        particles->tick();
    }
    shows_particles = 1;

    model = create<ModelInstanceB>(is_red ? kRedImage : kGreyImage);
    model->set_scale(kModelScale, hangs ? kMirroredScale : kModelScale);
    model->set_key(kDrawKey);
    children.append(model);
    palette = create<PaletteCycle>(kFirstPalette, kUnit);
    children.append(palette);
    set_weight(kWeight);
    // Until the scenery has changed, a new vent erases an earlier loss of its own colour.
    // Afterwards the bits stay, so the choice is kept.
    if (!(owner->event_word & PlayStage::kSceneryChanged)) owner->event_word &= ~event_bit();
    state_function = kActive;
}

// In one frame of four.
void EffectBurstEnemy::spout() {
    if ((random_generator->next_u32() & 3) != 0) return;
    // From 192 to 255. A shade of 200 gives 200, 0, 0 for red and 200, 200, 200 for grey.
    u8 shade = u8(192 + (random_generator->next_u32() & 63));
    u8 other = is_red ? 0 : shade;
    particles->append(create<BurstParticle>(this, Rgba{shade, other, other, 255}));
}

GUEST_FUNCTION(800659B0, EffectBurstEnemy::state_active)
void EffectBurstEnemy::state_active() {
    // The hit is tested before the left end, so a vent shot in its last frame still counts as lost
    // and goes through lose().
    if (take_hit()) return lose();
    if (position.x < kLeftEnd) return finish();
    spout();
    add_hit_boxes(Rect::around(floored(centre()), 24, 24), kUnit);
}

void EffectBurstEnemy::lose() {
    // Either colour's bit, or a change already made, keeps later vents from entering theirs. They
    // still give the score and the explosions.
    if (!(owner->event_word & (PlayStage::kRedVentLost | PlayStage::kGreyVentLost | PlayStage::kSceneryChanged))) {
        was_lost_first = 1;
        owner->event_word |= event_bit();
    }
    sound_interface->play_sound(kSoundSolidLost);
    owner->add_score(0, 500);
    state_function = kDestroyed;
}

GUEST_FUNCTION(80065DC0, EffectBurstEnemy::state_destroyed)
void EffectBurstEnemy::state_destroyed() {
    // Requested once, in the first frame after the loss. The layers change at the left end, so the
    // request comes well ahead of their use as long as the vent was lost further in.
    if (was_lost_first && !has_requested_textures) request_textures();
    if (position.x < kLeftEnd) {
        if (owner->event_word & event_bit()) change_layers();
        return finish();
    }
    if (explosion_delay != 0) --explosion_delay;
    else add_explosion();
}

void EffectBurstEnemy::request_textures() {
    has_requested_textures = 1;
    u32 slot = kFirstSlot;
    // The three paths go to slots 12, 13 and 14, the same numbers that kLayerSlots refers to.
    for (const Text& path : is_red ? kRedTextures : kGreyTextures) owner->request_texture(slot++, path);
}

// Some stages have fewer layers.
void EffectBurstEnemy::change_layers() {
    owner->push_effect(create<BurstAfterglow>(this));
    s32 delay = 0;
    for (u32 i = 0; i < std::size(kLayerSlots); ++i) {
        // The delay grows even where a layer is missing, so each layer keeps its own time: the
        // first starts after 30 frames, the fourth after 120, the sixth after 180, whatever lies
        // between.
        delay += 30;
        if (TileLayer* layer = owner->stage_map()->layer(i)) layer->set_texture(kLayerSlots[i], kFadeFrames, delay);
    }
    // From now on setup keeps the colour bits and lose() enters no new ones.
    owner->event_word |= PlayStage::kSceneryChanged;
}

void EffectBurstEnemy::add_explosion() {
    // From 0 to 5, and the frame that reads 0 makes the next explosion, so they follow each other
    // at 1 to 6 frames.
    explosion_delay = s32(random_generator->next_u32() % 6);
    s32 puff = s32(random_generator->next_u32() & 1);
    f32 distance = random_generator->next_float(kZero, kExplosionDistance);
    f32 direction = random_generator->next_float(kZero, kFullCircle);
    // A random distance is turned by a random angle, which scatters the explosions over a disc. As
    // the distance is drawn evenly, they lie closer together near the centre.
    Vec2 place = centre() + turned({kZero, distance}, direction);
    children.prepend(make_explosion(owner, place, kFirstPuff + puff, kUnit, kModelScale));
}

GUEST_FUNCTION(80066A60, SimpleObject::destroy)
GUEST_FUNCTION(80066B00, pair_static_init<0x8039A7C0, 0x8039C918, 0x8039C908>)
