/*
 * Turns a trigger pull by the player or one of its options into shots, bombs and missiles. The
 * list's type selects a handler address from a table, and that address picks the case. Each shot
 * of a volley is asked for separately with can_fire(), while a missile salvo is asked for once.
 * New objects go into the list that was passed in, and the ship alone makes a sound, at most one
 * for each call from here.
 */
#include "guest/kernel/runtime_library.h"
#include "guest/object_framework/angles.h"
#include "guest/player/player_data.h"
#include "guest/player_shots/player_bomb.h"
#include "guest/player_shots/player_missile.h"
#include "guest/player_shots/player_shot_a.h"
#include "guest/player_shots/player_shot_b.h"
#include "guest/player_shots/player_shot_c.h"
#include "guest/player_shots/player_shot_d.h"
#include "guest/player_shots/player_shot_e.h"
#include "guest/player_shots/player_shot_f.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039BA48};
constexpr Constant<f32> kShipMuzzle{0x8039BA88}, kOptionMuzzle{0x8039BAB0};  // how far it is from the firer's middle
// kBelow reads the same stored value as kOptionMuzzle.
constexpr Constant<f32> kBelow{0x8039BAB0}, kAbove{0x8039BAC4}, kOptionFlashShift{0x8039BAC8};
constexpr Constant<f32> kDiagonal{0x8039BAB4}, kDownwards{0x8039BABC}, kUpwards{0x8039BAC0};
constexpr Constant<f32> kPlainFactor{0x8039BA54}, kFastFactor{0x8039BAB8};
// The same stored values as kSinkingBank and kRisingBank of the ship, so a change there moves the
// missiles too.
constexpr Constant<f32> kMissileBelow{0x8039BA70}, kMissileAbove{0x8039BA68};

// The code that each type of weapon leads to.
constexpr Table<be_u32> kShotHandlers{0x8023E7A4}, kMissileHandlers{0x8023E7F4};

constexpr u32 kSilence = 0;

u8 is_quiet(PlayStage* stage) { return stage->silent_items; }

Vec2 vec2_negate(const Vec2* v) { return -*v; }

// Options make none.
void play_firing_sound(PlayStage* stage, SimpleObject* firer, u32 sound) {
    // The cast fails for an option, which keeps it silent.
    if (sound != kSilence && cast<PlayerObject>(firer)) play_player_sound(stage, sound);
}

// One pull of the trigger. The last shot that its list allows gives the sound.
struct Volley {
    PlayStage* stage;
    ShotList* list;
    SimpleObject* firer;
    Vec2 place;
    u32 sound = kSilence;

    template<class Shot, class... A> void fire(u32 kind, u32 sound_, const A&... arguments) {
        // A refused shot is left out alone: if the forward one is still flying, the diagonal one
        // of the same volley can start.
        if (!list->can_fire(kind)) return;
        list->add(create<Shot>(stage, arguments...));
        // Set on success only, and by the last one to succeed, so a volley refused as a whole
        // stays silent.
        sound = sound_;
    }
    void bullet(ShotKind::Type direction, const Vec2& offset, const Vec2& velocity, u32 sound_ = kSoundBackShot,
                const Vec2& flash_shift = {kZero, kZero}) {
        // direction serves twice: can_fire() counts by it, and the shot gets it.
        fire<PlayerShotA>(direction, sound_, firer, place + offset, velocity, direction, flash_shift);
    }
};

}  // namespace

GUEST_FUNCTION(80025CD0, turned)
GUEST_FUNCTION(80025E00, is_quiet)
GUEST_FUNCTION(80025E10, vec2_negate)
GUEST_FUNCTION(80026450, fires_while_held)
GUEST_FUNCTION(80024050, PlayerObject::shot_type)
GUEST_FUNCTION(80024070, PlayerObject::missile_type)

void play_player_sound(PlayStage* stage, u32 sound) {
    if (!is_quiet(stage)) sound_interface->play_sound(sound);
}

void PlayerObject::set_shots(u32 type) {
    shot_list->set_kind(type);
    if (option_chain) option_chain->set_shots(type);
}

void PlayerObject::set_missiles(u32 type) {
    missile_list->set_kind(type);
    if (option_chain) option_chain->set_missiles(type);
}

GUEST_FUNCTION(80024E40, PlayerObject::fire)
void PlayerObject::fire(PlayStage* stage, ShotList* list, const Vec2& place, SimpleObject* firer) {
    u32 type = list->type;
    // Guards the table: a type from kTypes on would read past its end.
    if (type >= ShotKind::kTypes) return;
    Volley volley{stage, list, firer, place};
    // An option is a TreeObject, the ship is not.
    bool is_option = cast<TreeObject>(firer);
    // muzzle depends on the firer, ship_muzzle does not. In the three-way case an option fires
    // forward from its own distance but backward from the ship's.
    Vec2 muzzle{is_option ? kOptionMuzzle : kShipMuzzle, kZero}, ship_muzzle{kShipMuzzle, kZero};
    Vec2 below{kZero, kBelow}, above{kZero, kAbove};
    // A plain type and its fast one share a handler; the factor alone tells them apart. In the
    // kFastDiagonal case, the plain type gets kPlainFactor.
    auto faster = [type](u32 fast_type) { return shot_velocity * (type == fast_type ? kFastFactor : kPlainFactor); };

    switch (u32 handler = kShotHandlers[type]) {
    case 0x80024F28: volley.bullet(ShotKind::kForward, muzzle, shot_velocity, kSoundShot); break;
    case 0x80024FF4:
        volley.bullet(ShotKind::kForward, muzzle, shot_velocity);
        volley.bullet(ShotKind::kDiagonal, {kZero, kZero}, turned(shot_velocity, kDiagonal));
        volley.bullet(ShotKind::kBackward, -ship_muzzle, -shot_velocity);
        break;
    case 0x80025268:
        volley.bullet(ShotKind::kForward, muzzle, faster(ShotKind::kFastDiagonal));
        volley.bullet(ShotKind::kDiagonal, {kZero, kZero}, turned(faster(ShotKind::kFastDiagonal), kDiagonal));
        break;
    case 0x8002544C:
        volley.bullet(ShotKind::kForward, muzzle, faster(ShotKind::kFastBackward));
        volley.bullet(ShotKind::kBackward, -muzzle, -faster(ShotKind::kFastBackward));
        break;
    case 0x800257B4:
        volley.bullet(ShotKind::kForward, ship_muzzle, faster(ShotKind::kFastUpward));
        volley.bullet(ShotKind::kUpward, above, turned(faster(ShotKind::kFastUpward), kUpwards));
        break;
    case 0x80025618:
        volley.bullet(ShotKind::kDownward, below, turned(faster(ShotKind::kFastDownward), kDownwards));
        volley.bullet(ShotKind::kUpward, above, turned(faster(ShotKind::kFastDownward), kUpwards));
        break;
    case 0x80025970:
        // Both waves ask as kWave; the last argument makes the strong one.
        volley.fire<PlayerShotC>(ShotKind::kWave, kSoundBackShot, place, shot_velocity, type == ShotKind::kStrongWave);
        break;
    case 0x80025A04:
        volley.fire<PlayerShotD>(type, kSoundBackShot, place, shot_velocity, type == ShotKind::kLargeBall);
        break;
    case 0x80025A98:
        volley.fire<PlayerShotE>(type, kSoundBackShot, place, shot_velocity, type == ShotKind::kHighWall);
        break;
    case 0x80025B2C:
        // The bullet comes first, so the laser sound wins if both start. With a strip still out, a
        // bullet alone gives kSoundShot.
        volley.bullet(ShotKind::kForward, ship_muzzle, shot_velocity, kSoundShot,
                      {is_option ? kOptionFlashShift : kZero, kZero});
        volley.fire<PlayerShotF>(type, kSoundLaser, place, type == ShotKind::kGrowingStrip);
        break;
    case 0x80024EC0:
        // can_fire() wants no beam in flight, so holding the button neither starts a second one
        // nor repeats the sound.
        volley.fire<PlayerShotB>(ShotKind::kBeam, type == ShotKind::kWideBeam ? kSoundWideLaser : kSoundLaser, firer,
                                 type == ShotKind::kBeam ? PlayerShotB::kThin : PlayerShotB::kWide);
        break;
    // Other handlers get the stage alone; volley.sound stays kSilence.
    default: call_address<void, void*>(handler, stage);
    }
    play_firing_sound(stage, firer, volley.sound);
}

// Each handler has two ways in; the one before it is that of the better missiles.
GUEST_FUNCTION(80025E40, PlayerObject::launch_missile)
void PlayerObject::launch_missile(PlayStage* stage, MissileList* list, const Vec2&, SimpleObject* firer) {
    if (list->type >= MissileKind::kTypes) return;
    Vec2 below = firer->position + Vec2{kZero, kMissileBelow}, above = firer->position + Vec2{kZero, kMissileAbove};
    s32 upgraded = 0;
    // Captures by reference, so it sees the value of upgraded that the case has set.
    auto launch = [&](const Vec2& place, u8 upwards, u8 bursts, u8 flight) {
        list->add(create<PlayerMissile>(stage, place, upwards, bursts, upgraded, flight));
    };

    switch (u32 handler = kMissileHandlers[list->type]) {
    // Sets the flag and falls into the plain case, so both grades launch alike.
    case 0x80025E90: upgraded = 1; [[fallthrough]];
    case 0x80025E94:
        if (!list->can_launch(MissileKind::kMissile)) return;
        launch(below, 0, 0, PlayerMissile::kAlongGround);
        break;
    case 0x80025F28: upgraded = 1; [[fallthrough]];
    case 0x80025F2C:
        // Asked once for the pair, because can_launch() wants no missile in flight: asked again,
        // it could refuse the second. Refusal also skips the sound.
        if (!list->can_launch(MissileKind::kMissile)) return;
        launch(below, 0, 0, PlayerMissile::kDropping);
        launch(below, 1, 0, PlayerMissile::kDropping);
        break;
    case 0x80026038: upgraded = 1; [[fallthrough]];
    case 0x8002603C:
        if (!list->can_launch(MissileKind::kMissile)) return;
        launch(below, 0, 0, PlayerMissile::kAlongGround);
        launch(above, 1, 0, PlayerMissile::kAlongGround);
        break;
    case 0x80026148: upgraded = 1; [[fallthrough]];
    case 0x8002614C:
        if (!list->can_launch(MissileKind::kBomb)) return;
        list->add(create<PlayerBomb>(stage, below, upgraded));
        break;
    case 0x800261D4: upgraded = 1; [[fallthrough]];
    case 0x800261D8:
        if (!list->can_launch(MissileKind::kBurstingMissile)) return;
        launch(below, 0, 1, PlayerMissile::kAlongGround);
        break;
    // Leaves before the sound, as nothing was launched.
    case 0x80026268: return;
    default: return call_address<void, void*>(handler, stage);
    }
    play_firing_sound(stage, firer, kSoundMissile);
}
