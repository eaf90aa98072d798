#pragma once

#include "guest/kernel/framework_object.h"

// Until the game's scenes are built, the sample shows what there is in scenes of its own, one after the other; the start
// button goes on to the next. They go when the real ones arrive.

struct SampleScene {
    s32 frames;
    void (*open)(FrameworkObject* scene);  // fills the scene's children and actions
};

void open_sprites(FrameworkObject* scene);
void open_waves(FrameworkObject* scene);
void open_cavern(FrameworkObject* scene);
void open_stage_1(FrameworkObject* scene);
void open_stage_2(FrameworkObject* scene);
void open_stage_3(FrameworkObject* scene);
void open_stage_4(FrameworkObject* scene);
void open_stage_5(FrameworkObject* scene);
void open_extra_stage(FrameworkObject* scene);

void add_sky(FrameworkObject* scene);
