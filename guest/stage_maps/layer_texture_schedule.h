#pragma once

#include "guest/kernel/framework_object.h"

struct StageMap;
struct TileLayer;

// Changes the textures of a map's first two layers, again and again.
struct LayerTextureSchedule : FrameworkObject {
    static constexpr Address kTable = 0x802436B8;

    Ptr<StageMap> map;

    void construct(StageMap* map_) {
        FrameworkObject::construct();
        vtable = kTable;
        map = map_;
    }

    void build_layer_texture_schedule();  // its step
};
static_assert(sizeof(LayerTextureSchedule) == 116);

// Gives a layer another texture when its turn comes.
struct TextureSwitchAction : TaskNode {
    static constexpr Address kTable = 0x80243604;

    Ptr<TileLayer> layer;
    be_u32 texture, frames;
    be_s32 delay;

    void construct(TileLayer* layer, u32 texture, u32 frames, s32 delay);
    void run();
};
static_assert(sizeof(TextureSwitchAction) == 32);
