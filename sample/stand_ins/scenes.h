#pragma once

#include "guest/kernel/framework_object.h"

// Until the game's first scene is built, the sample has one of its own, which leads from one thing to the next; so does
// the start button.

void open_sprites(FrameworkObject* scene);  // fills the scene's children
