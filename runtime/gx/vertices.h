#pragma once

#include "runtime/core/types.h"

// The vertices of what is being drawn, as the graphics card will read them. The game writes a primitive's components
// one by one, position first.

struct Vertex {
    f32 x, y;      // everything the game draws lies in the plane z = 0
    f32 s, t;
    u32 colour;    // red in the high byte
    u32 material;  // which texture, palette and blending: see batch.h
};

struct VertexWriter {
    Vertex* vertex;  // the one being written
    u32 material;    // of the primitive being written
};

extern VertexWriter vertex_writer;
