/*
 * Draws the batch into a picture on the graphics card, through one shader program that serves
 * untextured, direct-color and palette drawing alike. open() must come first, as the later calls
 * rely on the program, vertex array and buffers it leaves bound. draw() uploads the batch, replays
 * its draws with their state and empties it; copy() draws what is pending before it takes pixels.
 * finish() closes a frame with fences that the presentation and the next finish() wait for.
 */
#include "screen.h"

#include "runtime/core/log.h"

#include <utility>

Screen screen;

namespace {

enum TextureUnit { kSheet, kPalettes };

// The bits of look: 0 textured, 1 linear, 2-3 and 4-5 the wrapping across and down, 6-8 the source
// factor, 9-11 the target factor, from 12 the palette's row plus one. Wrapping 2 doubles the
// period for a mirrored way back, and 0 keeps the limits within the texture's edges. The color is
// a u32 with red on top, so on a little-endian machine its bytes arrive as a, b, g, r and are
// turned round. y is negated because row 0 is the screen's top, while OpenGL maps y = -1 to row 0.
constexpr char kVertexShader[] = R"(#version 330 core
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 coordinate;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 texels;  // left top and size
layout(location = 4) in uint look;
layout(location = 5) in vec4 window;
uniform mat4 transform;
out vec4 tint;
out vec2 place;          // in texels
flat out vec4 limits;    // for place
flat out vec2 origin, size, period;
flat out int taps;
flat out int palette;    // its row; -1 for direct colors
flat out float textured;
flat out vec2 source;    // how color and alpha count for the blending factors
flat out vec3 target;

const vec2 kSource[8] = vec2[](vec2(0, 0), vec2(1, 0), vec2(0), vec2(0), vec2(0, 1), vec2(1, -1), vec2(0), vec2(0));
const vec3 kTarget[8] = vec3[](vec3(0), vec3(1, 0, 0), vec3(0, 1, 0), vec3(1, -1, 0), vec3(0, 0, 1), vec3(1, 0, -1),
                               vec3(0), vec3(0));

void main() {
    vec4 p = transform * vec4(position, 0.0, 1.0);
    gl_Position = vec4(p.x, -p.y, 0.0, p.w);
    tint = color.abgr;

    textured = float(look & 1u);
    bool linear = (look & 2u) != 0u;
    taps = linear ? 4 : 1;
    uvec2 wrapping = uvec2(look >> 2, look >> 4) & 3u;
    palette = int(look >> 12) - 1;
    origin = texels.xy;
    size = texels.zw;
    period = size * mix(vec2(1), vec2(2), equal(wrapping, uvec2(2)));
    place = coordinate * size;

    // Enlarged, a sprite would show traces of its neighbours in the texture along its edges.
    float margin = linear ? 0.5 : 0.01;
    vec2 middle = (window.xy + window.zw) * 0.5 * size;
    limits = vec4(min(window.xy * size + margin, middle), max(window.zw * size - margin, middle));
    vec4 edges = vec4(vec2(margin), size - margin);
    limits = mix(limits, clamp(limits, edges.xyxy, edges.zwzw), equal(wrapping, uvec2(0)).xyxy);

    source = kSource[look >> 6 & 7u];
    target = kTarget[look >> 9 & 7u];
}
)";

// The blending takes two results: the paint, and how much of the screen's color stays. Alpha is blended as the colors
// are, so a translucent thing leaves the screen a little transparent, which shows where a copy of it is drawn.
constexpr char kFragmentShader[] = R"(#version 330 core
in vec4 tint;
in vec2 place;
flat in vec4 limits;
flat in vec2 origin, size, period;
flat in int taps;
flat in int palette;
flat in float textured;
flat in vec2 source;
flat in vec3 target;
uniform sampler2D sheet;
uniform sampler2D palettes;
layout(location = 0, index = 0) out vec4 paint;
layout(location = 0, index = 1) out vec4 stays;

vec4 texel(vec2 p) {
    p -= period * floor((p + 0.5) / period);
    p = min(p, 2.0 * size - 1.0 - p);  // the way back of a mirrored texture
    vec4 color = texelFetch(sheet, ivec2(origin + p), 0);
    if (palette < 0) return color;
    ivec2 index = ivec2(color.rg * 255.0 + 0.5);
    return texelFetch(palettes, ivec2(index.x, palette + index.y), 0);
}

void main() {
    vec2 p = clamp(place, limits.xy, limits.zw);
    if (taps > 1) p -= 0.5;
    vec2 first = floor(p), part = taps > 1 ? p - first : vec2(0);
    vec4 color = vec4(0);
    int i = 0;
    do {
        vec2 corner = vec2(i & 1, i >> 1);
        vec2 weight = mix(1.0 - part, part, corner);
        color += weight.x * weight.y * texel(first + corner);
    } while (++i < taps);
    color = tint * mix(vec4(1), color, textured);

    paint = color * (source.x + source.y * color.a);
    stays = target.x + target.y * color + target.z * color.a;
}
)";

GLuint compile(GLuint program, GLenum type, const char* source) {
    GLuint shader = gl::CreateShader(type);
    gl::ShaderSource(shader, 1, &source, nullptr);
    gl::CompileShader(shader);
    gl::AttachShader(program, shader);
    return shader;
}

GLuint make_program() {
    GLuint program = gl::CreateProgram();
    compile(program, GL_VERTEX_SHADER, kVertexShader);
    compile(program, GL_FRAGMENT_SHADER, kFragmentShader);
    gl::LinkProgram(program);
    GLint linked;
    gl::GetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) {
        char text[1000] = "";
        gl::GetProgramInfoLog(program, sizeof text, nullptr, text);
        fail(kStartFailure, "[gl] the graphics driver refuses the program's shaders: %s", text);
    }
    return program;
}

// The vertex array records these settings together with the buffer bound to GL_ARRAY_BUFFER at
// each call, so open() binds both beforehand.
void describe_vertices() {
    auto place = [](std::size_t offset) { return reinterpret_cast<void*>(offset); };
    gl::VertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, x)));
    gl::VertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, s)));
    gl::VertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), place(offsetof(Vertex, color)));
    gl::VertexAttribPointer(3, 4, GL_UNSIGNED_SHORT, false, sizeof(Vertex), place(offsetof(Vertex, material)));
    gl::VertexAttribIPointer(4, 1, GL_UNSIGNED_INT, sizeof(Vertex), place(offsetof(Vertex, material.look)));
    gl::VertexAttribPointer(5, 4, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, window)));
    for (GLuint i = 0; i < 6; ++i) gl::EnableVertexAttribArray(i);
}

constexpr GLenum kSourceFactors[] = {
    GL_ZERO,      GL_ONE,
    GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR,
    GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
    GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA,
};
constexpr GLenum kTargetFactors[] = {
    GL_ZERO,      GL_ONE,
    GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR,
    GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
    GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA,
};

}  // namespace

void Screen::open(PictureSize size) {
    GLuint program = make_program(), vertex_array, buffers[2];
    gl::UseProgram(program);
    transform = gl::GetUniformLocation(program, "transform");
    gl::Uniform1i(gl::GetUniformLocation(program, "sheet"), kSheet);
    gl::Uniform1i(gl::GetUniformLocation(program, "palettes"), kPalettes);

    gl::GenVertexArrays(1, &vertex_array);
    gl::BindVertexArray(vertex_array);
    gl::GenBuffers(2, buffers);
    gl::BindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    describe_vertices();

    gl::GenTextures(1, &palettes);
    gl::BindTexture(GL_TEXTURE_2D, palettes);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);

    picture = picture_create(size);
    clear();
}

// A framebuffer's rows count from the first of its texture, so the screen's top is y = 0 here as well.
Area Screen::pixels(Area area) const {
    // Adding half the divisor rounds to the nearest pixel: were the whole screen 640 wide and the
    // picture 1000, x = 3 would give (3000 + 320) / 640 = 5.
    auto across = [&](s32 x) { return (x * picture->size.width + kWholeScreen.width / 2) / kWholeScreen.width; };
    auto down = [&](s32 y) { return (y * picture->size.height + kWholeScreen.height / 2) / kWholeScreen.height; };
    // The far edges are rounded too and the size is the difference, so areas that touch on the
    // screen touch in pixels, without gap or overlap.
    s32 x = across(area.x), y = down(area.y);
    return {x, y, across(area.x + area.width) - x, down(area.y + area.height) - y};
}

// With DRAW_EVERY=100, frames 97 to 103 count, since (97 + 3) % 100 = 0 and (103 + 3) % 100 = 6. A
// distance of 7 or less lets all frames through, as does a missing or zero value, which becomes 1.
// The variable is read once, at the first call.
bool is_looked_at(u64 frame) {
    static const char* every = std::getenv("DRAW_EVERY");
    static const u64 distance = every ? std::max(std::atoi(every), 1) : 1;
    return (frame + 3) % distance <= 6;
}

// Heeds the scissor test: copy() switches it on to clear a part, and draw() leaves it off so that
// other clears reach the whole picture.
void Screen::clear() {
    gl::BindFramebuffer(GL_FRAMEBUFFER, picture->framebuffer);
    gl::ClearColor(clear_color[0], clear_color[1], clear_color[2], clear_color[3]);
    gl::Clear(GL_COLOR_BUFFER_BIT);
}

void Screen::set_state(const DrawState& state) {
    gl::UniformMatrix4fv(transform, 1, true, state.transform[0]);
    Area view = pixels(state.viewport), cut = pixels(state.scissor);
    gl::Viewport(view.x, view.y, view.width, view.height);
    gl::Scissor(cut.x, cut.y, cut.width, cut.height);

    // Reversed, the subtraction gives the screen's color minus the source's. Alpha is still added,
    // with the factors 0 and 1 below, and so stays as it was.
    gl::BlendEquationSeparate(state.blending == Blending::kSubtract ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD,
                              GL_FUNC_ADD);
    switch (state.blending) {
    // The shader has already applied the source factor, and its second output is the target
    // factor. With source factor 4, target factor 5 and an alpha of 0.25, paint is the color times
    // 0.25 and 0.75 of the screen stays.
    case Blending::kShader: gl::BlendFunc(GL_ONE, GL_SRC1_COLOR); break;
    case Blending::kFactors:
        gl::BlendFunc(kSourceFactors[state.source_factor], kTargetFactors[state.target_factor]);
        break;
    case Blending::kSubtract: gl::BlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE); break;
    // OpenGL numbers its sixteen logic operations consecutively from GL_CLEAR, so logic must lie
    // in 0 to 15. While they are enabled, blending has no effect, and GL_BLEND can stay on.
    case Blending::kLogic: gl::LogicOp(GL_CLEAR + state.logic); break;
    }
    if (state.blending == Blending::kLogic) gl::Enable(GL_COLOR_LOGIC_OP);
    else gl::Disable(GL_COLOR_LOGIC_OP);
}

void Screen::upload() {
    gl::BufferData(GL_ARRAY_BUFFER, batch.vertex_count * sizeof(Vertex), batch.vertices.data(), GL_STREAM_DRAW);
    gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, batch.index_count * sizeof(u32), batch.indices.data(), GL_STREAM_DRAW);
    if (batch.palettes.empty()) return;
    gl::ActiveTexture(GL_TEXTURE0 + kPalettes);
    gl::BindTexture(GL_TEXTURE_2D, palettes);
    // One row holds 256 colors. The shader takes the low byte of an index as the column and adds
    // the high byte to the palette's row, so larger palettes run on over several rows.
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 256, GLsizei(batch.palettes.size() / 256), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   batch.palettes.data());
    gl::ActiveTexture(GL_TEXTURE0 + kSheet);
}

void Screen::draw() {
    batch.finish_primitive();
    if (!batch.draws.empty() && is_looked_at(frames)) {
        upload();
        GLuint atlas = texture_cache.atlas.texture();
        gl::BindFramebuffer(GL_FRAMEBUFFER, picture->framebuffer);
        gl::Enable(GL_BLEND);
        gl::Enable(GL_SCISSOR_TEST);
        for (std::size_t i = 0; i < batch.draws.size(); ++i) {
            const Draw& draw = batch.draws[i];
            u32 end = i + 1 < batch.draws.size() ? batch.draws[i + 1].first_index : batch.index_count;
            set_state(draw.state);
            gl::BindTexture(GL_TEXTURE_2D, draw.picture ? draw.picture->texture : atlas);
            gl::DrawElements(GL_TRIANGLES, GLsizei(end - draw.first_index), GL_UNSIGNED_INT,
                             reinterpret_cast<void*>(draw.first_index * sizeof(u32)));
        }
        gl::Disable(GL_SCISSOR_TEST);
    }
    batch.reset();
    // Comes after the draws, because they may still read atlas places that the cache has marked as
    // forgotten.
    texture_cache.tidy();
}

std::shared_ptr<GpuPicture> Screen::copy(Area area, bool clear_after, PictureSize new_size) {
    draw();
    if (clear_after && area == kWholeScreen) {
        // No pixels are moved: the old picture becomes the copy, and a new one, perhaps of another
        // size, becomes the screen.
        std::shared_ptr<GpuPicture> copied = std::exchange(picture, picture_create(new_size));
        clear();
        return copied;
    }
    Area from = pixels(area);
    std::shared_ptr<GpuPicture> copied = picture_create({from.width, from.height});
    if (!is_looked_at(frames)) return copied;
    gl::BindFramebuffer(GL_READ_FRAMEBUFFER, picture->framebuffer);
    gl::BindFramebuffer(GL_DRAW_FRAMEBUFFER, copied->framebuffer);
    gl::BlitFramebuffer(from.x, from.y, from.x + from.width, from.y + from.height, 0, 0, from.width, from.height,
                        GL_COLOR_BUFFER_BIT, GL_NEAREST);
    if (clear_after) {
        gl::Enable(GL_SCISSOR_TEST);
        gl::Scissor(from.x, from.y, from.width, from.height);
        clear();
        gl::Disable(GL_SCISSOR_TEST);
    }
    return copied;
}

void Screen::finish(GpuPicture& frame) {
    ++frames;
    frame.drawn = gl::FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    // Another context can rely on a fence only once it was sent to the card; left in this
    // context's queue, it might never be reached.
    gl::Flush();
    // This waits for the frame before, not the one just sent, so the card may lag by one frame.
    // The wait ends after a second at most.
    if (last_frame) {
        constexpr u64 kOneSecond = 1'000'000'000;
        gl::ClientWaitSync(last_frame, 0, kOneSecond);
        gl::DeleteSync(last_frame);
    }
    // A second fence is needed, since the one in frame.drawn belongs to the picture and is deleted
    // on its reuse.
    last_frame = gl::FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}
