/*
 * Translates SDL events into calls of `Input`, which queues them for its next frame. Positions
 * become pixels of the screen with the origin at the bottom left, while SDL counts from the top.
 * Keys become numbers of `KeyCode` or characters, and mouse buttons become `MouseButton`. Events
 * that have no counterpart are dropped, except for unknown keys, which are passed on with the
 * number 0.
 */
#include "Platform/Input/WindowInput.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include <SDL2/SDL.h>

namespace qd {
namespace {

// Turns a position in the window, from (0, 0) at the top left to (1, 1), into pixels of the screen.
Vector2 ToScreen(double x, double y) { return {x * Screen::Width(), (1 - y) * Screen::Height()}; }

// Takes the middle of the mouse's pixel and scales it, since the window's size can differ from the
// screen's size in pixels. In a window of 800 x 600 with a screen of 1600 x 1200, (400, 300)
// becomes (801, 599).
Vector2 MouseToScreen(uint32_t window, int x, int y) {
    int width = 0, height = 0;
    // If the window is gone, both sizes stay 0, and the divisors below become 1.
    if (SDL_Window* opened = SDL_GetWindowFromID(window)) SDL_GetWindowSize(opened, &width, &height);
    return ToScreen((x + 0.5) / std::max(width, 1), (y + 0.5) / std::max(height, 1));
}

// Pairs of SDL's code and ours, for keys that `ToKeyCode` can't compute from a range.
constexpr std::pair<SDL_Keycode, int> KEYS[] = {
    // clang-format off
    {SDLK_KP_0, KeyCode::KEYPAD_0}, {SDLK_KP_PERIOD, KeyCode::KEYPAD_PERIOD}, {SDLK_KP_DIVIDE, KeyCode::KEYPAD_DIVIDE},
    {SDLK_KP_MULTIPLY, KeyCode::KEYPAD_MULTIPLY}, {SDLK_KP_MINUS, KeyCode::KEYPAD_MINUS}, {SDLK_KP_PLUS, KeyCode::KEYPAD_PLUS},
    {SDLK_KP_ENTER, KeyCode::KEYPAD_ENTER}, {SDLK_KP_EQUALS, KeyCode::KEYPAD_EQUALS}, {SDLK_UP, KeyCode::UP}, {SDLK_DOWN, KeyCode::DOWN},
    {SDLK_RIGHT, KeyCode::RIGHT}, {SDLK_LEFT, KeyCode::LEFT}, {SDLK_INSERT, KeyCode::INSERT}, {SDLK_HOME, KeyCode::HOME},
    {SDLK_END, KeyCode::END}, {SDLK_PAGEUP, KeyCode::PAGE_UP}, {SDLK_PAGEDOWN, KeyCode::PAGE_DOWN}, {SDLK_NUMLOCKCLEAR, KeyCode::NUM_LOCK},
    {SDLK_CAPSLOCK, KeyCode::CAPS_LOCK}, {SDLK_SCROLLLOCK, KeyCode::SCROLL_LOCK}, {SDLK_RSHIFT, KeyCode::RIGHT_SHIFT},
    {SDLK_LSHIFT, KeyCode::LEFT_SHIFT}, {SDLK_RCTRL, KeyCode::RIGHT_CONTROL}, {SDLK_LCTRL, KeyCode::LEFT_CONTROL},
    {SDLK_RALT, KeyCode::RIGHT_ALT}, {SDLK_LALT, KeyCode::LEFT_ALT}, {SDLK_RGUI, KeyCode::RIGHT_COMMAND}, {SDLK_LGUI, KeyCode::LEFT_COMMAND},
    {SDLK_MODE, KeyCode::ALT_GR}, {SDLK_HELP, KeyCode::HELP}, {SDLK_PRINTSCREEN, KeyCode::PRINT}, {SDLK_PAUSE, KeyCode::BREAK}, {SDLK_APPLICATION, KeyCode::MENU},
    // clang-format on
};

// The ranges are tried first, then the table, and last the place of the key on the keyboard.
// Returns 0 if nothing fits.
int ToKeyCode(const SDL_Keysym& key) {
    const SDL_Keycode code = key.sym;
    // These codes are ASCII in SDL too, including backspace, tab, return, escape and delete, so
    // they need no translation.
    if (code > 0 && code < 128) return code;
    // SDL puts the keypad's 0 after its 9, so 0 is in the table and only 1 to 9 are computed: 1
    // gives 257 and 9 gives 265.
    if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return KeyCode::KEYPAD_0 + 1 + (code - SDLK_KP_1);
    if (code >= SDLK_F1 && code <= SDLK_F12) return KeyCode::F1 + (code - SDLK_F1);
    // SDL's codes for F13 and higher don't follow F12 directly. F13 gives 282 + 12 = 294.
    if (code >= SDLK_F13 && code <= SDLK_F15) return KeyCode::F1 + 12 + (code - SDLK_F13);
    for (const auto& [theirs, ours] : KEYS)
        if (theirs == code) return ours;
    // On a keyboard with another script, such as Cyrillic, letters count as the Latin letters of the same keys.
    if (key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z) return 'a' + (key.scancode - SDL_SCANCODE_A);
    return 0;
}

// Returns false for other buttons, such as those on the side of a mouse, and leaves `button`
// unchanged.
bool ToButton(uint8_t code, MouseButton& button) {
    if (code == SDL_BUTTON_LEFT) button = MouseButton::LEFT;
    else if (code == SDL_BUTTON_RIGHT) button = MouseButton::RIGHT;
    else if (code == SDL_BUTTON_MIDDLE) button = MouseButton::MIDDLE;
    else return false;
    return true;
}

}  // namespace

// Keeps a reference to `input`, which must therefore outlive this object.
WindowInput::WindowInput(Window& window, Input& input) : mInput(input) {
    window.OnSystemEvent.Add<&WindowInput::OnSystemEvent>(this);
}

void WindowInput::OnSystemEvent(const SDL_Event& event) {
    // Has no value until `ToButton` returns true, so it may only be read after that check.
    MouseButton button;
    switch (event.type) {
        // SDL gives positions of fingers as parts from 0 to 1, unlike those of the mouse, so they
        // go straight to `ToScreen`.
        case SDL_FINGERDOWN:
            mInput.PressFinger(event.tfinger.fingerId, ToScreen(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERMOTION:
            mInput.MoveFinger(event.tfinger.fingerId, ToScreen(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERUP:
            mInput.ReleaseFinger(event.tfinger.fingerId, ToScreen(event.tfinger.x, event.tfinger.y));
            break;
        // The system reports each touch a second time as a mouse event, which is ignored.
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.which != SDL_TOUCH_MOUSEID && ToButton(event.button.button, button))
                mInput.PressButton(button, MouseToScreen(event.button.windowID, event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                mInput.MoveMouse(MouseToScreen(event.motion.windowID, event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID && ToButton(event.button.button, button))
                mInput.ReleaseButton(button, MouseToScreen(event.button.windowID, event.button.x, event.button.y));
            break;
        // With a flipped direction SDL reports the opposite sign. Negating it keeps positive
        // values for up. `preciseY` also has fractions of a notch.
        case SDL_MOUSEWHEEL:
            mInput.TurnWheel(
                event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -event.wheel.preciseY : event.wheel.preciseY);
            break;
        // Repeats of a held key arrive as SDL_KEYDOWN too and are passed on, which lets a text
        // field repeat a character or a deletion.
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            mInput.AddKeyEvent({.IsDown = event.type == SDL_KEYDOWN,
                .Key = ToKeyCode(event.key.keysym),
                .HasShift = (event.key.keysym.mod & KMOD_SHIFT) != 0,
                .HasControl = (event.key.keysym.mod & KMOD_CTRL) != 0,
                .HasCommand = (event.key.keysym.mod & KMOD_GUI) != 0});
            break;
        // Arrives after the SDL_KEYDOWN of its key, which is why `Type` can attach the text to
        // that event.
        case SDL_TEXTINPUT: mInput.Type(event.text.text); break;
        case SDL_WINDOWEVENT:
            // Without the focus, the window may never hear that a key was released, and it would
            // seem to be held forever.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) mInput.LoseFocus();
            break;
    }
}

}  // namespace qd
