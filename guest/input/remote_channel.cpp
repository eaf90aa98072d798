#include "guest/input/remote_channel.h"

#include "guest/kernel/heap.h"
#include "guest/kernel/lists.h"

GUEST_FUNCTION(800BBCF0, RemoteChannel::construct)
void RemoteChannel::construct() {
    *this = {};  // the HOME menu looks at a channel before its first refresh
    vtable = kTable;
    left_x = left_y = right_x = right_y = kStickAtRest;
}

GUEST_FUNCTION(800BBD30, RemoteChannel::destroy)
void* RemoteChannel::destroy(s32 flag) {
    if (attachment) attachment->call<TaskNode::vt::destroy>(1);
    if (flag > 0) game_delete(this);
    return this;
}

// A button that repeats is let go for one frame, so that the next one sees it pressed again.
static void repeat_buttons(RemoteChannel* channel) {
    if (channel->repeat_mask == 0) return;
    if (!(channel->held & channel->repeat_mask)) {
        channel->repeat_countdown = channel->repeat_delay;
    } else if (--channel->repeat_countdown == 0) {
        channel->repeat_countdown = channel->repeat_interval;
        channel->held &= ~channel->repeat_mask;
    }
}

GUEST_FUNCTION(800BBDB0, remote_state_from_kpad)
void remote_state_from_kpad(RemoteChannel* channel, const RemoteState* state) {
    channel->previous = channel->held;
    channel->held = state->buttons;
    channel->pointer_x = state->pointer_x;
    channel->pointer_y = state->pointer_y;
    channel->left_x = state->left_x;
    channel->left_y = state->left_y;
    channel->right_x = state->right_x;
    channel->right_y = state->right_y;
    channel->status = state->status;
    repeat_buttons(channel);
}
