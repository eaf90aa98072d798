/*
 * Keeps one list of the OpenGL functions in use, from which the declarations here and the
 * definitions and lookups in gl.cpp are expanded, so a new function needs just one more F(...)
 * entry. The pointers are null until load() has run, so nothing may be called through them
 * earlier.
 */
#pragma once

#define GL_GLEXT_PROTOTYPES
#include <SDL_opengl.h>

// OpenGL 3.3. Its functions are found by name at run time and called as gl::Clear(...).

// clang-format off
#define GL_FUNCTIONS(F)                                                                                              \
    F(ActiveTexture) F(AttachShader) F(BindBuffer) F(BindFramebuffer) F(BindTexture) F(BindVertexArray)              \
    F(BlendEquationSeparate) F(BlendFunc) F(BlendFuncSeparate) F(BlitFramebuffer) F(BufferData)                      \
    F(Clear) F(ClearColor) F(ClientWaitSync) F(CompileShader) F(CreateProgram) F(CreateShader) F(DeleteFramebuffers) \
    F(DeleteSync) F(DeleteTextures) F(Disable) F(DrawElements) F(Enable) F(EnableVertexAttribArray) F(FenceSync)     \
    F(Flush) F(FramebufferTexture2D) F(GenBuffers) F(GenFramebuffers) F(GenTextures) F(GenVertexArrays)              \
    F(GetIntegerv) F(GetProgramInfoLog) F(GetProgramiv) F(GetTexImage) F(GetUniformLocation) F(LinkProgram)          \
    F(LogicOp) F(PixelStorei) F(ReadPixels) F(Scissor) F(ShaderSource) F(TexImage2D) F(TexParameteri)                \
    F(TexSubImage2D) F(Uniform1i) F(UniformMatrix4fv) F(UseProgram) F(VertexAttribIPointer) F(VertexAttribPointer)   \
    F(Viewport) F(WaitSync)
// clang-format on

namespace gl {

// The type comes from the prototype in SDL's header; decltype does not evaluate its operand, so
// nothing links against the global function.
#define DECLARE_FUNCTION(name) extern decltype(&::gl##name) name;
GL_FUNCTIONS(DECLARE_FUNCTION)
#undef DECLARE_FUNCTION

void load();  // needs a current context

}  // namespace gl
