#pragma once
#include <span>
#include <string>

namespace qd {

struct Options {
    // Reads the command line. Returns one sentence if something is wrong, else nothing.
    std::string Read(std::span<char*> arguments);
    static std::string Help();

    bool WantsHelp = false;
    bool WantsVersion = false;
    bool IsHeadless = false;
    bool IsLocal = false;  // starts a local server to play on
    std::string Link;
    std::string ServersFile;     // names the servers; empty: "servers.json" among the settings, if there is one
    std::string DataFolder;      // the game's content; empty: the one beside the client
    std::string SettingsFolder;  // empty: the player's own settings
    std::string Scene;           // a scene for developers, shown in place of the game
    int Width = 0;               // the window's size; 0: as the player left it
    int Height = 0;
    // A part of the interface, such as "Parts/Window", shown in place of the game.
    std::string ShownTemplate;
    int Frames = 0;  // the number of frames after which the client ends; 0: it runs until the window is closed
};

}  // namespace qd
