#pragma once

#include "guest/player/player_object.h"
#include "guest/stage_play/stage_map.h"

struct DrawCommandBuffer;
struct EffectObject;
struct EnemySpawner;
struct GaugeRow;
struct InputRouter;
struct MtRandom;
struct NumberDisplay;
struct RemoteChannel;
struct StageScript;
struct TextObject;
struct TextureRequestQueue;

// The stage that is being played: it owns and runs everything in it, and it is where its objects find each other.
struct PlayStage : FrameworkObject {
    static constexpr Address kTable = 0x80243150;

    be_s32 view_top, view_bottom;  // how far the view follows the player up and down; both 0: the map wraps
    Member state_function;
    Ptr<TaskNode> creator;

    // What it runs. Each frame runs the early objects, the players, the objects and the effects, then the map, the
    // script and the spawner.
    Ptr<LockedList> objects;        // layer 0: most of them
    Ptr<LockedList> early_objects;  // layer 1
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
    be_u32 step;  // of the state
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
    be_s32 map_choice;   // which of the maps that its definition names
    be_u32 map_variant;  // chooses it
    be_u32 return_stage;  // after an extra stage
    Ptr<be_u32> result;
    be_s32 items;
    be_u32 change_delay;
    be_u32 cleared_stages;
    u8 state_ran;
    u8 ending;
    be_u32 reset_arguments[3];
    u8 reset_requested;

    // The state of the field
    GuestVector<Ptr<SimpleObject>> registry;  // objects that move along when the map wraps
    be_f32 shake, shake_decay;
    be_u32 kills;
    be_u32 frames[2];
    be_s32 event_word;
    be_f32 weight;  // of all objects; heavy frames slow the game down
    be_s32 rank_points;
    be_u32 freeze_frames;
    Ptr<LockedList> freeze_actions;
    u8 end_requested;
    be_u32 has_target_point;
    Vec2 target_point;
    u8 end_begun;
    Ptr<DrawCommandBuffer> frozen_frame;
    Ptr<MtRandom> random;

    // What kind of play it is
    u8 continued;
    u8 is_recording;    // a recording is played back
    u8 is_demonstration;
    u8 silent_items;
    be_u32 request;
    be_u32 recording_version;  // 16.16
    be_u32 difficulty;         // each above 2 counts like a loop that was played
    be_u32 start_lives;
    be_u32 extend_rule;
    be_u32 inverted_drops;
    be_u32 play_mode;  // 1 and 2: live, 2 is recorded; 3: a recording
    be_u32 start_loop, start_stage, start_checkpoint, unused_436;
    Ptr<InputRouter> input_router;
    Vec2 restart_point;
    be_u32 restart_arguments[2];
    be_u32 unused_460;
    GuestVector<be_u32> score_history;

    // stage_services.cpp: what objects ask of their stage

    PlayerObject* player() { return current_player; }
    StageMap* stage_map() { return map; }
    Rgba tint();  // of everything that has the stage as its tint source

    // New objects. From now on they are the stage's.
    void add_object(TaskNode* object, s32 layer = 0) { (layer == 0 ? objects : early_objects)->append(object); }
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
    s32 formation_size();  // loops played, and difficulty
    s32 rank_level();      // 0 to 32: how hard the stage is, also for what the player carries
    u32 count_kill(u32 kills);  // -> how many of them give parting shots
    s32 next_drop_kind();       // of a DropItem

    // False only for recordings of the first version, whose arithmetic must stay as it was.
    bool plays_by_current_rules() { return !is_recording || recording_version > 0x10000; }

    // Solid blocks ask the walking enemies to stay where they are. The request is heard for one frame.
    void request_halt() { request = 1; }
    bool halt_requested() { return request >= 2; }

    void set_target_point(const Vec2& point) { has_target_point = 1, target_point = point; }
    void request_texture(u32 slot, const char* path);  // one is loaded a frame

    // stage_events.cpp: what they ask for on behalf of the stage as a whole

    void start_shake(f32 strength, f32 decay) { shake = strength, shake_decay = decay; }  // shakes the screen
    void stop_shake();
    TaskNode* make_shake_action(f32 strength, f32 decay);
    void change_music(s32 track);                             // after a fade
    void fade_map_layer(u32 layer, u8 alpha, s32 frames);     // behind the last layer: the background
    void request_reset(u32 a, u32 b, u32 c);
    void set_restart_point(const Vec2& place, u32 a, u32 b);  // and notes a checkpoint that was never reached before
    void reset_restart_point();                               // to the start of the map
    void set_map_choice(s32 choice) { map_choice = choice; }
    GameString stage_file_name(s32 stage);
};
static_assert(sizeof(PlayStage) == 476 && offsetof(PlayStage, objects) == 136 && offsetof(PlayStage, map) == 176 &&
              offsetof(PlayStage, current_player) == 192 && offsetof(PlayStage, enemy_spawner) == 252 &&
              offsetof(PlayStage, map_variant) == 268 && offsetof(PlayStage, registry) == 312 &&
              offsetof(PlayStage, weight) == 348 && offsetof(PlayStage, random) == 388 &&
              offsetof(PlayStage, difficulty) == 404 && offsetof(PlayStage, score_history) == 464);

f32 bullet_speed_scaled(u32 rank_level);  // of enemies' bullets
f32 snapped_angle(f32 angle);             // the nearest of the angles that bullets fly at
f32 hit_point_factor(PlayStage* stage);   // of large enemies: what the player carries makes them stronger
