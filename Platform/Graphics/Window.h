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
    int X = ANYWHERE;  // where the window was when the player last closed it
    int Y = ANYWHERE;
    bool IsFullScreen = false;
    bool IsHeadless = false;  // whether to draw off screen even if there is a display
};

// The program's only window. While it is open, the graphics device can be used. If there is no display, everything is
// drawn to a picture in memory. Main thread only.
class Window : public ZelObject {
public:
    // Opens a window, or draws off screen if there is no display. If this fails, it returns null, and `problem` has the
    // reason.
    static Ref<Window> Open(const WindowSettings& settings, std::string& problem);
    static Window* Current() { return sCurrent.Get(); }  // null if no window is open
    ~Window() override;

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
    // Shows a message in a small window of the system, and waits until the player closes it. This also works if the
    // game has no window.
    static void ShowProblem(const std::string& title, const std::string& problem);
    bool HasFocus() const { return mHasFocus; }
    bool IsVisible() const { return mIsVisible; }  // false while the window is minimised
    WindowSettings Placement() const;              // returns settings that open the next window in the same place
    // 0 shows each picture at once. 1 waits for the display's next refresh, 2 for every second one.
    static void SetVerticalSync(int interval);

    Event<const SDL_Event&> OnSystemEvent;
    Event<> OnResized;
    Event<bool> OnFocusChanged;
    Event<> OnCloseRequested;  // raised when the player closes the window, or when the system ends the program

private:
    bool TryOpen(const char* driver, const WindowSettings& settings, std::string& problem);
    void Close();
    void UpdateSize();

    static inline WeakRef<Window> sCurrent;
    SDL_Window* mWindow = nullptr;
    void* mContext = nullptr;
    int mWidth = 0;
    int mHeight = 0;
    WindowSettings mPlacement;  // size and position of the window when it isn't full screen
    bool mHasVideo = false;
    bool mIsHeadless = false;
    bool mHasFocus = true;
    bool mIsVisible = true;
};

}  // namespace qd
