/*
 * Draws the rows into a buffer of their own, turns that into a texture and puts a window of the
 * texture on the screen, which cuts off what lies beyond. place_of() derives a row's place from
 * choice alone, so scroll_to() changes choice first and then sends the rows from where they are to
 * their new places. step() fades the rows by their present places, then ticks content, which holds
 * the moves and the rows, and renders the result.
 */
#include "guest/play_scene/choice_list.h"

#include "guest/app/render_passes.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance_b.h"
#include "guest/kernel/heap.h"
#include "guest/play_scene/demo_window.h"

#include <cmath>

namespace {

constexpr Constant<f32> kMiddleX{0x8039CCC4}, kMiddleY{0x8039CD2C};  // where the chosen row lies
constexpr Constant<f32> kStepX{0x8039CCDC}, kStepY{0x8039CD30};
constexpr Constant<f32> kScale{0x8039CCB8}, kMoveExponent{0x8039CCE8};

constexpr Constant<f32> kZero{0x8039CCDC}, kFarthest{0x8039CD14}, kDistanceScale{0x8039CD18};
constexpr Constant<f64> kFadeExponent{0x8039CD20};
constexpr Constant<f32> kFade{0x8039CD28}, kFullAlpha{0x8039CD08};

constexpr u32 kBufferSize = 0x8000;
constexpr s32 kRowHeight = 32, kMoveFrames = 10;
constexpr ImageRect kFirstRow{1, 0, 0, 232, kRowHeight, 0, 0, 0};
constexpr ImageRect kWindow{kLayerSlotA, 16, 120, 608, 96, 0, 0, 0};

void fade_with_distance(ModelInstanceB* row) {
    f32 distance = kMiddleY - row->get_position().y;
    if (!(distance > kZero)) distance = -distance;
    // A row at kFarthest or beyond is hidden and keeps its old colour. A nearer one may have been
    // hidden by an earlier step, so it is shown again.
    if (!(distance < kFarthest)) return row->hide();
    row->show();
    f32 part = f32(std::pow(f64(distance * kDistanceScale), kFadeExponent));
    row->set_colour({255, 255, 255, u8(to_s32(std::nearbyint(kFade * part + kFullAlpha)))});
}

}  // namespace

void ChoiceList::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    choice = 0;
    buffer = create<DrawCommandBuffer>(kBufferSize);
    moves = make_parallel_list(0);
    content = make_parallel_list(0);
    content->append(moves);
    for (u32 i : times(u32(std::size(rows)))) {
        auto* row = create<ModelInstanceB>(kFirstRow, &buffer);
        row->set_position(place_of(s32(i)));
        row->set_key(100);
        row->set_scale(kScale);
        // The rows' pictures lie one below the other in a single image: row 3 starts at 3 * 32 =
        // 96.
        row->set_source_origin({0, kRowHeight * s32(i)});
        content->append(row);
        rows[i] = row;
    }
}

GUEST_FUNCTION(80087CF0, ChoiceList::destroy)
void* ChoiceList::destroy(s32 flag) {
    buffer->destroy(1);
    delete_node(content);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80087A30, ChoiceList::step)
void ChoiceList::step() {
    buffer->reset();
    for (ModelInstanceB* row : rows) fade_with_distance(row);
    content->tick();
    render_pass_with_copy(video_system, buffer, &video_system->texture_slots[kLayerSlotA]);
    show_through_window(kWindow);
}

void ChoiceList::scroll_to(s32 choice_) {
    choice = choice_;
    // Moves that still run are dropped, or two of them would pull at the same row.
    moves->clear();
    for (u32 i : times(u32(std::size(rows))))
        moves->append(make_move_action(rows[i], rows[i]->get_position(), place_of(s32(i)), kMoveFrames, kMoveExponent));
}

// With choice 2, row 0 lies two steps before the middle and row 4 two steps after it.
Vec2 ChoiceList::place_of(s32 row) { return Vec2{kMiddleX, kMiddleY} + Vec2{kStepX, kStepY} * f32(row - choice); }
