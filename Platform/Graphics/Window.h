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
    int X = ANYWHERE;  // the window's place when the player last closed it
    int Y = ANYWHERE;
    bool IsFullScreen = false;
    bool IsHeadless = false;  // draws off screen, even if there is a display
};

// The program's only window, and the drawing context that everything in `Platform/Graphics` needs. Without a display it
// is replaced by a picture off screen. Everything is drawn to `Screen` first. Main thread.
class Window : public ZelObject {
public:
    // Without a display, it opens off screen. If even that fails, it returns null, and `problem` says why in one
    // sentence.
    static Ref<Window> Open(const WindowSettings& settings, std::string& problem);
    static Window* Current() { return sCurrent.Get(); }  // null if no window is open
    ~Window() override;

    // Passes on all events that the system has sent since the last call.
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
    // Shows a message in a small window of the system, and waits until the player closes it. This works without a
    // window of the game.
    static void ShowProblem(const std::string& title, const std::string& problem);
    bool HasFocus() const { return mHasFocus; }
    bool IsVisible() const { return mIsVisible; }  // whether the window isn't minimised
    WindowSettings Placement() const;              // settings that open the next window at the same place
    // 0 shows a picture at once, 1 waits for the display, 2 waits for every second refresh.
    static void SetVerticalSync(int interval);

    Event<const SDL_Event&> OnSystemEvent;  // raised for each event, in order; `WindowInput` passes them on to `Input`
    Event<> OnResized;
    Event<bool> OnFocusChanged;
    Event<> OnCloseRequested;  // raised by the window's close button, or when the system ends the program

private:
    bool TryOpen(const char* driver, const WindowSettings& settings, std::string& problem);
    void Close();
    void UpdateSize();

    static inline WeakRef<Window> sCurrent;
    SDL_Window* mWindow = nullptr;
    void* mContext = nullptr;
    int mWidth = 0;
    int mHeight = 0;
    WindowSettings mPlacement;  // the size and place that the window has while it isn't full screen
    bool mHasVideo = false;
    bool mIsHeadless = false;
    bool mHasFocus = true;
    bool mIsVisible = true;
};

}  // namespace qd
