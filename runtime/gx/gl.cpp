/*
 * Finds the OpenGL functions of GL_FUNCTIONS by name through SDL, stores their addresses in this
 * namespace's pointers, and fails the start when one is missing.
 */
#include "gl.h"

#include "runtime/core/log.h"

#include <SDL.h>

namespace gl {

#define DEFINE_FUNCTION(name) decltype(&::gl##name) name;
GL_FUNCTIONS(DEFINE_FUNCTION)
#undef DEFINE_FUNCTION

template<class F> static void find(F& function, const char* name) {
    function = reinterpret_cast<F>(SDL_GL_GetProcAddress(name));
    if (!function) fail(kStartFailure, "[gl] the graphics driver lacks %s of OpenGL 3.3", name);
}

void load() {
#define FIND_FUNCTION(name) find(name, "gl" #name);
    GL_FUNCTIONS(FIND_FUNCTION)
#undef FIND_FUNCTION
}

}  // namespace gl
