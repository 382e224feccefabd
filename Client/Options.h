#pragma once
#include <span>
#include <string>

namespace qd {

// What the command line says.
struct Options {
    // Empty, or one sentence that says what is wrong.
    std::string Read(std::span<char*> arguments);
    static std::string Help();

    bool WantsHelp = false;
    bool WantsVersion = false;
    bool IsHeadless = false;
    bool IsLocal = false;  // with a server of its own
    std::string Link;
    std::string ServersFile;     // empty: "servers.json" among the settings, if there is one
    std::string DataFolder;      // empty: the client's own
    std::string SettingsFolder;  // empty: the player's
    std::string Scene;           // empty: the game
    int Width = 0;               // 0: as the player left the window
    int Height = 0;
    std::string ShownTemplate;  // seen in place of the game
    int Frames = 0;             // 0: until the window is closed
};

}  // namespace qd
