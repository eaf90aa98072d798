#pragma once

#include "guest/display/model_instance.h"

// Steps of a model's script: task nodes for a list that runs one after the other. The model must outlive them.
//     actions.append(make_play_anim_action(model, kOpenAnimation, kStopAtEnd, kUnit));
//     actions.append(make_wait_anim_action(model));

TaskNode* make_play_anim_action(ModelInstance* model, s32 animation, s32 mode, f32 speed);
TaskNode* make_wait_anim_action(ModelInstance* model);  // until it has stopped: a looping model never does
TaskNode* make_set_speed_action(ModelInstance* model, f32 speed);
