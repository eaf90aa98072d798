#pragma once

#include "guest/kernel/lists.h"

struct SimpleObject;
struct Vec2;

// The end of a large enemy: small explosions all around it and a band of light across the screen, then a glow that
// gathers, and a last flash that scatters. It is over when the list is; the enemy has to be there that long.
LockedList* build_display_cluster(SimpleObject* owner, const Vec2& place);
