#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vec2.h"
#include "guest/kernel/vector.h"

struct DrawObject;
struct PlayStage;
struct RectObject;
struct RemoteChannel;
struct Rgba;
struct ScrollSoundNode;
struct SlotThread;
struct StageData;
struct StageMap;
struct TileLayer;

// One command of a script. A parameter is a number, or the bits of a float.
struct StageRecord {
    be_s32 command;
    be_s32 param1, param2, param3, param4, param5, param6;
};
static_assert(sizeof(StageRecord) == 28);

// Plays a file of commands: each stage has one that runs along with it, and cut-scenes and screens have others. What
// commands show stays in numbered slots, where later ones move, change and delete it.
//
// Files may be damaged. A command for a slot, text, layer or variable that isn't there does nothing; where a script
// can't go on, it ends with a report.
struct StageScript : FrameworkObject {
    static constexpr Address kTable = 0x802422B8;
    static constexpr u32 kSlots = 32, kDeepestCall = 8, kVariables = 8;
    static constexpr s32 kNoMusic = -1;

    Ptr<PlayStage> owner;         // null: the script belongs to a screen
    Ptr<LockedList> action_list;  // the movements that commands have started
    Ptr<LockedList> object_list;  // owns what is in the slots, and the threads
    Ptr<DrawObject> slots[kSlots];
    Ptr<SlotThread> threads[kSlots];
    Ptr<RectObject> bar_top, bar_bottom;  // black; null in a stage's script
    Ptr<ScrollSoundNode> pending_node;    // null: no alarm is set
    u8 finish_on_end;
    Vec2 start_scroll;
    Ptr<const StageRecord> current;
    u8 done;
    be_s32 music_track;
    be_s32 call_depth;
    Ptr<const StageRecord> call_stack[kDeepestCall];
    be_s32 entries[2];  // where it goes on when the player comes back, and when a life is lost; negative: nowhere
    Ptr<const StageRecord> loop_start;
    be_s32 loop_count;
    Rect tile_source;
    Vec2i tile_dest;
    Ptr<StageRecord> records;  // a record that is no command ends them
    GuestVector<GameString> names;
    Ptr<RemoteChannel> controls;  // whose buttons the script can ask for, or null
    be_s32 vars[kVariables];

    void construct(const char* path, u8 finish_on_end, RemoteChannel* controls, PlayStage* owner);
    void construct_for_stage(PlayStage* owner);
    void* destroy(s32 flag);

    void load(const char* path);
    void reload();          // the file of the stage, which may be another one now
    void reset();           // drops all that commands have made; the script goes on where it is
    s32 rewind(s32 entry);  // -> 0 when the script has no such entry
    void release_pending_node();

    void update();  // executes records until one has to wait
    s32 stage_value(u32 selector);
    const StageRecord* record_at(s32 number);      // null: there is none
    bool swap_records(StageData* data, u32 size);  // -> whether the file is sound

    // A parameter that is a float, where 0 stands for 1: a movement's exponent, see Interp, or a text's typing speed.
    static f32 rate(s32 bits);
    static const char* path_of(const StageRecord* record);  // the file that it comes from

private:
    void construct_lists(PlayStage* owner, u8 finish_on_end, RemoteChannel* controls);
    void take_data(StageData* data, const char* path);
    void drop_objects();

    // How the script goes on after a command.
    enum Flow {
        kNext,
        kJumped,     // at the record that the command has made the current one
        kStay,       // with the same record in the next frame
        kNextFrame,  // with the next record in the next frame
    };
    Flow execute(const StageRecord& record);
    Flow jump_to(s32 record);
    Flow fail(const char* problem);
    void end();

    // script_flow.cpp: waiting, and the way through the records
    Flow cmd_wait_frames(s32 frames);
    Flow cmd_wait_scroll(s32 x);
    Flow cmd_wait_no_live();
    Flow cmd_loop_begin(s32 passes);
    Flow cmd_loop_end();
    Flow cmd_call(s32 record);
    Flow cmd_return();
    Flow cmd_set_var(u32 variable, s32 value);
    Flow cmd_if_compare(s32 record, s32 a, s32 relation, s32 b);
    Flow cmd_if_event_bit(u32 bit, s32 record);
    Flow cmd_if_button(s32 record, u32 button);
    Flow cmd_end();
    s32 first_operand(const StageRecord& comparison);

    // script_slots.cpp: what the script shows. 0 frames: at once
    Flow cmd_create_model(u32 slot, u32 image_base, s32 key);
    Flow cmd_create_sprite(u32 slot, u32 texture, s32 key);
    Flow cmd_create_rect(u32 slot, s32 key, const Vec2i& position, const Vec2i& size);
    Flow cmd_create_text(u32 slot, s32 key, u32 name, bool large);
    Flow cmd_create_wide_text(u32 slot, s32 key, u32 name, f32 speed);
    Flow cmd_create_localised_text(u32 slot, s32 key, s32 record, f32 speed);
    Flow cmd_delete_slot(u32 slot);
    Flow cmd_start_slot_thread(u32 slot, s32 record);
    Flow cmd_move_slot(u32 slot, const Vec2i& place, bool relative, s32 frames, f32 exponent);
    Flow cmd_scale_slot(u32 slot, const Vec2i& percent, s32 frames, f32 exponent);
    Flow cmd_colour_slot(u32 slot, const Rgba& colour, s32 frames);
    Flow cmd_play_animation(u32 slot, s32 animation, s32 ending);
    Flow cmd_set_animation_speed(u32 slot, f32 speed);
    Flow cmd_set_model_flag(u32 slot, bool grid);
    Flow cmd_wait_model(u32 slot);
    Flow cmd_set_sprite_rects(u32 slot, const Vec2i& origin, const Vec2i& size);
    Flow cmd_set_sprite_vector(u32 slot, const Vec2i& pivot);
    Flow cmd_fit_text(u32 slot, u32 width);
    Flow cmd_wait_text(u32 slot);
    Flow cmd_move_bars(s32 top, s32 bottom, s32 frames, f32 exponent);
    Flow put_in_slot(u32 slot, DrawObject* object, s32 key);
    DrawObject* object_in(u32 slot);  // null: there is none, as below
    const GameString* name_at(u32 name);

    // script_stage.cpp: the stage around the script, textures and sounds
    Flow cmd_set_scroll_speed(s32 percent, s32 frames);
    Flow cmd_seek_stage(const Vec2i& scroll);
    Flow cmd_seed_random(u32 seed);
    Flow cmd_clear_event_word();
    Flow cmd_create_fixed(const StageRecord& record);
    Flow cmd_spawn_render_pass_object(const Vec2i& position, s32 length, s32 record);
    Flow cmd_fade_map_layer(u32 layer, u32 alpha, s32 frames);
    Flow cmd_change_map_layer(u32 layer, u32 texture, u32 frames, s32 delay);
    Flow cmd_change_scenery();
    Flow cmd_set_tile_source(const Rect& tiles);
    Flow cmd_set_tile_dest(const Vec2i& cell);
    Flow cmd_paste_tiles(u32 layer);
    Flow cmd_clear_cells(const Rect& cells);
    Flow cmd_load_texture(u32 texture, u32 name);
    Flow cmd_load_localised_texture(const StageRecord& record);
    Flow cmd_play_music(s32 track);
    Flow cmd_fade_music(s32 frames);
    Flow cmd_play_listed_sound(u32 index);
    Flow cmd_stop_sound(u32 sound);
    Flow cmd_scroll_sound(s32 from_x, s32 period);
    StageMap* stage_map();
    TileLayer* map_layer(u32 layer);
};
static_assert(sizeof(StageScript) == 544 && offsetof(StageScript, slots) == 124 &&
              offsetof(StageScript, pending_node) == 388 && offsetof(StageScript, done) == 408 &&
              offsetof(StageScript, entries) == 452 && offsetof(StageScript, records) == 492 &&
              offsetof(StageScript, vars) == 512);

// Creates the objects of a stage that scripts place, not its map.
void create_fixed_object(StageScript* script, const StageRecord* record);
