/*
 * Keeps a volume setting, the number on screen and the loudness heard in step. A press changes the
 * setting through a pointer, and refresh then rewrites the number and hands the sound interface a
 * fraction of full volume.
 */
#include "guest/menus/volume_widget.h"

#include "guest/saves/save_data.h"
#include "guest/sound/sound_interface.h"

constexpr Text kAtFirst{0x8039904C};
constexpr Constant<f32> kFullVolume{0x8039CDC8};
constexpr s32 kValueX = 352;

GUEST_FUNCTION(80095240, VolumeWidget::construct)
void VolumeWidget::construct(const char* name_, const Vec2i& place_, be_s32* volume_, s32 channel_) {
    Widget::construct(name_, place_);
    volume = volume_;
    vtable = kTable;
    channel = channel_;
    value_text = add_text(kAtFirst, place);
    // Has to come last: refresh uses value_text, volume and channel. It also applies the stored
    // volume as soon as the row is built.
    call<vt::refresh>();
}

GUEST_FUNCTION(800953D0, VolumeWidget::refresh)
void VolumeWidget::refresh() {
    value_text->set_position(Vec2i{kValueX, place.y});
    value_text->set_number(*volume, 3, 0);
    f32 loudness = f32(u32(*volume)) / kFullVolume;
    if (channel == kMusic) sound_interface->set_music_volume(loudness);
    if (channel == kEffects) sound_interface->set_effects_volume(loudness);
}

GUEST_FUNCTION(8009BD80, VolumeWidget::input)
s32 VolumeWidget::input(u32 buttons) {
    step(*volume, 0, SaveData::kVolumes.highest, buttons);
    call<vt::refresh>();
    return 0;
}

GUEST_FUNCTION(8009BC30, VolumeWidget::show_help)
void VolumeWidget::show_help() { help_holder->show_message(u32(channel)); }

GUEST_FUNCTION(8009BC20, TaskNode::nothing)
