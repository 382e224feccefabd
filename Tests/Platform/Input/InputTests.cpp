#include "Platform/Base/Text.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Input/WindowInput.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>
#include <SDL2/SDL.h>

namespace qd {
namespace {

constexpr Vector2 A(1, 1), B(2, 2), C(3, 3);

// Returns a text such as "0began(10, 20) 1moved(5, 5)".
std::string TouchesOf(const Input& input) {
    static constexpr std::string_view PHASES[] = {"began", "moved", "stays", "ended", "canceled"};
    std::string text;
    for (const Touch& touch : input.Touches()) {
        if (!text.empty()) text += ' ';
        AppendText(text, touch.Finger);
        text += PHASES[static_cast<size_t>(touch.Phase)];
        AppendText(text, touch.Position);
    }
    return text;
}

}  // namespace

TEST(Input, ReportsThePhasesOfEachTouchFrameByFrame) {
    const struct {
        std::string_view Name;
        void (*Play)(Input& input);
        std::vector<std::string> Frames;
    } ROWS[] = {
        // clang-format off
        {"a tap within one frame", [](Input& input) { input.PressButton(MouseButton::LEFT, A); input.ReleaseButton(MouseButton::LEFT, A); },
            {"0began(1, 1)", "0ended(1, 1)", ""}},
        {"a flick within one frame moves before it ends", [](Input& input) { input.PressFinger(7, A); input.MoveFinger(7, B); input.ReleaseFinger(7, C); },
            {"0began(1, 1)", "0moved(3, 3)", "0ended(3, 3)", ""}},
        {"two taps within one frame", [](Input& input) { for (int i = 0; i < 2; ++i) { input.PressFinger(i, A); input.ReleaseFinger(i, A); } },
            {"0began(1, 1)", "0ended(1, 1)", "0began(1, 1)", "0ended(1, 1)", ""}},
        // clang-format on
        {"a finger that comes back takes the free number",
            [](Input& input) {
                input.PressFinger(5, A);
                input.PressFinger(6, B);
                input.ReleaseFinger(5, A);
                input.PressFinger(8, C);
            },
            {"0began(1, 1) 1began(2, 2)", "0ended(1, 1) 1stays(2, 2)", "0began(3, 3) 1stays(2, 2)"}},
        {"the right button alone is no finger",
            [](Input& input) {
                input.PressButton(MouseButton::RIGHT, A);
                input.ReleaseButton(MouseButton::RIGHT, B);
            },
            {"", ""}},
        {"the right button beside the left one taps",
            [](Input& input) {
                input.PressButton(MouseButton::LEFT, A);
                input.PressButton(MouseButton::RIGHT, A);
            },
            {"0began(1, 1) 1began(1, 1)", "0stays(1, 1) 1ended(1, 1)", "0stays(1, 1)"}},
        {"lost focus cancels, and the release that follows is none",
            [](Input& input) {
                input.PressButton(MouseButton::LEFT, A);
                input.LoseFocus();
                input.ReleaseButton(MouseButton::LEFT, B);
            },
            {"0began(1, 1)", "0canceled(1, 1)", ""}},
        {"moving the mouse alone", [](Input& input) { input.MoveMouse(B); }, {"", ""}},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Input input;
        row.Play(input);
        for (const std::string& expected : row.Frames) {
            input.NextFrame();
            EXPECT_EQ(TouchesOf(input), expected);
        }
    }
}

TEST(Input, KeysTypeRepeatAndAreReleasedWhenFocusIsLost) {
    Input input;
    input.AddKeyEvent({.Key = 'a'});
    input.Type("a");
    input.AddKeyEvent({.Key = 'a'});  // the key is held down, so the system repeats it
    input.Type("a");
    input.Type("\xE4\xBD\xA0");  // a character that doesn't come from a single key
    input.AddKeyEvent({.Key = KeyCode::LEFT_SHIFT, .HasShift = true});
    input.NextFrame();
    std::string typed;
    for (const KeyEvent& event : input.KeyEvents()) typed += event.Text;
    EXPECT_EQ(typed, "aa\xE4\xBD\xA0");
    EXPECT_EQ(input.KeyEvents().size(), 4u);
    EXPECT_TRUE(input.WasKeyPressed('a'));
    input.LoseFocus();
    input.NextFrame();
    EXPECT_FALSE(input.IsKeyHeld('a'));
    ASSERT_EQ(input.KeyEvents().size(), 2u);  // the events also contain the releases of both keys
    EXPECT_FALSE(input.KeyEvents()[1].IsDown);
    EXPECT_EQ(input.KeyEvents()[1].Key, KeyCode::LEFT_SHIFT);
}

TEST(Input, SteadyFramesAllocateNothing) {
    Input input;
    size_t before = 0;
    for (int frame = 0; frame < 20; ++frame) {
        if (frame == 10) before = CountAllocations();
        if (frame % 5 == 0) input.PressButton(MouseButton::LEFT, {1, 1});
        input.MoveMouse({frame, 1});
        input.AddKeyEvent({.Key = 'a'});
        input.Type("a");
        if (frame % 5 == 4) input.ReleaseButton(MouseButton::LEFT, {1, 1});
        input.NextFrame();
    }
    EXPECT_EQ(CountAllocations(), before);
}

TEST(Input, ReceivesTheEventsOfTheWindow) {
    CloseTestWindow();
    std::string problem;
    Ref<Window> window = Window::Open({.Width = 320, .Height = 200, .IsHeadless = true}, problem);
    ASSERT_TRUE(window) << problem;
    Screen::SetSize(160, 100);
    Input input;
    auto source = New<WindowInput>(*window, input);
    window->PumpEvents();
    input.NextFrame();

    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.windowID = SDL_GetWindowID(SDL_GL_GetCurrentWindow());
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = 319;
    event.button.y = 199;
    SDL_PushEvent(&event);
    event.button.which = SDL_TOUCH_MOUSEID;
    SDL_PushEvent(&event);
    constexpr std::pair<SDL_Scancode, SDL_Keycode> KEYS[] = {{SDL_SCANCODE_UP, SDLK_UP}, {SDL_SCANCODE_F5, SDLK_F5},
        {SDL_SCANCODE_Q, 0x439}, {SDL_SCANCODE_KP_7, SDLK_KP_7}};
    for (const auto& [place, code] : KEYS) {
        event = {};
        event.type = SDL_KEYDOWN;
        event.key.keysym.scancode = place;
        event.key.keysym.sym = code;
        SDL_PushEvent(&event);
    }
    window->PumpEvents();
    input.NextFrame();
    EXPECT_EQ(TouchesOf(input), "0began(159.75, 0.25)");
    std::vector<int> keys;
    for (const KeyEvent& key : input.KeyEvents()) keys.push_back(key.Key);
    EXPECT_EQ(keys, (std::vector{273, 286, int('q'), 263}));
}

}  // namespace qd
