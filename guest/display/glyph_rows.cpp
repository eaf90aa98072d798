/*
 * Splits the wide font's list of letters into rows of wide strings, kept in a global vector that
 * text_objects_static_init has to construct first.
 */
#include "guest/display/glyph_rows.h"

#include "guest/data/tokeniser.h"
#include "guest/kernel/runtime_library.h"

constexpr Text kWideLetters{0x8029AE20};
constexpr u32 kWideLettersSize = 107;

GUEST_FUNCTION(800A9920, build_glyph_rows)
void build_glyph_rows() {
    // Without this, a second call would add the same rows again.
    wide_glyph_rows->clear();
    for (GameString& line : string_list_build(kWideLetters, kWideLettersSize, kUtf8)) {
        wide_glyph_rows->push_back(to_wstring(line));
    }
}

GUEST_FUNCTION(800AAFD0, text_objects_static_init)
void text_objects_static_init() {
    wide_glyph_rows->construct();
    __register_global_object(&wide_glyph_rows);
}

GUEST_FUNCTION(800AB010, GuestVector<WideString>::destroy)
