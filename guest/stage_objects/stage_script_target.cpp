/*
 * Drives a target through a fixed fight by means of state_function and phase. setup() builds the
 * model and the light list; run() stops the stage, makes ten lights and sends them one at a time,
 * voiding hits meanwhile; exposed() takes damage until the target is destroyed or time is up;
 * finale() explodes, fades to white and gives the stage a speed again. A light sits in idle_lights
 * until it is sent, and notify_node_done lets the next one go.
 */
#include "guest/stage_objects/stage_script_target.h"

#include "guest/display/draw_actions.h"
#include "guest/display/rect_object.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/tree_object.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/chained_stage_object.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"
#include "guest/stage_runtime/stage_script.h"

namespace {

constexpr Constant<f32> kZero{0x8039BE00}, kUnit{0x8039BE08}, kModelScale{0x8039BE0C}, kWeight{0x8039BE10};
constexpr Constant<f32> kHitPoints{0x8039BE04}, kStopX{0x8039BE14};
constexpr Constant<Member> kSetup{0x8023F468}, kRun{0x8023F474}, kExposed{0x8023F480}, kFinale{0x8023F4C0};

constexpr Text kTexture{0x8023F48C};
constexpr u32 kTextureSlot = 5;
constexpr s32 kAnimation = 198, kDrawKey = 16;

// Where lights appear, and which way they fly
constexpr Constant<f32> kFarthestLeft{0x8039BE18}, kFarthestRight{0x8039BE1C};
constexpr Constant<f32> kBottom{0x8039BE24}, kTop{0x8039BE20}, kUpwards{0x8039BE00}, kDownwards{0x8039BE28};
constexpr Constant<f32> kMostLeftTurn{0x8039BE2C}, kMostRightTurn{0x8039BE20};

// Those that can be sent for an option
constexpr Constant<f32> kForward{0x8039BE34}, kLeastDistance{0x8039BE30};
constexpr Constant<f32> kLeastAngle{0x8039BE44}, kMostAngle{0x8039BE48};
constexpr u32 kLongestSearch = 120;

constexpr s32 kExposedFrames = 1200, kPoints = 5000;

// The end
constexpr Constant<f32> kShake{0x8039BE4C}, kFadeExponent{0x8039BE0C}, kSpeedAfterwards{0x8039BE08};
constexpr Constant<f32> kHighest{0x8039BE50}, kLowest{0x8039BE54}, kLeftmost{0x8039BE58}, kRightmost{0x8039BE18};
constexpr s32 kFadeFrames = 120;

}  // namespace

GUEST_FUNCTION(80037050, StageScriptTarget::construct)
void StageScriptTarget::construct(PlayStage* owner_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    wait_frames = 0;
    node_done = untouchable = 0;
    search_frames = 0;
    hit_points = kHitPoints;
    state_function = kSetup;
}

GUEST_FUNCTION(80038450, StageScriptTarget::destroy)
void* StageScriptTarget::destroy(s32 flag) {
    idle_lights.destroy(-1);
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(80037110, StageScriptTarget::update)
void StageScriptTarget::update() {
    update_base();
    owner->apply_scroll(position);
    // Runs before the model is placed because the first call is setup(), which creates it.
    // finale() can also set untouchable here and so drop the hit boxes in the same frame.
    state_function.call(this);
    model->set_position(position);
    if (untouchable) return;
    Vec2i place = floored(position);
    add_hit_box(kAttack, Rect{-72, -136, 72, 136} + place, kUnit);
    // Two overlapping boxes, 80 by 80 and 112 by 44, make a rough cross well inside the 144 by 272
    // attack box.
    add_hit_box(kTarget, Rect{-40, -56, 40, 24} + place, kUnit);
    add_hit_box(kTarget, Rect{-56, -32, 56, 12} + place, kUnit);
}

GUEST_FUNCTION(80037450, StageScriptTarget::setup)
void StageScriptTarget::setup() {
    model = add_model({kTextureSlot, kAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    set_weight(kWeight);
    lights = make_parallel_list(0);
    children.append(lights);
    state_function = kRun;
}

GUEST_FUNCTION(80037590, StageScriptTarget::run)
void StageScriptTarget::run() {
    if (was_hit()) {
        // Cleared so that no hit from this part of the fight is left for exposed(), which passes
        // hit_strength on as damage. It stands before the wait, so hits are voided during pauses
        // too.
        hit_strength = kZero;
        sound_interface->play_sound(kSoundBlocked);
    }
    if (wait_frames != 0) {
        --wait_frames;
        return;
    }
    switch (phase) {
    case kLoading:
        owner->request_texture(kTextureSlot, kTexture);
        phase = kComing;
        return;
    case kComing:
        if (position.x < kStopX) stop_stage();
        return;
    case kBeforeLight:
        // 10 to 19 frames of waiting; with one call for each of the two phases, lights come 12 to
        // 21 frames apart.
        wait_frames = s32(random_generator->next_u32() % 10 + 10);
        phase = kLight;
        return;
    case kLight:
        add_light();
        phase = --lights_to_come == 0 ? kSending : kBeforeLight;
        if (phase == kSending) wait_frames = 60;
        return;
    case kSending: return send_light();
    case kSnatching:
        if (!node_done) return;
        // Used up here, or the next light sent for an option would count as done at once.
        node_done = 0;
        phase = kSending;
        return;
    case kAllSent:
        exposed_frames = 0;
        phase = kOver;
        state_function = kExposed;
    }
}

void StageScriptTarget::stop_stage() {
    owner->script->release_pending_node();
    owner->stage_map()->set_speed(0, kZero);
    lights_to_come = 10;
    sound_interface->play_sound(kSoundTargetStops);
    phase = kBeforeLight;
}

void StageScriptTarget::add_light() {
    bool from_top = random_generator->next_u32() & 1;
    f32 x = random_generator->next_float(kFarthestLeft, kFarthestRight);
    f32 turn = random_generator->next_float(kMostLeftTurn, kMostRightTurn);
    f32 heading = (from_top ? kDownwards : kUpwards) + turn;
    auto* light = create<ChainedStageObject>(this, owner, Vec2{x, from_top ? kTop : kBottom}, heading);
    // Held twice: idle_lights is for choosing which one to send, while lights still holds it after
    // it is erased there.
    idle_lights.push_back(light);
    lights->append(light);
}

// Without options to snatch, the lights just leave.
void StageScriptTarget::send_light() {
    if (idle_lights.empty()) {
        phase = kAllSent;
        return;
    }
    TreeObject* last = nullptr;
    // Walks to the end of the chain, so the last option goes first; without options, last stays
    // null.
    for (TreeObject* option : chain(owner->player()->option_chain)) last = option;
    if (last) send_for_option(last);
    else send_away();
}

void StageScriptTarget::send_away() {
    u32 index = random_generator->next_u32() % idle_lights.size();
    // The command has to precede erase(), after which index no longer means this light. The modulo
    // needs a non-empty vector, which send_light() has checked.
    idle_lights[index]->set_command(1);
    idle_lights.erase(index);
    if (idle_lights.empty()) phase = kAllSent;
    else wait_frames = 10;
}

void StageScriptTarget::send_for_option(TreeObject* option) {
    // Tried once per frame while no light fits. From the 120th try on, the first idle light is
    // taken wherever it is.
    bool any = ++search_frames >= kLongestSearch;
    for (u32 i : times(idle_lights.size())) {
        ChainedStageObject* light = idle_lights[i];
        if (!any && !is_well_placed(light)) continue;
        idle_lights.erase(i);
        light->start(option);
        search_frames = 0;
        phase = kSnatching;
        return;
    }
}

bool StageScriptTarget::is_well_placed(ChainedStageObject* light) {
    PlayerObject* player = owner->player();
    if (!(length(player->get_position() - light->get_position()) > kLeastDistance)) return false;
    // Compares the light's heading with the direction to the player; the angle between them has to
    // lie from kLeastAngle to kMostAngle, both included.
    Vec2 way = turned({kZero, kForward}, light->heading);
    Vec2 to_player = turned({kZero, kForward}, light->angle_to(player));
    f32 angle = angle_between_directions(this, way, to_player);
    return angle >= kLeastAngle && angle <= kMostAngle;
}

GUEST_FUNCTION(80038020, StageScriptTarget::exposed)
void StageScriptTarget::exposed() {
    // When time is up the end comes even without a hit, but only destruction gives points.
    bool late = ++exposed_frames >= kExposedFrames;
    if (!was_hit() && !late) return;
    if (was_hit()) sound_interface->play_sound(kSoundTargetHit);
    bool destroyed = take_damage(hit_strength);
    hit_strength = kZero;
    if (!destroyed && !late) return;

    sound_interface->play_sound(kSoundTargetLost);
    sound_interface->play_sound(kSoundTargetFades);
    if (destroyed) owner->add_score(0, kPoints);
    owner->start_shake(kShake, kZero);
    phase = kHit;
    state_function = kFinale;
}

GUEST_FUNCTION(80038150, StageScriptTarget::finale)
void StageScriptTarget::finale() {
    add_explosions();
    switch (phase) {
    case kHit:
        untouchable = 1;
        frames_to_fade = 120;
        phase = kExploding;
        [[fallthrough]];
    case kExploding:
        // The count begins in the kHit call: it goes from 120 to 119 there, and the fade starts in
        // the 120th call.
        if (--frames_to_fade == 0) begin_fade();
        return;
    case kFading:
        if (!fades->empty()) return;
        owner->stop_shake();
        owner->stage_map()->clear_grid();
        owner->stage_map()->set_speed(0, kSpeedAfterwards);
        phase = kGone;
    }
}

void StageScriptTarget::add_explosions() {
    // One random number decides all three puffs, a bit each: low bits 101 give puffs 0 and 2.
    u32 chances = random_generator->next_u32();
    for (s32 puff = 0; puff < 3; ++puff) {
        if (!(chances >> puff & 1)) continue;
        f32 y = random_generator->next_float(kHighest, kLowest);
        f32 x = random_generator->next_float(kLeftmost, kRightmost);
        owner->spawn_effect(6, kFirstPuff + puff, position + Vec2{x, y});
    }
}

// The white stays: the stage ends behind it.
void StageScriptTarget::begin_fade() {
    owner->stage_map()->clear_grid();
    fades = make_parallel_list(0);
    children.append(fades);
    auto* white = create<RectObject>(Vec2i{0, 0}, Vec2i{640, 480}, Rgba(0xFFFFFF00), &current_draw_buffer_large);
    children.append(white);
    // Only the tween is in fades; the rectangle is a child of this object. So the list can run
    // empty, which finale() waits for, while the white remains.
    fades->append(make_colour_tween(white, white->get_colour(), 0xFFFFFFFF, kFadeFrames, kFadeExponent));
    phase = kFading;
}

GUEST_FUNCTION(80038440, StageScriptTarget::notify_node_done)
GUEST_FUNCTION(800384F0, pair_static_init<0x8039A6D8, 0x8039BE5C, 0x8039BE00>)
