// Sessions that end while they begin or while the player plays, and what follows.
#include "Game/Doors/Session.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Platform/Base/Clock.h"
#include "Platform/Device/Application.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

static void CutAll(GameRun& game) {
    game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
    EXPECT_TRUE(game.RunUntil([] { return Game::Inst()->IsDisconnecting(); }));
}
static void Reload(GameRun&) { doors::Session::ReloadGame("a test"); }

TEST(Session, ComesBackFromEveryEnd) {
    const struct { const char* Name; void (*End)(GameRun& game); const char* Seen; } ROWS[] = {
        {"a reload", &Reload, "live"},
        {"two reloads", [](GameRun& game) { Reload(game), Reload(game); }, "live"},
        {"a lost connection", &CutAll, "dc"},
        {"a player who is away", [](GameRun& game) {
            Clock::Manual clock;
            clock.Advance(601);
            game.RunFrames(2);
        }, "to"},
        {"too long a session", [](GameRun&) { Game::Inst()->OnCommsDisconnection("aadc message received", "ste"); }, "ste"},
        {"a pause after which the connection is gone", [](GameRun& game) {
            CutAll(game);
            EXPECT_EQ(game.Run(), "dc");
            Application::OnPause.Raise(true);
            Application::OnPause.Raise(false);
        }, "live"},
        {"a pause", [](GameRun&) { Application::OnPause.Raise(true), Application::OnPause.Raise(false); }, "live"},
    };
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        game.Log.Clear();
        row.End(game);
        EXPECT_EQ(game.Run(), row.Seen) << game.Log.Lines();
        if (std::string_view(row.Seen) != "live") game.Press("ok");
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        EXPECT_EQ(game.CountAtServer("vb 1"), game.CountAtServer("ista")) << "the base is asked for once a session";
    }
}

}  // namespace qd
