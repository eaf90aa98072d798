/*
 * Runs an enemy that stays near a point beside the player, opens in a fixed rhythm to let children
 * out, and leaves after a set time. update calls the current state function, then places the model
 * and plates from the position it left. The setup state makes the pictures, the main state
 * combines moving, the opening cycle and the hit boxes, and a lost fight leads to a short dying
 * state that ends the object. follow_frames ties movement and cycle together: at zero the enemy
 * turns to leaving and starts no new cycle.
 */
#include "guest/stage_objects/child_bearer_enemy.h"

#include "guest/display/trailing_model.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/bearer_child.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<Member> kSetup{0x802417D8}, kMain{0x802417E4}, kDestroyed{0x802417F0};

constexpr Constant<f32> kZero{0x8039C980}, kUnit{0x8039C994}, kHitPoints{0x8039C984}, kWeight{0x8039C988};
constexpr Constant<f32> kModelScale{0x8039C988}, kBackwards{0x8039C9CC};
constexpr Constant<f32> kLeftOrUp{0x8039C98C}, kRightOrDown{0x8039C990};  // to the plates

// How it follows the player, and leaves
constexpr Constant<f32> kSpeed{0x8039C988}, kWayBack{0x8039C988}, kWayOut{0x8039C9AC};
constexpr Constant<f32> kLead{0x8039C998}, kRightmost{0x8039C99C}, kLeftmost{0x8039C9A4}, kLevel{0x8039C9A0};
constexpr Constant<f32> kFieldMargin{0x8039C9A8};

// Children
constexpr Constant<f32> kSlowest{0x8039C9B0}, kSpeedPerRank{0x8039C9B4}, kFaster{0x8039C9C8};
constexpr Table<be_f32> kDirections{0x80230C40};
constexpr u32 kDirectionCount = 7;

constexpr Constant<f32> kScatter{0x8039C990}, kJitter{0x8039C9CC};  // of the wreck

constexpr s32 kBodyAnimation = 125, kPlateAnimation = 126, kDrawKey = 16;
constexpr u32 kImages = 2;
constexpr u32 kFollowFrames = 600, kClosedFrames = 60, kDyingFrames = 45;

// Bit 0 of i chooses the side and bit 1 the height, so 0 to 3 give the four corners. For example,
// 2 is right and up.
Vec2 way_to_plate(s32 i) { return {i & 1 ? kLeftOrUp : kRightOrDown, i & 2 ? kLeftOrUp : kRightOrDown}; }

}  // namespace

GUEST_FUNCTION(80066C40, ChildBearerEnemy::construct)
void ChildBearerEnemy::construct(PlayStage* owner_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    wait_frames = 0;
    follow_frames = kFollowFrames;
    hit_points = kHitPoints;
    set_weight(kWeight);
    state_function = kSetup;
}

GUEST_FUNCTION(80066CF0, ChildBearerEnemy::update)
void ChildBearerEnemy::update() {
    update_base();
    // This has to come before the placing: the first call is state_setup, which makes the model
    // and plates used below.
    state_function.call(this);
    model->set_position(position);
    for (s32 i = 0; i < 4; ++i) plates[i]->set_position(position + way_to_plate(i));
}

GUEST_FUNCTION(80066E00, ChildBearerEnemy::state_setup)
void ChildBearerEnemy::state_setup() {
    for (s32 i = 0; i < 4; ++i) {
        plates[i] = create<TrailingModel>(kImages);
        plates[i]->start_trail(position + way_to_plate(i));
        plates[i]->set_key(kDrawKey);
        plates[i]->play(kPlateAnimation, kLoop, 0, kUnit);
        plates[i]->set_scale(kModelScale);
        children.append(plates[i]);
    }
    model = add_model({kImages, kBodyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    speed = kSpeed;
    state_function = kMain;
}

GUEST_FUNCTION(80067050, ChildBearerEnemy::state_main)
void ChildBearerEnemy::state_main() {
    // A lost fight returns at once, so that frame has no more movement and adds no hit boxes.
    if (take_hit()) return lose();
    // The field's edge is only tested once follow_frames is zero; being outside while it still
    // follows doesn't end it.
    if (follow_frames != 0) follow();
    else if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    else position.x += kWayOut * -speed;
    work();
    add_hit_boxes(Rect::around(floored(position), 24, 24), kUnit);
}

void ChildBearerEnemy::follow() {
    --follow_frames;
    Vec2 way = owner->player()->centre() - position;
    // It heads for the point kLead away from the player's centre. There is no dead zone sideways,
    // so it keeps stepping back and forth around that point. kRightmost only turns it round, while
    // kLeftmost below is a hard limit.
    bool to_left = way.x + kLead < kZero || position.x > kRightmost;
    position.x += to_left ? -speed : kWayBack * speed;
    if (position.x < kLeftmost) position.x = kLeftmost;
    // Within kLevel of the player's height it holds still, which keeps it from trembling up and
    // down by one step.
    if (std::abs(way.y) > kLevel) position.y += way.y > kZero ? f32(speed) : -speed;
}

// When it has followed the player for long enough, it doesn't open any more.
void ChildBearerEnemy::work() {
    // The phase stands still while this counts. After kClosed sets 60, the next 60 calls only
    // count down and the 61st starts the opening.
    if (wait_frames != 0) {
        --wait_frames;
        return;
    }
    switch (phase) {
    case kStart:
    case kClosed:
        wait_frames = kClosedFrames;
        phase = kOpen;
        return;
    case kOpen:
        model->play(kBodyAnimation, kStopAtEnd, 0, kUnit);
        phase = kOpening;
        [[fallthrough]];
    case kOpening:
        if (model->is_running()) return;
        // The children come out once, when the opening animation has ended; the phase changes in
        // the same call. The same animation then serves for closing.
        release_children();
        model->set_speed(kBackwards);
        phase = kClosing;
        return;
    case kClosing:
        // With follow_frames at zero the phase stays kClosing for good. A cycle that was already
        // under way still runs to this point and releases its children.
        if (!model->is_running() && follow_frames != 0) phase = kClosed;
    }
}

// Each goes its own way; when all ways are taken, the next ones are faster.
void ChildBearerEnemy::release_children() {
    const u32 rank = u32(rank_level);
    // Three, one more for every six ranks, and one more by chance: rank 13 gives 3 + 2 + 0 or 1,
    // so five or six.
    const u32 count = 3 + rank / 6 + (random_generator->next_u32() % 65535 & 1);
    f32 child_speed = kSlowest + f32(rank) * kSpeedPerRank;
    f32 directions[kDirectionCount];
    // A copy, because the drawing below reorders the entries and the table must stay as it is.
    std::copy_n(kDirections.begin(), kDirectionCount, directions);
    u32 left = kDirectionCount;
    for ([[maybe_unused]] u32 i : times(count)) {
        u32 drawn = random_generator->next_u32() % left;
        f32 direction = snapped_angle(directions[drawn]);
        owner->add_object(create<BearerChild>(owner, position, turned({-child_speed, kZero}, direction)));
        // Drawing without repeats: the used direction moves behind the part still to be drawn
        // from. With 7 left and entry 2 drawn, 2 and 6 change places and the next draw takes from
        // 0 to 5. At zero all seven are still in the array, so resetting left is enough; it also
        // keeps the modulo above from dividing by zero. A burst can exceed seven from rank 24 on.
        std::swap(directions[drawn], directions[--left]);
        if (left != 0) continue;
        left = kDirectionCount;
        child_speed += kFaster;
    }
}

void ChildBearerEnemy::lose() {
    owner->add_score(0, 500);
    sound_interface->play_sound(kSoundSolidLost);
    // Must be set before the state changes: state_destroyed decrements first and compares with
    // zero afterwards, so starting from zero would wrap around.
    dying_frames = kDyingFrames;
    state_function = kDestroyed;
}

GUEST_FUNCTION(80067820, ChildBearerEnemy::state_destroyed)
void ChildBearerEnemy::state_destroyed() {
    if (--dying_frames == 0) return finish();
    // Puffs come at 40, 35 and so on down to 5, eight in all. Their kind goes round in threes: 40
    // gives 8 % 3 = 2, 35 gives 1, 30 gives 0.
    if (dying_frames % 5 == 0) {
        Vec2 place = position;
        owner->push_effect(make_puff(this, s32(dying_frames / 5 % 3), place, kScatter));
    }
    f32 direction = f32(random_generator->next_u32() % 360);
    // The steps add up, so the wreck wanders instead of shaking around one point.
    position += turned({kZero, kJitter}, direction);
}

GUEST_FUNCTION(80067D20, SimpleObject::destroy)
GUEST_FUNCTION(80067D80, SimpleObject::destroy)
GUEST_FUNCTION(80067DE0, pair_static_init<0x8039A7C8, 0x8039C9D8, 0x8039C980>)
