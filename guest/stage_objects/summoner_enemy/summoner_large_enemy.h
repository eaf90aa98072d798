#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/stage_object.h"

struct FallingBlockPart;
struct ModelInstanceB;
struct MosaicLayer;

// A large enemy that ends a stage. A mosaic comes together behind it, and blocks fall down on both sides. It fires from
// its head; then its core leaves the head, flies about, and summons turrets out of the ground. Only out there the core
// can be hit. After the fourth flight the summoner falls apart by itself, without points.
struct SummonerLargeEnemy : StageObject {
    static constexpr Address kTable = 0x80240968;

    enum Phase : s32 { kFire = 1, kFireAround = 5, kSetOut = 9, kFlyOn = 15, kGiveUp = 19 };  // not simply the next
    enum EndPhase : s32 { kStarting, kShrinking, kGone };

    Member state_function;
    Ptr<ModelInstanceB> core;  // the enemy's position is the core's
    Ptr<ModelInstanceB> body;
    Ptr<ModelInstanceB> socket;  // over the core, while that is in the head
    Ptr<ModelInstance> glow;     // likewise, while it fires
    Ptr<LockedList> moves;
    Ptr<MosaicLayer> mosaic;
    Ptr<LockedList> shakes;
    Vec2 shake;  // of body and socket
    Vec2 home;   // in the head
    be_s32 steps_left;
    be_s32 wait_frames;
    be_f32 heading, speed;
    be_f32 shot_speed;
    be_u32 colour_delay;
    be_f32 spin;
    u8 untouchable;
    be_u32 unused_276;
    be_u32 flights;
    GuestVector<Ptr<FallingBlockPart>> blocks;

    void construct(PlayStage* owner, const Vec2& position);
    void* destroy(s32 flag);

    void update();
    void state_setup();
    void state_burst();  // its core appears
    void state_fight();
    void state_destroyed();

    u32 move_bounce();  // -> the Bounces of this frame
    void spawn_sparkles();

private:
    enum Bounces : u32 { kSideways = 1, kUpOrDown = 2 };
    static constexpr u32 kCoreColours = 326;

    struct Light {
        s32 animation, key;
    };
    static constexpr Light kSparkle{129, 13}, kBeam{130, 14};

    // summoner_large_enemy.cpp: how it comes, and how it ends
    void add_core_boxes();
    void cycle_colours();
    ModelInstanceB* add_sprite(u32 image, f32 scale, s32 key);
    void add_blocks();
    LockedList* make_growth();
    ModelInstance* make_light(const Light& light, const Vec2& place);
    Vec2 random_place_on_body();  // in its picture
    void start_end();
    void shrink();
    void explode(const Vec2& scale);
    void end_show();

    // summoner_fight.cpp
    bool take_core_hit();
    void shake_body();
    void show_damage();
    void run_phase();
    void settle();
    void light_up();
    void fire_at_player();
    void fire_around_player();
    void launch(const Vec2& velocity);
    void open_socket();
    void set_out();
    void gather_speed();
    void fly();
    void summon();
    void fly_on();
    void slow_down();
    void return_to_head();
    void fall_apart(const Member& end);
};
static_assert(sizeof(SummonerLargeEnemy) == 296 && offsetof(SummonerLargeEnemy, core) == 200 &&
              offsetof(SummonerLargeEnemy, steps_left) == 244 && offsetof(SummonerLargeEnemy, blocks) == 284);
