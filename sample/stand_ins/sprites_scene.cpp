/*
 * Shows a gallery of animations before a sky. open_sprites() loads the sheets, puts the sky first
 * among the scene's children, then lays out looping models in a grid and adds two more that
 * actions move. Nothing here runs per frame except Backdrop::draw(); the rest is left to the
 * children of the scene.
 */
#include "guest/app/video_system.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/kernel/heap.h"
#include "guest/platform/gx.h"
#include "guest/sound/sound_interface.h"
#include "sample/stand_ins/scenes.h"

namespace {

// The values up to kExplosions are texture slots as well as the digits in the file names, so their
// order matters. kSheets is their count, and kBackground lies apart from them.
enum Sheet : u32 { kPlayer, kEnemies, kMoreEnemies, kStrips, kGiants, kMoreGiants, kExplosions, kSheets, kBackground = 15 };

// A picture that fills the screen.
struct Backdrop : DrawObject {
    static constexpr Address kTable = 0x803BF040;

    void construct() {
        DrawObject::construct();
        vtable = kTable;
        key = 10000;
    }
    void draw() {
        // The size is read from the slot at each draw, so the window covers whatever picture is
        // loaded there.
        const TextureSlot& slot = video_system->texture_slots[kBackground];
        ImageRect window{kBackground, 0, 0, slot.width, slot.height, 0, 0, 0};
        DrawCommand command;
        build_draw_command(&command, &window);
        // The window carries neither colour nor scale, so those set on the object, such as the
        // sky's 2, are passed on here.
        command.colour = colour;
        command.scale = scale;
        draw_buffer_single->push_command(command, key);
    }
};

ModelInstance* add_model(FrameworkObject* scene, Sheet sheet, s32 animation, f32 x, f32 y) {
    auto* model = create<ModelInstance>(sheet);
    model->play(animation, kLoop, 0, 1);
    model->set_position(x, y);
    model->set_scale(2);
    scene->children.append(model);
    return model;
}

}  // namespace

GUEST_FUNCTION(F0FF0004, Backdrop::draw)

static void add_sky(FrameworkObject* scene) {
    video_system->load_texture_file_b(kBackground, "2#sky.bmp");
    auto* sky = create<Backdrop>();
    sky->set_scale(2);
    scene->children.append(sky);
}

// Animations of all sheets, some of them turning, growing and flying.
void open_sprites(FrameworkObject* scene) {
    for (u32 sheet = 0; sheet < kSheets; ++sheet) {
        char path[] = "2#sprites0.bmp";
        // Replaces the digit, which is at index 9 of the name.
        path[9] = char('0' + sheet);
        video_system->load_texture_file(sheet, path, kGXTlutRGB5A3);
    }
    add_sky(scene);

    const struct {
        Sheet sheet;
        s32 animation;
    } models[] = {
        {kEnemies, 1}, {kEnemies, 5}, {kEnemies, 8}, {kEnemies, 9}, {kEnemies, 13}, {kEnemies, 20}, {kEnemies, 93},
        {kMoreEnemies, 6}, {kMoreEnemies, 91}, {kMoreEnemies, 100}, {kMoreEnemies, 103}, {kMoreEnemies, 108},
        {kMoreEnemies, 146}, {kMoreEnemies, 164}, {kPlayer, 31}, {kPlayer, 35}, {kPlayer, 40}, {kPlayer, 41},
        {kPlayer, 74}, {kPlayer, 76}, {kPlayer, 61}, {kExplosions, 80}, {kExplosions, 81}, {kExplosions, 82},
        {kExplosions, 83}, {kExplosions, 190}, {kGiants, 112}, {kMoreGiants, 174},
    };
    // Seven to a row: model 9 is in column 2 of row 1, at {238, 130}. i / 7 must be cut to a whole
    // row before it is multiplied. The 28 entries fill four rows, the last at y 290, above the two
    // models below.
    for (u32 i = 0; i < std::size(models); ++i)
        add_model(scene, models[i].sheet, models[i].animation, f32(70 + i % 7 * 84), f32(50 + i / 7 * 80));

    ModelInstance* turning = add_model(scene, kGiants, 113, 480, 400);
    // Both actions take the same model, so its turning and growing overlap.
    scene->children.append(make_rotation_action(turning, 300, 0, 720, 1));
    scene->children.append(make_scale_action_uniform(turning, {1, 1}, 300, 3, 2));
    ModelInstance* flying = add_model(scene, kEnemies, 12, 600, 440);
    // Both ends lie outside a screen 640 wide, so the model comes in from the right and goes out
    // on the left.
    scene->children.append(make_move_action(flying, {680, 440}, {-40, 440}, 400, 1));
    sound_interface->play_sound(kSoundConfirm);
    sound_interface->play_music(2);
}
