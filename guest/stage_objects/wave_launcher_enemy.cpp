/*
 * After one frame of setup this enemy stays in the crawling state and alternates between two
 * phases. While it watches, it either starts the launch animation or, from time to time, draws a
 * new speed; once the animation has ended, the missile is made and it watches again. Movement
 * comes last in the frame and happens in both phases. Directions and probes are worked out as on a
 * floor and then turned by ground_angle, so the same code serves walls and ceilings.
 */
#include "guest/stage_objects/wave_launcher_enemy.h"

#include "guest/data/palette_manager.h"
#include "guest/display/model_instance.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/launched_part.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039B7E0}, kUnit{0x8039B7F8}, kModelScale{0x8039B808}, kLeftEnd{0x8039B80C};
constexpr Constant<f32> kHeight{0x8039B7E4};  // of its centre
constexpr Constant<f32> kForward{0x8039B810}, kReach{0x8039B814}, kLaunchSpeed{0x8039B81C};
// kOneWay shares its address with kModelScale. So do kHeight and kWallLeft, kUnit and kEdgeDepth,
// kWallHeight and kEdgeLeft: a change to one is a change to its partner.
constexpr Constant<f32> kOneWay{0x8039B808}, kOtherWay{0x8039B818};  // its speeds lie between them
constexpr Constant<Member> kStart{0x8023D690}, kCrawl{0x8023D69C};

// Where it feels for walls and for the edge of its ground, by its way
constexpr Constant<f32> kWallRight{0x8039B820}, kWallLeft{0x8039B7E4}, kWallHeight{0x8039B828};
constexpr Constant<f32> kEdgeRight{0x8039B824}, kEdgeLeft{0x8039B828}, kEdgeDepth{0x8039B7F8};

constexpr u32 kImages = 2, kItemColours = 256, kMissileColours = 321;
constexpr s32 kCrawlAnimation = 163, kLaunchAnimation = 164;
constexpr s32 kDrawKey = 16;
constexpr s32 kSpeedFrames = 20, kReloadFrames = 10;

}  // namespace

GUEST_FUNCTION(80018D30, WaveLauncherEnemy::construct)
void WaveLauncherEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record, f32 angle) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    ground_angle = angle;
    // With both at 0 the first frame of crawling may launch at once, or else draws the first
    // speed.
    speed_frames = reload_frames = 0;
    carries_item = record->carries_item();
    state_function = kStart;
}

GUEST_FUNCTION(80018E00, WaveLauncherEnemy::aim_point)
Vec2 WaveLauncherEnemy::aim_point() { return position + turned({kZero, kHeight}, ground_angle); }

GUEST_FUNCTION(80018F80, WaveLauncherEnemy::update)
void WaveLauncherEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    state_function.call(this);
    model->set_position(position);
    // The place is at its foot: unturned, the box reaches 24 up and 16 to each side. Under a
    // ceiling, at 180 degrees, it reaches 24 down. The test leaves out the boxes when the state
    // function has just ended the object.
    if (state == kRunning) add_hit_boxes(turned_box({-16, -24, 16, 0}, ground_angle) + floored(position), kUnit);
}

GUEST_FUNCTION(80019470, WaveLauncherEnemy::state_start)
void WaveLauncherEnemy::state_start() {
    model = add_model({kImages, kCrawlAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_rotation(ground_angle);
    model->set_palette(carries_item ? palette_manager->convert(kItemColours) : nullptr);
    set_weight(kUnit);
    state_function = kCrawl;
}

GUEST_FUNCTION(80019590, WaveLauncherEnemy::state_crawl)
void WaveLauncherEnemy::state_crawl() {
    if (was_hit()) return shot_down({.points = 300, .drops_item = carries_item}, kSoundShooterLost);
    if (position.x < kLeftEnd) return finish();

    // Counted before watch() looks at it: after a launch sets 10, the tenth frame can start the
    // next one.
    if (reload_frames != 0) --reload_frames;
    // A launch animation that watch() starts is first examined in the next frame, because of the
    // else.
    if (phase == kWatching) watch();
    else if (phase == kLaunching && !model->is_running()) launch();
    crawl();
}

void WaveLauncherEnemy::watch() {
    // While it reloads, a player ahead doesn't hold up the changes of speed below.
    if (player_is_ahead() && reload_frames == 0) {
        model->play(kLaunchAnimation, kStopAtEnd, 0, kUnit);
        phase = kLaunching;
    } else if (speed_frames == 0) {
        // The sign is the way along the ground. A draw sets the count to 20, the next 20 watching
        // frames bring it to 0, and the one after that draws again.
        velocity.x = random_generator->next_float(kOneWay, kOtherWay);
        model->set_speed(velocity.x);
        speed_frames = kSpeedFrames;
    } else {
        --speed_frames;
    }
}

// The cross product of way and to_player measures how far the player is to the side, the dot
// product whether it is in front. With way (0, -1) and the player at (5, -40), aside is 5 and the
// last term is -40, so it is ahead if kReach is above 5. At (5, 40) that term is 40: behind. On
// the easiest difficulty the answer is no, so nothing is launched.
bool WaveLauncherEnemy::player_is_ahead() {
    if (owner->difficulty == kEasiestGame) return false;
    Vec2 way = turned({kZero, kForward}, ground_angle);
    Vec2 to_player = owner->player()->centre() - position;
    f32 aside = way.x * to_player.y - way.y * to_player.x;
    if (!(aside > kZero)) aside = -aside;
    return aside < kReach && -way.y * to_player.y - way.x * to_player.x < kZero;
}

void WaveLauncherEnemy::launch() {
    sound_interface->play_sound(kSoundLaunch);
    Vec2 way = turned({kZero, kLaunchSpeed}, ground_angle);
    owner->add_object(create<LaunchedPart>(owner, centre(), way, palette_manager->convert(kMissileColours)));
    model->play(kCrawlAnimation, kLoop, 0, kUnit);
    reload_frames = kReloadFrames;
    phase = kWatching;
}

// A blocked crawler keeps its velocity and stands until chance draws a way that is free.
void WaveLauncherEnemy::crawl() { position += turned(can_crawl() ? velocity : Vec2{kZero, kZero}, ground_angle); }

// The way is free if the probe for walls finds nothing and the probe for the edge still finds
// ground. Both are taken on the side it is heading for.
bool WaveLauncherEnemy::can_crawl() {
    if (velocity.x == kZero) return true;
    bool right = velocity.x > kZero;
    return !ground_at(right ? kWallRight : kWallLeft, kWallHeight) &&
           ground_at(right ? kEdgeRight : kEdgeLeft, kEdgeDepth);
}

// As if it stood on a floor.
u32 WaveLauncherEnemy::ground_at(f32 ahead, f32 down) {
    // With ahead 10 and down 5 under a ceiling, at 180 degrees, the point is at x - 10 and y - 5.
    Vec2 point = position + turned({kZero, down}, ground_angle) + turned({ahead, kZero}, ground_angle);
    return owner->stage_map()->hit_test(floored(point), 1);
}

GUEST_FUNCTION(8001A0D0, SimpleObject::destroy)
GUEST_FUNCTION(8001A130, pair_static_init<0x8039A628, 0x8039B820, 0x8039B7E0>)
