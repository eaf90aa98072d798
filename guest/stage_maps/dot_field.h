#pragma once

#include "guest/display/draw_object.h"

struct StageMap;

// Coloured dots that drift to the left.
struct DotField : DrawObject {
    static constexpr Address kTable = 0x80243700;

    struct Dot {
        Vec2 position, velocity;
        Rgba colour;
    };

    be_u32 active[4];  // a bit for each dot
    Dot dots[128];
    Ptr<StageMap> map;

    void construct(s32 key, StageMap* map);
    void* destroy(s32 flag);
    void draw();
};
static_assert(sizeof(DotField) == 2628 && sizeof(DotField::Dot) == 20);
