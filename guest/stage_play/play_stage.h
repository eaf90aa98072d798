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

    PlayerObject* player() { return current_player; }
    StageMap* stage_map() { return map; }

    // New objects. From now on they are the stage's.
    void add_object(TaskNode* object, s32 layer = 0) { (layer == 0 ? objects : early_objects)->append(object); }
    void push_effect(TaskNode* effect) { effects->prepend(effect); }
    EffectObject* spawn_effect(u32 image_base, s32 animation, const Vec2& place) {
        OnGuestStack<Vec2> at(place);
        return call_address<EffectObject*, PlayStage*, u32, s32, const Vec2*>(0x8007A0B0, this, image_base, animation,
                                                                              at.get());
    }
    void object_registry_add(SimpleObject* object) {
        call_address<void, PlayStage*, SimpleObject*>(0x800750E0, this, object);
    }
    void object_registry_remove(SimpleObject* object) {
        call_address<void, PlayStage*, SimpleObject*>(0x800753C0, this, object);
    }

    // What keeps its place in the stage calls this once a frame.
    void apply_scroll(Vec2& place) { place -= Vec2(scroll_step); }

    void add_score(s32 slot, u32 points) { call_address<void, PlayStage*, s32, u32>(0x8007A190, this, slot, points); }
    void start_shake(f32 strength, f32 decay) { shake = strength, shake_decay = decay; }  // shakes the screen
    void add_weight(f32 share) { weight += share; }
    void add_rank_points(s32 points) { rank_points += points; }
    s32 rank_level() { return call_address<s32, PlayStage*>(0x8007A380, this); }  // 0 to 32
    s32 formation_size() { return call_address<s32, PlayStage*>(0x80077610, this); }  // loops played, and difficulty
    u32 count_kill(u32 kills) { return call_address<u32, PlayStage*, u32>(0x8007A320, this, kills); }
    s32 next_drop_kind() { return call_address<s32, PlayStage*>(0x8007B000, this); }

    // False only for recordings of the first version, whose arithmetic must stay as it was.
    bool plays_by_current_rules() { return call_address<bool, PlayStage*>(0x800744B0, this); }

    void fade_map_layer(u32 layer, u32 alpha, s32 frames) {  // behind the last layer: the background
        call_address<void, PlayStage*, u32, u32, s32>(0x8007AB60, this, layer, alpha, frames);
    }
    void request_texture(u32 slot, const char* path) {  // one is loaded a frame
        call_address<void, TextureRequestQueue*, u32, const char*>(0x80073AE0, texture_requests, slot, path);
    }

    void set_map_choice(s32 choice) { map_choice = choice; }
    void reset_restart_point() { call_address<void, PlayStage*>(0x8007AE10, this); }
};
static_assert(sizeof(PlayStage) == 476 && offsetof(PlayStage, objects) == 136 && offsetof(PlayStage, map) == 176 &&
              offsetof(PlayStage, current_player) == 192 && offsetof(PlayStage, enemy_spawner) == 252 &&
              offsetof(PlayStage, map_variant) == 268 && offsetof(PlayStage, registry) == 312 &&
              offsetof(PlayStage, weight) == 348 && offsetof(PlayStage, random) == 388 &&
              offsetof(PlayStage, difficulty) == 404 && offsetof(PlayStage, score_history) == 464);

// The speed of an enemy's bullet at a rank level.
inline f32 bullet_speed_scaled(u32 rank_level) { return call_address<f32, u32>(0x80073AA0, rank_level); }

// The nearest of the angles that bullets fly at.
inline f32 snapped_angle(f32 angle) { return call_address<f32, f32>(0x80073A60, angle); }
