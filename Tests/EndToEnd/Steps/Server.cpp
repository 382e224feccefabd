#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include <filesystem>

namespace qd {
namespace {

void AwaitLive(GameRun& game) {
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.RunFrames(60);
}

void TellPlayer(GameRun& game, std::string_view line) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        game.Server->TellPlayer(*world.Players().front(), fmt::format("{}\n", line));
    });
}

void Tell(GameRun& game, std::string_view line) {
    game.Server->ForPlayers(
        [line = fmt::format("{}\n", line)](server::GatewaySession& session) { session.SendLines(line); });
}

void FallSilent(GameRun& game) {
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.IsSilent = true; });
}

void SetLatency(GameRun& game, double seconds) {
    game.Server->Change([=](server::ServerOptions& options, server::World&) { options.Latency = seconds; });
}

void IgnoreCommand(GameRun& game, std::string_view command) {
    game.Server->Change([&](server::ServerOptions& options, server::World&) { options.Unanswered = command; });
}

void RepeatAnswers(GameRun& game, std::string_view state) {
    game.Server->Change(
        [&](server::ServerOptions& options, server::World&) { options.RepeatsAnswers = state == "on"; });
}

void Cut(GameRun& game) {
    game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
}

// Ends the session. `why` is a code of the server, such as SUSPENDED, or "update" or "maintenance", which concern all
// players.
void ShutOut(GameRun& game, std::string_view why) {
    if (why == "update")
        return game.Server->ForPlayers([](server::GatewaySession& session) { session.SendBroadcast(2, "v9.v0"); });
    game.Server->Change([&](server::ServerOptions& options, server::World&) {
        if (why == "maintenance") options.MaintenanceAt = Clock::UnixMilliseconds() - 60'000;
        else options.LoginAnswer = why;
    });
    doors::Session::ReloadGame("Shut out");
    game.RunFrames(2);
    EXPECT_NE(game.Run(), "live");
}

// Lets the server fail to write its file, by putting a folder in its place.
void FillDisk(GameRun& game, std::string_view state) {
    ASSERT_FALSE(game.Server->WebFolder().empty()) << "this server saves nothing, since it has no folder";
    const std::filesystem::path file = std::filesystem::path(game.Server->WebFolder()).parent_path() / "players.json";
    game.Server->Change([](server::ServerOptions&, server::World& world) { world.FinishSaving(); });
    std::filesystem::remove(file);
    if (state == "full") std::filesystem::create_directory(file);
}

void AnswerRequest(GameRun& game, std::string_view name, std::string_view answer) {
    game.Server->Change([&](server::ServerOptions& options, server::World&) {
        if (answer == "usual") return (void)options.Requests.erase(std::string(name));
        options.Requests[std::string(name)] = answer == "refused" ? std::nullopt : std::optional<std::string>(answer);
    });
}

// Changes how the imitated phone answers. Some answers are only needed when the game starts, so they take effect at its
// next start.
void SetDevice(GameRun&, std::string_view name, std::string_view outcome) {
    EXPECT_TRUE(PhoneSimulationOptions::Set(name, outcome)) << "`./run --help` lists these switches";
}

const PlayedStep SERVER_ROWS[] = {
    {"broadcast TEXT…", "sends a message of the game's makers to all players",
        [](GameRun& game, std::string_view text) {
            game.Server->ForPlayers(
                [text = std::string(text)](server::GatewaySession& session) { session.SendBroadcast(1, text); });
        }},
    {"reload", "reloads the base", [](GameRun& game) { game.JoinAnew(); }},
    {"come-back", "reloads the base, with a raid and other news that happened meanwhile",
        [](GameRun& game) { game.ComeBack(); }},
    {"live", "waits until a new session is there", AwaitLive},
    {"tell LINE…", "sends the client a line of the base's server: v,100,nrs,1000", Tell},
    {"tell-player LINE…", "the same, but a player who is away gets it later", TellPlayer},
    {"silence", "the server no longer answers", FallSilent},
    {"unanswered COMMAND…", "the server ignores this command to the base, such as \"vb\"; without one it answers all",
        IgnoreCommand},
    {"service NAME ANSWER…", "sets what an account service answers, such as get_googleskus: a text, refused, or usual",
        AnswerRequest},
    {"device SWITCH OUTCOME…", "sets a switch that `./run --help` lists: \"device signin.google ok\"", SetDevice},
    {"latency SECONDS", "delays each answer of the servers: 0.3 is usual, 14 a train in a tunnel", SetLatency},
    {"disk STATE", "full: the server can't save, and its answers wait; free: it can again", FillDisk},
    {"echo STATE", "on: the server sends each answer twice; off: once", RepeatAnswers},
    {"cut", "breaks the client's connections", Cut},
    {"restart", "restarts the server with what it has saved", [](GameRun& game) { game.RestartServer(); }},
    {"restart-after HOURS", "the same so many hours later, as if the game had been closed",
        [](GameRun& game, int hours) { game.RestartServer(hours * 3600); }},
    {"link PLACE…", "opens a link into the game: launch=itemmarket&category=skins",
        [](GameRun&, std::string_view place) { Phone::Post("HandleDeepLink", std::string(place)); }},
    {"lock-out WHY…", "ends the session and refuses the next sign-in: SUSPENDED, maintenance or update", ShutOut},
};

}  // namespace

const StepTable SERVER_STEPS = {"The server", SERVER_ROWS};

}  // namespace qd
