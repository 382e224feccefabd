#pragma once
#include <string>

namespace qd {

// The folders of the client's files. They are set once at the start, and then any thread can read them.
struct Paths {
    inline static std::string Content = "Content";  // files that were built with the client; they are only read
    inline static std::string Settings;             // the player's own files; empty in tests, which then write nothing
    inline static std::string Cache;                // files that can be deleted at any time

    // The folders that the system has for a program's files: "~/.local/share/NAME" and "~/.cache/NAME", if it isn't set
    // up otherwise.
    static std::string UserData(std::string_view program);
    static std::string UserCache(std::string_view program);
    // The folder of the running program.
    static std::string Program();
};

}  // namespace qd
