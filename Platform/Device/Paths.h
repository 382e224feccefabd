#pragma once
#include <string>

namespace qd {

// The folders of the client's files. They are set at the program's start. After that, any thread can read them.
struct Paths {
    inline static std::string Content = "Content";  // files that were built with the client and never change
    inline static std::string Settings;             // the player's settings; if empty, as in tests, none are saved
    inline static std::string Cache;                // files that can be deleted at any time

    // The usual folders of a program: "~/.local/share/NAME" and "~/.cache/NAME", unless the system's settings say
    // otherwise.
    static std::string UserData(std::string_view program);
    static std::string UserCache(std::string_view program);
    // The folder of the running program.
    static std::string Program();
};

}  // namespace qd
