#pragma once
#include "Game/Session/Game.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/World/Start.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Text.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/Lockstep.h"

namespace qd {

using server::Start;

// The ids of the objects in `Start` as texts, as the client uses them.
struct Id {
    static inline const std::string BRIDGE = ToText(Start::BRIDGE), REPAIR_YARD = ToText(Start::REPAIR_YARD),
                                    SHIP_FACTORY = ToText(Start::SHIP_FACTORY), LAB = ToText(Start::LAB),
                                    ORE_MINE = ToText(Start::ORE_MINE), FIRST_SHIP = ToText(Start::FIRST_SHIP),
                                    SECOND_SHIP = ToText(Start::SECOND_SHIP), FIRST_FLEET = ToText(Start::FIRST_FLEET),
                                    SECOND_FLEET = ToText(Start::SECOND_FLEET);
};

// Runs the whole game in this process, with its own local server and a new player. Time only passes during frames, and
// each frame waits until the servers have sent everything that is due.
//
// Each run begins at the same date and with the same random numbers, since planets move and events depend on the day.
// The environment variables DATE (seconds since 1970) and SEED change that. With LATENCY=0.3, the servers answer 0.3
// seconds later.
//
// In a process that `OtherClient` has started, the game joins that test's server, and `Server` is null.
//
//     GameRun game;
//     EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
class GameRun {
public:
    using Change = std::function<void(server::ServerOptions& options, server::World& world)>;
    // For tests that don't work if the environment variable LATENCY is set.
    static void NoLatency(server::ServerOptions& options, server::World&) { options.Latency = 0; }
    enum class Who { VETERAN, BEGINNER };  // a veteran has three fleets and much money
    explicit GameRun(
        const Change& change = {}, const server::LocalServer::Settings& settings = {}, Who who = Who::VETERAN);
    ~GameRun();

    // Returns "live" while the game is running and no popup is open. Otherwise returns the text of a message or the tag
    // of a popup. Empty while the game is starting.
    std::string Look() const;
    std::string Run(double seconds = 30);  // runs until `Look` isn't empty, and returns that text
    bool RunUntil(const std::function<bool()>& isDone, double seconds = 30);
    bool RunUntilStep(std::string_view step) {
        return RunUntil([&] { return Game::Inst()->CurrentStep() == step; });
    }
    void RunFrames(int count);
    void Wait(double seconds);            // runs the game for this many seconds
    static std::string Texts();           // returns all texts on the screen, one on each line
    void Press(std::string_view button);  // waits for a popup, and presses its button with this id

    // These tap with a finger: at a position, on a widget such as "Details/Title", or on a building with this id. They
    // wait until it is there.
    void Tap(const Vector2& pixel);
    void TapPart(std::string_view path);
    void TapText(std::string_view text);  // taps a text on the screen
    void Drag(const Vector2& from, const Vector2& to);
    static Vector2 PixelOf(const SceneObject& part);
    void TapBuilding(std::string_view id);
    // Waits until `find` returns a place that has stopped moving, then taps it.
    void TapAtRest(const std::function<std::optional<Vector2>()>& find);
    static bool MenuOffers(std::string_view kind);  // whether the context menu has this button and it is enabled
    void PressMenu(std::string_view kind);          // waits until `MenuOffers` is true, then taps the button
    enum class Lasts { NO_TIME, AS_USUAL };
    void Raid(Lasts lasts = Lasts::NO_TIME);  // lets raiders attack all players' bases; a base without a gun gets one
    // Begins a battle and waits until all ships have arrived. They hardly move, and can't be destroyed.
    void Fight(std::string_view enemy);
    void JoinAnew();                            // connects to the base's server again
    void RestartServer(double secondsOff = 0);  // the new server reads what the last one has saved
    // Begins another session. Meanwhile there was a raid, and other things have happened that the player has missed.
    void ComeBack();
    // Saves a picture of the screen as build/pictures/NAME.png. This needs the environment variable LOOK=1, otherwise
    // nothing is drawn. LOOK=window draws exactly as in a player's window, to measure times.
    void Picture(std::string name);
    // saves several pictures as NAME0, NAME1 and so on, a tenth of a second apart
    void Film(const std::string& name, int count);

    // Counts how often the client and the server have sent `part` since the player last connected to the base.
    size_t CountInSession(std::string_view part) const;

    // Measures the main thread's processor time in milliseconds. Other programs have no effect on it.
    struct Pace {
        int Frames = 0;
        // `LongestAt` is the time of the longest frame on the system's clock, for profilers
        double Worked = 0, Longest = 0, LongestAt = 0;
        double ByAllThreads = 0;  // including the threads of the graphics driver
        std::string Text() const;
    };
    Pace TakePace() { return std::exchange(mPace, {}); }  // measured since the last call

    static constexpr double FRAME = 0.02;  // seconds
    double Speed = 1;                      // lets the game run this many times as fast
    Clock::Manual Time;
    std::function<void()> BeforeFrame;
    CapturedLog Log;
    Ref<server::LocalServer> Server;
    std::unique_ptr<World> Scene;
private:
    void RunFrame();
    Lockstep mLockstep;
    server::LocalServer::Settings mSettings;
    struct InputFrames : ZelObject {
        void EndFrame();
    };
    const Ref<InputFrames> mInputFrames = New<InputFrames>();
    Pace mPace;
    Ref<Desktop> mDevice;
    Ref<Window> mWindow;
    Ref<SceneRenderer> mDrawing;
};

}  // namespace qd
