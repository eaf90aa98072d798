#include "guest/scenes/loading_display.h"

#include "guest/app/video_system.h"
#include "guest/data/file_cache.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/display/text_object.h"
#include "guest/kernel/delegate.h"
#include "guest/platform/gx.h"
#include "guest/sound/sound_interface.h"

namespace {

constexpr Text kPictureFile{0x80242990}, kText{0x80242984};
constexpr Table<Ptr<const char>> kFiles{0x80247938};  // null after the last

constexpr Constant<f32> kSpeed{0x8039CB10}, kX{0x8039CB14}, kY{0x8039CB18}, kScale{0x8039CB1C};
constexpr s32 kAnimation = 26;
constexpr Vec2i kTextPlace{400, 400};
constexpr s32 kPatience = 15;  // a short loading shows nothing

}  // namespace

void LoadingDisplay::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    video_system->load_texture_file(0, kPictureFile, kGXTlutRGB5A3);
    auto* model = create<ModelInstance>(0u, &current_draw_buffer_small);
    model->play(kAnimation, kLoop, 0, kSpeed);
    model->set_position(kX, kY);
    model->set_scale(kScale);
    children.append(model);
    text = create<TextObject>(kText, kSmallFont, &current_draw_buffer_small);
    text->set_position(kTextPlace);
    text->set_scale(kScale);
    children.append(text);

    model->hide();
    text->hide();
    children.append(sequence({wait(kPatience), make_enable_action(model), make_enable_action(text)}));
}

GUEST_FUNCTION(80070590, LoadingDisplay::load_files)
void LoadingDisplay::load_files() {
    for (const Ptr<const char>* file = kFiles.begin(); *file; ++file) file_cache->add(*file);
    sound_load_data(sound_interface);
}
