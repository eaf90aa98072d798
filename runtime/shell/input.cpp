#include "input.h"

#include "display.h"
#include "runtime/core/log.h"
#include "scripted_input.h"
#include "settings.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>
#include <utility>
#include <vector>

namespace {

// kestrix.ini's first lines tell the player the same. Y is where German keyboards have their Z.
// clang-format off
constexpr struct { SDL_Scancode key; u32 button; } kKeys[] = {
    {SDL_SCANCODE_LEFT, kLeft}, {SDL_SCANCODE_RIGHT, kRight}, {SDL_SCANCODE_DOWN, kDown}, {SDL_SCANCODE_UP, kUp},
    {SDL_SCANCODE_A, kLeft}, {SDL_SCANCODE_D, kRight}, {SDL_SCANCODE_S, kDown}, {SDL_SCANCODE_W, kUp},
    {SDL_SCANCODE_Z, kA}, {SDL_SCANCODE_Y, kA}, {SDL_SCANCODE_J, kA}, {SDL_SCANCODE_SPACE, kA},
    {SDL_SCANCODE_X, kB}, {SDL_SCANCODE_K, kB},
    {SDL_SCANCODE_C, kX}, {SDL_SCANCODE_U, kX}, {SDL_SCANCODE_V, kY}, {SDL_SCANCODE_I, kY},
    {SDL_SCANCODE_Q, kL}, {SDL_SCANCODE_E, kR},
    {SDL_SCANCODE_RETURN, kPlus}, {SDL_SCANCODE_BACKSPACE, kMinus}, {SDL_SCANCODE_ESCAPE, kHome},
    {SDL_SCANCODE_TAB, kFastForward},
};

constexpr struct { SDL_GameControllerButton place; u32 button, swapped; } kControllerButtons[] = {
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, kLeft, kLeft}, {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, kRight, kRight},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, kDown, kDown}, {SDL_CONTROLLER_BUTTON_DPAD_UP, kUp, kUp},
    {SDL_CONTROLLER_BUTTON_A, kA, kB}, {SDL_CONTROLLER_BUTTON_B, kB, kA},
    {SDL_CONTROLLER_BUTTON_X, kX, kY}, {SDL_CONTROLLER_BUTTON_Y, kY, kX},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, kL, kL}, {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, kR, kR},
    {SDL_CONTROLLER_BUTTON_START, kPlus, kPlus},
    {SDL_CONTROLLER_BUTTON_BACK, kHome, kHome}, {SDL_CONTROLLER_BUTTON_GUIDE, kHome, kHome},
};
// clang-format on

struct Controller {
    bool buttons[SDL_CONTROLLER_BUTTON_MAX];
    f32 axes[SDL_CONTROLLER_AXIS_MAX];
};

std::mutex mutex;  // for all below. SDL has locks of its own: none of its functions is called under this one
bool keys[SDL_NUM_SCANCODES];
std::map<SDL_JoystickID, Controller> controllers;
std::vector<SDL_Event> changes;  // of what is connected
u32 held;
u32 came, went = ~0u;  // what was held, and what wasn't, at any time since the last read
u32 reported;

u32 buttons_held() {
    u32 buttons = 0;
    for (auto& k : kKeys)
        if (keys[k.key]) buttons |= k.button;
    for (auto& [id, c] : controllers) {
        for (auto& b : kControllerButtons)
            if (c.buttons[b.place]) buttons |= g_cfg.swap_ab_xy ? b.swapped : b.button;
        if (c.axes[SDL_CONTROLLER_AXIS_TRIGGERLEFT] > 0.5f) buttons |= kL;
        if (c.axes[SDL_CONTROLLER_AXIS_TRIGGERRIGHT] > 0.5f) buttons |= kR;
    }
    return buttons;
}

// The axis of whichever controller is pushed farthest.
f32 axis(SDL_GameControllerAxis axis) {
    f32 value = 0;
    for (auto& [id, c] : controllers)
        if (std::abs(c.axes[axis]) > std::abs(value)) value = c.axes[axis];
    return value;
}

void note_held() {
    held = buttons_held();
    came |= held;
    went |= ~held;
}

// An event's index may be out of date: it is a place in a list that changes with every controller that comes or goes.
void connect_all() {
    SDL_LockJoysticks();
    for (int i = 0; i < SDL_NumJoysticks(); ++i) {
        if (!SDL_IsGameController(i) || SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(i))) continue;
        SDL_GameController* device = SDL_GameControllerOpen(i);
        if (device) log_line("[input] controller: %s", SDL_GameControllerName(device));
        else log_line("[input] a game controller can't be used: %s", SDL_GetError());
    }
    SDL_UnlockJoysticks();
}

void follow_changes() {
    std::unique_lock lock(mutex);
    std::vector<SDL_Event> followed = std::exchange(changes, {});
    lock.unlock();
    for (const SDL_Event& change : followed) {
        if (change.type != SDL_JOYDEVICEREMOVED) connect_all();
        else SDL_GameControllerClose(SDL_GameControllerFromInstanceID(change.jdevice.which));
    }
}

// SDL calls this while it updates the controllers: on the game's thread, as the game reads them. The window's thread
// gets only the events for which this returns 1: Debian testing's SDL 2, a layer over SDL 3, crashes when two threads
// hear of a new controller.
int controller_event(void*, SDL_Event* event) {
    std::lock_guard lock(mutex);
    switch (event->type) {
    case SDL_JOYDEVICEREMOVED: controllers.erase(event->jdevice.which); [[fallthrough]];
    case SDL_JOYDEVICEADDED:
    case SDL_CONTROLLERDEVICEADDED: changes.push_back(*event); break;
    case SDL_CONTROLLERDEVICEREMOVED: break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        controllers[event->cbutton.which].buttons[event->cbutton.button] = event->cbutton.state;
        break;
    case SDL_CONTROLLERAXISMOTION:
        controllers[event->caxis.which].axes[event->caxis.axis] = event->caxis.value / 32768.0f;
        break;
    default: return 1;
    }
    note_held();
    return 0;
}

void press_key(const SDL_KeyboardEvent& event) {
    SDL_Scancode key = event.keysym.scancode;
    bool with_alt = event.keysym.mod & KMOD_ALT;  // Alt+Tab and its like are not for the game
    if (key == SDL_SCANCODE_F11 || (key == SDL_SCANCODE_RETURN && with_alt)) {
        if (!event.repeat) g_cfg.fullscreen = !g_cfg.fullscreen;
    } else if (!with_alt) {
        keys[key] = true;
    }
}

}  // namespace

void input_open() {
    SDL_SetHint(SDL_HINT_AUTO_UPDATE_JOYSTICKS, "0");  // or SDL wakes the window's thread 1000 times a second
    SDL_SetEventFilter(controller_event, nullptr);
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) log_line("[input] no game controllers: %s", SDL_GetError());
}

void input_event(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        std::lock_guard lock(mutex);
        if (event.type == SDL_KEYDOWN) press_key(event.key);
        else keys[event.key.keysym.scancode] = false;
        note_held();
    }
    }
}

HostInput input_read() {
    u32 scripted = scripted_buttons(display_frame_number());
    SDL_GameControllerUpdate();
    follow_changes();
    std::lock_guard lock(mutex);
    reported = (reported & ~went) | (~reported & came);
    came = held;
    went = ~held;
    return {reported | scripted, axis(SDL_CONTROLLER_AXIS_LEFTX), -axis(SDL_CONTROLLER_AXIS_LEFTY),
            axis(SDL_CONTROLLER_AXIS_RIGHTX), -axis(SDL_CONTROLLER_AXIS_RIGHTY)};
}

f64 play_speed() {
    std::lock_guard lock(mutex);
    return held & kFastForward ? std::max(4.0, std::min(2 * g_cfg.speed, 8.0)) : g_cfg.speed;
}
