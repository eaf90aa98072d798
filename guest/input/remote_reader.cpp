/*
 * Keeps four channels up to date from its retrace hook, each by way of kpad_update and
 * apply_remote_state. The count only answers channel_count and does not limit the work.
 */
#include "guest/input/remote_reader.h"

#include "guest/kernel/runtime_library.h"

GUEST_FUNCTION(800BC9B0, RemoteReader::construct)
void RemoteReader::construct(s32 count_) {
    KpadUser::construct(0);
    vtable = kTable;
    hook.vtable = kHookTable;
    count = count_;
    first_update = 1;
    channels = __construct_new_array<RemoteChannel>(4);
    // Enabled last, since on_retrace writes to the channels.
    hook.enable();
}

GUEST_FUNCTION(800BCB30, RemoteReader::destroy)
GUEST_FUNCTION(800BD020, ThroughHook<&RemoteReader::destroy>::call)
void* RemoteReader::destroy(s32 flag) {
    __destroy_new_array<RemoteChannel>(channels);
    return KpadUser::destroy(flag);
}

GUEST_FUNCTION(800BCBC0, RemoteReader::channel_count)
s32 RemoteReader::channel_count() { return count; }

GUEST_FUNCTION(800BCBD0, RemoteReader::channel)
RemoteChannel* RemoteReader::channel(s32 index) { return channels + index; }

// Buttons that are held already when the reader comes are not newly pressed: the first state counts as the one before
// as well.
GUEST_FUNCTION(800BCBE0, RemoteReader::on_retrace)
GUEST_FUNCTION(800BD010, ThroughHook<&RemoteReader::on_retrace>::call)
void RemoteReader::on_retrace() {
    RemoteState state{};
    for (u32 i : times(4u)) {
        kpad_update(this, s32(i), &state);
        // Applied twice, a state with buttons 0x1 first gives previous 0 and held 0x1, then 0x1 in
        // both, so pressed() is 0.
        if (first_update) apply_remote_state(channels + i, &state);
        apply_remote_state(channels + i, &state);
    }
    first_update = 0;
}
