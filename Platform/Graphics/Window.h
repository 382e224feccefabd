#pragma once
#include "Platform/Base/Event.h"
#include <string>

union SDL_Event;
struct SDL_Window;

namespace qd {

struct WindowSettings {
    static constexpr int ANYWHERE = -1;
    std::string Title = {};
    int Width = 1280;
    int Height = 800;
    int X = ANYWHERE;  // where the player left it
    int Y = ANYWHERE;
    bool IsFullScreen = false;
    bool IsHeadless = false;  // draws off screen, though there may be a display
};

// The one window of the program, or without a display its stand-in off screen, and the drawing context that everything
// in `Platform/Graphics` needs. What is drawn goes to `Screen` first. Main thread.
class Window : public ZelObject {
public:
    // Without a display it opens off screen. If even that fails there is none, and `problem` says why in one sentence.
    static Ref<Window> Open(const WindowSettings& settings, std::string& problem);
    static Window* Current() { return sCurrent.Get(); }  // null while none is open
    ~Window() override;

    // Passes on all that the system has told since the last call.
    void PumpEvents();
    // Shows what was drawn to `Screen`.
    void Present();

    bool IsHeadless() const { return mIsHeadless; }
    bool IsFullScreen() const;
    void SetFullScreen(bool value);
    int Width() const { return mWidth; }  // in pixels
    int Height() const { return mHeight; }
    void SetSize(int width, int height);
    void BringToFront();
    // Shows a message in a small window of the system's own, and waits until it is read. No window needs to be open.
    static void ShowProblem(const std::string& title, const std::string& problem);
    bool HasFocus() const { return mHasFocus; }
    bool IsVisible() const { return mIsVisible; }  // not minimised
    WindowSettings Placement() const;              // opens the next window where this one was
    // 0 shows at once, 1 waits for the display, 2 for every second picture
    static void SetVerticalSync(int interval);

    Event<const SDL_Event&> OnSystemEvent;  // each event, in order: the input state is made from them
    Event<> OnResized;
    Event<bool> OnFocusChanged;
    Event<> OnCloseRequested;  // by the window's button, or because the system ends the program

private:
    bool TryOpen(const char* driver, const WindowSettings& settings, std::string& problem);
    void Close();
    void UpdateSize();

    static inline WeakRef<Window> sCurrent;
    SDL_Window* mWindow = nullptr;
    void* mContext = nullptr;
    int mWidth = 0;
    int mHeight = 0;
    WindowSettings mPlacement;  // size and place while the window isn't full screen
    bool mHasVideo = false;
    bool mIsHeadless = false;
    bool mHasFocus = true;
    bool mIsVisible = true;
};

}  // namespace qd
