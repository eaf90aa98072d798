/*
 * Builds a scrolling cave with sky, wavy ground, a flown player and a steady supply of things to
 * meet. open_cavern() fills the grid of a SampleStage and appends the members that do the rest.
 * Ground draws the grid at the map's scroll, while CavernEvents counts frames and adds objects to
 * the stage at fixed remainders of that count.
 */
#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/object_framework/chained_stage_object.h"
#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/stage_cue_object.h"
#include "guest/object_framework/tree_object.h"
#include "guest/platform/gx.h"
#include "guest/stage_objects/stage_script_target.h"
#include "sample/stand_ins/pilot.h"
#include "sample/stand_ins/scenes.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr s32 kCavernWidth = 160;  // cells

struct Ground : DrawObject {
    static constexpr Address kTable = 0x803BF240;

    Ptr<StageMap> map;

    void construct(StageMap* map_) {
        DrawObject::construct();
        vtable = kTable;
        map = map_;
    }

    void draw() {
        s32 first = s32(map->scroll.x) / StageMap::kCellSize;
        for (s32 y = 0; y < map->height; ++y) {
            // A screen 40 cells wide shows parts of 41 columns when the scroll stands inside a
            // cell. The bound at map->width keeps the index from running into the next row at the
            // map's right end.
            for (s32 x = first; x < std::min<s32>(first + 41, map->width); ++x) {
                if (!map->cells[y * map->width + x]) continue;
                Vec2 place = Vec2{f32(x), f32(y)} * StageMap::kCellSize - map->scroll;
                draw_buffer_single->push_rect({place, {16, 16}, (x + y) % 2 ? 0x604838FF : 0x68503CFF}, 100);
            }
        }
    }
};

// Sends bullets, items, eruptions, and lights that are after the options.
struct CavernEvents : TaskNode {
    static constexpr Address kTable = 0x803BF2C0;

    Ptr<PlayStage> stage;
    be_u32 frame;
    StageScriptTarget sender;
    Ptr<ChainedStageObject> lights[2];

    void construct(PlayStage* stage_) {
        TaskNode::construct(kTable);
        stage = stage_;
    }

    void update() {
        ++frame;
        if (frame % 60 == 0) send_bullets();
        if (frame % 50 == 10) send_item(s32(frame / 50));
        if (frame % 400 == 100) stage->add_object(create<StageCueObject>(stage, Vec2{560, 380}, 160, 0));
        if (frame % 400 == 300) stage->add_object(create<StageCueObject>(stage, Vec2{600, 20}, 120, 1));
        // Lights come at frames 200, 700 and so on, and get their commands 250 frames later, so
        // lights[] is filled by the time command_lights() reads it.
        if (frame % 500 == 200) send_lights();
        if (frame % 500 == 450) command_lights();
    }

    void send_bullets() {
        // Twelve steps of 30 make a full ring of 360.
        for (s32 i = 0; i < 12; ++i)
            stage->add_object(create<EnemyBullet>(stage, Vec2{440, 160}, s32(frame / 60 % 2), f32(i * 30), 3.0f));
    }

    void send_item(s32 number) {
        s32 kind = number % 4;
        // Number 4 gives 120 + 280 % 240 = 160, and number 5 leaves the remainder 2 and goes to
        // 464.
        f32 y = number % 3 == 2 ? 464 : 120 + f32(number * 70 % 240);  // every third in the ground
        stage->add_object(create<DropItem>(stage, Vec2{664, y}, kind, kind == DropItem::kChainBonus ? 3 : 1));
    }

    void send_lights() {
        for (u32 i = 0; i < 2; ++i) {
            lights[i] = create<ChainedStageObject>(&sender, stage, Vec2{500, 100 + f32(i) * 200}, 270.0f);
            stage->add_object(lights[i]);
        }
    }

    // One takes the last option and those that follow it, the other leaves.
    void command_lights() {
        // Stays null while the player has no options; then both lights get command 1.
        TreeObject* last = nullptr;
        for (TreeObject* option : chain(stage->player()->option_chain)) last = option;
        if (last) lights[0]->start(last);
        else lights[0]->set_command(1);
        lights[1]->set_command(1);
    }
};

}  // namespace

GUEST_FUNCTION(F0FF0040, Ground::draw)
GUEST_FUNCTION(F0FF0044, CavernEvents::update)

void open_cavern(FrameworkObject* scene) {
    document_values_read();
    game_params->falling_limit = 24;
    video_system->load_texture_file(0, "2#sprites0.bmp", kGXTlutRGB5A3);
    video_system->load_texture_file(2, "2#sprites2.bmp", kGXTlutRGB5A3);

    add_sky(scene);
    auto* stage = create<SampleStage>();
    StageMap* map = stage->map;
    // The stage starts with a grid 40 cells wide, so the larger one must be there before the loop
    // below writes with kCavernWidth as its row length.
    map->allocate_grid({kCavernWidth, 30});
    for (s32 x = 0; x < kCavernWidth; ++x)
        for (s32 y = s32(26 + 2 * std::sin(f32(x) / 5)); y < map->height; ++y) map->cells[y * kCavernWidth + x] = 1;
    map->speed = 1;

    stage->members->append(create<Ground>(map));
    add_flown_player(stage, Vec2{160, 200});
    stage->members->append(create<CavernEvents>(stage));
    scene->children.append(stage);
}
