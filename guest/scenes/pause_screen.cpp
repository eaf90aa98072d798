#include "guest/scenes/pause_screen.h"

#include "guest/app/draw_commands.h"
#include "guest/data/game_params.h"
#include "guest/data/text_table.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/display/rect_object.h"
#include "guest/display/text_object.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/frame_timer.h"
#include "guest/menus/text_block.h"
#include "guest/object_framework/simple_object.h"
#include "guest/play_scene/copy_pass.h"
#include "guest/play_scene/image_screen.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/freeze_frame.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kBuildMenu{0x80244308}, kRunMenu{0x80244314}, kAwaitAnswer{0x80244334};
constexpr Constant<Member> kRunMenuAgain{0x80244340};

constexpr Text kLeavePlay{0x80244438}, kLeaveReplay{0x80244448};
constexpr u32 kLeavePlayQuestion = 17, kLeaveReplayQuestion = 18;

constexpr Constant<f32> kZero{0x8039CD68}, kSteady{0x8039CD70};
constexpr Constant<f32> kTextScale{0x8039CD6C}, kCursorSpeed{0x8039CD70};
constexpr Constant<f32> kCursorX{0x8039CD74}, kCursorY{0x8039CD78};
constexpr Global<Vec2> item_step{0x8039A8C0};  // from one item to the next
constexpr s32 kCursorAnimation = 41;
constexpr s32 kLetterSize = 16, kMargin = 32;
constexpr Rgba kPanelColour = 0x4040FF80, kBlack = 0x000000FF;
constexpr s32 kPanelKey = -99, kTextKey = -100, kCursorKey = -101, kCoverKey = -200;

// Secret codes, ended by a zero. For each stage that was cleared, one of them helps.
constexpr Table<be_u32> kCodes[] = {{0x80231078}, {0x802310A4}};
enum Code : u32 { kOptionsCode, kDropsCode };

void pause_file_static_init() {
    pair_static_init<0x8039A8B8, 0x8039CD90, 0x8039CD68>();
    pair_static_init<0x8039A8C0, 0x8039CD68, 0x8039CD94>();
}

}  // namespace

GUEST_FUNCTION(8008C030, pause_file_static_init)

GUEST_FUNCTION(8008A850, PauseScreen::construct)
void PauseScreen::construct(PlayStage* stage_, be_s32* answer_, u8 is_replay_, u8 replay_ended_) {
    FrameworkObject::construct();
    vtable = kTable;
    stage = stage_;
    answer = answer_;
    is_replay = is_replay_;
    replay_ended = replay_ended_;
    if (stage->play_mode != kJourney || is_replay || replay_ended) code_steps[0] = code_steps[1] = kCodeIsOver;

    sound_interface->pause_music();
    sound_interface->stop_all_effects();
    sound_interface->play_sound(kSoundPause);
    controls = add_controls(&children);

    play_scene_copy_pass_flag = 0;
    frozen_frame = frozen_copy(draw_buffer_other_small());
    state_function = kBuildMenu;
    frame_timer->disable();
}

GUEST_FUNCTION(8008A9F0, PauseScreen::destroy)
void* PauseScreen::destroy(s32 flag) {
    sound_interface->resume_music();
    frame_timer->enable();
    play_scene_copy_pass_flag = 1;
    frozen_frame->destroy(1);
    texts.destroy(-1);
    items.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8008AB10, PauseScreen::update)
void PauseScreen::update() {
    state_function.call(this);
    frozen_frame->copy_into(current_draw_buffer_small, {kZero, kZero});
}

// The menu stands in the middle of the screen, on a panel.
GUEST_FUNCTION(8008AB70, PauseScreen::build_menu)
void PauseScreen::build_menu() {
    menu = make_parallel_list(0);
    children.append(menu);
    auto* leave = create<PauseMenuItem>(this);
    items.push_back(leave);
    menu->append(leave);

    u32 letters = 0;
    for (PauseMenuItem* item : items) letters = std::max(letters, item->label().size());
    Vec2i size{kLetterSize * s32(letters), kLetterSize + s32(items.size() - 1) * to_s32(item_step->y)};
    origin = Vec2(Vec2i{320 - size.x / 2, 240 - size.y / 2});

    for (u32 i : times(items.size())) {
        auto* text = create<TextObject>(items[i]->label().c_str(), kSmallFont, &current_draw_buffer_small);
        text->set_position(origin + item_step * f32(i));
        text->set_scale(kTextScale);
        text->set_key(kTextKey);
        menu->append(text);
        texts.push_back(text);
    }

    cursor = create<ModelInstance>(0u, &current_draw_buffer_small);
    cursor->play(kCursorAnimation, kLoop, 0, kCursorSpeed);
    place_cursor();
    cursor->set_key(kCursorKey);
    menu->append(cursor);

    auto* panel = create<RectObject>(floored(origin) - Vec2i{kMargin, kMargin}, size + Vec2i{2 * kMargin, 2 * kMargin},
                                     kPanelColour, &current_draw_buffer_small);
    panel->set_key(kPanelKey);
    menu->append(panel);
    state_function = kRunMenu;
}

void PauseScreen::place_cursor() {
    cursor->set_position(origin + Vec2{kCursorX, kCursorY} + item_step * f32(selected));
}

// Two buttons in one frame do nothing.
GUEST_FUNCTION(8008B5E0, PauseScreen::run_menu)
void PauseScreen::run_menu() {
    u32 pressed = follow_codes(controls->pressed());
    u32 count = items.size();
    switch (pressed & (kDirectionButtons | kStartButton | kConfirmButton)) {
    case kStartButton:
        if (!replay_ended) return finish();
        break;
    case kUpButton: selected = (count + selected - 1) % count; break;
    case kDownButton: selected = (selected + 1) % count; break;
    case kLeftButton:
    case kRightButton: refresh_label(); break;
    case kConfirmButton:
        refresh_label();
        ask();
        break;
    }
    place_cursor();
}

void PauseScreen::refresh_label() { texts[selected]->set_text(items[selected]->label().c_str()); }

void PauseScreen::ask() {
    quit_answer = 0;
    GameString question = text_get(stage->is_replay ? kLeaveReplayQuestion : kLeavePlayQuestion);
    auto* leave = create<QuitConfirmHolder>(this);
    actions.append_all({wait(1), make_question(controls, question, &quit_answer, 1, leave)});
    state_function = kAwaitAnswer;
}

GUEST_FUNCTION(8008BCC0, PauseScreen::await_answer)
void PauseScreen::await_answer() {
    if (quit_answer != 1) state_function = kRunMenuAgain;
}

// -> the buttons that are left for the menu
u32 PauseScreen::follow_codes(u32 pressed) {
    if (is_code_complete(kOptionsCode, pressed)) {
        PlayerObject* player = stage->player();
        if (player && player->add_all_options()) {
            --stage->cleared_stages;
            sound_interface->play_sound(kSoundGaugeItem);
            pressed &= ~kConfirmButton;
        }
    }
    if (is_code_complete(kDropsCode, pressed) && !stage->inverted_drops) {
        --stage->cleared_stages;
        sound_interface->play_sound(kSoundScreenWeapon);
        pressed &= ~kConfirmButton;
        stage->inverted_drops = 1;
    }
    return pressed;
}

bool PauseScreen::is_code_complete(u32 code, u32 pressed) {
    be_s32& step = code_steps[code];
    if (step == kCodeIsOver || stage->cleared_stages == 0 || pressed == 0) return false;
    u32 button = pressed & kConfirmButton ? kConfirmButton : pressed & kCancelButton ? kCancelButton : pressed;
    if (button != kCodes[code][u32(step)]) {
        step = 0;
        return false;
    }
    ++step;
    if (kCodes[code][u32(step)] != 0) return false;
    step = kCodeIsOver;
    return true;
}

void PauseMenuItem::construct(PauseScreen* screen_) {
    TaskNode::construct(kTable);
    screen = screen_;
    stage = screen->stage;
}

GUEST_FUNCTION(8008BF40, PauseMenuItem::destroy)
void* PauseMenuItem::destroy(s32 flag) {
    text.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(8008BE50, PauseMenuItem::label)
GameString PauseMenuItem::label() { return stage->is_replay ? kLeaveReplay : kLeavePlay; }

GUEST_FUNCTION(8008BE40, SimpleObject::always_one)  // its answer when it is chosen: the player has to be asked

void QuitConfirmHolder::construct(PauseScreen* screen_) {
    FrameworkObject::construct();
    vtable = kTable;
    screen = screen_;
}

GUEST_FUNCTION(8008BCF0, QuitConfirmHolder::confirm)
void QuitConfirmHolder::confirm() {
    *screen->answer = 1;
    RectObject* cover = make_screen_cover(kCoverKey, 0x00000000);
    children.append(cover);
    TaskNode* fade = make_colour_tween(cover, cover->get_colour(), kBlack, game_params->fade_frames, kSteady);
    actions.append_all({fade, finish_later(screen)});
    sound_interface->stop_music();
}

GUEST_FUNCTION(8008BFB0, FrameworkObject::destroy)
GUEST_FUNCTION(8008BCB0, TaskNode::nothing)
GUEST_FUNCTION(8008BE30, TaskNode::nothing)
