#include "batch.h"

#include "texture_formats.h"

#include <algorithm>

Batch batch;
VertexWriter vertex_writer;

bool Batch::has_room(u32 count) const {
    return vertex_count + count <= kMaxVertices && palettes.size() / 256 + 64 <= kMaxPaletteRows;
}

void Batch::begin_strip(u32 count) {
    u32 first = begin(count);
    u32* index = &indices[index_count];
    for (u32 i = first; i + 2 < first + count; ++i, index += 3) {
        index[0] = i;
        index[1] = i + 1;
        index[2] = i + 2;
    }
    index_count = u32(index - indices.data());
}

void Batch::begin_quads(u32 count) {
    u32 first = begin(count);
    u32* index = &indices[index_count];
    for (u32 i = first; i + 3 < first + count; i += 4, index += 6) {
        index[0] = index[3] = i;
        index[1] = i + 1;
        index[2] = index[4] = i + 2;
        index[5] = i + 3;
    }
    index_count = u32(index - indices.data());
}

u32 Batch::begin(u32 count) {
    finish_primitive();
    if (stale) vertex_writer.material = material();
    stale = false;
    vertex_writer.vertex = &vertices[vertex_count] - 1;
    vertex_count += count;
    return primitive_start;
}

void Batch::finish_primitive() {
    Vertex* first = vertices.data() + primitive_start;
    Vertex* end = vertices.data() + vertex_count;
    primitive_start = vertex_count;
    if (first == end) return;
    f32 s0 = first->s, s1 = s0, t0 = first->t, t1 = t0;
    for (Vertex* v = first + 1; v != end; ++v) {
        s0 = std::min(s0, v->s);
        s1 = std::max(s1, v->s);
        t0 = std::min(t0, v->t);
        t1 = std::max(t1, v->t);
    }
    for (Vertex* v = first; v != end; ++v) {
        v->window[0] = s0;
        v->window[1] = t0;
        v->window[2] = s1;
        v->window[3] = t1;
    }
}

void Batch::reset() {
    draws.clear();
    palettes.clear();
    vertex_count = index_count = primitive_start = 0;
    for (TlutRegion& region : tlut_regions) region.row = -1;
    stale = true;
}

void Batch::start_draw() {
    draws.push_back({state, index_count});
    ++draw_number;
}

u32 Batch::texture_unit(Texture* texture) {
    if (texture->draw != draw_number) {
        if (draws.back().texture_count == kDrawTextures) start_draw();
        texture->draw = draw_number;
        texture->unit = draws.back().texture_count++;
        draws.back().textures[texture->unit] = texture;
    }
    return texture->unit;
}

u32 Batch::palette_row(TlutRegion& region) {
    if (region.row < 0) {
        region.row = s32(palettes.size() / 256);
        palettes.insert(palettes.end(), region.colors.begin(), region.colors.end());
    }
    return u32(region.row);
}

// Bits 0 to 3 the texture's number in the draw, 15 for none; 4 linear filter; 5 and 7 wrapping; 9 and 12 blending;
// from 15 up the palette's row plus one, 0 for direct colors.
u32 Batch::material() {
    if (draws.empty() || !(draws.back().state == state)) start_draw();
    u32 unit = kDrawTextures, palette = 0;
    if (paint.textured) {
        unit = texture_unit(texture_find(paint.texture));
        if (is_indexed(paint.texture.format)) palette = palette_row(tlut_regions[paint.tlut]) + 1;
    }
    return unit | u32(paint.linear) << 4 | paint.wrap_s << 5 | paint.wrap_t << 7 | paint.source_factor << 9 |
           paint.target_factor << 12 | palette << 15;
}
