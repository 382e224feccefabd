#pragma once
#include <string>

namespace qd {

// Where the client's files lie. Set once at the start, then read by any thread.
struct Paths {
    inline static std::string Content = "Content";  // what the client was built with; only read
    inline static std::string Settings;             // the player's own; empty in tests, which then write nothing
    inline static std::string Cache;                // may be deleted at any time

    // The folders that this system gives a program: "~/.local/share/NAME" and "~/.cache/NAME", unless it says
    // otherwise.
    static std::string UserData(std::string_view program);
    static std::string UserCache(std::string_view program);
    // The folder of the running program.
    static std::string Program();
};

}  // namespace qd
