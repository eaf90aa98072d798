/*
 * Shows the title with a prompt over it, waits for a button or for the prompt's blinking to run
 * out, and then fades to black and finishes. construct loads the pictures for the console's
 * language and queues the opening fades; step then acts by phase, first filling the blinking list
 * and afterwards watching it along with the controller channel. destroy allows the HOME menu,
 * whichever way the sequence ended.
 */
#include "guest/play_scene/startup_sequence.h"

#include "guest/app/video_system.h"
#include "guest/home_menu/home_menu.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/platform/sc.h"
#include "guest/play_scene/image_screen.h"

namespace {

constexpr Constant<f32> kHomeMenuTime{0x8039CC9C};  // until the HOME menu can be opened
constexpr Constant<f32> kPauseTime{0x8039CCA0}, kFirstPauseTime{0x8039CCA4};
constexpr Text kMakerFile{0x80243DC8};

constexpr u32 kTitleSlot = 1, kPromptSlot = 2;
constexpr struct {
    // The rows after the first must keep the order of the console's language numbers, because
    // construct computes the index from them.
    Text title, prompt;
} kFiles[] = {
    {{0x80243DB0}, {0x80243D98}},  // for all languages but these
    {{0x80243D80}, {0x80243D68}},  // German
    {{0x80243D50}, {0x80243D38}},  // French
    {{0x80243D20}, {0x80243D08}},  // Spanish
    {{0x80243CF0}, {0x80243CD8}},  // Italian
    {{0x80243CC0}, {0x80243CA8}},  // Dutch
};
constexpr u32 kGerman = 2, kDutch = 6;  // the console's numbers

constexpr ImageRect kWholeScreen{kTitleSlot, 0, 0, 640, 480, 320, 240, 0};
constexpr Rgba kClearWhite = 0xFFFFFF00, kWhite = 0xFFFFFFFF, kClear = 0x00000000, kBlack = 0x000000FF;
constexpr u32 kStartButtons = 0x7FFFFFF0;  // all but the directions and HOME

ListNode* wait_seconds(f32 seconds) { return wait(s32(video_system->frames_in(seconds))); }

}  // namespace

void StartupSequence::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    phase = kStarting;
    channel = add_controls(&children);

    u32 language = SCGetLanguage();
    // German, 2, picks row 1 and Dutch, 6, picks row 5; a number outside 2 to 6 falls back to row
    // 0.
    const auto& files = kFiles[kGerman <= language && language <= kDutch ? language - 1 : 0];
    video_system->load_tpl_texture(kTitleSlot, files.title, 0);
    video_system->load_tpl_texture(kPromptSlot, files.prompt, 1);

    pictures = make_parallel_list(0);
    children.append(pictures);
    // Title and ground start in the colour from which their fades begin, so nothing flashes up
    // before these run.
    ModelInstanceB* title = make_screen_picture(kWholeScreen, 1, kBlack);
    pictures->append(title);
    prompt = make_screen_picture(kWholeScreen, 0, kClear);
    // kWholeScreen names the title's slot, so the prompt needs its own texture set afterwards.
    prompt->set_texture(kPromptSlot);
    pictures->append(prompt);
    RectObject* ground = make_screen_cover(2, kBlack);
    children.append(ground);

    LockedList* fades = make_parallel_list(1);
    fades->append_all({make_screen_fade(title, kBlack, kWhite), make_screen_fade(ground, kBlack, kWhite)});
    actions.append(fades);
    // Still empty here; start fills it before the phase becomes kWaiting, since wait_for_button
    // takes an empty list as the end of the wait.
    blinking = create<LockedList>(0);
    children.append(blinking);
}

GUEST_FUNCTION(800853C0, StartupSequence::destroy)
void* StartupSequence::destroy(s32 flag) {
    // The button may come before the timed action in start has opened the HOME menu, which would
    // otherwise stay locked.
    home_menu->set_allowed(1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80084C60, StartupSequence::step)
void StartupSequence::step() {
    switch (phase) {
    case kStarting: return start();
    case kWaiting: return wait_for_button();
    case kShowingMaker: return show_maker();
    }
}

void StartupSequence::start() {
    children.append(sequence({wait_seconds(kHomeMenuTime), make_home_menu_action(home_menu, 1)}));
    // The prompt appears, vanishes and appears again with pauses between. Its fades change the
    // alpha alone, as both colours are white. Once the last pause is over the list is empty, which
    // serves as the time limit.
    blinking->append_all({
        wait_seconds(kFirstPauseTime),
        make_screen_fade(prompt, kClearWhite, kWhite),
        wait_seconds(kPauseTime),
        make_screen_fade(prompt, kWhite, kClearWhite),
        wait_seconds(kPauseTime),
        make_screen_fade(prompt, kClearWhite, kWhite),
        wait_seconds(kPauseTime),
    });
    phase = kWaiting;
}

void StartupSequence::wait_for_button() {
    if (!blinking->empty() && !(channel->pressed() & kStartButtons)) return;
    RectObject* cover = make_screen_cover(-1, kClear);
    children.append(cover);
    // The finish is queued behind the fade, which starts from the cover's own clear colour.
    actions.append_all({make_screen_fade(cover, cover->get_colour(), kBlack), finish_later(this)});
}

// For a sequence that goes on after the button; the game's ends there.
void StartupSequence::show_maker() {
    OnGuestStack<Vec2i> size{640, 256};
    actions.append_all(
        {create<ImageScreen>(ImageScreen::kScreenFades, kTitleSlot, kMakerFile, size), finish_later(this)});
    // step has no case for kDone, so it does nothing from here on.
    phase = kDone;
}
