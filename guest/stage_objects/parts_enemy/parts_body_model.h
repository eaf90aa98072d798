#pragma once

#include "guest/display/trailing_model.h"

struct InterpPartsEnemy;

// The body of an InterpPartsEnemy. Plates stand in the way to its core, and go one by one as its hit points fall.
struct PartsBodyModel : TrailingModel {
    static constexpr Address kTable = 0x8023D3A8;

    enum Tag : s32 { kFirstPlate = 10, kCore = 20 };
    static constexpr s32 kPlates = 4;

    Ptr<InterpPartsEnemy> owner;

    void construct(InterpPartsEnemy* owner);

    bool part_intact(s32 tag);  // also true of all that can't be lost
    void part_hook(DrawCommand* command, s32 tag);
};
static_assert(sizeof(PartsBodyModel) == 228);

// Where the picture that a model shows now has a part, relative to the model and at half the size of this one.
bool find_model_part(ModelInstance* model, DrawCommand* command, s32 tag);
