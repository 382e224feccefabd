#include "Platform/Graphics/Window.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Gl.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Text/Font.h"
#include <cstdlib>
#include <malloc.h>
#include <SDL2/SDL.h>

namespace qd {

static bool sIsUncovered = true;

static bool HasEnvironmentVariable(const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
}

Ref<Window> Window::Open(const WindowSettings& settings, std::string& problem) {
    // The software driver allocates and frees megabytes in each frame. Giving them back to the system each time would
    // take longer than drawing.
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
    mallopt(M_MMAP_THRESHOLD, 256 << 10);  // larger blocks, such as pictures, are still given back at once
    mallopt(M_ARENA_MAX, 2);               // otherwise each worker thread would keep memory that it has freed
    Ref<Window> window = New<Window>();
    sCurrent = window;
    std::string why;
    if (!settings.IsHeadless) {
        if (HasEnvironmentVariable("DISPLAY") && window->TryOpen("x11", settings, why)) return window;
        if (HasEnvironmentVariable("WAYLAND_DISPLAY") && window->TryOpen("wayland", settings, why)) return window;
        if (!why.empty())
            Console::Warning(FillPlaceholders("There is no window on this display ({0}); drawing off screen.", why));
    }
    window->mIsHeadless = true;
    if (window->TryOpen("offscreen", settings, why)) return window;
    problem = FillPlaceholders("Nothing can be drawn: this system has no driver for OpenGL ES 3 ({0}).", why);
    return nullptr;
}

bool Window::TryOpen(const char* driver, const WindowSettings& settings, std::string& problem) {
    SDL_SetMainReady();
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, driver, SDL_HINT_OVERRIDE);
    auto fail = [&] {
        problem = SDL_GetError();
        Close();
        return false;
    };
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return problem = SDL_GetError(), false;
    mHasVideo = true;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // `Screen` has its own depth buffer
    auto place = [](int value) {
        return value == WindowSettings::ANYWHERE ? static_cast<int>(SDL_WINDOWPOS_CENTERED) : value;
    };
    mWindow = SDL_CreateWindow(settings.Title.c_str(), place(settings.X), place(settings.Y), settings.Width,
        settings.Height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!mWindow) return fail();
    mContext = SDL_GL_CreateContext(mWindow);
    if (!mContext) return fail();
    GlObject::SwitchContext();
    GlState::Begin();
    mPlacement = settings;
    if (settings.IsFullScreen) SetFullScreen(true);
    UpdateSize();
    return true;
}

Window::~Window() { Close(); }

void Window::Close() {
    if (mContext) {
        Screen::Close();
        GlObject::SwitchContext();
        SDL_GL_DeleteContext(std::exchange(mContext, nullptr));
    }
    if (mWindow) SDL_DestroyWindow(std::exchange(mWindow, nullptr));
    if (std::exchange(mHasVideo, false)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::UpdateSize() {
    const int width = std::exchange(mWidth, 0), height = std::exchange(mHeight, 0);
    SDL_GL_GetDrawableSize(mWindow, &mWidth, &mHeight);
    if (mWidth == width && mHeight == height) return;
    Screen::Open(mWidth, mHeight);
    if (width) OnResized.Raise();
}

void Window::PumpEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT) OnCloseRequested.Raise();
        if (event.type == SDL_WINDOWEVENT) {
            sIsUncovered = true;  // after most such events, the system needs the picture again
            switch (event.window.event) {
                case SDL_WINDOWEVENT_SIZE_CHANGED:
                    if (!IsFullScreen()) SDL_GetWindowSize(mWindow, &mPlacement.Width, &mPlacement.Height);
                    UpdateSize();
                    break;
                case SDL_WINDOWEVENT_MOVED:
                    if (!IsFullScreen()) {
                        mPlacement.X = event.window.data1;
                        mPlacement.Y = event.window.data2;
                    }
                    break;
                case SDL_WINDOWEVENT_FOCUS_GAINED: OnFocusChanged.Raise(mHasFocus = true); break;
                case SDL_WINDOWEVENT_FOCUS_LOST: OnFocusChanged.Raise(mHasFocus = false); break;
                case SDL_WINDOWEVENT_MINIMIZED: mIsVisible = false; break;
                case SDL_WINDOWEVENT_MAXIMIZED:  // this event also means that a minimised window is visible again
                case SDL_WINDOWEVENT_RESTORED: mIsVisible = true; break;
            }
        }
        OnSystemEvent.Raise(event);
    }
}

void Window::Present() {
    Framebuffer& screen = *Screen::Target();
    const bool isShown = screen.IsResolved && GlState::Counts().Calls == 0 && !std::exchange(sIsUncovered, false);
    if (mIsVisible) screen.Resolve();
    ReportGlErrors("a frame");
    GlState::EndFrame();
    RenderTexture::EndFrame();
    GlyphPages::Shared()->EndFrame();
    if (!mIsVisible) return;
    // Waits until everything is drawn. Otherwise, the driver would collect more and more commands.
    if (mIsHeadless) return glFinish();
    if (isShown) return;
    screen.IsResolved = true;  // set to false when something is drawn to the screen
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen.Read());
    GlState::BindForDrawing(0);
    glBlitFramebuffer(0, 0, Screen::Width(), Screen::Height(), 0, 0, mWidth, mHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    SDL_GL_SwapWindow(mWindow);
}

void Window::BringToFront() {
    // Only for a minimised window: on a maximised one, this would reduce its size.
    if (!mIsVisible) SDL_RestoreWindow(mWindow);
    SDL_RaiseWindow(mWindow);
}

void Window::ShowProblem(const std::string& title, const std::string& problem) {
    SDL_SetMainReady();
    if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), problem.c_str(), nullptr) != 0)
        Console::Warning(FillPlaceholders("There is no window for a message: {0}", SDL_GetError()));
}

bool Window::IsFullScreen() const { return SDL_GetWindowFlags(mWindow) & SDL_WINDOW_FULLSCREEN; }

void Window::SetFullScreen(bool value) {
    if (value == IsFullScreen()) return;
    if (SDL_SetWindowFullscreen(mWindow, value ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0)
        Console::Warning(FillPlaceholders("The window can't change to full screen or back: {0}", SDL_GetError()));
    // Some desktops don't restore the window's old size when it leaves full screen.
    if (!value) SDL_SetWindowSize(mWindow, mPlacement.Width, mPlacement.Height);
}

void Window::SetSize(int width, int height) { SDL_SetWindowSize(mWindow, width, height); }

WindowSettings Window::Placement() const {
    WindowSettings placement = mPlacement;
    placement.IsFullScreen = IsFullScreen();
    return placement;
}

void Window::SetVerticalSync(int interval) { SDL_GL_SetSwapInterval(interval); }

}  // namespace qd
