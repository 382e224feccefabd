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

// The ids of `Start` as texts, as the client has them.
struct Id {
    static inline const std::string BRIDGE = ToText(Start::BRIDGE), REPAIR_YARD = ToText(Start::REPAIR_YARD),
                                    SHIP_FACTORY = ToText(Start::SHIP_FACTORY), LAB = ToText(Start::LAB),
                                    ORE_MINE = ToText(Start::ORE_MINE), FIRST_SHIP = ToText(Start::FIRST_SHIP),
                                    SECOND_SHIP = ToText(Start::SECOND_SHIP), FIRST_FLEET = ToText(Start::FIRST_FLEET),
                                    SECOND_FLEET = ToText(Start::SECOND_FLEET);
};

// The whole game in this process, from its first frame on, with a server of its own that doesn't know the player yet.
// In a program that an `OtherClient` has started it joins the server there, and has no `Server`. Time goes on with
// frames alone, and no frame begins before the servers have said all that is due by then.
//
// Planets go round and days have their events, so each run begins at the same date and has the same luck. DATE (seconds
// since 1970) and SEED change that. LATENCY=0.3 delays the servers' answers by so many seconds, as for most players.
//
//     GameRun game;
//     EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
class GameRun {
public:
    using Change = std::function<void(server::ServerOptions& options, server::World& world)>;
    // For tests that don't work with the latency that LATENCY sets.
    static void NoLatency(server::ServerOptions& options, server::World&) { options.Latency = 0; }
    enum class Who { VETERAN, BEGINNER };  // a veteran has three fleets and full purses
    explicit GameRun(
        const Change& change = {}, const server::LocalServer::Settings& settings = {}, Who who = Who::VETERAN);
    ~GameRun();

    // What the player sees: "live" in the running game, otherwise the text of a message or the tag of a popup. Empty
    // while the game is starting.
    std::string Look() const;
    std::string Run(double seconds = 30);  // until `Look` isn't empty
    bool RunUntil(const std::function<bool()>& isDone, double seconds = 30);
    bool RunUntilStep(std::string_view step) {
        return RunUntil([&] { return Game::Inst()->CurrentStep() == step; });
    }
    void RunFrames(int count);
    void Wait(double seconds);            // the game goes on meanwhile
    static std::string Texts();           // all that can be read on the screen, each on a line of its own
    void Press(std::string_view button);  // of the popup, by its id, once it is there

    // With a real finger: somewhere in the window; a part of the interface ("Details/Title") once it is there; a
    // building by its id.
    void Tap(const Vector2& pixel);
    void TapPart(std::string_view path);
    void TapText(std::string_view text);  // what the player reads there
    void Drag(const Vector2& from, const Vector2& to);
    static Vector2 PixelOf(const SceneObject& part);
    void TapBuilding(std::string_view id);
    // Taps what may still move, or isn't there yet.
    void TapAtRest(const std::function<std::optional<Vector2>()>& find);
    static bool MenuOffers(std::string_view kind);  // whether the context menu has that button, and it is on
    void PressMenu(std::string_view kind);          // once it does
    enum class Lasts { NO_TIME, AS_USUAL };
    void Raid(Lasts lasts = Lasts::NO_TIME);  // on the base of everybody, who get a gun if they have none
    // Begins a battle and waits until all ships have come. They hardly move, and none can be lost.
    void Fight(std::string_view enemy);
    void JoinAnew();       // the base, as after a reload
    void RestartServer();  // it still has what it has saved in its folder
    // another session, after a raid and other things that the player has missed
    void ComeBack();
    // LOOK=1 saves what is seen now as build/pictures/NAME.png; without it nothing is drawn. LOOK=window draws and
    // reads as a player's window does, for times.
    void Picture(std::string name);
    void Film(const std::string& name, int count);  // pictures NAME0 and so on, a tenth of a second apart

    // Counts in what client and server have said since the player last joined the base.
    size_t CountInSession(std::string_view part) const;

    // Times are milliseconds of this thread's work: others on the machine don't count.
    struct Pace {
        int Frames = 0;
        double Worked = 0, Longest = 0, LongestAt = 0;  // `LongestAt`: on the system's clock, for profilers
        double ByAllThreads = 0;                        // with the software driver's
        std::string Text() const;
    };
    Pace TakePace() { return std::exchange(mPace, {}); }  // since the last time

    static constexpr double FRAME = 0.02;  // seconds
    double Speed = 1;                      // of all clocks: frames are so many times as long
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
