#include "Platform/Device/Application.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Platform/Text/Regex.h"
#include <algorithm>
#include <SDL2/SDL.h>
#include <unistd.h>

namespace qd {

// Whether the program `xdg-open` exists. SDL opens web addresses with it, but reports no error if it is missing.
static bool HasXdgOpen() {
    const char* path = std::getenv("PATH");
    return std::ranges::any_of(Split(path ? path : "", ':'),
        [](std::string_view folder) { return access((std::string(folder) + "/xdg-open").c_str(), X_OK) == 0; });
}

// Whether the address begins a mail, such as "mailto:help@site.example?subject=Hello". Only the fields "subject" and
// "body" are allowed, since a web page could otherwise make some mail programs attach files of the player.
static bool IsMailAddress(const std::string& address) {
    static const Regex FORM(R"(\Amailto:(?!\z)(\w[\w.+-]*@\w[\w.-]*)?)"
                            R"((\?((subject|body)=([\w.~+,:;!?()/-]|%[\dA-F]{2})*+(&|\z))+)?\z)",
        Regex::Letters::ANY_CASE);
    return FORM.IsMatch(address);
}

bool Application::OpenUrl(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://") && !IsMailAddress(address)) {
        Console::Warning("An address that is neither for a browser nor for a mail program was not opened.");
        return false;
    }
    const bool hasOpener = HasXdgOpen();
    if (hasOpener && SDL_OpenURL(address.c_str()) == 0) return true;
    Console::Warning(
        std::string("The browser can't be opened: ") + (hasOpener ? SDL_GetError() : "there is no xdg-open"));
    return false;
}

std::string Application::Clipboard() {
    char* held = SDL_GetClipboardText();
    std::string text = held ? held : "";
    SDL_free(held);
    return text;
}

void Application::SetClipboard(const std::string& text) {
    if (SDL_SetClipboardText(text.c_str()) != 0)
        Console::Warning(std::string("The clipboard takes no text: ") + SDL_GetError());
}

bool Application::IsKeyboardVisible() {
    SDL_Window* window = SDL_GetKeyboardFocus();
    return window && SDL_IsScreenKeyboardShown(window);
}

}  // namespace qd
