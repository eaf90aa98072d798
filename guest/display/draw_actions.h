#pragma once

#include "guest/display/draw_object.h"

// Actions that change a drawable over time. They are task nodes: the caller appends them to a list that runs each
// frame, one after the other or side by side, and they finish by themselves. The drawable must outlive them.
//     actions.append(make_colour_tween(picture, kClear, kWhite, 30, kUnit));
// The exponent shapes the movement, see Interp.

LockedList* make_colour_tween(DrawObject* drawable, const Rgba& from, const Rgba& to, s32 frames, f32 exponent);

TaskNode* make_enable_action(DrawObject* drawable);   // shows it
TaskNode* make_disable_action(DrawObject* drawable);  // hides it

TaskNode* make_move_action(DrawObject* drawable, const Vec2& from, const Vec2& to, s32 frames, f32 exponent);
TaskNode* make_scale_action(DrawObject* drawable, const Vec2& from, const Vec2& to, s32 frames, f32 exponent);
TaskNode* make_scale_action_uniform(DrawObject* drawable, const Vec2& from, s32 frames, f32 to, f32 exponent);
TaskNode* make_rotation_action(DrawObject* drawable, s32 frames, f32 from, f32 to, f32 exponent);

bool acts_on(TaskNode* action, DrawObject* drawable);  // whether one of these actions changes this drawable
