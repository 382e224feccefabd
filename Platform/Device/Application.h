#pragma once
#include "Platform/Base/Event.h"
#include <string>

namespace qd {

// What the program asks the system to do, and what the system tells the program. Main thread.
class Application {
public:
    // Opens the address in the player's browser or mail program. Refuses addresses that aren't http, https or mailto.
    [[nodiscard]] static bool OpenUrl(const std::string& address);
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);
    static bool IsKeyboardVisible();  // the keyboard on the screen

    static int FramesPerSecond() { return sFramesPerSecond; }
    static void SetFramesPerSecond(int value) { sFramesPerSecond = std::max(value, 1); }

    // Ends the program with exit code 0 once the current frame is drawn. Any thread.
    static void Exit() { sIsExiting = true; }
    static bool IsExiting() { return sIsExiting; }
    // True: the player has left the game for another program; false: the player has come back.
    inline static Event<bool> OnPause;

private:
    inline static int sFramesPerSecond = 60;
    inline static std::atomic<bool> sIsExiting = false;
};

}  // namespace qd
