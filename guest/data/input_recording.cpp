#include "guest/data/input_recording.h"

#include "guest/kernel/heap.h"
#include "guest/platform/compression.h"

#include <cstring>

namespace {

// The seven recorded buttons: their bits in the game's mask and in a frame's byte.
constexpr struct {
    u8 button, stored;
} kButtons[] = {{0x01, 0x08}, {0x02, 0x10}, {0x04, 0x20}, {0x08, 0x40}, {0x10, 0x01}, {0x20, 0x04}, {0x40, 0x02}};

}  // namespace

GUEST_FUNCTION(800B4640, InputRecording::construct)
void InputRecording::construct(u32 mode_, u32 capacity_) {
    vtable = kTable;
    data = static_cast<u8*>(heap_b_alloc(capacity_));
    capacity = data ? capacity_ : 0;
    length = 0;
    packed = 0;
    rewind(mode_);
}

GUEST_FUNCTION(800B46A0, InputRecording::destroy)
void* InputRecording::destroy(s32 flag) {
    heap_b_dlfree(data);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800B4720, InputRecording::rewind)
void InputRecording::rewind(u32 mode_) {
    mode = mode_;
    cursor = 0;
    full = 0;
}

GUEST_FUNCTION(800B4790, InputRecording::write_buttons)
void InputRecording::write_buttons(u32 buttons) {
    if (cursor >= capacity) {
        full = 1;
        return;
    }
    u8 frame = 0;
    for (auto [button, stored] : kButtons)
        if (buttons & button) frame |= stored;
    data[cursor++] = frame;
}

GUEST_FUNCTION(800B4830, InputRecording::read_buttons)
u32 InputRecording::read_buttons() {
    if (cursor >= capacity) return 0;
    u8 frame = data[cursor++];
    u32 buttons = 0;
    for (auto [button, stored] : kButtons)
        if (frame & stored) buttons |= button;
    return buttons;
}

GUEST_FUNCTION(800B4710, InputRecording::is_full)
GUEST_FUNCTION(800B48C0, InputRecording::at_end)
GUEST_FUNCTION(800B48E0, InputRecording::position)
GUEST_FUNCTION(800B4A60, InputRecording::is_packed)

GUEST_FUNCTION(800B48F0, InputRecording::saved_blocks)
u32 InputRecording::saved_blocks(u32 words) { return (cursor + 4 * words + 96 + 255) >> 8; }

GUEST_FUNCTION(800B4910, InputRecording::pack)
void InputRecording::pack() {
    void* smaller = game_new_array(cursor);
    u32 size = lz_compress(data, cursor, smaller);
    packed = size != 0;
    if (packed) {
        std::memcpy(data, smaller, size);
        cursor = size;
    }
    game_delete_array(smaller);
}

GUEST_FUNCTION(800B4740, InputRecording::load)
void InputRecording::load(const void* source, u32 size) {
    cursor = 0;
    length = 0;
    if (size > capacity) return;
    std::memcpy(data, source, size);
    length = size;
}

GUEST_FUNCTION(800B49E0, InputRecording::expand)
void InputRecording::expand(u32 was_packed) {
    packed = 0;
    if (!was_packed) return;
    u32 size = compressed_size_from_header(data, length);
    void* unpacked = size <= capacity ? game_new_array(size) : nullptr;
    if (unpacked && lz_uncompress(data, length, unpacked, size)) {
        std::memcpy(data, unpacked, size);
        length = size;
    } else {
        length = 0;
    }
    game_delete_array(unpacked);
}
