#include "input.h"

#include "display.h"
#include "runtime/core/log.h"
#include "scripted_input.h"
#include "settings.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <mutex>
#include <vector>

namespace {

// kestrix.ini's first lines tell the player the same.
constexpr struct { SDL_Scancode key; u32 button; } kKeys[] = {
    {SDL_SCANCODE_LEFT, kLeft}, {SDL_SCANCODE_RIGHT, kRight}, {SDL_SCANCODE_DOWN, kDown}, {SDL_SCANCODE_UP, kUp},
    {SDL_SCANCODE_A, kLeft}, {SDL_SCANCODE_D, kRight}, {SDL_SCANCODE_S, kDown}, {SDL_SCANCODE_W, kUp},
    {SDL_SCANCODE_Z, kA}, {SDL_SCANCODE_J, kA}, {SDL_SCANCODE_SPACE, kA}, {SDL_SCANCODE_X, kB}, {SDL_SCANCODE_K, kB},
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

struct Controller {
    SDL_GameController* device;
    SDL_JoystickID id;
    bool buttons[SDL_CONTROLLER_BUTTON_MAX];
    f32 axes[SDL_CONTROLLER_AXIS_MAX];
};

std::mutex mutex;  // for all below: the window's thread writes, the game's reads
bool keys[SDL_NUM_SCANCODES];
std::vector<Controller> controllers;
u32 held;
u32 came, went = ~0u;  // what was held, and what wasn't, at any time since the last read
u32 reported;

u32 buttons_held() {
    u32 buttons = 0;
    for (auto& k : kKeys)
        if (keys[k.key]) buttons |= k.button;
    for (Controller& c : controllers) {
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
    for (Controller& c : controllers)
        if (std::abs(c.axes[axis]) > std::abs(value)) value = c.axes[axis];
    return value;
}

Controller* controller(SDL_JoystickID id) {
    auto found = std::find_if(controllers.begin(), controllers.end(), [&](Controller& c) { return c.id == id; });
    return found == controllers.end() ? nullptr : &*found;
}

void connect(int index) {
    SDL_GameController* device = SDL_GameControllerOpen(index);
    if (!device) return log_line("[input] a game controller can't be used: %s", SDL_GetError());
    SDL_JoystickID id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(device));
    if (controller(id)) return SDL_GameControllerClose(device);  // told of twice
    controllers.push_back({device, id, {}, {}});
    log_line("[input] controller: %s", SDL_GameControllerName(device));
}

void disconnect(SDL_JoystickID id) {
    Controller* gone = controller(id);
    if (!gone) return;
    SDL_GameControllerClose(gone->device);
    controllers.erase(controllers.begin() + (gone - controllers.data()));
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
    SDL_StopTextInput();  // or an input method keeps letters for itself
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) log_line("[input] no game controllers: %s", SDL_GetError());
}

void input_event(const SDL_Event& event) {
    if (event.type == SDL_QUIT) quit(kQuit);
    std::lock_guard lock(mutex);
    switch (event.type) {
        case SDL_KEYDOWN: press_key(event.key); break;
        case SDL_KEYUP: keys[event.key.keysym.scancode] = false; break;
        case SDL_CONTROLLERDEVICEADDED: connect(event.cdevice.which); break;
        case SDL_CONTROLLERDEVICEREMOVED: disconnect(event.cdevice.which); break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            if (Controller* c = controller(event.cbutton.which)) c->buttons[event.cbutton.button] = event.cbutton.state;
            break;
        case SDL_CONTROLLERAXISMOTION:
            if (Controller* c = controller(event.caxis.which)) c->axes[event.caxis.axis] = event.caxis.value / 32768.0f;
            break;
        default: return;
    }
    held = buttons_held();
    came |= held;
    went |= ~held;
}

HostInput input_read() {
    u32 scripted = scripted_buttons(display_frame_number());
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
