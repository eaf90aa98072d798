/*
 * Prepares what the scenes share and then runs the first scene update by update. construct loads
 * the parameters, the font and the colours, reworks some colour tables in place, creates the
 * shared objects behind their globals and ends by choosing collide as the state that update calls.
 * collide clears both hit lists, lets the scene fill them, resolves the hits and draws two bars.
 * destroy takes the scene down before the shared objects that it may still reach through the
 * globals.
 */
#include "guest/play_scene/play_scene.h"

#include "guest/app/draw_commands.h"
#include "guest/app/video_system.h"
#include "guest/data/file_cache.h"
#include "guest/data/game_params.h"
#include "guest/data/palette_manager.h"
#include "guest/data/record_table.h"
#include "guest/display/screen_fader.h"
#include "guest/input/kpad_manager.h"
#include "guest/platform/gx.h"
#include "guest/play_scene/copy_pass.h"
#include "guest/play_scene/startup_sequence.h"
#include "guest/scenes/first_scene.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

namespace {

constexpr Constant<Member> kCollide{0x80243AD8};
constexpr Text kFontFile{0x80243AE4}, kColourFile{0x80243AF8};
constexpr Constant<f32> kLowerBand{0x8039CC98};
constexpr u32 kFontSlot = 17;

// Cycles of 32 colour tables in which some of the colours turn to a dark grey, the more the later the table.
struct ColourRange {
    be_u32 first, last;
};
struct RampTables {
    be_u32 first_table;
    Ptr<const ColourRange> ranges;  // one with a last colour of 0 ends them
};
constexpr Table<RampTables> kRampTables{0x80230F00};  // one without ranges ends them
constexpr u32 kCycle = 32, kNegativeTable = 456, kLastColour = 255;
constexpr Constant<f32> kSteps{0x8039CC6C};
constexpr Constant<f64> kCurve{0x8039CC70};

// Moves a channel in a straight line towards 32, so part 0 leaves it alone and part 1 gives 32. A
// value of 232 with part 0.5 becomes 232 - 100 = 132; values below 32 grow brighter.
u8 greyed(u8 value, f32 part) { return u8(to_s32(std::nearbyint(f32(value) + f32(32 - value) * part))); }

void grey_out(u32 table, const ColourRange& range, f32 part) {
    SourceColour* colours = palette_manager->source_table(table);
    if (!colours) return;
    // Both ends belong to the range, and the upper one is cut to 255 so that a range from the data
    // can't run past the last colour.
    for (u32 i = range.first; i <= std::min<u32>(range.last, kLastColour); ++i)
        colours[i] = {greyed(colours[i].blue, part), greyed(colours[i].green, part), greyed(colours[i].red, part),
                      colours[i].unused};
}

void make_ramps() {
    for (const RampTables* tables = kRampTables.begin(); tables->ranges; ++tables) {
        for (const ColourRange* range = tables->ranges; range->last != 0; ++range) {
            // Step 0 is left out, so the first table of a cycle keeps its loaded colours and 31
            // tables change. The greying starts from what the table holds now, so a second run
            // without a fresh load would darken it further.
            for (u32 step = 1; step < kCycle; ++step, irq_check())
                grey_out(tables->first_table + step, *range, f32(std::pow(f64(f32(step) / kSteps), kCurve)));
        }
    }
}

void make_negative_table() {
    SourceColour* colours = palette_manager->source_table(kNegativeTable);
    if (!colours) return;
    // Colour 0 keeps its loaded value. The cast cuts the inverted int back to a byte: 0x20 becomes
    // 0xDF.
    for (u32 i = 1; i <= kLastColour; ++i)
        colours[i] = {u8(~colours[i].blue), u8(~colours[i].green), u8(~colours[i].red), colours[i].unused};
}

template<class T> void delete_global(const Global<Ptr<T>>& global) {
    // The global still points to the object while that is being destroyed and is cleared
    // afterwards, so a second call finds null and does nothing.
    if (T* object = global) object->destroy(1);
    global = nullptr;
}

u32 copy_pass_flag() { return play_scene_copy_pass_flag; }
void set_copy_pass_flag(u32 value) { play_scene_copy_pass_flag = u8(value); }

}  // namespace

GUEST_FUNCTION(80084C40, copy_pass_flag)
GUEST_FUNCTION(80084C50, set_copy_pass_flag)
GUEST_FUNCTION(800859B0, pair_static_init<0x8039A850, 0x8039CCA8, 0x8039CCAC>)

GUEST_FUNCTION(80083C90, PlayScene::construct)
void PlayScene::construct(const GameString* name_) {
    FrameworkObject::construct();
    vtable = kTable;
    name = *name_;
    load_game_params();
    video_system->load_texture_file(kFontSlot, kFontFile, kGXTlutRGB5A3);
    palette_manager->load(kColourFile);
    // Both functions rework loaded colours, so they have to follow the load, which would otherwise
    // overwrite their results.
    make_ramps();
    make_negative_table();

    screen_fader = create<ScreenFader>();
    file_cache = create<FileCache>();
    record_table = create<RecordTable>();
    hit_list = create<HitList>(HitList::kCapacity);
    ground_list = create<HitList24>(HitList24::kCapacity);
    wpad_disconnect_others();
    actions.append(create<StartupSequence>());
    first_scene = create<FirstScene>();
    state_function = kCollide;
}

GUEST_FUNCTION(80084950, PlayScene::destroy)
void* PlayScene::destroy(s32 flag) {
    delete_node(first_scene);
    delete_global(hit_list);
    delete_global(ground_list);
    delete_global(screen_fader);
    delete_global(file_cache);
    delete_global(record_table);
    // The name is a member and not a separate object, hence -1 here where delete_global passes 1.
    name.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80084AC0, PlayScene::update)

// All that flies adds its hit boxes while the scene updates; then it learns whom it met.
GUEST_FUNCTION(80084AF0, PlayScene::collide)
void PlayScene::collide() {
    // Boxes live for one update. This must come before the scene's tick: if skipped, old boxes
    // would remain at their former places, and if done later, it would throw away the new ones.
    hit_list->clear();
    ground_list->clear();
    screen_fader->tick();
    first_scene->tick();
    hit_list->collide();
    for (f32 y : {0.0f, f32(kLowerBand)}) current_draw_buffer_large->push_rect({{0, y}, {640, 16}, 0x000000FF}, -50);
}
