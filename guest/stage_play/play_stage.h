#pragma once

#include "guest/data/difficulty.h"
#include "guest/player/player_object.h"
#include "guest/stage_maps/stage_map.h"
#include "guest/stage_play/play_setup.h"

struct DrawCommandBuffer;
struct EffectObject;
struct EnemySpawner;
struct FirstScene;
struct GaugeRow;
struct InputRouter;
struct MtRandom;
struct NumberDisplay;
struct PlayResult;
struct RemoteChannel;
struct StagePoint;
struct StageScript;
struct TextObject;
struct TextureRequestQueue;

// The stage that is being played: it owns and runs everything in it, and it is where its objects find each other.
//
// It is always in one state, a function that runs once a frame while nothing is queued among its actions. Playing is
// such a state. All others do one step, queue what has to happen next, and name the state that comes after it.
struct PlayStage : FrameworkObject {
    static constexpr Address kTable = 0x80243150;

    static constexpr s32 kTopRow = 0, kBottomRow = 29;  // of the whole view

    enum Layer : s32 { kUsual, kEarly };  // what acts as ground for others is early

    // Bits of event_word; scripts ask for them by number.
    enum Event : s32 {
        kRedVentLost = 1,     // before any other vent
        kGreyVentLost = 2,    // likewise
        kSceneryChanged = 4,  // for the kind that was lost
        kSummonerLives = 1,   // the bit has two meanings
    };

    be_s32 view_top, view_bottom;  // how far the view follows the player up and down; both 0: the map wraps
    Member state_function;
    Ptr<FirstScene> creator;  // null in a demonstration

    // What it runs. Each frame runs the early objects, the players, the objects and the effects, then the map, the
    // script and the spawner.
    Ptr<LockedList> objects;  // most of them
    Ptr<LockedList> early_objects;
    Ptr<LockedList> players;
    Ptr<LockedList> effects;
    Ptr<LockedList> members;  // owns all of these
    Ptr<LockedList> scroll_tweens;
    Ptr<LockedList> music_actions;

    // Its parts
    Ptr<RemoteChannel> controls;  // the player's
    be_u32 unused_168;
    Ptr<DrawObject> overlay;  // its colour tints the stage
    Ptr<StageMap> map;
    Ptr<GaugeRow> gauge_row;
    Ptr<StageScript> script;
    Ptr<TextureRequestQueue> texture_requests;
    Ptr<PlayerObject> current_player;  // null while there is none
    Ptr<LockedList> stage_changes;

    // The play so far, and how it is shown
    be_u32 step;  // of the loop's end
    be_u32 score;
    be_u32 lives;
    Ptr<NumberDisplay> score_display, high_score_display;
    Ptr<TextObject> stage_label;
    be_u32 high_score;

    // What objects count and ask for
    Vec2i scroll_step;  // of this frame
    be_u32 large_objects;
    be_u32 drop_count;
    be_u32 saved_gauge_selection;
    u8 player_lost;
    Ptr<EnemySpawner> enemy_spawner;

    // Where the play is
    be_u32 stage;  // 1 to 5, above 5 an extra stage
    be_u32 loop;
    be_s32 map_choice;    // which of the maps that its definition names
    be_u32 map_variant;   // chooses it
    be_u32 return_stage;  // after an extra stage
    Ptr<PlayResult> result;
    be_s32 items;
    be_u32 change_delay;
    be_u32 cleared_stages;
    u8 cant_pause;
    u8 ending;              // the player leaves through the exit
    be_s32 wanted_view[3];  // the next frame passes them to set_view
    u8 view_requested;

    // The state of the field
    GuestVector<Ptr<SimpleObject>> registry;  // objects that move along when the map wraps
    be_f32 shake, shake_decay;
    be_u32 kills;
    be_u32 frames[2];
    be_s32 event_word;  // of Events
    be_f32 weight;      // of all objects; heavy frames slow the game down
    be_s32 rank_points;
    be_u32 freeze_frames;  // until the picture freezes, for as long as the freeze actions go on
    Ptr<LockedList> freeze_actions;
    u8 end_requested;
    be_u32 has_target_point;  // the exit
    Vec2 target_point;
    u8 end_begun;
    Ptr<DrawCommandBuffer> frozen_frame;
    Ptr<MtRandom> random;

    // What kind of play it is
    u8 continued;  // the answer, when the player was asked
    u8 is_replay;  // a recording is played back
    u8 is_demonstration;
    u8 silent_items;
    be_u32 halt_request;       // 1: made in this frame; 2: heard in it
    be_u32 recording_version;  // 16.16
    be_u32 difficulty;         // a Difficulty
    be_u32 start_lives;
    be_u32 extend_rule;
    be_u32 inverted_drops;
    be_u32 play_mode;  // a PlayKind
    be_u32 start_loop, start_stage, start_checkpoint, unused_436;
    Ptr<InputRouter> input_router;
    Vec2 restart_point;
    be_s32 restart_view[2];
    be_u32 unused_460;
    GuestVector<be_u32> score_history;

    // play_stage.cpp: how it comes and goes

    void construct(RemoteChannel* controls);  // a demonstration: an empty field with a player
    void construct_for_play(PlayResult* result, FirstScene* creator, u8 is_replay, u32 recording_version,
                            u32 difficulty, u32 lives, u32 extend_rule, const PlaySetup& setup);
    void* destroy(s32 flag);
    void reset();
    void run_state();
    void give_up();  // ends the play: a file that it can't do without is damaged
    void store_result(PlayResult* result, u32 ended);
    void restore_player_setup();  // to what the player started with

    // stage_setup.cpp: makes all that play needs

    void set_up();
    GameString definition_path();
    void queue_textures(u32 stage);  // 0: the map's
    void show_stage_label();

    // stage_frame.cpp: a frame of play

    void play();
    void stand_still();
    void set_view(s32 top, s32 bottom, s32 frames);  // in rows of 16 pixels; see the function
    void set_whole_view(s32 frames) { set_view(kTopRow, kBottomRow, frames); }

    // stage_lives.cpp: from one life to the next

    void lose_life();
    void decide_continue();
    void begin_life();
    void respawn();
    void resume_play();
    void place_at_start();

    // stage_ends.cpp: from one stage to the next, and from one loop to the next

    void scroll_out();
    void await_stage_change();
    void end_loop();

    // stage_services.cpp: what objects ask of their stage

    PlayerObject* player() { return current_player; }
    StageMap* stage_map() { return map; }
    Rgba tint();  // of everything that has the stage as its tint source

    // New objects. From now on they are the stage's.
    void add_object(TaskNode* object, Layer layer = kUsual) {
        (layer == kUsual ? objects : early_objects)->append(object);
    }
    void push_effect(TaskNode* effect) { effects->prepend(effect); }
    EffectObject* spawn_effect(u32 image_base, s32 animation, const Vec2& place);
    void object_registry_add(SimpleObject* object) { registry.push_back(object); }
    void object_registry_remove(SimpleObject* object);

    // What keeps its place in the stage calls this once a frame.
    void apply_scroll(Vec2& place) { place -= Vec2(scroll_step); }
    bool has_no_scroll_bounds() { return view_top == 0 && view_bottom == 0; }

    void add_score(s32 slot, u32 points);  // slot 0 is the player's, the only one
    void add_weight(f32 share) { weight += share; }
    void add_rank_points(s32 points) { rank_points += points; }
    s32 loop_level();           // loops played, and difficulty
    s32 rank_level();           // 0 to 32: how hard the stage is, also for what the player carries
    u32 count_kill(u32 kills);  // -> how many of them give parting shots
    s32 next_drop_kind();       // of a DropItem

    // False only for recordings of the first version, whose arithmetic must stay as it was.
    bool plays_by_current_rules() { return !is_replay || recording_version > 0x10000; }

    // Solid blocks ask the walking enemies to stay where they are. The request is heard for one frame.
    void request_halt() { halt_request = 1; }
    bool halt_requested() { return halt_request >= 2; }

    void set_target_point(const Vec2& point) { has_target_point = 1, target_point = point; }
    void request_texture(u32 slot, const char* path);  // one is loaded a frame

    // stage_events.cpp: what they ask for on behalf of the stage as a whole

    void start_shake(f32 strength, f32 decay) { shake = strength, shake_decay = decay; }  // shakes the screen
    void stop_shake();
    TaskNode* make_shake_action(f32 strength, f32 decay);
    void change_music(s32 track);                          // after a fade
    void fade_map_layer(u32 layer, u8 alpha, s32 frames);  // behind the last layer: the background
    void drop_layer_fades(StageMap* map);                  // before its layers are deleted
    void request_view(s32 top, s32 bottom, s32 frames);    // see set_view
    void note_progress(u32 stage, u32 checkpoint);         // when it is the furthest that was ever reached
    void set_restart_point(const Vec2& place, s32 view_top, s32 view_bottom);  // and notes a checkpoint there
    void reset_restart_point();                                                // to the start of the map
    void set_map_choice(s32 choice) { map_choice = choice; }
    GameString stage_file_name(s32 stage);

private:
    // play_stage.cpp
    void add_layers();
    void add_player();
    void start_life();

    // stage_setup.cpp
    void add_controls();
    void add_displays();
    template<class T> T* add_display(T* display, const Vec2& place);
    const StagePoint* start_point();

    // stage_frame.cpp
    bool freeze();
    void leave_through_exit();
    Vec2 follow_player(Vec2 scroll);
    Vec2 shake_view();
    void wrap_objects(f32 view_y);
    void shift_field(f32 y);
    f32 play_rate();

    // stage_lives.cpp
    void release_layers();

    // stage_ends.cpp
    bool has_reached_end(f32 scroll_x);
    void clear_stage();
    void clear_loop();
    bool tell_story();
};
static_assert(sizeof(PlayStage) == 476 && offsetof(PlayStage, objects) == 136 && offsetof(PlayStage, map) == 176 &&
              offsetof(PlayStage, current_player) == 192 && offsetof(PlayStage, enemy_spawner) == 252 &&
              offsetof(PlayStage, map_variant) == 268 && offsetof(PlayStage, registry) == 312 &&
              offsetof(PlayStage, weight) == 348 && offsetof(PlayStage, random) == 388 &&
              offsetof(PlayStage, difficulty) == 404 && offsetof(PlayStage, score_history) == 464);

f32 bullet_speed_scaled(u32 rank_level);  // of enemies' bullets
f32 snapped_angle(f32 angle);             // the nearest of the angles that bullets fly at
f32 hit_point_factor(PlayStage* stage);   // of large enemies: what the player carries makes them stronger
