#pragma once

#include "guest/kernel/framework_object.h"

struct StageMap;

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
