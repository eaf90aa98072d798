#include "guest/input/input_handlers.h"

#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/kernel/heap.h"
#include "guest/platform/button_map.h"
#include "guest/saves/save_data.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Table<be_u32> kActions{0x80231290};  // what the four columns of assigned buttons do
constexpr ButtonPair kMirrored[] = {{kLeftButton, kRightButton}, {kRightButton, kLeftButton}};
constexpr u32 kRepeatColumn = 3;
constexpr u32 kRepeatFrames = 6;
constexpr u32 kPadRow = 3;

// The rows of assigned buttons that count: that of the remote in its grip, and that of the older controller.
template<class F> u32 with_rows(ControllerInput* input, u32 buttons, F&& change) {
    u32 kind = input->device_kinds[0];
    if (kind != kNoRemote) buttons = change(buttons, kind - 1);
    if (input->pads_present[0]) buttons = change(buttons, kPadRow);
    return buttons;
}

}  // namespace

GUEST_FUNCTION(800ADA50, InputHandler::destroy)
GUEST_FUNCTION(800ADA90, InputHandler::destroy)
GUEST_FUNCTION(800ADAD0, InputHandler::destroy)
GUEST_FUNCTION(800ADB10, InputHandler::destroy)
GUEST_FUNCTION(800ADB50, InputHandler::destroy)
GUEST_FUNCTION(800ADB90, InputHandler::destroy)
void* InputHandler::destroy(s32 flag) {
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800ABEA0, InputHandlerA::construct)
void InputHandlerA::construct(RemoteChannel* source_) {
    vtable = kTable;
    source = source_;
}

GUEST_FUNCTION(800ABEC0, InputHandlerA::process)
u32 InputHandlerA::process(u32) { return source->held; }

GUEST_FUNCTION(800AC060, InputHandlerTable::construct)
void InputHandlerTable::construct(ControllerInput* input_, PlayStage* stage_) {
    vtable = kTable;
    input = input_;
    stage = stage_;
    for (u32 i : times(32u)) counters[i] = 0, unused[i] = 1;
}

GUEST_FUNCTION(800AC120, InputHandlerTable::process)
u32 InputHandlerTable::process(u32 buttons) {
    PlayerObject* player = stage->player();
    if (player && fires_while_held(player, player->shot_type())) return buttons;
    return with_rows(input, buttons, [this](u32 word, u32 row) { return repeat_row(word, row); });
}

GUEST_FUNCTION(800AC220, InputHandlerTable::repeat_row)
u32 InputHandlerTable::repeat_row(u32 buttons, u32 row) {
    u32 repeating = save_data->buttons[row][kRepeatColumn];
    for (u32 i : times(32u)) {
        u32 button = 1u << i;
        if (!(repeating & button)) continue;
        if (!(buttons & button)) {
            counters[i] = 0;
            continue;
        }
        if (counters[i] != 0) buttons &= ~button;
        counters[i] = (counters[i] + 1) % kRepeatFrames;
    }
    return buttons;
}

GUEST_FUNCTION(800ABED0, InputHandlerB::construct)
void InputHandlerB::construct(ControllerInput* input_) {
    vtable = kTable;
    input = input_;
}

GUEST_FUNCTION(800ABEF0, InputHandlerB::process)
u32 InputHandlerB::process(u32 buttons) {
    return with_rows(input, buttons, [buttons](u32 word, u32 row) {
        for (u32 i : times(4u))
            if (buttons & save_data->buttons[row][i]) word |= kActions[i];
        return word;
    });
}

GUEST_FUNCTION(80076010, InputHandlerE::construct)
void InputHandlerE::construct() { vtable = kTable; }

GUEST_FUNCTION(800AC020, InputHandlerE::process)
u32 InputHandlerE::process(u32 buttons) {
    if (!game_params->mirrored) return buttons;
    u32 sides = buttons & (kLeftButton | kRightButton);
    return (buttons ^ sides) | map_buttons(kMirrored, sides);
}

GUEST_FUNCTION(800AC310, InputHandlerC::construct)
void InputHandlerC::construct(InputRecording* recording_) {
    vtable = kTable;
    recording = recording_;
}

GUEST_FUNCTION(800AC330, InputHandlerC::process)
u32 InputHandlerC::process(u32 buttons) {
    recording->write_buttons(buttons);
    return buttons;
}

GUEST_FUNCTION(800AC370, InputHandlerD::construct)
void InputHandlerD::construct(InputRecording* recording_) {
    vtable = kTable;
    recording = recording_;
}

GUEST_FUNCTION(800AC390, InputHandlerD::process)
u32 InputHandlerD::process(u32) { return recording->read_buttons(); }
