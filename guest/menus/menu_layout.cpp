/*
 * Fills in the places of the menus' texts at start-up, before a menu reads them; most of the texts
 * themselves are left alone.
 */
#include "guest/menus/menu_layout.h"

// Writes places only, from the first entry on. The table needs at least as many entries as there
// are places.
static void place_texts(PlacedText* texts, std::initializer_list<Vec2i> places) {
    for (const Vec2i& place : places) texts++->place = place;
}

static void menu_layout_static_init() {
    pair_static_init<0x8039A8C8, 0x8039CDD4, 0x8039CD9C>();
    menu_origin = {416, 280};
    // The order is that of the struct's fields: blocks, number, way_back, score, date, stage.
    record_list_places = {{528, 192}, {56, 192}, {40, 440}, {256, 192}, {112, 192}, {416, 192}};
    // Copies the pointer once, so a later change of difficulty_label doesn't reach the table.
    record_list_texts[0].text = difficulty_label;
    // Each table gets one place fewer than it has entries, here 7 of 8, so its last entry stays
    // untouched.
    place_texts(record_list_texts.get(),
                {{128, 104}, {128, 128}, {152, 160}, {272, 160}, {416, 160}, {512, 160}, {40, 440}});
    place_texts(record_screen_texts.get(), {{192, 96}, {336, 96}, {376, 184}});
    place_texts(record_screen_choices.get(), {{168, 424}, {344, 424}, {344, 424}, {472, 424}});
}
GUEST_FUNCTION(8009D6E0, menu_layout_static_init)
