#pragma once

#include "guest/display/model_instance.h"
#include "guest/display/text_object.h"

// What menu pages are made of.

// A text at its place, for the page to append.
TextObject* make_label(const char* text, const Vec2i& place, u8 font);
TextObject* place_element(TextObject* element, const Vec2i& place);  // one that has been made already

// What makes a text readable on any picture: a dark bar, or one around the text.
DrawObject* make_bar(const Vec2i& corner, const Vec2i& size);
DrawObject* make_frame(TextObject* text, s32 side_margin);

ModelInstance* make_menu_cursor();
void place_beside(ModelInstance* cursor, const Vec2i& row);
void place_beside(ModelInstance* cursor, const Vec2& row);

// How far a play has come: to a loop of the game, or to a stage of it. Stages above 5 are the extra ones.
struct ProgressFormats {
    Text loop, stage, extra_stage;
};
GameString progress_text(const ProgressFormats& formats, u32 loop, u32 stage);

// Shows a page in place of the elements. They come back in the frame after its last one: never both are seen.
void open_page(LockedList& actions, LockedList* elements, TaskNode* page);

void play_move_sound();     // the cursor moves
void play_confirm_sound();  // something is confirmed
