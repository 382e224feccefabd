#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>
#include <SDL2/SDL.h>

using namespace qd;

namespace {
struct WindowListener : ZelObject {
    void OnResized() { Log += "resized "; }

    void OnFocus(bool has) { Log += has ? "focus " : "no-focus "; }

    void OnClose() { Log += "close "; }

    void OnKey(const SDL_Event& event) {
        if (event.type == SDL_KEYDOWN) Log += "key ";
    }

    std::string Log;
};
}  // namespace

TEST(Window, ReportsAMissingDriver) {
    CloseTestWindow();
    setenv("SDL_VIDEO_EGL_DRIVER", "missing.so", 1);
    std::string problem;
    EXPECT_FALSE(Window::Open({.IsHeadless = true}, problem));
    unsetenv("SDL_VIDEO_EGL_DRIVER");
    EXPECT_TRUE(problem.starts_with("Nothing can be drawn: this system has no driver for OpenGL ES 3 (")) << problem;
    EXPECT_TRUE(OpenTestWindow(20, 20));  // works as soon as there is a driver
}

TEST(Window, PassesOnEventsOfTheSystem) {
    CloseTestWindow();
    std::string problem;
    Ref<Window> window = Window::Open({.Width = 320, .Height = 200, .IsHeadless = true}, problem);
    ASSERT_TRUE(window) << problem;
    EXPECT_EQ(Screen::Width(), 320);
    EXPECT_EQ(Screen::ReadPixels().Pixels.size(), 320u * 200 * 3);
    window->PumpEvents();

    Ref<WindowListener> listener = New<WindowListener>();
    window->OnResized.Add<&WindowListener::OnResized>(listener.Get());
    window->OnFocusChanged.Add<&WindowListener::OnFocus>(listener.Get());
    window->OnCloseRequested.Add<&WindowListener::OnClose>(listener.Get());
    window->OnSystemEvent.Add<&WindowListener::OnKey>(listener.Get());
    window->SetSize(400, 240);
    window->PumpEvents();
    EXPECT_EQ(Screen::Width(), 400);
    EXPECT_EQ(Screen::Height(), 240);

    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&event);
    event = {};
    event.type = SDL_KEYDOWN;
    SDL_PushEvent(&event);
    event = {};
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
    window->PumpEvents();
    window->Present();
    EXPECT_EQ(listener->Log, "resized no-focus key close ");
}

TEST(Window, DrawsNothingWhileItIsMinimised) {
    const Ref<Window> window = OpenTestWindow(20, 20);
    World world;
    Camera& camera = New<SceneObject>("camera")->Add<Camera>();
    const auto renderer = New<SceneRenderer>(world);
    struct Counter : ZelObject {
        void Count() { ++Drawn; }
        int Drawn = 0;
    };
    const auto counter = New<Counter>();
    camera.OnBeforeDraw.Add<&Counter::Count>(counter.Get());
    const auto after = [&](SDL_WindowEventID what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = what;
        SDL_PushEvent(&event);
        window->PumpEvents();
        counter->Drawn = 0;
        world.RunFrame();
        window->Present();
        return counter->Drawn;
    };
    EXPECT_EQ(after(SDL_WINDOWEVENT_FOCUS_LOST), 1);
    EXPECT_EQ(after(SDL_WINDOWEVENT_MINIMIZED), 0);
    EXPECT_EQ(after(SDL_WINDOWEVENT_RESTORED), 1);
    after(SDL_WINDOWEVENT_FOCUS_GAINED);
}
