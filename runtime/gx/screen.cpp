#include "screen.h"

#include "runtime/core/log.h"

#include <utility>

Screen screen;

namespace {

constexpr char kVertexShader[] = R"(#version 330 core
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 coordinate;
layout(location = 2) in vec4 color;
layout(location = 3) in uint material;
layout(location = 4) in vec4 window;
uniform mat4 transform;
uniform vec2 sizes[16];
out vec2 place;         // in texels
out vec4 tint;
flat out vec4 limits;   // for place
flat out uint look;

void main() {
    vec4 p = transform * vec4(position, 0.0, 1.0);
    gl_Position = vec4(p.x, -p.y, 0.0, p.w);
    tint = color.abgr;
    look = material;

    // Enlarged, a sprite would show traces of its neighbours in the texture along its edges.
    vec2 size = sizes[material & 15u];
    float margin = (material & 16u) != 0u ? 0.5 : 0.01;
    vec2 middle = (window.xy + window.zw) * 0.5 * size;
    place = coordinate * size;
    limits = vec4(min(window.xy * size + margin, middle), max(window.zw * size - margin, middle));
}
)";

// The blending takes two results: the paint, and how much of the screen's color stays.
constexpr char kFragmentShader[] = R"(#version 330 core
in vec2 place;
in vec4 tint;
flat in vec4 limits;
flat in uint look;
uniform sampler2D textures[15];
uniform sampler2D palettes;
uniform vec2 sizes[16];
layout(location = 0, index = 0) out vec4 paint;
layout(location = 0, index = 1) out vec4 stays;

float wrap(float i, float size, uint mode) {
    if (mode == 1u) return i - size * floor(i / size);
    if (mode == 2u) {
        i -= 2.0 * size * floor(i / (2.0 * size));
        return min(i, 2.0 * size - 1.0 - i);
    }
    return clamp(i, 0.0, size - 1.0);
}

vec4 fetch(uint unit, ivec2 p) {
    switch (unit) {
    case 0u: return texelFetch(textures[0], p, 0);
    case 1u: return texelFetch(textures[1], p, 0);
    case 2u: return texelFetch(textures[2], p, 0);
    case 3u: return texelFetch(textures[3], p, 0);
    case 4u: return texelFetch(textures[4], p, 0);
    case 5u: return texelFetch(textures[5], p, 0);
    case 6u: return texelFetch(textures[6], p, 0);
    case 7u: return texelFetch(textures[7], p, 0);
    case 8u: return texelFetch(textures[8], p, 0);
    case 9u: return texelFetch(textures[9], p, 0);
    case 10u: return texelFetch(textures[10], p, 0);
    case 11u: return texelFetch(textures[11], p, 0);
    case 12u: return texelFetch(textures[12], p, 0);
    case 13u: return texelFetch(textures[13], p, 0);
    default: return texelFetch(textures[14], p, 0);
    }
}

vec4 texel(vec2 p) {
    vec2 size = sizes[look & 15u];
    vec4 color = fetch(look & 15u, ivec2(wrap(p.x, size.x, look >> 5 & 3u), wrap(p.y, size.y, look >> 7 & 3u)));
    int palette = int(look >> 15);
    if (palette == 0) return color;
    int index = int(color.r * 255.0 + 0.5) + int(color.g * 255.0 + 0.5) * 256;
    return texelFetch(palettes, ivec2(index & 255, palette - 1 + (index >> 8)), 0);
}

vec4 textured() {
    vec2 p = clamp(place, limits.xy, limits.zw);
    if ((look & 16u) == 0u) return texel(floor(p));
    vec2 first = floor(p - 0.5), part = p - 0.5 - first;
    return mix(mix(texel(first), texel(first + vec2(1, 0)), part.x),
               mix(texel(first + vec2(0, 1)), texel(first + vec2(1, 1)), part.x), part.y);
}

vec4 factor(uint code, vec4 color) {
    switch (code) {
    case 0u: return vec4(0.0);
    case 1u: return vec4(1.0);
    case 2u: return color;
    case 3u: return 1.0 - color;
    case 4u: return color.aaaa;
    default: return 1.0 - color.aaaa;
    }
}

void main() {
    vec4 color = tint;
    if ((look & 15u) != 15u) color *= textured();
    uint target = look >> 12 & 7u;
    paint = color * factor(look >> 9 & 7u, color);
    stays = factor(target, color);
    // Painting over something never makes it more transparent: pictures of the screen are drawn with their alpha.
    if (target == 3u || target == 5u) {
        paint.a = color.a;
        stays.a = 1.0 - color.a;
    }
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

void describe_vertices() {
    auto place = [](std::size_t offset) { return reinterpret_cast<void*>(offset); };
    gl::VertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, x)));
    gl::VertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, s)));
    gl::VertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), place(offsetof(Vertex, color)));
    gl::VertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(Vertex), place(offsetof(Vertex, material)));
    gl::VertexAttribPointer(4, 4, GL_FLOAT, false, sizeof(Vertex), place(offsetof(Vertex, window)));
    for (GLuint i = 0; i < 5; ++i) gl::EnableVertexAttribArray(i);
}

constexpr GLenum kSourceFactors[] = {
    GL_ZERO, GL_ONE, GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR,
    GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA,
};
constexpr GLenum kTargetFactors[] = {
    GL_ZERO, GL_ONE, GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR,
    GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA,
};

}  // namespace

void Screen::open(PictureSize size) {
    GLuint program = make_program(), vertex_array;
    gl::UseProgram(program);
    transform = gl::GetUniformLocation(program, "transform");
    sizes = gl::GetUniformLocation(program, "sizes");
    constexpr GLint kUnits[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    gl::Uniform1iv(gl::GetUniformLocation(program, "textures"), kDrawTextures, kUnits);
    gl::Uniform1iv(gl::GetUniformLocation(program, "palettes"), 1, &kUnits[kDrawTextures]);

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
    auto across = [&](s32 x) { return (x * picture->size.width + kWholeScreen.width / 2) / kWholeScreen.width; };
    auto down = [&](s32 y) { return (y * picture->size.height + kWholeScreen.height / 2) / kWholeScreen.height; };
    s32 x = across(area.x), y = down(area.y);
    return {x, y, across(area.x + area.width) - x, down(area.y + area.height) - y};
}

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

    gl::BlendEquationSeparate(state.blending == Blending::kSubtract ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD,
                              GL_FUNC_ADD);
    switch (state.blending) {
    case Blending::kShader: gl::BlendFunc(GL_ONE, GL_SRC1_COLOR); break;
    case Blending::kFactors:
        gl::BlendFunc(kSourceFactors[state.source_factor], kTargetFactors[state.target_factor]);
        break;
    case Blending::kSubtract: gl::BlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE); break;
    case Blending::kLogic: gl::LogicOp(GL_CLEAR + state.logic); break;
    }
    if (state.blending == Blending::kLogic) gl::Enable(GL_COLOR_LOGIC_OP);
    else gl::Disable(GL_COLOR_LOGIC_OP);
}

void Screen::set_textures(const Draw& draw) {
    f32 size[16][2] = {};
    for (u32 i = 0; i < draw.texture_count; ++i) {
        Texture& texture = *draw.textures[i];
        gl::ActiveTexture(GL_TEXTURE0 + i);
        gl::BindTexture(GL_TEXTURE_2D, texture_bind_name(texture));
        size[i][0] = f32(texture.size.width);
        size[i][1] = f32(texture.size.height);
    }
    gl::Uniform2fv(sizes, 16, size[0]);
}

void Screen::draw() {
    batch.finish_primitive();
    if (!batch.draws.empty()) {
        gl::BufferData(GL_ARRAY_BUFFER, batch.vertex_count * sizeof(Vertex), batch.vertices.data(), GL_STREAM_DRAW);
        gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, batch.index_count * sizeof(u32), batch.indices.data(), GL_STREAM_DRAW);
        gl::ActiveTexture(GL_TEXTURE0 + kDrawTextures);
        gl::BindTexture(GL_TEXTURE_2D, palettes);
        if (!batch.palettes.empty())
            gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 256, GLsizei(batch.palettes.size() / 256), 0, GL_RGBA,
                           GL_UNSIGNED_BYTE, batch.palettes.data());
        gl::BindFramebuffer(GL_FRAMEBUFFER, picture->framebuffer);
        gl::Enable(GL_BLEND);
        gl::Enable(GL_SCISSOR_TEST);
        for (std::size_t i = 0; i < batch.draws.size(); ++i) {
            const Draw& draw = batch.draws[i];
            u32 end = i + 1 < batch.draws.size() ? batch.draws[i + 1].first_index : batch.index_count;
            set_state(draw.state);
            set_textures(draw);
            gl::DrawElements(GL_TRIANGLES, GLsizei(end - draw.first_index), GL_UNSIGNED_INT,
                             reinterpret_cast<void*>(draw.first_index * sizeof(u32)));
        }
        gl::Disable(GL_SCISSOR_TEST);
    }
    batch.reset();
    textures_free_forgotten();
}

std::shared_ptr<Picture> Screen::copy(Area area, bool clear_after, PictureSize new_size) {
    draw();
    if (clear_after && area == kWholeScreen) {
        std::shared_ptr<Picture> copied = std::exchange(picture, picture_create(new_size));
        clear();
        return copied;
    }
    Area from = pixels(area);
    std::shared_ptr<Picture> copied = picture_create({from.width, from.height});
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

void Screen::finish(Picture& frame) {
    frame.drawn = gl::FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    gl::Flush();
    if (last_frame) {
        constexpr u64 kOneSecond = 1'000'000'000;
        gl::ClientWaitSync(last_frame, 0, kOneSecond);
        gl::DeleteSync(last_frame);
    }
    last_frame = gl::FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}
