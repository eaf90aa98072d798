#pragma once

#include "guest/kernel/framework_object.h"

// Until the game's scenes are built, the sample shows what there is in scenes of its own, one after the other; the start
// button goes on to the next. They go when the real ones arrive.

struct SampleScene {
    s32 frames;
    void (*open)(FrameworkObject* scene);  // fills the scene's children and actions
};

void open_sprites(FrameworkObject* scene);
void open_stage(FrameworkObject* scene);
void open_cavern(FrameworkObject* scene);
void open_first_map(FrameworkObject* scene);
void open_plants(FrameworkObject* scene);
void open_walls(FrameworkObject* scene);

void add_sky(FrameworkObject* scene);
