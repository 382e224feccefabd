// Tests sessions that end while they begin or later, and what the player sees then.
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Application.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/LiveObjects.h"
#include <filesystem>
#include <GLES3/gl3.h>
#include <gtest/gtest.h>
#include <malloc.h>

namespace qd {

static void CutAll(GameRun& game) {
    game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
    EXPECT_TRUE(game.RunUntil([] { return Game::Inst()->IsDisconnecting(); }));
}

static void Reload(GameRun&) { doors::Session::ReloadGame("a test"); }

TEST(Session, RecoversFromEachKindOfEnd) {
    const struct {
        const char* Name;
        void (*End)(GameRun& game);
        const char* Seen;
    } ROWS[] = {
        {"a reload", &Reload, "live"},
        {"two reloads", [](GameRun& game) { Reload(game), Reload(game); }, "live"},
        {"a server that sends its players to another",
            [](GameRun& game) {
                game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,recnt,node-7"); });
                EXPECT_TRUE(game.RunUntil([] { return Game::Inst()->IsDisconnecting(); }));
                GatewayConnection::ClearGatewayNodeId();
            },
            "live"},
        {"a lost connection", &CutAll, "dc"},
        {"a player who is away",
            [](GameRun& game) {
                Clock::Manual clock;
                clock.Advance(601);
                game.RunFrames(2);
            },
            "to"},
        {"too long a session", [](GameRun&) { Game::Inst()->OnCommsDisconnection("aadc message received", "ste"); },
            "ste"},
        {"a pause after which the connection is gone",
            [](GameRun& game) {
                CutAll(game);
                EXPECT_EQ(game.Run(), "dc");
                Application::OnPause.Raise(true);
                Application::OnPause.Raise(false);
            },
            "live"},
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
        EXPECT_EQ(game.CountInSession("vb 1"), 1u) << "the base is asked for once a session";
    }
}

// A player without a network changes the device's settings and returns to the game, which must then start.
TEST(Session, StartsOnceTheNetworkIsBack) {
    const auto startPing = std::exchange(InternetConnectionTest::StartPing, [](const std::string&) {
        auto ping = New<Ping>();
        ping->Finish(-1);
        return ping;
    });
    const auto lose = [](server::ServerOptions& options, server::World&) { options.Web["/"] = {.Status = 500}; };
    GameRun game(lose);
    for (const char* start : {"the first", "a later one"}) {
        SCOPED_TRACE(start);
        EXPECT_EQ(game.Run(), "pre_check_internet") << game.Log.Lines();
        game.Server->Change([](server::ServerOptions& options, server::World&) { options.Web.clear(); });
        Application::OnPause.Raise(true);
        Application::OnPause.Raise(false);
        EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
        game.Server->Change(lose);
        Reload(game);
    }
    InternetConnectionTest::StartPing = startPing;
}

// If the connection to a battle breaks, the player reads a message while the session goes on. The connection to the
// base can break at the same time.
TEST(Session, SurvivesALostBattleConnection) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live");
    for (const bool isGatewayLost : {false, true}) {
        doors::Session::OnCombatServerFail("BattleSocketConnection.HandleConnectionFailed ", "bdc");
        doors::Session::OnCombatServerFail("again", "bdcfull");
        EXPECT_EQ(game.Run(), "bdc");
        if (isGatewayLost) {
            CutAll(game);
            EXPECT_EQ(game.Run(), "dc") << game.Log.Lines();
        }
        game.Press("ok");
        EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
    }
}

// The steps of the game's start in which it waits for a server.
constexpr std::string_view STEPS[] = {"servers", "data", "gateway", "base", "view"};

TEST(Session, CanReloadAtEachStepOfTheStart) {
    GameRun game;
    for (const std::string_view step : STEPS) {
        SCOPED_TRACE(step);
        EXPECT_TRUE(game.RunUntilStep(step));
        Reload(game);
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        EXPECT_EQ(game.CountInSession("vb 1"), 1u) << "the base is asked for once a session";
        Reload(game);
    }
}

TEST(Session, CanQuitAtEachStepOfTheStart) {
    for (const std::string_view step : STEPS) {
        SCOPED_TRACE(step);
        GameRun game;
        EXPECT_TRUE(game.RunUntilStep(step));
        doors::Session::DelayedGameQuit();
        game.RunFrames(1);
    }
}

TEST(Session, UnansweredStartEndsWithAMessage) {
    const struct {
        const char* Unanswered;
        std::string_view Step;
        const char* Seen;
    } ROWS[] = {
        {"sign-in", "gateway", "pre_error"},
        {"c", "base", "pre_error"},
        {"vb", "view", "pre_error"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Unanswered);
        GameRun game([&](server::ServerOptions& options, server::World& world) {
            GameRun::NoLatency(options, world);
            options.Unanswered = row.Unanswered;
        });
        ASSERT_TRUE(game.RunUntilStep(row.Step));
        Clock::Manual clock;
        std::string seen;
        game.RunUntil([&] {
            if (Game::Inst()->CurrentStep() == row.Step) clock.Advance(1);
            seen = game.Look();
            return !seen.empty();
        });
        EXPECT_EQ(seen, row.Seen) << game.Log.Lines();
        EXPECT_NE(game.Log.Lines().find("MainGameInit MSC Timed Out"), std::string::npos)
            << "the start must be tried again once";
    }
}

// If a server fails, the client tries again after a delay, which grows each time. In the end, it tells the player.
TEST(Session, RetriesAFailingServerALimitedNumberOfTimes) {
    const struct {
        const char* Name;
        void (*Change)(server::ServerOptions& options);
    } ROWS[] = {
        {"the gateway always names another node",
            [](server::ServerOptions& options) { options.RedirectNode = "node-9", options.IsRedirectKept = true; }},
        {"the base always names another node",
            [](server::ServerOptions& options) { options.JoinLines = "v,0,recnt,node-9\n"; }},
        {"the base always wants to be loaded again",
            [](server::ServerOptions& options) { options.JoinLines = "v,0,rv\n"; }},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        GameRun game([&](server::ServerOptions& options, server::World&) { row.Change(options); });
        game.Speed = 10;
        const double start = Clock::Seconds();
        std::string seen;
        game.RunUntil([&] { return seen = game.Look(), !seen.empty(); }, 60);
        EXPECT_EQ(seen, "pre_error") << game.Log.Lines();
        EXPECT_GT(Clock::Seconds() - start, 31);
        const std::string heard = game.Server->GetTranscript().Text();
        size_t signIns = 0;
        for (size_t at = 0; (at = heard.find("authType=", at)) != heard.npos; ++at) ++signIns;
        EXPECT_EQ(signIns, 7u);
        GatewayConnection::ClearGatewayNodeId();
    }
}

// At each step of the start, a single frame takes ten seconds. All answers arrive during that frame and are read after
// it.
TEST(Session, StartSurvivesFramesOfTenSeconds) {
    for (const std::string_view step : {"interface", "servers", "sign-in", "data", "gateway", "base", "view"})
        for (const int framesLater : {0, 2}) {
            SCOPED_TRACE(step);
            GameRun game(GameRun::NoLatency);
            game.RunUntil([&] { return Game::Inst()->CurrentStep() == step || Game::Inst()->IsLive(); });
            game.RunFrames(framesLater);
            Lockstep::Settle();
            game.Time.Advance(10);
            std::string seen;
            game.RunUntil([&] { return seen = game.Look(), !seen.empty(); });
            EXPECT_EQ(seen, "live") << game.Log.Lines();
            EXPECT_EQ(game.Log.Lines().find("Retry"), std::string::npos);
        }
}

// Counts files, memory and objects that could remain after a session.
struct Left {
    static size_t CountFiles(const char* folder) {
        return static_cast<size_t>(
            std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator()));
    }

    static size_t CountNames(GLboolean (*is)(GLuint name)) {
        size_t count = 0;
        for (GLuint name = 1; name < 20'000; ++name) count += is(name);
        return count;
    }

    static size_t CountLayers() {
        size_t count = 0;
        for (const GfxRenderAction* pass : Gfx::Inst().GetRenderActions()) count += 1 + pass->Viewports().size();
        return count;
    }

    bool IsNoMoreThan(const Left& other) const {
        // Connections that can be used again, and pictures of other players. If each session left one behind, there
        // would be at least 20.
        constexpr size_t KEPT = 4;
        constexpr int KEPT_OBJECTS = 19;
        const auto isKept = [&](const auto& live) {
            const auto before = other.Objects.find(live.first);
            return live.second <= KEPT_OBJECTS + (before == other.Objects.end() ? 0 : before->second);
        };
        return Files <= other.Files + KEPT && Threads <= other.Threads && Textures <= other.Textures + KEPT
            && Buffers <= other.Buffers && Framebuffers <= other.Framebuffers && Layers == other.Layers
            && Dialogs == other.Dialogs && std::ranges::all_of(Objects, isKept);
    }

    size_t Files = CountFiles("/proc/self/fd"), Threads = CountFiles("/proc/self/task");
    size_t Textures = CountNames(&glIsTexture), Buffers = CountNames(&glIsBuffer),
           Framebuffers = CountNames(&glIsFramebuffer);
    size_t Layers = CountLayers();
    std::string Dialogs = UIManager::Inst().DebugUIManagerStatus();
    std::map<std::string, int> Objects = CountLiveObjects();
};

static std::ostream& operator<<(std::ostream& out, const Left& left) {
    out << left.Files << " files, " << left.Threads << " threads, " << left.Textures << " textures, " << left.Buffers
        << " buffers, " << left.Framebuffers << " framebuffers, " << left.Layers << " layers\n"
        << left.Dialogs;
    for (const auto& [type, count] : left.Objects) out << type << ": " << count << "\n";
    return out;
}

// Waits for pictures that are still being loaded, since they would be missing in the first count.
static void LetAllArrive(GameRun& game) {
    for (int i = 0; i < 20; ++i) Workers::Finish(), game.RunFrames(10);
}

TEST(Session, ReportsADialogThatCannotBeLoaded) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live");
    DataManager::Inst().SetDataOverrides({{"UIAssets/Fleets/FleetManagerDialogV2.template", "UIAssets/Gone.template"}});
    game.TapText("Fleets");
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("could not be loaded") != std::string::npos; }));
    DataManager::Inst().SetDataOverrides({});  // the network works again
    game.TapText("OK");
    game.TapText("Fleets");
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Launch fleet") != std::string::npos; }));
}

TEST(Session, ViewChangesLeakNothing) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto isThere = [](const WeakRef<CommonView>& last) {
        return !last && ISceneView::Current() && !doors::Views::ChangeViewPending()
            && !doors::Hud::IsLoadingScreenActive();
    };
    const auto switchView = [&](int times) {
        for (int i = 0; i < times; ++i)
            for (const int map : {doors::Maps::HomePlanet(), doors::Maps::HomeSector(), -1, -1}) {
                const WeakRef<CommonView> last = dynamic_cast<CommonView*>(ISceneView::Current());
                map < 0 ? doors::Views::RequestBaseView(nullptr) : doors::Views::RequestMetaView(map, nullptr);
                ASSERT_TRUE(game.RunUntil([&] { return isThere(last); })) << i << " " << map << game.Log.Lines();
            }
    };
    switchView(3);
    LetAllArrive(game);
    const Left first;
    switchView(20);
    EXPECT_TRUE(game.RunUntil([&] { return Left().IsNoMoreThan(first); })) << Left() << "\nat first " << first;
}

TEST(Session, ReloadsLeakNothing) {
    GameRun game;
    // Larger blocks of memory, such as pictures, aren't counted: they are only used for a moment.
    mallopt(M_MMAP_THRESHOLD, 128 << 10);
    const auto reload = [&](int times) {
        for (int i = 0; i < times; ++i) {
            doors::Session::ReloadGame("a test");
            ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
            game.Log.Clear();
        }
    };
    // The memory in use differs by two megabytes from session to session. The smallest value of several sessions only
    // grows if something remains.
    const auto leastMemory = [&] {
        size_t least = SIZE_MAX;
        for (int i = 0; i < 6; ++i) {
            reload(1);
            least = std::min(least, mallinfo2().uordblks);
        }
        return least;
    };
    ASSERT_EQ(game.Run(), "live");
    reload(25);          // then the log has all of its 1,024 lines
    LetAllArrive(game);  // also waits until the last connection is closed
    const Left first;
    const size_t memory = leastMemory(), noted = game.Server->GetTranscript().Text().size();
    reload(30);
    const size_t memoryLater = leastMemory();
    EXPECT_TRUE(game.RunUntil([&] { return Left().IsNoMoreThan(first); })) << Left() << "\nat first " << first;
    // The server keeps a record of all messages. When that text grows, its memory doubles.
    const size_t notes = 2 * (game.Server->GetTranscript().Text().size() - noted);
    EXPECT_LT(memoryLater, memory + notes + (2 << 20))
        << "each session leaves more than fifty kilobytes of memory in use";
}

}  // namespace qd
