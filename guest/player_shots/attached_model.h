#pragma once

#include "guest/display/model_instance.h"

struct SimpleObject;

// The flash at a muzzle: a model that goes along with an object. Its position is relative to that of the object.
struct AttachedModel : ModelInstance {
    static constexpr Address kTable = 0x8023EBB8;

    Ptr<SimpleObject> carrier;

    void construct(SimpleObject* carrier);
    void draw();
};
static_assert(sizeof(AttachedModel) == 96);
