#pragma once
#include "Platform/Base/Event.h"
#include <string>

namespace qd {

// What the program asks the system to do, such as opening a web page, and what the system reports to the program. Main
// thread only.
class Application {
public:
    // Opens a web page in the player's browser, or an address that begins with "mailto:" in the mail program. Returns
    // false if that fails, or if it is any other kind of address.
    [[nodiscard]] static bool OpenUrl(const std::string& address);
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);
    static bool IsKeyboardVisible();  // the keyboard on the screen

    static int FramesPerSecond() { return sFramesPerSecond; }
    static void SetFramesPerSecond(int value) { sFramesPerSecond = std::max(value, 1); }

    // Ends the program with exit code 0 after the current frame. Any thread can call this.
    static void Exit() { sIsExiting = true; }
    static bool IsExiting() { return sIsExiting; }
    // Raised with true when the player switches to another program, and with false when the player comes back.
    inline static Event<bool> OnPause;

private:
    inline static int sFramesPerSecond = 60;
    inline static std::atomic<bool> sIsExiting = false;
};

}  // namespace qd
