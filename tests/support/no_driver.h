#pragma once

#include "runtime/gx/gl.h"

// From now on every call of OpenGL goes to a function that does nothing, so that a benchmark measures the program's own
// share. gl::load() brings the driver back.

template<class R, class... A> void leave_out(R(APIENTRY*& function)(A...)) {
    function = [](A...) -> R { return R(); };
}

inline void leave_out_driver() {
#define LEAVE_OUT(name) leave_out(gl::name);
    GL_FUNCTIONS(LEAVE_OUT)
#undef LEAVE_OUT
}
