#pragma once

#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"

constexpr Table<u8> kWideFontPicture{0x80256DA0};
constexpr u32 kWideFontSlot = 18;

// The letters of the wide font, row by row as its picture shows them.
constexpr Global<GuestVector<WideString>> wide_glyph_rows{0x802D7FD4};

void build_glyph_rows();  // from the executable's list
void text_objects_static_init();
