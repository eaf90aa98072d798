/*
 * Runs a beam that is a rear position and a length to the right. Until it is released, grow ties
 * the rear to the firer and lengthens the beam; afterwards fly_on moves the rear and shortens the
 * beam where the tip is blocked. In both phases it takes the firer's height, strikes the ground
 * along its length, is drawn directly with commands and attacks over its whole length. It ends
 * when it is used up or its rear has reached the right of the field.
 */
#include "guest/player_shots/player_shot_b.h"

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/runtime_library.h"
#include "guest/player_shots/projectile_images.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

constexpr Constant<f32> kZero{0x8039BB9C}, kUnit{0x8039BB98}, kScale{0x8039BBA0}, kWeight{0x8039BBA0};
constexpr Constant<f32> kFieldRight{0x8039BBD0};
constexpr Constant<f32> kFirerReach{0x8039BBA4};  // ground so near to the firer doesn't stop it
constexpr Constant<f32> kFlightStep{0x8039BBB0};
constexpr Constant<f32> kTipScatter{0x8039BBD4}, kScatter{0x8039BBD8};
constexpr Constant<f32> kPieceWidth{0x8039BBDC};

constexpr s32 kFullGrowth = 512, kGrowthStep = 32;  // of a frame, as long as its way is clear
constexpr u32 kGivesNoSparks = 8;                   // of an object that acts as ground
constexpr s32 kFlashAnimation = 44, kDrawKey = 26;

GUEST_FUNCTION(8002D2D0, PlayerShotB::construct)
void PlayerShotB::construct(PlayStage* owner_, SimpleObject* firer_, s32 width_) {
    SimpleObject::construct(owner_, {kZero, kZero}, {kZero, kZero});
    vtable = kTable;
    kind = kBeam;
    firer = firer_;
    length = 0;
    growth = kFullGrowth;
    released = 0;
    width = width_;
    contacts = 0;
    set_weight(kWeight);

    flash = create<AttachedModel>(firer);
    flash->set_tint_source(owner);
    flash->set_position(Vec2i{cast<TreeObject>(firer) ? 8 : 24, 0});
    flash->set_scale(kScale);
    flash->play(kFlashAnimation, kLoop, 0, kUnit);
    children.append(flash);
    last_firer_position = firer->get_position();
}

GUEST_FUNCTION(8002D4A0, PlayerShotB::update)
void PlayerShotB::update() {
    if (position.x >= kFieldRight) return end();
    if (hit_partner) {
        spark(random_hit_point(), struck_hard());
        // The partner is cleared so that one hit gives one spark; the beam itself goes on.
        hit_partner = nullptr;
    }
    Vec2 place = firer->get_position();
    // Both places are rounded down first, so the step is in whole pixels: from 10.6 to 11.2 counts
    // as 1.
    f32 firer_step = std::floor(place.x) - std::floor(last_firer_position.x);
    last_firer_position = place;
    position.y = place.y;
    if (!released) grow(firer_step);
    else if (!fly_on()) return end();

    spark_along();
    draw();
    s32 half_height = width == kWide ? 12 : 8;
    // The same attack is recorded twice in each frame, each with the full strength.
    for (int i = 0; i < 2; ++i) add_attack(floored(position), {0, -half_height, length, half_height}, kUnit);
}

void PlayerShotB::grow(f32 firer_step) {
    position.x = last_firer_position.x;
    s32 step = std::min<s32>(growth, kGrowthStep);
    // Growth is used up by the whole step, even if ground stops the tip early. 512 in steps of 32
    // lasts sixteen frames, blocked or not.
    growth -= step;
    for (; step > 0; step -= 2, length += 2) {
        Vec2 tip = position + Vec2{f32(length + 2), kZero};
        u32 ground = ground_at(tip);
        if (!ground || !(std::abs(tip.x - position.x) > kFirerReach)) continue;

        owner->stage_map()->strike_ground(tip);
        press_against(tip, ground);
        // The rear stays with the firer while the ground scrolls towards it, so the blocked beam
        // gets shorter by the scroll and by the firer's own step forward: 100 with a scroll of 1
        // and a step of 2 leaves 97. A step back isn't added here, and the length never falls
        // below 0.
        length -= owner->scroll_step.x;
        if (firer_step > kZero) length = to_s32(f32(length) - firer_step);
        length = std::max<s32>(length, 0);
        break;
    }
    // The beam stays with its firer while it has growth left and fire is held. Once released is
    // set, nothing here takes it back.
    if (growth > 0 && owner->controls->held & kFireButton) return;
    flash->finish();
    released = 1;
}

// Its rear end goes on steadily; its tip gets as far as its way is clear. It looks ahead in growing steps.
bool PlayerShotB::fly_on() {
    Vec2 tip = position + Vec2{f32(length), kZero};
    s32 clear = 0;
    for (; clear < kGrowthStep; clear += 2) {
        // The distance adds up: clear values of 0, 2, 4 and 6 look 0, 2, 6 and 12 pixels ahead,
        // and the last, 30, looks 240 ahead.
        tip.x += f32(clear);
        if (u32 ground = ground_at(tip)) {
            press_against(tip, ground);
            break;
        }
    }
    position.x += kFlightStep;
    // With a clear way nothing is lost. Ground found at a clear value of 10 takes off 22, so a
    // length of 100 becomes 78; a beam no longer than its loss is used up.
    s32 loss = kGrowthStep - clear;
    if (length <= loss) return false;
    length -= loss;
    owner->apply_scroll(position);
    return true;
}

void PlayerShotB::press_against(const Vec2& tip, u32 ground) {
    // Contacts are counted before the ground's flag is looked at, so ground that gives no sparks
    // counts too. Every fourth contact may spark.
    if (++contacts % 4 == 0 && !(ground & kGivesNoSparks)) spark(tip, true, kTipScatter);
}

// update returns right after this, so the beam is neither drawn nor attacks in that frame.
void PlayerShotB::end() { actions.append_all({wait(10), finish_later(this)}); }

void PlayerShotB::spark_along() {
    Vec2i rear = floored(position);
    // Goes from the tip back to the rear in steps of 16: a length of 40 strikes at 40, 24 and 8.
    // Sparks appear just where the strike has an effect.
    for (s32 x = length; x >= 0; x -= 16) {
        Vec2i point = rear + Vec2i{x, 0};
        if (owner->stage_map()->strike_ground_at(point)) spark(Vec2(point), false, kScatter);
    }
}

void PlayerShotB::draw() {
    DrawCommand command;
    build_draw_command(&command, &kPlayerShotCells[width == kWide ? kBeamCell : kLineCell]);
    command.position = position;
    command.colour = owner->tint();
    // The thin beam is one picture stretched to the length, so a single command is enough.
    if (width != kWide) {
        command.scale = {f32(length), kScale};
        draw_buffer_single->push_command(command, kDrawKey);
        return;
    }
    command.scale = {kUnit, kScale};
    // The wide beam is laid out in pieces, the last cut to what is left: a length of 40 with
    // pieces of 16, say, gives 16, 16 and 8. A length of 0 draws nothing.
    for (s32 left = length; left > 0; left -= to_s32(command.size.x), command.position.x += kPieceWidth) {
        command.size.x = left < 16 ? f32(left) : kPieceWidth;
        draw_buffer_single->push_command(command, kDrawKey);
    }
}

GUEST_FUNCTION(80030450, SimpleObject::destroy)
