#pragma once

#include "guest/object_framework/stage_object.h"

struct PartsBodyModel;

// A large enemy made of parts, which ends a stage. Its core lies in the mouth of its hull, behind plates that break off
// one by one, and can only be hit while the hatch is open. One that comes back isn't lost the first time: it withdraws,
// goes by in the background and fights on with its full strength.
struct InterpPartsEnemy : StageObject {
    static constexpr Address kTable = 0x8023D498;

    // Those that aren't simply the next
    enum Phase : s32 { kAim = 2, kSecondFight = 7, kAimAgain = 8, kPause = 11, kBeams = 15 };
    enum ReturnPhase : s32 { kCloseUp = 0, kTurnRound = 10 };

    Member state_function;
    Ptr<LockedList> tweens;     // of its place and of colours
    Ptr<LockedList> timelines;  // when the hatch opens and closes, and when it has had enough
    Ptr<PartsBodyModel> body;
    Ptr<ModelInstance> hatch;
    Ptr<ModelInstance> sides[2];  // its engines' light, above and below
    Ptr<LockedList> beams;
    Ptr<SimpleObject> unused_child;
    be_s32 timer;  // of a phase; in the spiral it counts the fans
    be_s32 volleys_left;
    be_f32 bounce_speed;
    be_s32 wait_frames;  // until its phases go on
    be_s32 has_returned;
    be_s32 leave_countdown;
    u8 shielded;  // by the hatch
    u8 gives_bonus;
    u8 comes_back;
    u8 has_withdrawn;
    u8 untouchable;

    // interp_parts_enemy.cpp: what it is, and what becomes of it

    void construct(PlayStage* owner, const Vec2& position, s32 comes_back);
    void* destroy(s32 flag);

    void init();  // its first state
    void update();
    void add_hit_rects();

    void drop_shield();
    void raise_shield();
    void start_leave_countdown() { leave_countdown = 60; }
    LockedList* build_end_sequence();

    // interp_parts_fight.cpp: how it fights

    void phase_machine();
    void spawn_fans(f32 angle);  // two of four children each

    // interp_parts_return.cpp: how it withdraws and comes back

    void second_state();

private:
    void open_hatch(const Member& then);
    bool has_ended();
    void withdraw_to(const Member& state);
    bool take_shot();
    void lose_plate(s32 tag);
    LockedList* make_death_throes();

    void pause_after(bool done, s32 frames);
    void go_on_with(s32 next_phase);
    void enter();
    void turn_to_player();
    void aim();
    f32 acceleration();
    void cruise();
    void first_volley();
    void send_children(Vec2 point, u8 small);
    void start_attack();
    void aim_again();
    void sweep();
    void second_volley();
    void fire_beams();
    void bounce();
    void go_to_spiral();
    void spiral();
    void end_spiral();

    void next_return_phase();
    void close_up();
    void start_engines();
    void back_off();
    void fly_away();
    void withdraw();
    void turn_round();
    void pass_by();
    void leave_background();
    void return_to_place();
    void put_out_engines();
    void recover();
    void fight_on();

    void set_keys(s32 body_key, s32 hatch_key, s32 upper_key, s32 lower_key);
    void play_sides(s32 animation, s32 mode);
    void colour_sides(Rgba colour);
    void fade_sides(s32 frames, f32 exponent);
};
static_assert(sizeof(InterpPartsEnemy) == 264 && offsetof(InterpPartsEnemy, body) == 208 &&
              offsetof(InterpPartsEnemy, wait_frames) == 244 && offsetof(InterpPartsEnemy, untouchable) == 260);
