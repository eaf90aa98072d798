#pragma once

#include "runtime/core/types.h"

// The vertices of what is being drawn, as the graphics card reads them. The game writes a primitive's components one by
// one, each vertex's position first.

// What a primitive is painted with.
struct Material {
    u16 x, y, width, height;  // the texture's texels in the atlas or in a picture
    u32 look;                 // palette, filter, wrapping and blending: see Batch::look
};

struct Vertex {
    f32 x, y;  // everything the game draws lies in the plane z = 0
    f32 s, t;
    u32 color;  // red in the high byte
    Material material;
    f32 window[4];  // the part of the texture that the primitive shows: smallest s, t, largest s, t
};

struct VertexWriter {
    Vertex* vertex;  // the one being written
    Material material;
};

extern VertexWriter vertex_writer;
