#include "guest/app/draw_commands.h"

#include "guest/kernel/heap.h"
#include "runtime/core/loops.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kZero{0x8039B5F0};
constexpr Constant<f32> kUnit{0x8039B5F4};

// A record of the buffer: its type, then a DrawCommand or a FillRect. Whatever doesn't fit goes into the spare room
// behind the storage, so that callers can write to it, and is not drawn.
template<class T> T* push(DrawCommandBuffer* buffer, DrawCommandBuffer::RecordType type, const T& payload, s32 key) {
    constexpr u32 kSize = 4 + sizeof(T);
    u32 room = buffer->top.address - buffer->index_end.address;
    if (room < kSize + sizeof(DrawCommandBuffer::Entry)) {
        T* spare = at<T>(buffer->index.address + buffer->capacity);
        *spare = payload;
        return spare;
    }
    be_u32* record = at<be_u32>(buffer->top.address - kSize);
    *record = type;
    T* copy = reinterpret_cast<T*>(record + 1);
    *copy = payload;
    buffer->top = record;
    *buffer->index_end = {record, key};
    buffer->index_end = buffer->index_end + 1;
    ++buffer->count;
    return copy;
}

void rgba_pack(Rgba* target, u32 red, u32 green, u32 blue, u32 alpha) {
    *target = {u8(red), u8(green), u8(blue), u8(alpha)};
}

}  // namespace

GUEST_FUNCTION(80055600, rgba_pack)

GUEST_FUNCTION(8000A2A0, build_draw_command)
void build_draw_command(DrawCommand* command, const ImageRect* image) {
    *command = {
        .flags = image->flags,
        .texture = image->texture,
        .position = {kZero, kZero},
        .size = {f32(image->width), f32(image->height)},
        .source = {f32(image->x), f32(image->y)},
        .pivot = {f32(image->pivot_x), f32(image->pivot_y)},
        .scale = {kUnit, kUnit},
        .rotation = kZero,
        .colour = 0xFFFFFFFF,
        .palette = nullptr,
    };
}

GUEST_FUNCTION(8000A7C0, DrawCommandBuffer::construct)
void DrawCommandBuffer::construct(u32 capacity_) {
    vtable = kTable;
    capacity = capacity_;
    index = static_cast<Entry*>(game_new_array(capacity_ + sizeof(DrawCommand)));
    offset = {kZero, kZero};
    reset();
}

GUEST_FUNCTION(8000A840, DrawCommandBuffer::destroy)
void* DrawCommandBuffer::destroy(s32 flag) {
    game_delete_array(index);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(8000A8B0, DrawCommandBuffer::reset)
void DrawCommandBuffer::reset() {
    count = 0;
    sorted = 0;
    index_end = index;
    top = at<be_u32>(index.address + capacity);
}

GUEST_FUNCTION(8000B180, DrawCommandBuffer::set_offset)
void DrawCommandBuffer::set_offset(f32 x, f32 y) { offset = {x, y}; }

GUEST_FUNCTION(8000A8E0, DrawCommandBuffer::push_command)
DrawCommand* DrawCommandBuffer::push_command(const DrawCommand& command, s32 key) {
    return push(this, kCommand, command, key);
}

GUEST_FUNCTION(8000A9B0, DrawCommandBuffer::push_rect)
FillRect* DrawCommandBuffer::push_rect(const FillRect& rect, s32 key) { return push(this, kRect, rect, key); }

// Backwards, because the target's sort turns equal keys round: a sorted buffer's copy is drawn like itself.
GUEST_FUNCTION(8000AA30, DrawCommandBuffer::copy_into)
void DrawCommandBuffer::copy_into(DrawCommandBuffer* target, Vec2 shift) {
    if (count == 0) return;
    shift -= offset;
    for (u32 i : times(count)) {
        const Entry& entry = index[count - 1 - i];
        void* payload = entry.record + 1;
        if (*entry.record == kCommand) {
            target->push_command(*static_cast<DrawCommand*>(payload), entry.key)->position += shift;
        } else if (*entry.record == kRect) {
            target->push_rect(*static_cast<FillRect*>(payload), entry.key)->position += shift;
        }
    }
    target->sorted = 0;
}

GUEST_FUNCTION(8000AD00, DrawCommandBuffer::sort)
void DrawCommandBuffer::sort() {
    if (!sorted) sort_range(0, s32(count) - 1);
    sorted = 1;
}

// Descending keys, equal ones in the reverse of their order.
GUEST_FUNCTION(8000AD80, DrawCommandBuffer::sort_range)
void DrawCommandBuffer::sort_range(s32 first, s32 last) {
    if (first >= last) return;
    Entry *begin = index + first, *end = index + last + 1;
    std::reverse(begin, end);
    std::stable_sort(begin, end, [](const Entry& a, const Entry& b) { return a.key > b.key; });
}

GUEST_FUNCTION(80006FB0, draw_buffer_other_large)
DrawCommandBuffer* draw_buffer_other_large() { return draw_buffers_large[draw_buffer_index ^ 1]; }

GUEST_FUNCTION(80006FD0, draw_buffer_other_small)
DrawCommandBuffer* draw_buffer_other_small() { return draw_buffers_small[draw_buffer_index ^ 1]; }
