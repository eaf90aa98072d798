#include "guest/input/controller_input.h"

#include "guest/input/keyboard.h"
#include "guest/input/pad_manager.h"
#include "guest/kernel/heap.h"

namespace {

constexpr Global<u8> input_setup_done{0x8039A944};
constexpr s8 kNoController = -1;
constexpr u32 kFirstPort = 0x80000000;

void start_pads_and_keyboard() {
    if (input_setup_done) return;
    input_setup_done = 1;
    PADInit();
    kpad_set_ext_read_flag();
    keyboard_open();
    pad_manager = create<PadManager>();
}

}  // namespace

GUEST_FUNCTION(800ACA70, ControllerInput::construct)
void ControllerInput::construct() {
    RemoteReader::construct(1);
    vtable = kTable;
    hook.vtable = kHookTable;
    first_pad_update = 1;
    keyboard_repeat = 0;
    for (u32 i : times(4u)) device_kinds[i] = kNoRemote, pads_present[i] = 0;
    set_sideways(1);
    start_pads_and_keyboard();
}

GUEST_FUNCTION(800ADBD0, ControllerInput::destroy)
GUEST_FUNCTION(800ADCE0, ThroughHook<&ControllerInput::destroy>::call)
void* ControllerInput::destroy(s32 flag) { return RemoteReader::destroy(flag); }

GUEST_FUNCTION(800ACC10, ControllerInput::pad_update)
GUEST_FUNCTION(800ADCD0, ThroughHook<&ControllerInput::pad_update>::call)
void ControllerInput::pad_update() {
    pad_manager->read_once();
    RemoteState state{};
    for (u32 i : times(4u)) {
        kpad_update(this, s32(i), &state);
        device_kinds[i] = device_kind(state.status);
        state.buttons = remote_buttons(state.status);

        const PADStatus& pad = pad_manager->ports[i];
        pads_present[i] = pad.error == 0;
        if (pad.error == 0) state.buttons |= pad_buttons(pad);
        else if (i == 0 && pad.error == kNoController) PADReset(kFirstPort);

        if (i == 0) state.buttons |= keyboard_read(keyboard_repeat);

        if (first_pad_update) apply_remote_state(channels + i, &state);
        apply_remote_state(channels + i, &state);
    }
    first_pad_update = 0;
}

RemoteChannel* add_controls(LockedList* list) {
    auto* input = create<ControllerInput>();
    list->append(input);
    return input->call<ControllerInput::vt::channel>(0);
}
