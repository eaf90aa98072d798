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
    Vec2 pair;     // what the first word points to
};
inline std::vector<Created> created;

inline Vec2 pair_at(u32 address) { return memory_contains(address, sizeof(Vec2)) ? *at<Vec2>(address) : Vec2{}; }

template<Address constructor> void construct_stand_in(Ctx* ctx) {
    at<TaskNode>(ctx->r[3])->construct(DrawObject::kTable);
    created.push_back({constructor, pair_at(ctx->r[5]), {s32(ctx->r[6]), s32(ctx->r[7]), s32(ctx->r[8])},
                       {f32(ctx->f[1]), f32(ctx->f[2])}, pair_at(ctx->r[6])});
}

template<Address... constructors> void stand_in_for() {
    created.clear();
    ((function_at(constructors) ? void() : register_function(constructors, construct_stand_in<constructors>, "stand-in")), ...);
}
