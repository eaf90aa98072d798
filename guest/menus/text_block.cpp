/*
 * Builds a question with one choice marked and lets left, right and confirm settle it. layout
 * creates the cursor and texts and works out a cursor place for each choice. update then reads the
 * buttons, and choose writes straight into the caller's answer, so that word must outlive the
 * block. Confirming queues the end of the block, behind the optional started node when the answer
 * is 1. Texts, cursor and backdrop are children, while started belongs to the block until confirm
 * hands it over.
 */
#include "guest/menus/text_block.h"

#include "guest/app/video_system.h"
#include "guest/data/text_table.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/text_element.h"
#include "guest/platform/gx.h"

#include <algorithm>

namespace {

constexpr Constant<f32> kScale{0x8039CD98}, kTypingSpeed{0x8039CD9C}, kUnit{0x8039CDA0};
constexpr Constant<f32> kHalf{0x8039CDA8}, kMiddleX{0x8039CDAC}, kQuestionY{0x8039CDC0};
constexpr Constant<f32> kGap{0x8039CDC4}, kMostHalfWidth{0x8039CDC8}, kShiftY{0x8039CDD4};
constexpr Constant<f32> kChoiceX[] = {{0x8039CDD0}, {0x8039CDCC}};  // from the middle
constexpr Constant<f32> kCursorX{0x8039CDD8};
constexpr Text kCursorFile{0x802444B8};

constexpr s32 kCursorAnimation = 41;
constexpr s32 kLockedFrames = 60;

constexpr u32 kYes = 19, kNo = 20;  // messages

WideTextObject* make_text(const GameString& text, const Vec2i& box, s32 key) {
    auto* made = create<WideTextObject>(text.c_str(), box, &current_draw_buffer_small, kTypingSpeed);
    made->set_key(key);
    made->set_linear_filter(0);
    return made;
}

}  // namespace

GUEST_FUNCTION(8008C960, TextBlock::construct)
void TextBlock::construct(RemoteChannel* controls_, const GameString& question, const GameString& choice_0,
                          const GameString& choice_1, be_s32* answer_, s32 key, TaskNode* started_, u32 backdrop,
                          s32 locked) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    answer = answer_;
    locked_frames = locked;
    started = started_;
    // layout reads controls, locked_frames and, through place_cursor, the answer, so all three
    // must be set before it.
    layout(question, choice_0, choice_1, key);
    if (backdrop & 0xFF) children.append(make_backdrop(key));
}

GUEST_FUNCTION(8009C6E0, TextBlock::destroy)
void* TextBlock::destroy(s32 flag) {
    // confirm clears started when it hands the node to a list, so only a node that was not handed
    // over is deleted here.
    delete_node(started);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8008CA80, TextBlock::layout)
void TextBlock::layout(const GameString& question, const GameString& choice_0, const GameString& choice_1, s32 key) {
    if (!controls) {
        controls = add_controls(&children);
    }
    video_system->load_texture_file(0, kCursorFile, kGXTlutRGB5A3);
    cursor = create<ModelInstance>(0, &current_draw_buffer_small);
    cursor->set_scale(kScale);
    cursor->set_key(key);
    cursor->play(kCursorAnimation, kLoop, 0, kUnit);
    children.append(cursor);
    if (locked_frames != 0) cursor->hide();

    WideTextObject* message = make_text(question, {512, 512}, key);
    centre_text(message, kQuestionY);
    children.append(message);
    f32 row_y = kGap + (f32(message->measure().y) + message->get_position().y);

    for (u32 i : times(2u)) {
        WideTextObject* choice = make_text(i == 0 ? choice_0 : choice_1, {512, 256}, key);
        Vec2i extent = choice->measure();
        // Only the width shrinks, by the ratio of kMostHalfWidth to half the measured width; kUnit
        // caps it so that a short text is not stretched.
        f32 narrowing = std::min<f32>(kMostHalfWidth / f32(extent.x / 2), kUnit);
        choice->set_position((kMiddleX + kChoiceX[i]) - kHalf * f32(extent.x) * kHalf,
                             (row_y - f32(extent.y) * kHalf) + kShiftY);
        choice->set_scale(Vec2{narrowing * kScale, kScale});
        children.append(choice);
        Vec2 place = choice->get_position();
        cursor_places[i] = {place.x + kCursorX, place.y + ((f32(extent.y) * kHalf - kShiftY) + kShiftY)};
    }
    place_cursor();
}

void TextBlock::place_cursor() { cursor->set_position(Vec2(cursor_places[*answer == 1 ? 0 : 1])); }

GUEST_FUNCTION(8008D250, TextBlock::update)
void TextBlock::update() {
    u32 pressed = controls->pressed() & (kLeftButton | kRightButton | kConfirmButton);
    if (locked_frames != 0) {
        // A press restarts the wait at 60 frames whatever it began with: with 10 frames locked, a
        // press leaves 60 to go, and the press itself is dropped.
        if (pressed) {
            locked_frames = kLockedFrames;
            return;
        }
        if (--locked_frames == 0) cursor->show();
    }
    if (pressed & kConfirmButton) return confirm();
    // The test is for equality, so left and right pressed together move nothing.
    if (pressed == kLeftButton) choose(1);
    if (pressed == kRightButton) choose(0);
    place_cursor();
}

void TextBlock::choose(s32 choice) {
    // Acts only when the other choice is marked, so pressing towards the marked one makes no
    // sound.
    if (*answer != 1 - choice) return;
    play_move_sound();
    *answer = choice;
}

void TextBlock::confirm() {
    play_confirm_sound();
    if (*answer == 1 && started) {
        LockedList* list = make_parallel_list(0);
        list->append(started);
        // Cleared because the list now holds the node; destroy would otherwise delete it as well.
        started = nullptr;
        children.append(list);
        actions.append(wait_until_empty(list));
    }
    actions.append(finish_later(this));
}

TextBlock* make_question(RemoteChannel* controls, const GameString& question, be_s32* answer, u32 backdrop,
                         TaskNode* started, s32 locked_frames) {
    return create<TextBlock>(controls, question, text_get(kYes), text_get(kNo), answer, kMessageKey, started, backdrop,
                             locked_frames);
}
