#pragma once

#include "guest/display/text_object.h"
#include "guest/kernel/framework_object.h"

constexpr Constant<f32> kCaptionY{0x8039CB68};  // the screen's middle

// Shows a text over the play, about the middle of the screen and at that height.
TextObject* add_caption(FrameworkObject* owner, TextObject* text, f32 y);
