#include "batch.h"

#include "texture_formats.h"

#include <algorithm>

Batch batch;
VertexWriter vertex_writer;

bool Batch::prepare(u32 count) {
    constexpr u32 kMostRowsOfAPalette = 64;
    bool palettes_full = palettes.size() / 256 + kMostRowsOfAPalette > kMaxPaletteRows;
    if (vertex_count + count > kMaxVertices || palettes_full) return false;
    if (!stale) return true;

    const Texture* texture = paint.textured ? texture_cache.find(paint.texture) : nullptr;
    if (paint.textured && !texture) return false;
    if (draws.empty() || !(draws.back().state == state) || (texture && draws.back().picture != texture->picture))
        draws.push_back({state, texture ? texture->picture : nullptr, index_count});
    Place place = texture ? texture->place : Place{};
    vertex_writer.material = {place.x, place.y, place.width, place.height, look()};
    stale = false;
    return true;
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

u32 Batch::palette_row(TlutRegion& region) {
    if (region.row < 0) {
        region.row = s32(palettes.size() / 256);
        palettes.insert(palettes.end(), region.colors.begin(), region.colors.end());
    }
    return u32(region.row);
}

// Bit 0 textured, 1 linear filter, from 2 and 4 the wrapping, from 6 and 9 the blending, from 12 the palette's row plus
// one, 0 for direct colors.
u32 Batch::look() {
    bool indexed = paint.textured && is_indexed(paint.texture.format);
    u32 palette = indexed ? palette_row(tlut_regions[paint.tlut]) + 1 : 0;
    return u32(paint.textured) | u32(paint.linear) << 1 | paint.wrap_s << 2 | paint.wrap_t << 4 |
           paint.source_factor << 6 | paint.target_factor << 9 | palette << 12;
}
