#include "guest/stage_runtime/script_layer.h"

#include "guest/display/rect_object.h"
#include "guest/display/screen_fader.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/sound/sound_actions.h"
#include "guest/stage_runtime/stage_script.h"

constexpr Rgba kBlack = 0x000000FF, kClear = 0x00000000;
constexpr s32 kFadeFrames = 15;
constexpr Vec2i kScreenSize{640, 480};
constexpr s32 kBackdropKey = 1000;  // behind everything

GUEST_FUNCTION(8006F020, ScriptLayer::construct)
void ScriptLayer::construct(const char* path) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = add_controls(&children);
    script = create<StageScript>(path, 0, nullptr, nullptr);
    auto* backdrop = create<RectObject>(Vec2i{0, 0}, kScreenSize, kBlack);
    backdrop->set_key(kBackdropKey);
    children.append_all({script, screen_fader->make_fade(kBlack, kClear, kFadeFrames), backdrop});
}

GUEST_FUNCTION(8006F850, FrameworkObject::destroy)

GUEST_FUNCTION(8006F220, ScriptLayer::update)
void ScriptLayer::update() {
    if (script->done || controls->pressed() & kConfirmButton) close();
}

void ScriptLayer::close() {
    screen_fader->fade_out(kFadeFrames);
    sound_interface->fade_music(kFadeFrames);
    actions.append_all({wait(kFadeFrames), finish_later(script), screen_fader->make_fade(kBlack, kClear, 1),
                        sound_interface->make_stop_music_action(), finish_later(this)});
}

GUEST_FUNCTION(8006F350, TaskNode::finish)
GUEST_FUNCTION(8006F8D0, TaskNode::destroy)
GUEST_FUNCTION(8006F910, TaskNode::destroy)
GUEST_FUNCTION(8006F950, pair_static_init<0x8039A7E8, 0x8039CB0C, 0x8039CABC>)
