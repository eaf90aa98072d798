#include "guest/app/video_system.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/kernel/heap.h"
#include "guest/sound/sound_interface.h"
#include "sample/stand_ins/scenes.h"

namespace {

constexpr u32 kFirstSheet = 1, kSheets = 7, kBackground = 9;

// A picture that fills the screen.
struct Backdrop : DrawObject {
    static constexpr Address kTable = 0x803BF040;

    void construct() {
        DrawObject::construct();
        vtable = kTable;
        key = 10000;
    }
    void draw() {
        const TextureSlot& slot = video_system->texture_slots[kBackground];
        ImageRect window{kBackground, 0, 0, slot.width, slot.height, 0, 0, 0};
        DrawCommand command;
        build_draw_command(&command, &window);
        command.colour = colour;
        draw_buffer_single->push_command(command, key);
    }
};

ModelInstance* add_model(FrameworkObject* scene, s32 animation, f32 x, f32 y) {
    auto* model = create<ModelInstance>(kFirstSheet);
    model->play(animation, kLoop, 0, 1);
    model->set_position(x, y);
    model->set_scale(2);
    scene->children.append(model);
    return model;
}

}  // namespace

GUEST_FUNCTION(F0FF0004, Backdrop::draw)

void open_title(FrameworkObject* scene) {
    video_system->load_tpl_texture(kBackground, "2#title.tpl", 0);
    auto* title = create<Backdrop>();
    scene->children.append(title);
    scene->children.append(make_colour_tween(title, 0xFFFFFF00, 0xFFFFFFFF, 40, 1));
    sound_interface->play_music(1);
}

// Every animation of the set that a stage would show, some of them turning, growing and fading.
void open_sprites(FrameworkObject* scene) {
    for (u32 sheet = 0; sheet < kSheets; ++sheet) {
        char path[] = "2#sprites0.bmp";
        path[9] = char('0' + sheet);
        video_system->load_texture_file(kFirstSheet + sheet, path, 2);
    }
    video_system->load_texture_file_b(kBackground, "2#sky.bmp");
    scene->children.append(create<Backdrop>());
    const s32 animations[] = {1, 5, 8, 9, 10, 12, 13, 15, 18, 22, 25, 31, 40, 41, 74, 75, 76, 80, 81, 82, 91, 93, 103, 108, 113, 146};
    for (u32 i = 0; i < std::size(animations); ++i)
        add_model(scene, animations[i], f32(70 + i % 7 * 84), f32(60 + i / 7 * 84));

    ModelInstance* turning = add_model(scene, 113, 520, 400);
    scene->children.append(make_rotation_action(turning, 300, 0, 720, 1));
    scene->children.append(make_scale_action_uniform(turning, {1, 1}, 300, 3, 2));
    ModelInstance* flying = add_model(scene, 12, 600, 440);
    scene->children.append(make_move_action(flying, {680, 440}, {-40, 440}, 400, 1));
    sound_interface->play_sound(kSoundConfirm);
    sound_interface->play_music(2);
}
