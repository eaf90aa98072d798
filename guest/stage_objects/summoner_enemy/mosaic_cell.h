#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"

struct DrawCommandBuffer;
struct MosaicLayer;

// A square of the mosaic. In its first frame it falls into its pieces; from then on it only holds them.
struct MosaicCell : FrameworkObject {
    static constexpr Address kTable = 0x80240808;

    Member state_function;
    Ptr<Ptr<DrawCommandBuffer>> target;
    Vec2 corner;
    Ptr<MosaicLayer> layer;

    void construct(MosaicLayer* layer, const Vec2& corner);
    void update() { state_function.call(this); }
    void build_pieces();
};
static_assert(sizeof(MosaicCell) == 140);
