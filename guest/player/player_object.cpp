/*
 * Flies the player's ship as a small state machine: update() runs the current state, then moves
 * the models to the position that it left behind. A life starts in state_restart(), which strips
 * the equipment and resets the gauge, and goes on in state_play(). There, being hit, steering,
 * options, the exit, weapons, picture and hit boxes come in that order, and loss or exit ends the
 * frame early. PlayerSharedState is counted, so that shields can still use it after the ship is
 * gone.
 */
#include "guest/player/player_object.h"

#include "guest/data/game_params.h"
#include "guest/data/palette_manager.h"
#include "guest/display/model_instance_b.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/object_framework/approach.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/player/player_data.h"
#include "guest/player_shots/player_shot_g.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039BA48};
constexpr Constant<f32> kStartX{0x8039BA4C}, kStartY{0x8039BA50};
constexpr Constant<f32> kModelSpeed{0x8039BA54}, kModelScale{0x8039BA58}, kRearDistance{0x8039BA5C};

// Some of these names read one stored value: kBaseSpeed that of kModelScale, kExitWidth that of
// kLeftEnd, kExitHeight that of kMargin, kHitStrength that of kModelSpeed. Changing one changes
// its twin.
constexpr Constant<f32> kBaseSpeed{0x8039BA58};
constexpr Constant<f32> kRisingBank{0x8039BA68}, kSinkingBank{0x8039BA70}, kBankPerSpeed{0x8039BA6C};
constexpr Constant<f32> kLevelStep{0x8039BA74}, kRestStep{0x8039BA8C};
constexpr Constant<f32> kRightEnd{0x8039BA78}, kLeftEnd{0x8039BA7C};
constexpr Constant<f32> kFirstStageBottom{0x8039BA80}, kFirstStageTop{0x8039BA84}, kMargin{0x8039BA88};
constexpr Constant<f32> kExitWidth{0x8039BA7C}, kExitHeight{0x8039BA88};  // on either side

constexpr Constant<f32> kGlowFrames{0x8039BA90}, kFirstGlow{0x8039BAA0}, kSecondGlow{0x8039BAA4};
constexpr Constant<f64> kGlowExponent{0x8039BA98};
constexpr Constant<f32> kHitStrength{0x8039BA54};

constexpr Constant<Member> kRestart{0x8023E768}, kPlay{0x8023E774}, kIdle{0x8023E780}, kAppear{0x8023E78C};
constexpr Constant<Member> kPlayAgain{0x8023E798};

constexpr Table<be_u32> kDirectionOfButtons{0x80230698};  // others than a Direction: they cancel each other out

constexpr s32 kKey = 21, kFlashKey = 20, kLeavingKey = 5;
constexpr s32 kRearAnimation = 49;
constexpr s32 kGraceFrames = 60;
constexpr u32 kGlowPalette = 323, kGlowColour = 15, kGlowPeriod = 120;

LockedList* add_list(LockedList& owner) {
    auto* list = make_parallel_list(0);
    owner.append(list);
    return list;
}

f32 glow_curve(u32 frame) { return f32(std::pow(f64(f32(frame) / kGlowFrames), f64(kGlowExponent))); }

}  // namespace

GUEST_FUNCTION(80023650, PlayerObject::construct)
void PlayerObject::construct(s32 score_slot_, PlayStage* owner_, u32) {
    SimpleObject::construct(owner_, {kZero, kZero}, {kZero, kZero});
    vtable = kTable;
    trail.construct({kZero, kZero});
    score_slot = score_slot_;
    shared_state = static_cast<PlayerSharedState*>(game_new(sizeof(PlayerSharedState)));
    // The ship counts as the first holder, each shield as one more. With one shield that makes 2:
    // if the ship goes first, release() leaves 1, and the shield's release() deletes the block.
    shared_state->holders = 1;
    controls = owner->controls;
    position = {kStartX, kStartY};
    owner->gauge_row->clear_selection();

    action_list = add_list(children);
    rear_model = add_model({0, kRearAnimation, kLoop, kModelSpeed, kModelScale, kKey});
    rear_model->set_tint_source(owner);
    shot_list = create<ShotList>();
    children.append(shot_list);
    missile_list = create<MissileList>();
    children.append(missile_list);
    side_list = add_list(children);
    flash_model = create<ModelInstance>(0);
    flash_model->set_scale(kModelScale);
    flash_model->set_key(kFlashKey);
    flash_model->hide();
    children.append(flash_model);
    body_list = add_list(children);
    // Needs body_list, to which it appends the new body, so it can't come earlier.
    change_ship(game_params->ship_kind);
    state_function = kRestart;
}

GUEST_FUNCTION(80023AF0, PlayerObject::destroy)
void* PlayerObject::destroy(s32 flag) {
    shared_state->release();
    spare_vector.destroy(-1);
    return SimpleObject::destroy(flag);
}

// Kinds of 5 and above become 0. The old body is told to finish, while the pointer moves to the
// new one at once, so later calls reach the new one alone.
GUEST_FUNCTION(80023BB0, PlayerObject::change_ship)
void PlayerObject::change_ship(u32 kind) {
    ship_kind = known_ship_kind(kind);
    if (body) body->finish();
    body = create<ModelInstanceB>(ship_cells[0]);
    body->set_scale(kModelScale);
    body->set_key(kKey);
    body_list->append(body);
}

GUEST_FUNCTION(80023CA0, PlayerObject::update)
void PlayerObject::update() {
    state_function.call(this);
    rear_model->set_position(position - Vec2{kRearDistance, kZero});
    flash_model->set_position(position);
    body->set_position(position);
}

// A new life, or a new game. Who had chosen something on the gauge begins with its first slot.
GUEST_FUNCTION(80023D80, PlayerObject::state_restart)
void PlayerObject::state_restart() {
    lose_options();
    bank = kZero;
    trail.construct(position);

    GaugeRow* gauge = owner->gauge_row;
    // Asked before clear_selection(), which wipes the answer.
    bool had_selection = gauge->selected_item() != 0;
    gauge->clear_selection();
    gauge->restore_items();
    if (had_selection) gauge->select_next();
    gauge->clear_mask();

    invulnerable_frames = 0;
    glow_counter = 0;
    lose_equipment();
    state_function = kPlay;
}

GUEST_FUNCTION(80023F60, PlayerObject::lose_options)
void PlayerObject::lose_options() {
    if (option_chain) option_chain->finish_tree();
    option_chain = nullptr;
}

GUEST_FUNCTION(80023FB0, PlayerObject::lose_equipment)
void PlayerObject::lose_equipment() {
    speed_level = 0;
    set_shots(0);
    set_missiles(0);
    side_list->clear();
    // Must fall together with the shields: while it is set, the ship has no hull box and ignores
    // the ground.
    shield_active = 0;
    lose_options();
}

GUEST_FUNCTION(80024090, PlayerObject::speed)
f32 PlayerObject::speed() { return f32(speed_level) + kBaseSpeed; }

GUEST_FUNCTION(800240C0, PlayerObject::state_play)
void PlayerObject::state_play() {
    if (was_hit() || touches_ground()) {
        sound_interface->play_sound(kSoundPlayerLost);
        // Cleared, or the same hit would count again in the next frame.
        hit_strength = kZero;
        if (!game_params->survive_hits) return be_lost();
        // With survive_hits the ship flies on: for 60 frames it has no hull box and ignores the
        // ground.
        invulnerable_frames = kGraceFrames;
    }
    steer();
    // After steering, so that the trail and the options get this frame's position.
    trail.push(position);
    if (option_chain) option_chain->update_chain(position + option_offset);
    if (reaches_exit()) return leave();
    use_weapons();
    show_body();
    add_hit_boxes();
}

bool PlayerObject::touches_ground() {
    if (invulnerable_frames != 0 || shield_active) return false;
    for (s32 x : {-10, 0, 10})
        if (terrain_hit({x, 0})) return true;
    return false;
}

// The models are hidden, not deleted, because update() goes on placing them while the ship idles.
void PlayerObject::be_lost() {
    rear_model->hide();
    body->hide();
    owner->player_lost = 1;
    side_list->clear();
    state_function = kIdle;
}

void PlayerObject::steer() {
    u32 held = controls->held;
    // The four buttons make an index from 0 to 15: up with right is 8 + 1 = 9. Up with down, 12,
    // has its own entry as well.
    u32 direction = kDirectionOfButtons[(held & kUpButton ? 8 : 0) | (held & kDownButton ? 4 : 0) |
                                        (held & kLeftButton ? 2 : 0) | (held & kRightButton ? 1 : 0)];
    f32 distance = f32(to_u32(speed()));
    // Entries from kDirections on have no vector, so the ship stays where it is.
    if (direction < kDirections) position += direction_vectors[direction] * distance;
    lean(direction, distance);

    if (position.x > kRightEnd) position.x = kRightEnd;
    else if (position.x < kLeftEnd) position.x = kLeftEnd;
    // x is limited in any case, y only where the stage has bounds. y grows downwards, so top is
    // the smaller limit.
    if (owner->has_no_scroll_bounds()) return;
    bool first_stage = owner->stage == 1;
    f32 top = f32(owner->view_top) + (first_stage ? kFirstStageTop : kMargin);
    f32 bottom = f32(owner->view_bottom) - (first_stage ? kFirstStageBottom : kMargin);
    if (position.y > bottom) position.y = bottom;
    else if (position.y < top) position.y = top;
}

// Up and down tilt by a step that grows with the speed, so a faster ship leans sooner. Left and
// right level it by kLevelStep; no direction, or buttons that cancel out, by kRestStep.
void PlayerObject::lean(u32 direction, f32 distance) {
    switch (direction) {
    case kUp:
    case kUpRight:
    case kUpLeft: approach_float(bank, kRisingBank, distance * kBankPerSpeed); break;
    case kDown:
    case kDownRight:
    case kDownLeft: approach_float(bank, kSinkingBank, distance * kBankPerSpeed); break;
    case kLeft:
    case kRight: approach_float(bank, kZero, kLevelStep); break;
    default: approach_float(bank, kZero, kRestStep);
    }
}

bool PlayerObject::reaches_exit() {
    if (!owner->has_target_point) return false;
    Vec2 distance = centre() - owner->target_point;
    return std::abs(distance.x) <= kExitWidth && std::abs(distance.y) <= kExitHeight;
}

void PlayerObject::leave() {
    children.append(create<PlayerShotG>(owner, 1));
    rear_model->set_key(kLeavingKey);
    body->set_key(kLeavingKey);
    shared_state->is_leaving = 1;
    owner->end_requested = 1;
    state_function = kAppear;
}

void PlayerObject::use_weapons() {
    u32 held = controls->held, pressed = controls->pressed();
    // A new press asks for a shot with all types, holding only with the two beams. fire() may
    // still refuse if the list is full.
    if (held & kFireButton && (pressed & kFireButton || fires_while_held(this, shot_type()))) {
        fire(owner, shot_list, position, this);
        if (option_chain) option_chain->request_fire();
    }
    if (pressed & kGaugeButton) {
        if (u32 item = owner->gauge_row->selected_item()) {
            activate_gauge_item(item);
            owner->gauge_row->select(0);
        }
    }
    if (held & kMissileButton) {
        launch_missile(owner, missile_list, position, this);
        if (option_chain) option_chain->request_missiles();
    }
}

void PlayerObject::show_body() {
    // Each ship has its level cell first, then the sinking ones, then the rising ones. A bank of 3
    // gives offset 3, a bank of -2 gives kBankSteps + 2.
    s32 step = to_s32(bank);
    const ImageRect& cell = ship_cells[first_ship_cell(ship_kind) + (step < 0 ? kBankSteps - step : step)];
    body->set_source_origin({cell.x, cell.y});
    body->set_tint_source(owner);
    if (first_ship_cell(ship_kind) == 0) glow();
}

// One colour of the ship comes and goes.
void PlayerObject::glow() {
    // The curve runs twice per period. Counts 0 to 59 add kFirstGlow times the curve to kZero;
    // from 60 on, kFirstGlow is the base and the curve starts again for kSecondGlow: count 75 uses
    // glow_curve(15).
    constexpr u32 kHalf = kGlowPeriod / 2;
    glow_counter = (glow_counter + 1) % kGlowPeriod;
    f32 red = glow_counter < kHalf ? kZero + kFirstGlow * glow_curve(glow_counter)
                                   : kFirstGlow + kSecondGlow * glow_curve(glow_counter - kHalf);
    if (SourceColour* colours = palette_manager->source_table(kGlowPalette)) colours[kGlowColour].red = u8(to_s32(red));
    // Converted anew each time, or the body would keep the old red.
    body->set_palette(palette_manager->convert(kGlowPalette));
}

void PlayerObject::add_hit_boxes() {
    Vec2i middle = floored(position);
    HitRecord reach{this, kPlayerSide, kCollector, Rect::around(middle, 20, 10), kHitStrength};
    hit_list->add(reach);
    if (invulnerable_frames != 0) {
        // Counts down before the test: 60 becomes 59 and hides the body, and the last step to 0
        // shows it, so the ship doesn't stay hidden. The hull box returns one frame later.
        --invulnerable_frames;
        if (invulnerable_frames % 2 == 0) body->show();
        else body->hide();
    } else if (!shield_active) {
        HitRecord hull{this, kPlayerSide, kTarget, Rect::around(middle, 12, 5), kHitStrength};
        hit_list->add(hull);
    }
}

GUEST_FUNCTION(80024D90, PlayerObject::state_idle)

GUEST_FUNCTION(80024DA0, PlayerObject::state_appear)
void PlayerObject::state_appear() {
    // Waits while the stage's end runs. end_begun must be set before the first update after
    // leave(), or this state ends at once.
    if (owner->end_begun) return;
    rear_model->set_key(kKey);
    body->set_key(kKey);
    shared_state->is_leaving = 0;
    state_function = kPlayAgain;
}

GUEST_FUNCTION(80029440, SimpleObject::always_zero)
GUEST_FUNCTION(80029450, GuestVector<be_u32>::destroy)
