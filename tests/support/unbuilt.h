#pragma once

#include "guest/display/draw_object.h"

#include <vector>

// Stands in for constructors of objects that aren't built yet, and keeps what they were given. Those that are built do
// their own work.
struct Created {
    Address constructor;
    Vec2 position;
    s32 words[3];  // after the position
    f32 numbers[2];
};
inline std::vector<Created> created;

template<Address constructor> void construct_stand_in(Ctx* ctx) {
    at<TaskNode>(ctx->r[3])->construct(DrawObject::kTable);
    created.push_back({constructor, memory_contains(ctx->r[5], sizeof(Vec2)) ? *at<Vec2>(ctx->r[5]) : Vec2{},
                       {s32(ctx->r[6]), s32(ctx->r[7]), s32(ctx->r[8])}, {f32(ctx->f[1]), f32(ctx->f[2])}});
}

template<Address... constructors> void stand_in_for() {
    created.clear();
    ((function_at(constructors) ? void() : register_function(constructors, construct_stand_in<constructors>, "stand-in")), ...);
}
