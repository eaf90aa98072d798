#include "guest/data/text_table.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/display/model_instance_b.h"
#include "guest/display/rect_object.h"
#include "guest/display/text_object.h"
#include "guest/display/wide_text_object.h"
#include "guest/kernel/runtime_library.h"
#include "guest/stage_runtime/script_nodes.h"
#include "runtime/core/convert.h"

constexpr Constant<f32> kSteady{0x8039CAB8}, kNewScale{0x8039CACC}, kPercent{0x8039CAD8};
constexpr Constant<f32> kMiddle{0x8039CAD0}, kTextHalf{0x8039CAD4};
constexpr s32 kCentred = 9999;
constexpr Vec2i kTextBox{256, 256}, kLocalisedTextBox{600, 256};
constexpr f32 kBarHeight = 240;

DrawObject* StageScript::object_in(u32 slot) { return slot < kSlots ? static_cast<DrawObject*>(slots[slot]) : nullptr; }

const GameString* StageScript::name_at(u32 name) { return name < names.size() ? &names[name] : nullptr; }

StageScript::Flow StageScript::put_in_slot(u32 slot, DrawObject* object, s32 key) {
    if (slot >= kSlots) {
        delete_node(object);
        return kNext;
    }
    cmd_delete_slot(slot);
    slots[slot] = object;
    object->set_key(key);
    object->set_scale(kNewScale);
    object_list->append(object);
    return kNext;
}

// What moves the object must end with it.
StageScript::Flow StageScript::cmd_delete_slot(u32 slot) {
    DrawObject* object = object_in(slot);
    if (!object) return kNext;
    for (TaskNode* action : nodes(*action_list))
        if (acts_on(action, object)) action->finish();
    for (TaskNode* node : nodes(*object_list))
        if (node->vtable == SlotThread::kTable && static_cast<SlotThread*>(node)->target == object) node->finish();
    object->finish();
    slots[slot] = nullptr;
    threads[slot] = nullptr;
    return kNext;
}

StageScript::Flow StageScript::cmd_create_model(u32 slot, u32 image_base, s32 key) {
    return put_in_slot(slot, create<ModelInstance>(image_base), key);
}

StageScript::Flow StageScript::cmd_create_sprite(u32 slot, u32 texture, s32 key) {
    return put_in_slot(slot, create<ModelInstanceB>(ImageRect{texture}), key);
}

StageScript::Flow StageScript::cmd_create_rect(u32 slot, s32 key, const Vec2i& position, const Vec2i& size) {
    return put_in_slot(slot, create<RectObject>(position, size, Rgba(0xFFFFFFFF)), key);
}

StageScript::Flow StageScript::cmd_create_text(u32 slot, s32 key, u32 name, bool large) {
    const GameString* text = name_at(name);
    return text ? put_in_slot(slot, create<TextObject>(text->c_str(), large ? kLargeFont : kSmallFont), key) : kNext;
}

StageScript::Flow StageScript::cmd_create_wide_text(u32 slot, s32 key, u32 name, f32 speed) {
    const GameString* text = name_at(name);
    return text ? put_in_slot(slot, create<WideTextObject>(*text, kTextBox, nullptr, speed), key) : kNext;
}

// The record holds the number of the first language's text; the others follow it.
StageScript::Flow StageScript::cmd_create_localised_text(u32 slot, s32 key, s32 record, f32 speed) {
    const StageRecord* first = record_at(record);
    if (!first) return fail("names no record");
    const GameString* text = name_at(get_text_language() + u32(first->param1));
    return text ? put_in_slot(slot, create<WideTextObject>(*text, kLocalisedTextBox, nullptr, speed), key) : kNext;
}

// A thread that is there already goes on beside the new one.
StageScript::Flow StageScript::cmd_start_slot_thread(u32 slot, s32 record) {
    DrawObject* object = object_in(slot);
    if (!object) return kNext;
    const StageRecord* first = record_at(record);
    if (!first) return fail("names no record");
    threads[slot] = create<SlotThread>(object, first);
    object_list->append(threads[slot]);
    return kNext;
}

StageScript::Flow StageScript::cmd_move_slot(u32 slot, const Vec2i& place, bool relative, s32 frames, f32 exponent) {
    DrawObject* object = object_in(slot);
    if (!object) return kNext;
    Vec2 to(place);
    if (place.x == kCentred)
        if (auto* text = cast<WideTextObject>(object)) to.x = f32(to_s32(kMiddle - kTextHalf * f32(text->measure().x)));
    if (relative) to += Vec2(floored(object->get_position()));
    move_object(object, action_list, to, frames, exponent);
    return kNext;
}

StageScript::Flow StageScript::cmd_scale_slot(u32 slot, const Vec2i& percent, s32 frames, f32 exponent) {
    if (DrawObject* object = object_in(slot))
        scale_object(object, action_list, {f32(percent.x) / kPercent, f32(percent.y) / kPercent}, frames, exponent);
    return kNext;
}

StageScript::Flow StageScript::cmd_colour_slot(u32 slot, const Rgba& colour, s32 frames) {
    DrawObject* object = object_in(slot);
    if (!object) return kNext;
    if (frames == 0) object->set_colour(colour);
    else action_list->append(make_colour_tween(object, object->get_colour(), colour, frames, kSteady));
    return kNext;
}

StageScript::Flow StageScript::cmd_play_animation(u32 slot, s32 animation, s32 ending) {
    if (auto* model = cast<ModelInstance>(object_in(slot))) play_animation(model, animation, ending);
    return kNext;
}

StageScript::Flow StageScript::cmd_set_animation_speed(u32 slot, f32 speed) {
    if (auto* model = cast<ModelInstance>(object_in(slot))) model->set_speed(speed);
    return kNext;
}

StageScript::Flow StageScript::cmd_set_model_flag(u32 slot, bool grid) {
    if (auto* model = cast<ModelInstance>(object_in(slot))) model->grid = grid;
    return kNext;
}

StageScript::Flow StageScript::cmd_wait_model(u32 slot) {
    auto* model = cast<ModelInstance>(object_in(slot));
    return model && model->is_running() ? kStay : kNext;
}

StageScript::Flow StageScript::cmd_set_sprite_rects(u32 slot, const Vec2i& origin, const Vec2i& size) {
    if (auto* sprite = cast<ModelInstanceB>(object_in(slot))) {
        sprite->set_source_origin(origin);
        sprite->set_size(size);
    }
    return kNext;
}

StageScript::Flow StageScript::cmd_set_sprite_vector(u32 slot, const Vec2i& pivot) {
    if (auto* sprite = cast<ModelInstanceB>(object_in(slot))) sprite->set_pivot(Vec2(pivot));
    return kNext;
}

StageScript::Flow StageScript::cmd_fit_text(u32 slot, u32 width) {
    auto* text = cast<WideTextObject>(object_in(slot));
    if (!text) return kNext;
    f32 half = f32(text->measure().x) * kTextHalf;
    if (half > f32(width / 2)) text->set_scale(f32(width) / half, kNewScale);
    return kNext;
}

// An object of another kind holds the script up for good.
StageScript::Flow StageScript::cmd_wait_text(u32 slot) {
    DrawObject* object = object_in(slot);
    if (!object) return kNext;
    auto* text = cast<WideTextObject>(object);
    return text && text->is_done() ? kNext : kStay;
}

StageScript::Flow StageScript::cmd_move_bars(s32 top, s32 bottom, s32 frames, f32 exponent) {
    if (bar_top) move_object(bar_top, action_list, {0, f32(top) - kBarHeight}, frames, exponent);
    if (bar_bottom) move_object(bar_bottom, action_list, {0, f32(bottom)}, frames, exponent);
    return kNext;
}
