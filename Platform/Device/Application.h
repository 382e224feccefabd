#pragma once
#include "Platform/Base/Event.h"
#include <string>

namespace qd {

// What the program asks of the system around it, and what that tells the program. Main thread.
class Application {
public:
    // Opens the address in the player's browser or mail program. Refuses what isn't http, https or mailto.
    [[nodiscard]] static bool OpenUrl(const std::string& address);
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);
    static bool IsKeyboardVisible();  // the keyboard on the screen

    static int FramesPerSecond() { return sFramesPerSecond; }
    static void SetFramesPerSecond(int value) { sFramesPerSecond = std::max(value, 1); }

    // Ends the program with exit code 0 once the current frame is drawn. Any thread.
    static void Exit() { sIsExiting = true; }
    static bool IsExiting() { return sIsExiting; }
    inline static Event<bool> OnPause;  // true: the player puts the game aside; false: they come back

private:
    inline static int sFramesPerSecond = 60;
    inline static std::atomic<bool> sIsExiting = false;
};

}  // namespace qd
