#pragma once
#include "Game/Session/Game.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {

// The whole game in this process, from its first frame on, with a server of its own. It begins as a new player.
//
//     GameRun game;
//     EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
class GameRun {
public:
    using Change = std::function<void(server::Rules& rules, server::World& world)>;
    explicit GameRun(const Change& change = {});
    ~GameRun();

    // Until something has come of it, in real time: "live", or what the player reads: the text of a message or the tag of a popup.
    std::string Run(double seconds = 30);
    bool RunUntil(const std::function<bool()>& isDone, double seconds = 10);
    bool RunUntilStep(std::string_view step) { return RunUntil([&] { return Game::Inst()->CurrentStep() == step; }); }
    void RunFrames(int count);
    void Press(std::string_view button);                // of the popup, by its id, once it is there
    size_t CountAtServer(std::string_view part) const;  // in what was said so far

    CapturedLog Log;
    Ref<server::LocalServer> Server;
    std::unique_ptr<World> Scene;
private:
    Ref<Desktop> mDevice;
    Ref<Window> mWindow;
};

}  // namespace qd
