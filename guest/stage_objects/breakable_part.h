#pragma once

#include "guest/stage_objects/unbuilt.h"

inline void create_breakable_parts(PlayStage* owner, const Vec2& position, const Vec2& scale) {
    OnGuestStack<Vec2> at(position), by(scale);
    call_address<void, PlayStage*, const Vec2&, const Vec2&>(0x80068350, owner, at, by);
}
