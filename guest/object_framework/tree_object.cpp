/*
 * Runs the chain of options behind the player. update_chain passes the player's position along,
 * each option taking the oldest point of its trail and handing it to the next. Fire and missile
 * requests are only flags set along the chain; each option acts on them in its own update, through
 * the player's firing code and with its own shot lists. build lengthens the chain at its end,
 * detach_after and finish_tree end it.
 */
#include "guest/object_framework/tree_object.h"

#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kZero{0x8039B978}, kUnit{0x8039B97C}, kModelScale{0x8039B980};
constexpr Constant<Member> kStart{0x8023E5A8}, kRun{0x8023E5B4};

constexpr s32 kOptionAnimation = 28, kDrawKey = 22;

void PositionTrail::construct(const Vec2& point) {
    // A trail full of one point holds a new option in place for its first 15 pushes.
    for (Vec2& place : points) place = point;
    next = 0;
}

GUEST_FUNCTION(80020EF0, PositionTrail::push)
void PositionTrail::push(const Vec2& point) {
    points[next] = point;
    // After the sixteenth point next is 0 again; it names the point that was pushed 15 calls ago.
    next = (next + 1) % std::size(points);
}

GUEST_FUNCTION(800206A0, TreeObject::construct)
void TreeObject::construct(PlayStage* owner_, const Vec2& place, TreeObject* leader_) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    leader = leader_;
    follower = nullptr;
    fire_request = missile_request = 0;
    state_function = kStart;
    trail.construct(place);

    shot_list = create<ShotList>();
    children.append(shot_list);
    missile_list = create<MissileList>();
    children.append(missile_list);

    model = add_model({0, kOptionAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_tint_source(owner);

    set_weight(kUnit);
    owner->add_rank_points(1);
    if (leader) model->sync_frame(leader->model);
}

GUEST_FUNCTION(800209E0, TreeObject::destroy)
void* TreeObject::destroy(s32 flag) {
    // Takes back the point that construct added.
    owner->add_rank_points(-1);
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(80020A60, TreeObject::build)
TreeObject* TreeObject::build() {
    // The chain begins with this option itself, so last is never null, and build works from any
    // option in it.
    TreeObject* last = this;
    for (TreeObject* option : chain(this)) last = option;
    last->follower = create<TreeObject>(last->owner, last->position, last);
    last->children.append(last->follower);
    return last->follower;
}

GUEST_FUNCTION(80021140, TreeObject::chain_length)
s32 TreeObject::chain_length() {
    s32 length = 0;
    for ([[maybe_unused]] TreeObject* option : chain(this)) ++length;
    return length;
}

GUEST_FUNCTION(80020D00, TreeObject::update_chain)
void TreeObject::update_chain(const Vec2& point) {
    Vec2 place = point;
    for (TreeObject* option : chain(this)) {
        option->trail.push(place);
        // The new position is what the next option records: at frame 100 the first stands where
        // the player was at 85, the second where the player was at 70.
        place = option->position = option->trail.oldest();
    }
}

GUEST_FUNCTION(80020F20, TreeObject::request_fire)
void TreeObject::request_fire() {
    for (TreeObject* option : chain(this)) option->fire_request = 1;
}

GUEST_FUNCTION(80020F80, TreeObject::request_missiles)
void TreeObject::request_missiles() {
    for (TreeObject* option : chain(this)) option->missile_request = 1;
}

GUEST_FUNCTION(80020FE0, TreeObject::set_shots)
void TreeObject::set_shots(u32 type) {
    for (TreeObject* option : chain(this)) option->shot_list->set_kind(type);
}

GUEST_FUNCTION(80021090, TreeObject::set_missiles)
void TreeObject::set_missiles(u32 type) {
    for (TreeObject* option : chain(this)) option->missile_list->set_kind(type);
}

GUEST_FUNCTION(80020C50, TreeObject::finish_tree)
void TreeObject::finish_tree() {
    for (TreeObject* option : chain(this)) option->finish();
}

GUEST_FUNCTION(80020BA0, TreeObject::detach_after)
void TreeObject::detach_after() {
    for (TreeObject* option : chain(follower)) option->finish();
    // Without this the chain would still run through the options just finished, and build would
    // hang a new one behind them.
    follower = nullptr;
}

GUEST_FUNCTION(80021160, TreeObject::update)
void TreeObject::update() {
    state_function.call(this);
    model->set_position(position);
}

// The first update only changes the state; requests made before it keep their flags and are served
// in the next one.
GUEST_FUNCTION(800211C0, TreeObject::state_start)
void TreeObject::state_start() { state_function = kRun; }

GUEST_FUNCTION(800211E0, TreeObject::state_run)
void TreeObject::state_run() {
    if (fire_request) {
        // Cleared as it is served, so several requests between two updates lead to one call of
        // fire.
        fire_request = 0;
        PlayerObject::fire(owner, shot_list, position, this);
    }
    if (missile_request) {
        missile_request = 0;
        PlayerObject::launch_missile(owner, missile_list, position, this);
    }
}

GUEST_FUNCTION(80020B90, TreeObject::parent)
GUEST_FUNCTION(80020CF0, TaskNode::finish)
GUEST_FUNCTION(80021080, ShotList::set_kind)
GUEST_FUNCTION(80021130, MissileList::set_kind)
GUEST_FUNCTION(80022660, pair_static_init<0x8039A658, 0x8039B9E4, 0x8039B988>)
